/** Asks for a poll: a question with up to five answers. */
import type { Screen } from "../../frame/screen";
import type { RecordOf } from "../../payloads/payload";
import { text, texts } from "../../payloads/reading";

interface Asking {
  /** What its fields begin with, the question first. */
  readonly fields: readonly string[];
  /** The fields aren't a poll yet: the dialog has a second button to give them up. */
  readonly isBegun: boolean;
  /** Told of every letter, so that nothing is lost when the dialog closes. */
  typed(fields: readonly string[]): void;
  created(poll: { readonly title: string; readonly list: readonly string[] }): void;
  removed(): void;
}

export function askForPoll({ widgets, e }: Pick<Screen, "widgets" | "e">, asking: Asking): void {
  const { fields, isBegun, typed, created, removed } = asking;
  const inputsIn = (el?: HTMLElement) => [...(el?.querySelectorAll<HTMLInputElement>(".poll input") ?? [])];
  const valuesIn = (el?: HTMLElement) => inputsIn(el).map(({ value }) => value);
  let isDecided = false;
  widgets.dialog({
    poll: true,
    wrap: true,
    header: e("pollCreate"),
    html: e("pollAnswers"),
    btn1text: e("create"),
    btn2text: e("pollRemove"),
    ...(!isBegun && { class: "one" }),
    clbk(el) {
      for (const [place, input] of inputsIn(el).entries()) input.value = fields[place] ?? "";
      el.addEventListener("input", () => typed(valuesIn(el)));
    },
    // The button that empties a field causes no `input` event
    destroy({ el }) {
      if (!isDecided) typed(valuesIn(el));
    },
    success({ el }) {
      const inputs = inputsIn(el);
      const [title = "", ...answers] = inputs.map(({ value }) => value.trim());
      const list = answers.filter(Boolean);
      if (!title && list.length === 0) {
        widgets.sitemessage(e("pollEmpty"));
        inputs[0]?.focus();
        return false;
      }
      isDecided = true;
      created({ title, list });
      return true;
    },
    fail() {
      isDecided = true;
      removed();
      return true;
    },
  });
}

export function fieldsOf(poll: RecordOf): readonly string[] {
  const fields = [text(poll["title"]), ...texts(poll["list"])];
  return fields.some(Boolean) ? fields : [];
}
