/**
 * A list as long as it likes. Its entries stand in chunks: only those near the window have their elements, all others are empty and as
 * tall as they were. Whoever scrolls or comes back finds each entry where it was. Feeds of all kinds are drawn with it.
 */
import { repeat } from "lit-html/directives/repeat.js";
import type { Scope } from "../base/scope";
import { html, type Template } from "./html";
import { clear, draw } from "./insert";

export interface LongListOptions<Entry> {
  readonly el: HTMLElement;
  readonly scope: Scope;
  /** Tells an entry from all others of the list. */
  key(entry: Entry): string;
  /** Exactly one element. */
  draw(entry: Entry): Template;
  /** Loads what entries can't be drawn without; nothing when all is there. Until then their place stays empty. */
  prepare?(entries: readonly Entry[]): Promise<unknown> | undefined;
  /** Entries have come near. The scope closes when they are far again. */
  near?(entries: readonly Entry[], el: HTMLElement, scope: Scope): void;
  /** Keeps all elements, for lists that never get long. */
  readonly short?: boolean;
}

/** An entry and how far below the window's upper edge it begins, in pixels. */
export interface Place {
  readonly key: string;
  readonly top: number;
}

/** What a list needs to stand as it stood. */
export interface KeptList<Entry> {
  readonly chunks: readonly { readonly entries: readonly Entry[]; readonly height: number }[];
  readonly place: Place | undefined;
}

interface Chunk<Entry> {
  readonly el: HTMLElement;
  entries: Entry[];
  height: number;
  /** Open while the elements stand. */
  scope: Scope | undefined;
  isNear: boolean;
}

/** Divides into rows of two and of three. */
const CHUNK = 6;
/** Screens above and below the window in which elements stand. */
const NEAR = "125%";
const FIRST_GUESS = 400;
/** Others keep the reader's place by themselves when something above changes. */
const mustHold = () => !CSS.supports("overflow-anchor", "auto");

export class LongList<Entry> {
  readonly #options: LongListOptions<Entry>;
  readonly #observer: IntersectionObserver | undefined;
  readonly #chunkOf = new Map<string, Chunk<Entry>>();
  readonly #byElement = new WeakMap<Element, Chunk<Entry>>();
  #chunks: Chunk<Entry>[] = [];
  /** Of chunks whose height is known. */
  readonly #measured = { height: 0, entries: 0 };

  constructor(options: LongListOptions<Entry>) {
    this.#options = options;
    if (options.short) return;
    // As the root the document counts in frames of other sites, too
    this.#observer = new IntersectionObserver((seen) => this.#look(seen), {
      root: document,
      rootMargin: `${NEAR} 0px`,
    });
    options.scope.own(() => this.#observer?.disconnect());
  }

  get entries(): readonly Entry[] {
    return this.#chunks.flatMap(({ entries }) => entries);
  }

  get length(): number {
    return this.#chunkOf.size;
  }

  has(key: string): boolean {
    return this.#chunkOf.has(key);
  }

  clear(): void {
    for (const { scope, el } of this.#chunks) {
      scope?.close();
      this.#observer?.unobserve(el);
    }
    this.#chunks = [];
    this.#chunkOf.clear();
    this.#options.el.replaceChildren();
  }

  append(entries: readonly Entry[]): void {
    let left = entries.filter((entry) => !this.has(this.#options.key(entry)));
    const last = this.#chunks.at(-1);
    if (last && last.entries.length < CHUNK && left.length > 0) {
      const more = left.slice(0, CHUNK - last.entries.length);
      left = left.slice(more.length);
      this.#change(last, [...last.entries, ...more]);
    }
    const isFirst = this.#chunks.length === 0;
    for (let start = 0; start < left.length; start += CHUNK) this.#add(left.slice(start, start + CHUNK));
    // Nobody waits for the first ones until the browser has looked
    if (isFirst && this.#chunks[0]) this.#show(this.#chunks[0]);
  }

  /** Behind the entry with that key; without one at the beginning. */
  insert(entry: Entry, after?: string): void {
    if (this.has(this.#options.key(entry))) return;
    const chunk = after === undefined ? this.#chunks[0] : this.#chunkOf.get(after);
    if (!chunk) return this.append([entry]);
    const index = chunk.entries.findIndex((other) => this.#options.key(other) === after);
    this.#change(chunk, chunk.entries.toSpliced(index + 1, 0, entry));
  }

  /** Puts others in the place of an entry; none take it away. */
  replace(key: string, entries: readonly Entry[]): void {
    const chunk = this.#chunkOf.get(key);
    if (!chunk) return;
    const index = chunk.entries.findIndex((entry) => this.#options.key(entry) === key);
    const others = entries.filter((entry) => {
      const own = this.#options.key(entry);
      return own === key || !this.has(own);
    });
    this.#chunkOf.delete(key);
    this.#change(chunk, chunk.entries.toSpliced(index, 1, ...others));
  }

  /** Draws entries anew whose content has changed; those far away get it when they come near. */
  redraw(keys?: Iterable<string>): void {
    const changed = keys && new Set([...keys].map((key) => this.#chunkOf.get(key)));
    for (const chunk of this.#chunks) if (chunk.scope && (!changed || changed.has(chunk))) this.#draw(chunk);
  }

  elementOf(key: string): Element | undefined {
    const chunk = this.#chunkOf.get(key);
    const index = chunk?.entries.findIndex((entry) => this.#options.key(entry) === key) ?? -1;
    return chunk?.el.children[index];
  }

  /** The first entry that isn't above the line, which is where the reader's eyes begin. */
  place(line = 0): Place | undefined {
    for (const { scope, el, entries } of this.#chunks) {
      if (!scope || el.getBoundingClientRect().bottom <= line) continue;
      for (const [index, entry] of entries.entries()) {
        const { top, bottom } = el.children[index]?.getBoundingClientRect() ?? { top: 0, bottom: 0 };
        if (bottom > line) return { key: this.#options.key(entry), top };
      }
    }
    return undefined;
  }

  /** Scrolls the page until the entry is there again; false when the list doesn't have it. */
  goTo({ key, top }: Place): boolean {
    const chunk = this.#chunkOf.get(key);
    if (!chunk) return false;
    for (const near of this.#around(chunk)) this.#show(near);
    const now = this.elementOf(key)?.getBoundingClientRect().top ?? top;
    scrollBy({ top: now - top, behavior: "instant" });
    return true;
  }

  keep(line?: number): KeptList<Entry> {
    const place = this.place(line);
    const chunks = this.#chunks.map(({ entries, height, scope, el }) => ({
      entries,
      height: scope ? el.getBoundingClientRect().height : height,
    }));
    return { chunks, place };
  }

  /** Stands as it stood, and the reader is where they were: at once when all that they see is there. */
  async restore({ chunks, place }: KeptList<Entry>): Promise<void> {
    this.clear();
    for (const { entries, height } of chunks) this.#add(entries, height);
    const seen = place && this.#chunkOf.get(place.key);
    const loading = this.#around(seen).flatMap(({ entries }) => this.#options.prepare?.(entries) ?? []);
    if (loading.length > 0) await Promise.all(loading).catch(() => {});
    if (place) this.goTo(place);
  }

  #around(chunk: Chunk<Entry> | undefined): readonly Chunk<Entry>[] {
    const index = chunk ? this.#chunks.indexOf(chunk) : 0;
    return this.#chunks.slice(Math.max(index - 1, 0), index + 2);
  }

  #add(entries: readonly Entry[], height?: number): void {
    const el = document.createElement("div");
    el.className = "feed-chunk";
    const chunk: Chunk<Entry> = {
      el,
      entries: [...entries],
      height: height ?? this.#guess(entries),
      scope: undefined,
      isNear: false,
    };
    for (const entry of entries) this.#chunkOf.set(this.#options.key(entry), chunk);
    this.#byElement.set(el, chunk);
    this.#chunks.push(chunk);
    if (!this.#options.short) el.style.height = `${chunk.height}px`;
    this.#options.el.append(el);
    if (this.#observer) this.#observer.observe(el);
    else this.#show(chunk);
  }

  #guess(entries: readonly Entry[]): number {
    const { height, entries: count } = this.#measured;
    return entries.length * (count > 0 ? height / count : FIRST_GUESS);
  }

  #look(seen: readonly IntersectionObserverEntry[]): void {
    for (const { target, isIntersecting, boundingClientRect } of seen) {
      const chunk = this.#byElement.get(target);
      if (!chunk) continue;
      chunk.isNear = isIntersecting;
      if (isIntersecting) this.#show(chunk);
      else if (chunk.scope && !chunk.el.contains(document.activeElement)) this.#hide(chunk, boundingClientRect.height);
    }
  }

  #show(chunk: Chunk<Entry>): void {
    if (chunk.scope) return;
    const loading = this.#options.prepare?.(chunk.entries);
    if (loading) {
      const again = () => chunk.isNear && this.#show(chunk);
      return void loading.then(again, again);
    }
    const place = mustHold() ? this.place() : undefined;
    this.#draw(chunk);
    chunk.el.style.height = "";
    if (place) {
      const moved = (this.elementOf(place.key)?.getBoundingClientRect().top ?? place.top) - place.top;
      if (moved !== 0) scrollBy({ top: moved, behavior: "instant" });
    }
  }

  #hide(chunk: Chunk<Entry>, height: number): void {
    chunk.scope?.close();
    chunk.scope = undefined;
    chunk.height = height;
    this.#measured.height += height;
    this.#measured.entries += chunk.entries.length;
    chunk.el.style.height = `${height}px`;
    clear(chunk.el);
  }

  #change(chunk: Chunk<Entry>, entries: readonly Entry[]): void {
    const before = chunk.entries.length || 1;
    chunk.entries = [...entries];
    for (const entry of entries) this.#chunkOf.set(this.#options.key(entry), chunk);
    if (chunk.scope) return this.#draw(chunk);
    chunk.height *= entries.length / before;
    chunk.el.style.height = `${chunk.height}px`;
  }

  #draw(chunk: Chunk<Entry>): void {
    const { key, draw: card, near, scope } = this.#options;
    draw(chunk.el, html`${repeat(chunk.entries, key, card)}`);
    if (near) {
      chunk.scope?.close();
      chunk.scope = scope.child();
      near(chunk.entries, chunk.el, chunk.scope);
    } else chunk.scope ??= scope.child();
  }
}
