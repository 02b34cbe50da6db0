/** Fields for choices: a switch, one of several, some of several. A choice counts at once. */
import { live } from "lit-html/directives/live.js";
import { html, nothing, type Content, type Template } from "../html";
import { below, describedBy, framed, framedGroup, type About, type Box, type Field } from "./field";
import "../kit/tabs.css";
import "../kit/choices.css";

/** A switch, or a tick where somebody agrees to something. */
export function yesNo(about: About<boolean> & { readonly look?: "switch" | "tick" }): Field<boolean> {
  const isTick = about.look === "tick";
  return {
    about,
    missing: (e) => e("fieldMissingTick"),
    write: (value = about.value ?? false) => ({ words: value ? "1" : "" }),
    read: ({ words }) => ({ value: words === "1" }),
    draw(box) {
      const control = html`<input
        class=${isTick ? "check" : "switch"}
        id=${box.id}
        type="checkbox"
        role=${isTick ? nothing : "switch"}
        .checked=${live(box.words === "1")}
        aria-invalid=${box.problem === undefined ? nothing : "true"}
        aria-describedby=${describedBy(about, box)}
        ?disabled=${about.disabled}
        @change=${({ currentTarget }: Event) =>
          box.choose({ words: (currentTarget as HTMLInputElement).checked ? "1" : "" })}
      />`;
      const caption = html`<span>${about.label}</span>`;
      return html`<div class="field field-choice">
        <label class="choice">${isTick ? [control, caption] : [caption, control]}</label>
        ${below(about, box)}
      </div>`;
    },
  };
}

export interface ChoiceOptions<Key extends string> extends About<Key> {
  /** What there is to choose, with the words for it. */
  readonly choices: Readonly<Record<Key, string>>;
  /** Up to five short ones stand side by side as segments, sentences below each other with dots; any others are a list that opens. */
  readonly look?: "list" | "segments" | "dots";
}

/** One of several. With a placeholder nothing needs to be chosen; without one it begins with the first. */
export function choice<Key extends string>(
  about: ChoiceOptions<Key> & { readonly placeholder: string },
): Field<Key | "">;
export function choice<Key extends string>(about: ChoiceOptions<Key>): Field<Key>;
export function choice<Key extends string>(about: ChoiceOptions<Key>): Field<Key | ""> {
  const keys = Object.keys(about.choices) as Key[];
  const first = about.placeholder === undefined ? (keys[0] ?? "") : "";
  return {
    about,
    missing: (e) => e("fieldMissingChoice"),
    write: (value = about.value ?? first) => ({ words: value }),
    // What was chosen may not be there any more
    read: ({ words }) => ({ value: keys.find((key) => key === words) ?? first }),
    draw(box) {
      const value = this.read(box.entry).value;
      return about.look && about.look !== "list"
        ? framedGroup(about, box, drawRadios(about, box, value, keys))
        : framed(about, box, drawList(about, box, value, keys));
    },
  };
}

function drawList<Key extends string>(about: ChoiceOptions<Key>, box: Box, value: string, keys: Key[]): Template {
  const option = (key: string, words: string) =>
    html`<option value=${key} .selected=${live(key === value)}>${words}</option>`;
  return html`<select
    class="input"
    id=${box.id}
    aria-required=${about.required ? "true" : nothing}
    aria-invalid=${box.problem === undefined ? nothing : "true"}
    aria-describedby=${describedBy(about, box)}
    ?disabled=${about.disabled}
    @change=${({ currentTarget }: Event) => box.choose({ words: (currentTarget as HTMLSelectElement).value })}
  >
    ${about.placeholder === undefined ? nothing : option("", about.placeholder)}${keys.map((key) => option(key, about.choices[key]))}
  </select>`;
}

function drawRadios<Key extends string>(about: ChoiceOptions<Key>, box: Box, value: string, keys: Key[]): Template {
  const isRow = about.look === "segments";
  const radio = (key: Key, index: number) =>
    html`<input
      class=${isRow ? nothing : "radio"}
      id=${index === 0 ? box.id : nothing}
      type="radio"
      name=${box.id}
      .checked=${live(key === value)}
      @change=${() => box.choose({ words: key })}
    />`;
  return html`<div class=${isRow ? "segments" : "field-choices"}>
    ${keys.map(
      (key, index) =>
        html`<label class=${isRow ? "segment" : "choice"}
          >${radio(key, index)}<span>${about.choices[key]}</span></label
        >`,
    )}
  </div>`;
}

export interface ChoicesOptions<Key extends string> extends About<readonly Key[]> {
  readonly choices: Readonly<Record<Key, Content>>;
}

/** Any number of several, in the order in which they were chosen. */
export function choices<Key extends string>(about: ChoicesOptions<Key>): Field<readonly Key[]> {
  const keys = Object.keys(about.choices) as Key[];
  return {
    about,
    missing: (e) => e("fieldMissingChoice"),
    write: (value = about.value ?? []) => ({ words: value.join("\n") }),
    read: ({ words }) => ({ value: words.split("\n").flatMap((word) => keys.find((key) => key === word) ?? []) }),
    draw(box) {
      const { value } = this.read(box.entry);
      const toggled = (key: Key) => (value.includes(key) ? value.filter((other) => other !== key) : [...value, key]);
      const tick = (key: Key, index: number) =>
        html`<label class="choice">
          <input
            class="check"
            id=${index === 0 ? box.id : nothing}
            type="checkbox"
            .checked=${live(value.includes(key))}
            @change=${() => box.choose({ words: toggled(key).join("\n") })}
          />
          <span>${about.choices[key]}</span>
        </label>`;
      return framedGroup(about, box, html`<div class="field-choices">${keys.map(tick)}</div>`);
    },
  };
}
