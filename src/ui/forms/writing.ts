/**
 * The field for what people write to each other: posts, comments, descriptions. It grows with its words and offers people after "@".
 * An emoji button (`../emoji-button.ts`) stands in the field's frame, or wherever the screen has its buttons:
 *
 *     readonly #form = new Form(e, () => ({
 *       message: writing({ label: e("e13038"), placeholder: e("e13038"), isBare: true, people: (start) => … }),
 *     }), { draw: () => this.#draw() });
 *
 *     html`${this.#form.draw("message")}${emojiButton({ e, widgets, field: () => this.#form.control("message") })}`
 */
import { live } from "lit-html/directives/live.js";
import { html, nothing, type Template } from "../html";
import { mentionsAt, type FindPeople } from "../mentions";
import { below, describedBy, framed, type Box, type Field } from "./field";
import { counter, strictly, text, type TextOptions } from "./text-fields";
import "../kit/writing.css";
import "./writing.css";

export interface WritingOptions extends TextOptions {
  /** Whom the writer may mean. Late answers are dropped. */
  readonly people?: FindPeople;
  /** Only the words, in whatever the screen draws around them. The caption is heard and not seen. */
  readonly isBare?: boolean;
}

export function writing(about: WritingOptions): Field<string> {
  return {
    ...text(about),
    draw(box) {
      if (about.isBare)
        return html`<div class="field writing-bare" @focusout=${box.leave}>
          ${drawArea(about, box, "write-area")}${below(about, box)}
        </div>`;
      const area = drawArea(about, box, about.end ? "write-area" : "input");
      return framed(
        about,
        box,
        about.end ? html`<div class="input writing-frame">${area}${about.end}</div>` : area,
        counter(about, box),
      );
    },
  };
}

function drawArea(about: WritingOptions, box: Box, className: string): Template {
  const { people } = about;
  const mentions = ({ currentTarget }: Event) => {
    const [field, list] = (currentTarget as HTMLElement).children;
    return mentionsAt(field as HTMLTextAreaElement, list as HTMLElement);
  };
  const follow = (event: Event) => people && mentions(event).follow(people, event);
  return html`<div
    class="writing"
    @input=${follow}
    @click=${follow}
    @keydown=${(event: KeyboardEvent) => people && mentions(event).press(event)}
    @focusout=${(event: Event) => people && mentions(event).close()}
  >
    <textarea
      class=${className}
      id=${box.id}
      rows="1"
      dir="auto"
      .value=${live(box.words)}
      placeholder=${about.placeholder ?? nothing}
      maxlength=${strictly(about)}
      aria-label=${about.isBare ? about.label : nothing}
      aria-autocomplete=${people ? "list" : nothing}
      aria-required=${about.required ? "true" : nothing}
      aria-invalid=${box.problem === undefined ? nothing : "true"}
      aria-describedby=${describedBy(about, box)}
      ?disabled=${about.disabled}
      ?readonly=${about.isFixed}
      @input=${box.type}
      @compositionend=${box.type}
    ></textarea>
    <div class="suggestions-list writing-people" role="listbox" aria-label=${box.e("mentionPeople")} hidden></div>
    ${growsByItself() ? nothing : html`<div class="writing-height" aria-hidden="true">${box.words}</div>`}
  </div>`;
}

/** Otherwise the same words have to stand behind the field, unseen, to give it their height. */
export function growsByItself(): boolean {
  return CSS.supports("field-sizing", "content");
}
