/**
 * A few entries of a long list whose elements come and go together. What lives in an entry's element begins with it, stays however often
 * the entry is drawn again, and ends with it.
 */
import { repeat } from "lit-html/directives/repeat.js";
import type { Scope } from "../base/scope";
import { html, noChange, type Template } from "./html";
import { clear, draw } from "./insert";

export interface EntryOptions<Entry> {
  readonly scope: Scope;
  /** Tells an entry from all others of the list. */
  key(entry: Entry): string;
  /** Draws the entry as exactly one element. */
  draw(entry: Entry): Template;
  /** Called when entries have come near and got their elements; again only after those have gone. */
  near?(cards: readonly Card<Entry>[]): void;
  /** These have been drawn, for the first time or again. The scope closes with the next drawing. */
  drawn?(cards: readonly Card<Entry>[], scope: Scope): void;
  /** The entry would lose something with its element: it plays, or has words that weren't sent. Asked before an element goes. */
  holds?(card: Card<Entry>): boolean;
}

/** An entry that has its element. */
export interface Card<Entry> {
  readonly entry: Entry;
  readonly el: HTMLElement;
  /** Closes when the element goes. */
  readonly scope: Scope;
}

/** Chunks that come and go together. */
export interface Section<Entry> {
  readonly el: HTMLElement;
  chunks: Chunk<Entry>[];
  /** How tall it was when it was closed. */
  height: number;
  isOpen: boolean;
  isNear: boolean;
}

/** Most chunks of a long list are far away; they share it. */
const NONE: readonly never[] = [];

export class Chunk<Entry> {
  readonly el = division("feed-chunk");
  readonly section: Section<Entry>;
  entries: readonly Entry[];
  /** How tall it was with its elements, or a guess. */
  height: number;
  /**
   * The elements don't show what the entries say now. They are drawn again once they are near and the records are
   * there.
   */
  isDue = false;
  isNear = false;
  /** Entries that have elements, in their order. */
  cards: readonly Card<Entry>[] = NONE;
  readonly #options: EntryOptions<Entry>;
  /** Open from one drawing to the next. */
  #drawing: Scope | undefined;

  constructor(section: Section<Entry>, entries: readonly Entry[], height: number, options: EntryOptions<Entry>) {
    this.section = section;
    this.entries = entries;
    this.height = height;
    this.#options = options;
  }

  /** Its entries have their elements. */
  get stands(): boolean {
    return this.#drawing !== undefined;
  }

  /** Entries that would lose something with their elements. */
  get held(): readonly Entry[] {
    const { holds } = this.#options;
    return holds ? this.cards.filter(holds).map(({ entry }) => entry) : [];
  }

  draw(count = this.entries.length): void {
    const { draw: card, near, drawn, scope } = this.#options;
    const entries = this.entries.slice(0, count);
    this.isDue = entries.length < this.entries.length;
    this.#render(entries, card);
    const before = new Map(this.cards.map(({ el, scope: life }) => [el, life]));
    this.cards = entries.map((entry, index) => {
      const el = this.el.children[index] as HTMLElement;
      return { entry, el, scope: before.get(el) ?? scope.child() };
    });
    const arrived = this.cards.filter(({ el }) => !before.delete(el));
    for (const life of before.values()) life.close();
    this.#drawing?.close();
    this.#drawing = scope.child();
    if (arrived.length > 0) near?.(arrived);
    drawn?.(this.cards, this.#drawing);
  }

  /** Removes all entries but these, whose elements stay untouched. */
  keepOnly(entries: readonly Entry[]): void {
    this.entries = entries;
    this.#render(entries, () => noChange);
    for (const { entry, scope } of this.cards) if (!entries.includes(entry)) scope.close();
    this.cards = this.cards.filter(({ entry }) => entries.includes(entry));
  }

  #render(entries: readonly Entry[], card: (entry: Entry) => Template | typeof noChange): void {
    draw(this.el, html`${repeat(entries, this.#options.key, card)}`);
  }

  /** Ends what lives in the elements. After that they may go. */
  end(): void {
    for (const { scope } of this.cards) scope.close();
    this.cards = NONE;
    this.#drawing?.close();
    this.#drawing = undefined;
  }

  /** Leaves an empty element of that height. */
  empty(height: number): void {
    this.end();
    this.height = height;
    this.el.style.minHeight = "";
    this.el.style.height = `${height}px`;
    clear(this.el);
  }
}

export function division(name: string): HTMLElement {
  const el = document.createElement("div");
  el.className = name;
  return el;
}
