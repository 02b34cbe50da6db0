/** Asks for a poll: a question with up to five answers. */
import type { Screen } from "../../frame/screen";
import type { RecordOf } from "../../payloads/payload";
import { text, texts } from "../../payloads/reading";

interface Asking {
  /** What its fields begin with, the question first. */
  readonly fields: readonly string[];
  /** Told of every letter, so that nothing is lost when the dialog closes. */
  typed(fields: readonly string[]): void;
  created(poll: { readonly title: string; readonly list: readonly string[] }): void;
}

export function askForPoll({ widgets, e }: Pick<Screen, "widgets" | "e">, { fields, typed, created }: Asking): void {
  const inputsIn = (el?: HTMLElement) => [...(el?.querySelectorAll<HTMLInputElement>(".poll input") ?? [])];
  const valuesIn = (el?: HTMLElement) => inputsIn(el).map(({ value }) => value);
  let isCreated = false;
  widgets.dialog({
    poll: true,
    wrap: true,
    header: e("pollCreate"),
    btn1text: e("create"),
    class: "one",
    clbk(el) {
      for (const [place, input] of inputsIn(el).entries()) input.value = fields[place] ?? "";
      el.addEventListener("input", () => typed(valuesIn(el)));
    },
    // A field's own button empties it without a word
    destroy({ el }) {
      if (!isCreated) typed(valuesIn(el));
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
      isCreated = true;
      created({ title, list });
      return true;
    },
  });
}

export function fieldsOf(poll: RecordOf): readonly string[] {
  const fields = [text(poll["title"]), ...texts(poll["list"])];
  return fields.some(Boolean) ? fields : [];
}
