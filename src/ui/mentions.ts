/** Offers people while somebody writes "@" and the beginning of a name. The field in `forms/writing.ts` shows them. */
import { latestOnly } from "../base/async";
import { makeid } from "../base/ids";
import { waitPromise } from "../base/wait";
import { html, type Content, type Template } from "./html";
import { draw } from "./insert";
import { insertWords } from "./insert-words";

export interface Mentioned {
  /** What stands after the "@". */
  readonly name: string;
  /** How the person looks in the list, if it is more than the name. */
  readonly content?: Content;
}

/** Whose names begin like this; all of them, the likeliest first, when nothing is written yet. */
export type FindPeople = (start: string, signal: AbortSignal) => Promise<readonly Mentioned[]>;

/** Milliseconds without a letter until people are looked for. */
const PAUSE = 200;
/** As posts and comments show mentions: at the beginning or after a space. */
const BEGINNING = /(?<=^|\s)@([\p{L}\p{N}_]*)$/u;
const CLOSING_KEYS = new Set(["ArrowLeft", "ArrowRight", "Home", "End", "PageUp", "PageDown"]);

const offers = new WeakMap<Element, Mentions>();

/** The list of one field. It outlives every drawing of the form around it. */
export function mentionsAt(field: HTMLTextAreaElement, list: HTMLElement): Mentions {
  const known = offers.get(field) ?? new Mentions(field, list);
  offers.set(field, known);
  return known;
}

class Mentions {
  readonly #field: HTMLTextAreaElement;
  readonly #list: HTMLElement;
  readonly #id = `m${makeid().slice(0, 8)}`;
  readonly #ask = latestOnly<readonly Mentioned[]>();
  #found: readonly Mentioned[] = [];
  #marked = 0;

  constructor(field: HTMLTextAreaElement, list: HTMLElement) {
    this.#field = field;
    this.#list = list;
    list.id = this.#id;
  }

  /** The words or the caret have changed. */
  follow(find: FindPeople): void {
    const start = this.#start;
    if (start === undefined) return this.close();
    const work = async (signal: AbortSignal) => {
      await waitPromise(PAUSE);
      return signal.aborted ? [] : find(start, signal);
    };
    // Who can't be found is written by hand
    this.#ask(work, (found) => this.#show(found)).catch(() => this.close());
  }

  press(event: KeyboardEvent): void {
    if (this.#found.length === 0 || event.isComposing) return;
    const { key } = event;
    const step = key === "ArrowDown" ? 1 : key === "ArrowUp" ? -1 : 0;
    const isChoice = (key === "Enter" || key === "Tab") && !event.ctrlKey && !event.metaKey && !event.shiftKey;
    if (CLOSING_KEYS.has(key)) this.close();
    if (!step && !isChoice && key !== "Escape") return;
    // The window around would close, the comment would be sent
    event.preventDefault();
    event.stopPropagation();
    if (isChoice) this.#choose(this.#found[this.#marked]);
    else if (key === "Escape") this.close();
    else this.#mark(this.#marked + step);
  }

  close(): void {
    this.#ask.cancel();
    if (this.#found.length > 0) this.#show([]);
  }

  /** What is written of a name before the caret. */
  get #start(): string | undefined {
    const { selectionStart, selectionEnd, value } = this.#field;
    return selectionStart === selectionEnd ? BEGINNING.exec(value.slice(0, selectionStart))?.[1] : undefined;
  }

  #choose(person: Mentioned | undefined): void {
    const start = this.#start;
    const caret = this.#field.selectionStart;
    this.close();
    if (!person || start === undefined) return;
    // Only what is missing, so that "undo" leaves the caret behind what was typed
    if (person.name.startsWith(start)) insertWords(this.#field, `${person.name.slice(start.length)} `, caret, caret);
    else insertWords(this.#field, `${person.name} `, caret - start.length, caret);
  }

  #show(found: readonly Mentioned[]): void {
    this.#found = found;
    this.#list.hidden = found.length === 0;
    if (found.length > 0) {
      this.#list.style.setProperty("--line", `${lineEnd(this.#field)}px`);
      this.#field.setAttribute("aria-controls", this.#id);
    } else {
      this.#field.removeAttribute("aria-controls");
      this.#field.removeAttribute("aria-activedescendant");
    }
    this.#mark(0);
  }

  #mark(index: number): void {
    const count = this.#found.length;
    this.#marked = count && (index + count) % count;
    draw(this.#list, html`${this.#found.map((person, place) => this.#row(person, place))}`);
    if (count === 0) return;
    const id = `${this.#id}-${this.#marked}`;
    this.#field.setAttribute("aria-activedescendant", id);
    document.getElementById(id)?.scrollIntoView({ block: "nearest" });
  }

  #row(person: Mentioned, index: number): Template {
    return html`<div
      class="list-row"
      id="${this.#id}-${index}"
      role="option"
      aria-selected=${String(index === this.#marked)}
      @mousedown=${(event: Event) => event.preventDefault()}
      @click=${() => this.#choose(person)}
    >
      ${person.content ?? html`<bdi>@${person.name}</bdi>`}
    </div>`;
  }
}

const COPIED = ["font", "letter-spacing", "padding", "border", "direction", "text-align", "tab-size"];

/** Where the caret's line ends, in pixels below the field's upper edge. Browsers tell it only of other elements. */
function lineEnd(field: HTMLTextAreaElement): number {
  const style = getComputedStyle(field);
  const copy = document.createElement("div");
  for (const name of COPIED) copy.style.setProperty(name, style.getPropertyValue(name));
  copy.style.cssText += `;position:fixed;visibility:hidden;inset:0 auto auto 0;box-sizing:border-box;width:${field.offsetWidth}px`;
  copy.style.cssText += ";white-space:pre-wrap;overflow-wrap:break-word";
  const caret = document.createElement("span");
  caret.textContent = "\u200b";
  copy.append(field.value.slice(0, field.selectionStart), caret);
  document.body.append(copy);
  const end = caret.offsetTop + caret.offsetHeight - field.scrollTop;
  copy.remove();
  return Math.min(end, field.offsetHeight);
}
