/** Offers people while somebody writes "@" and the beginning of a name. The field in `forms/writing.ts` shows them. */
import { latestOnly } from "../base/latest";
import { makeid } from "../base/ids";
import { waitPromise } from "../base/wait";
import { choosesWord } from "../page/inputs";
import { html, type Content, type Template } from "./html";
import { draw } from "./insert";
import { insertWords } from "./insert-words";

export interface Mentioned {
  /** What stands after the "@". */
  readonly name: string;
  /** How the person looks in the list, if it is more than the name. */
  readonly content?: Content;
}

/** Finds people whose names begin like this; all of them, the likeliest first, when nothing is written yet. */
export type FindPeople = (start: string, signal: AbortSignal) => Promise<readonly Mentioned[]>;

/** Pixels that are left free between the list and the edge. */
const GAP = 8;
/** Milliseconds without a letter until people are looked for. */
const PAUSE = 200;
/** As posts and comments show mentions: at the beginning or after a space. */
const BEGINNING = /(?:^|\s)@([\p{L}\p{N}_]*)$/u;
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
  /** A keyboard still composes the name, as those of phones do with every word. */
  #isComposing = false;

  constructor(field: HTMLTextAreaElement, list: HTMLElement) {
    this.#field = field;
    this.#list = list;
    list.id = this.#id;
  }

  /** The words or the caret have changed. */
  follow(find: FindPeople, event: Event): void {
    this.#isComposing = event instanceof InputEvent && event.isComposing;
    const start = this.#start;
    if (start === undefined) return this.close();
    const work = async (signal: AbortSignal) => {
      await waitPromise(PAUSE);
      return signal.aborted ? [] : find(start, signal);
    };
    // Meanwhile the caret may have gone elsewhere, or the words were sent
    const show = (found: readonly Mentioned[]) => this.#show(this.#start === start ? found : []);
    // If nobody can be looked up, the writer types the name by hand
    this.#ask(work, show).catch(() => this.close());
  }

  press(event: KeyboardEvent): void {
    if (this.#found.length === 0 || event.isComposing || choosesWord(event)) return;
    const { key } = event;
    const step = key === "ArrowDown" ? 1 : key === "ArrowUp" ? -1 : 0;
    const isChoice = (key === "Enter" || key === "Tab") && !event.ctrlKey && !event.metaKey && !event.shiftKey;
    // Enter with Ctrl sends the words: the list only closes
    if (CLOSING_KEYS.has(key) || (key === "Enter" && !isChoice)) this.close();
    if (!step && !isChoice && key !== "Escape") return;
    // Else Escape would close the window around the field, and Enter would send the comment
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
    const hasSpace = this.#field.value[caret] === " ";
    const words = hasSpace ? person.name : `${person.name} `;
    // Adds only what is missing of the name, so that "undo" leaves the caret behind what was typed. But a keyboard that
    // still composes the name would write the next word over it: then the whole name is written anew
    const isBegun = person.name.startsWith(start) && !this.#isComposing;
    if (isBegun) insertWords(this.#field, words.slice(start.length), caret, caret);
    else insertWords(this.#field, words, caret - start.length, caret);
    const end = this.#field.selectionEnd + 1;
    if (hasSpace) this.#field.setSelectionRange(end, end);
  }

  #show(found: readonly Mentioned[]): void {
    this.#found = found;
    this.#list.hidden = found.length === 0;
    if (found.length > 0) {
      this.#field.setAttribute("aria-controls", this.#id);
      this.#draw();
      this.#place();
    } else {
      this.#field.removeAttribute("aria-controls");
      this.#field.removeAttribute("aria-activedescendant");
    }
    this.#mark(0);
  }

  /** Below the line that is written, or above it where a phone's keyboard or the page's end leaves more room. */
  #place(): void {
    const line = lineOf(this.#field);
    const { top } = this.#field.getBoundingClientRect();
    const { offsetTop = 0, height = innerHeight } = visualViewport ?? {};
    // Some browsers don't count the keyboard, which lies over the page there
    const keyboard = Number.parseFloat(document.documentElement.style.getPropertyValue("--keyboardheight")) || 0;
    const below = Math.min(offsetTop + height, innerHeight - keyboard) - top - line.end;
    const isAbove = below < this.#list.offsetHeight + GAP && top + line.start - offsetTop > below;
    this.#list.classList.toggle("above", isAbove);
    this.#list.style.setProperty("--line", `${isAbove ? line.start : line.end}px`);
  }

  #mark(index: number): void {
    const count = this.#found.length;
    this.#marked = count && (index + count) % count;
    this.#draw();
    if (count === 0) return;
    const id = `${this.#id}-${this.#marked}`;
    this.#field.setAttribute("aria-activedescendant", id);
    document.getElementById(id)?.scrollIntoView({ block: "nearest" });
  }

  #draw(): void {
    draw(this.#list, html`${this.#found.map((person, place) => this.#row(person, place))}`);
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

/** Where the caret's line begins and ends, in pixels below the field's upper edge. Browsers tell it only of other elements. */
function lineOf(field: HTMLTextAreaElement): { readonly start: number; readonly end: number } {
  const style = getComputedStyle(field);
  const copy = document.createElement("div");
  for (const name of COPIED) copy.style.setProperty(name, style.getPropertyValue(name));
  copy.style.cssText += `;position:fixed;visibility:hidden;inset:0 auto auto 0;box-sizing:border-box;width:${field.offsetWidth}px`;
  copy.style.cssText += ";white-space:pre-wrap;overflow-wrap:break-word";
  const caret = document.createElement("span");
  caret.textContent = "\u200b";
  copy.append(field.value.slice(0, field.selectionStart), caret);
  document.body.append(copy);
  const start = caret.offsetTop - field.scrollTop;
  const end = start + caret.offsetHeight;
  copy.remove();
  return { start: Math.max(start, 0), end: Math.min(end, field.offsetHeight) };
}
