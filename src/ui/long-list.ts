/**
 * A list as long as it likes. Its entries stand in chunks: only those near the part that is seen have their elements,
 * all others are empty and as tall as they were. Far away even whole rows of chunks are one empty element. Whoever
 * scrolls or comes back finds each entry where it was; entries that hold something keep their elements until it has
 * ended. Feeds of all kinds are drawn with it.
 */
import { type Card, Chunk, division, type EntryOptions, type Section } from "./list-chunk";

export type { Card } from "./list-chunk";

export interface LongListOptions<Entry> extends EntryOptions<Entry> {
  readonly el: HTMLElement;
  /**
   * Loads what entries can't be drawn without; nothing when all is there. Until then their place stays empty. `isWhole`: also what makes them as
   * tall as they were, for whoever comes back to a place among them.
   */
  prepare?(entries: readonly Entry[], isWhole?: boolean): Promise<unknown> | undefined;
  /** So many fill a screen. When the list begins they are drawn a frame before the others. */
  readonly screenful?: number;
  /** Pixels that an entry is about tall, until some have been seen. */
  readonly guess?: number;
  /** The part of the page that scrolls with the list, such as a window's content; else the page does. */
  readonly scroller?: Element | undefined;
  /** Keeps all elements, for lists that never get long. */
  readonly short?: boolean;
}

/** An entry and how far below the upper edge of the browser's window it begins, in pixels. */
export interface Place {
  readonly key: string;
  readonly top: number;
}

/** What a list needs to stand as it stood. */
export interface KeptList<Entry> {
  readonly sections: readonly KeptSection<Entry>[];
  readonly place: Place | undefined;
}

export interface KeptSection<Entry> {
  readonly height: number;
  readonly chunks: readonly { readonly entries: readonly Entry[]; readonly height: number }[];
}

/** Entries of a chunk: divides into rows of two and of three. Chunks of a section. */
const CHUNK = 6;
const SECTION = 12;
/** Screens above and below the one that is seen in which elements stand, and in which sections are open. */
const NEAR = "110%";
const OPEN = "400%";
const FIRST_GUESS = 400;
/** Whether the list itself has to keep the reader's place when something above changes. Most browsers do so. */
const mustHold = () => !CSS.supports("overflow-anchor", "auto");

export class LongList<Entry> {
  readonly #options: LongListOptions<Entry>;
  readonly #chunkWatch: IntersectionObserver | undefined;
  readonly #sectionWatch: IntersectionObserver | undefined;
  #sections: Section<Entry>[] = [];
  /** Chunks that are far away and keep their elements all the same. */
  readonly #held = new Set<Chunk<Entry>>();
  /** Height and number of entries that were measured. The height of others is guessed by them. */
  readonly #measured = { height: 0, entries: 0 };

  constructor(options: LongListOptions<Entry>) {
    this.#options = options;
    if (options.short) return;
    // With the document as its root the observer also works in frames of other sites
    const watch = (look: IntersectionObserverCallback, margin: string) => {
      const observer = new IntersectionObserver(look, {
        root: options.scroller ?? document,
        rootMargin: `${margin} 0px`,
      });
      options.scope.own(() => observer.disconnect());
      return observer;
    };
    this.#chunkWatch = watch((seen) => this.#lookAtChunks(seen), NEAR);
    this.#sectionWatch = watch((seen) => this.#lookAtSections(seen), OPEN);
  }

  get #chunks(): Chunk<Entry>[] {
    return this.#sections.flatMap(({ chunks }) => chunks);
  }

  /** Chunks that can have elements. */
  get #openChunks(): Chunk<Entry>[] {
    return this.#sections.flatMap(({ isOpen, chunks }) => (isOpen ? chunks : []));
  }

  get #cards(): readonly Card<Entry>[] {
    return this.#openChunks.flatMap(({ cards }) => cards);
  }

  get entries(): readonly Entry[] {
    return this.#chunks.flatMap(({ entries }) => entries);
  }

  get length(): number {
    return this.#chunks.reduce((sum, { entries }) => sum + entries.length, 0);
  }

  has(key: string): boolean {
    return this.#chunkOf(key) !== undefined;
  }

  /** Looks through all: a table of thousands would weigh more than the few questions do. */
  #chunkOf(key: string): Chunk<Entry> | undefined {
    return this.#chunks.find(({ entries }) => entries.some((entry) => this.#options.key(entry) === key));
  }

  /**
   * Begins anew with these. Entries that hold something keep their elements and their order; those that aren't among the new ones
   * stand behind them.
   */
  renew(entries: readonly Entry[]): void {
    const { key } = this.#options;
    const held = this.#chunks.map((chunk) => ({ chunk, kept: chunk.held })).filter(({ kept }) => kept.length > 0);
    this.#clear(new Set(held.map(({ chunk }) => chunk)));
    const waiting = held.flatMap(({ kept }) => kept);
    const keys = new Set(waiting.map(key));
    const known = new Set(entries.map(key));
    const order = [...entries, ...waiting.filter((entry) => !known.has(key(entry)))].map((entry) =>
      keys.has(key(entry)) ? (waiting.shift() ?? entry) : entry,
    );
    let start = 0;
    for (const { chunk, kept } of held) {
      // The kept entries stand alone first. So none that is drawn beside them can move their elements
      chunk.keepOnly(kept);
      const end = order.findLastIndex((entry) => kept.includes(entry)) + 1;
      this.#change(chunk, order.slice(start, end));
      start = end;
    }
    this.append(order.slice(start));
  }

  #clear(kept: ReadonlySet<Chunk<Entry>> = new Set()): void {
    for (const section of this.#sections) {
      const gone = section.chunks.filter((chunk) => !kept.has(chunk));
      for (const chunk of gone) {
        chunk.end();
        this.#held.delete(chunk);
        this.#chunkWatch?.unobserve(chunk.el);
        chunk.el.remove();
      }
      section.chunks = section.chunks.filter((chunk) => kept.has(chunk));
      if (section.chunks.length > 0) continue;
      this.#sectionWatch?.unobserve(section.el);
      section.el.remove();
    }
    this.#sections = this.#sections.filter(({ chunks }) => chunks.length > 0);
  }

  append(entries: readonly Entry[]): void {
    let left = this.#unknown(entries);
    const last = this.#sections.at(-1)?.chunks.at(-1);
    if (last && last.entries.length < CHUNK && left.length > 0) {
      const more = left.slice(0, CHUNK - last.entries.length);
      left = left.slice(more.length);
      this.#change(last, [...last.entries, ...more]);
    }
    for (let start = 0; start < left.length; start += CHUNK) this.#add(left.slice(start, start + CHUNK));
    // The first entries are shown now, not only when the observer has found them near
    const first = last ? undefined : this.#sections[0]?.chunks[0];
    if (first) this.#show(first, this.#chunkWatch && this.#options.screenful);
  }

  /** Those that the list doesn't have yet, each once. An entry with the key `leaving` doesn't count as there. */
  #unknown(entries: readonly Entry[], leaving?: string): Entry[] {
    const { key } = this.#options;
    const unknown = new Map(entries.toReversed().map((entry) => [key(entry), entry]));
    for (const standing of this.entries.map(key)) if (standing !== leaving) unknown.delete(standing);
    return entries.filter((entry) => unknown.get(key(entry)) === entry);
  }

  /** Adds an entry behind the one with the key `after`; without a key at the beginning. */
  insert(entry: Entry, after?: string): void {
    if (this.has(this.#options.key(entry))) return;
    const chunk = after === undefined ? this.#sections[0]?.chunks[0] : this.#chunkOf(after);
    if (!chunk) return this.append([entry]);
    const index = chunk.entries.findIndex((other) => this.#options.key(other) === after);
    this.#change(chunk, chunk.entries.toSpliced(index + 1, 0, entry));
  }

  /**
   * Adds many at once behind the entry with the key `after`. They get chunks of their own, unless what follows that
   * entry holds something.
   */
  insertAll(entries: readonly Entry[], after: string): void {
    const chunk = this.#chunkOf(after);
    if (!chunk) return this.append(entries);
    const end = chunk.entries.findIndex((entry) => this.#options.key(entry) === after) + 1;
    const added = this.#unknown(entries);
    const following = chunk.entries.slice(end);
    const isHere = chunk.held.some((entry) => following.includes(entry)) || hasFocus(chunk, following);
    if (added.length <= CHUNK || isHere) return this.#change(chunk, chunk.entries.toSpliced(end, 0, ...added));
    this.#change(chunk, chunk.entries.slice(0, end));
    const moved = [...added, ...following];
    let last = chunk;
    for (let start = 0; start < moved.length; start += CHUNK) {
      const part = moved.slice(start, start + CHUNK);
      const next = this.#addChunk(chunk.section, part, this.#guess(part), last);
      this.#stand(next, last);
      // The first entries are shown now, not only when the observer has found them near
      if (chunk.isNear && start < 2 * CHUNK) this.#show(next);
      last = next;
    }
  }

  /** Puts others in the place of an entry. */
  replace(key: string, entries: readonly Entry[]): void {
    const chunk = this.#chunkOf(key);
    if (!chunk) return;
    const index = chunk.entries.findIndex((entry) => this.#options.key(entry) === key);
    this.#change(chunk, chunk.entries.toSpliced(index, 1, ...this.#unknown(entries, key)));
  }

  remove(keys: Iterable<string>): void {
    const leaving = new Set(keys);
    if (leaving.size === 0) return;
    for (const chunk of this.#chunks) {
      const staying = chunk.entries.filter((entry) => !leaving.has(this.#options.key(entry)));
      if (staying.length < chunk.entries.length) this.#change(chunk, staying);
    }
  }

  /** Draws entries anew whose content has changed; those far away get it when they come near. */
  redraw(keys?: Iterable<string>): void {
    const changed = keys && new Set(keys);
    for (const chunk of this.#openChunks) {
      if (changed && !chunk.entries.some((entry) => changed.has(this.#options.key(entry)))) continue;
      chunk.isDue = true;
      if (chunk.isNear) this.#show(chunk);
    }
  }

  elementOf(key: string): Element | undefined {
    return this.#cards.find(({ entry }) => this.#options.key(entry) === key)?.el;
  }

  /** The entry in whose element this one stands. */
  entryAt(el: Element): Entry | undefined {
    return this.#cards.find((card) => card.el.contains(el))?.entry;
  }

  /** The first entry that isn't above the line, which is where the reader's eyes begin. */
  place(line = 0): Place | undefined {
    for (const { stands, el, cards } of this.#openChunks) {
      if (!stands || el.getBoundingClientRect().bottom <= line) continue;
      for (const { entry, el: card } of cards) {
        const { top, bottom } = card.getBoundingClientRect();
        if (bottom > line) return { key: this.#options.key(entry), top };
      }
    }
    return undefined;
  }

  /** Scrolls the page until the entry is there again; false when the list doesn't have it. */
  goTo({ key, top }: Place): boolean {
    const chunk = this.#chunkOf(key);
    if (!chunk) return false;
    // In a busy browser the observer may not have told yet what was near before. Told later, that would empty the chunks
    // that are shown now, and the browser would lose the reader's place
    if (this.#chunkWatch) this.#lookAtChunks(this.#chunkWatch.takeRecords());
    for (const near of this.#seenFrom(chunk)) this.#show(near);
    const now = this.elementOf(key)?.getBoundingClientRect().top ?? top;
    this.#scroll(now - top);
    return true;
  }

  keep(line?: number): KeptList<Entry> {
    const heightOf = (el: HTMLElement) => el.getBoundingClientRect().height;
    const place = this.place(line);
    return {
      place: place && { ...place, top: place.top - this.#top },
      sections: this.#sections.map((section) => ({
        height: section.isOpen ? heightOf(section.el) : section.height,
        chunks: section.chunks.map(({ entries, height, stands, el }) => ({
          entries,
          height: stands ? heightOf(el) : height,
        })),
      })),
    };
  }

  /**
   * The list stands as it was kept, with the reader at their place. That takes no time when all that they see is there.
   */
  async restore({ sections, place }: KeptList<Entry>): Promise<void> {
    this.#clear();
    for (const { height, chunks } of sections) {
      const section = this.#addSection(height);
      for (const chunk of chunks) this.#addChunk(section, chunk.entries, chunk.height);
    }
    const seen = place && this.#chunkOf(place.key);
    const isWhole = seen !== undefined;
    const loading = this.#seenFrom(seen).flatMap(({ entries }) => this.#options.prepare?.(entries, isWhole) ?? []);
    if (loading.length > 0) await Promise.all(loading).catch(() => {});
    if (place) this.goTo({ ...place, top: place.top + this.#top });
  }

  /** Where the part begins that scrolls. A window may still be moving in. */
  get #top(): number {
    return this.#options.scroller?.getBoundingClientRect().top ?? 0;
  }

  /**
   * The chunks that somebody sees who reads at the beginning of this one. The others are drawn when the observer finds
   * them near.
   */
  #seenFrom(chunk: Chunk<Entry> | undefined): readonly Chunk<Entry>[] {
    const chunks = this.#chunks;
    const index = chunk ? chunks.indexOf(chunk) : 0;
    return chunks.slice(index, index + 2);
  }

  #add(entries: readonly Entry[]): void {
    let section = this.#sections.at(-1);
    if (!section || section.chunks.length >= SECTION) section = this.#addSection();
    this.#open(section);
    this.#stand(this.#addChunk(section, entries, this.#guess(entries)));
  }

  /** Adds a section at the end. With a height it begins closed. */
  #addSection(height?: number): Section<Entry> {
    const el = division("feed-section");
    const section: Section<Entry> = {
      el,
      chunks: [],
      height: height ?? 0,
      isOpen: height === undefined,
      isNear: false,
    };
    if (height !== undefined) el.style.height = `${height}px`;
    this.#sections.push(section);
    this.#options.el.append(el);
    this.#sectionWatch?.observe(el);
    return section;
  }

  /** `before`: the chunk that it follows, if that isn't the last one. */
  #addChunk(
    section: Section<Entry>,
    entries: readonly Entry[],
    height: number,
    before = section.chunks.at(-1),
  ): Chunk<Entry> {
    const chunk = new Chunk(section, entries, height, this.#options);
    section.chunks.splice(before ? section.chunks.indexOf(before) + 1 : 0, 0, chunk);
    return chunk;
  }

  /** Takes its place in its section. */
  #stand(chunk: Chunk<Entry>, before?: Chunk<Entry>): void {
    if (!this.#options.short) chunk.el.style.height = `${chunk.height}px`;
    if (before) before.el.after(chunk.el);
    else chunk.section.el.append(chunk.el);
    if (this.#chunkWatch) this.#chunkWatch.observe(chunk.el);
    else {
      chunk.isNear = true;
      this.#show(chunk);
    }
  }

  #open(section: Section<Entry>): void {
    if (section.isOpen) return;
    section.isOpen = true;
    section.el.style.height = "";
    for (const chunk of section.chunks) this.#stand(chunk);
  }

  #guess(entries: readonly Entry[]): number {
    const { height, entries: count } = this.#measured;
    return entries.length * (count > 0 ? height / count : (this.#options.guess ?? FIRST_GUESS));
  }

  #lookAtSections(seen: readonly IntersectionObserverEntry[]): void {
    for (const { target, isIntersecting, boundingClientRect } of seen) {
      const section = this.#sections.find(({ el }) => el === target);
      if (!section) continue;
      section.isNear = isIntersecting;
      if (isIntersecting) this.#open(section);
      else this.#close(section, boundingClientRect.height);
    }
  }

  #close(section: Section<Entry>, height: number): void {
    if (!section.isOpen || section.chunks.some(({ stands }) => stands)) return;
    section.isOpen = false;
    section.height = height;
    for (const { el } of section.chunks) this.#chunkWatch?.unobserve(el);
    section.el.style.height = `${height}px`;
    section.el.replaceChildren();
  }

  #lookAtChunks(seen: readonly IntersectionObserverEntry[]): void {
    const chunks = this.#chunks;
    for (const { target, isIntersecting, boundingClientRect } of seen) {
      const chunk = chunks.find(({ el }) => el === target);
      if (!chunk) continue;
      chunk.isNear = isIntersecting;
      if (isIntersecting) this.#show(chunk);
      else if (isHeld(chunk)) this.#held.add(chunk);
      else if (chunk.stands) this.#hide(chunk, boundingClientRect.height);
    }
    this.#lookAtHeld();
  }

  /** Empties far chunks whose entries hold nothing any more. The observer tells only of places, not of that. */
  #lookAtHeld(): void {
    for (const chunk of this.#held) {
      if (!chunk.isNear && isHeld(chunk)) continue;
      this.#held.delete(chunk);
      if (chunk.isNear || !chunk.stands) continue;
      this.#hide(chunk, chunk.el.getBoundingClientRect().height);
      const { section } = chunk;
      if (!section.isNear) this.#close(section, section.el.getBoundingClientRect().height);
    }
  }

  /** Draws a chunk all at once: each frame in which something changes has its price, so a chunk in parts costs more. */
  #show(chunk: Chunk<Entry>, count?: number): void {
    if (chunk.stands && !chunk.isDue) return;
    this.#open(chunk.section);
    const loading = this.#options.prepare?.(chunk.entries);
    if (loading) {
      const again = () => {
        if (!this.#options.scope.closed && chunk.isNear) this.#show(chunk, count);
      };
      // After a failure it is tried again when the entries are drawn anew or come near again
      return void loading.then(again, () => {});
    }
    const before = mustHold() && this.#beginsAbove() ? this.place() : undefined;
    chunk.draw(count);
    chunk.el.style.height = chunk.el.style.minHeight = "";
    if (before) {
      const moved = (this.elementOf(before.key)?.getBoundingClientRect().top ?? before.top) - before.top;
      if (moved !== 0) this.#scroll(moved);
    }
  }

  /**
   * Whether the list begins above the part that is seen. Only then the reader's place is in the list. Otherwise new
   * entries at its beginning may push the others down, as people want to see them.
   */
  #beginsAbove(): boolean {
    const { el, scroller } = this.#options;
    return el.getBoundingClientRect().top < (scroller?.getBoundingClientRect().top ?? 0);
  }

  #scroll(top: number): void {
    (this.#options.scroller ?? window).scrollBy({ top, behavior: "instant" });
  }

  #hide(chunk: Chunk<Entry>, height: number): void {
    this.#measured.height += height;
    this.#measured.entries += chunk.entries.length;
    chunk.empty(height);
  }

  #change(chunk: Chunk<Entry>, entries: readonly Entry[]): void {
    const before = chunk.entries.length || 1;
    chunk.entries = [...entries];
    if (chunk.stands) {
      chunk.isDue = true;
      if (chunk.isNear) this.#show(chunk);
      return;
    }
    this.#open(chunk.section);
    chunk.height *= entries.length / before;
    chunk.el.style.height = `${chunk.height}px`;
  }
}

/** The keyboard is in one of these entries. */
function hasFocus<Entry>({ cards }: Chunk<Entry>, entries: readonly Entry[]): boolean {
  return cards.some(({ entry, el }) => entries.includes(entry) && el.contains(document.activeElement));
}

/**
 * Whether somebody would lose something with the chunk's elements: words, what plays, or their place when they go on
 * with the keyboard.
 */
function isHeld(chunk: Chunk<unknown>): boolean {
  return chunk.stands && (chunk.el.contains(document.activeElement) || chunk.held.length > 0);
}
