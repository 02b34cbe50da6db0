/**
 * Articles as they are being written, each letter at once. A long one takes too long for that: while somebody writes in one part of it, only that
 * part is written, beside the whole as it was before.
 */
import type { DeviceStorage } from "../../page/device-storage";
import { withPictures, type ArticleBlock } from "../../payloads/article-document";
import { parsed, record, text } from "../../payloads/reading";
import type { ArticleDraft } from "./article-draft";

export class ArticleNotes {
  readonly #storage: DeviceStorage;
  readonly #author: () => string;
  /** As each was written whole last. */
  readonly #whole = new Map<string, ArticleDraft>();

  constructor(storage: DeviceStorage, author: () => string) {
    this.#storage = storage;
    this.#author = author;
  }

  /** `lighten` gives pictures their names. False when the device has no room for it. */
  write(draft: ArticleDraft, lighten: (address: string) => string): boolean {
    const { id, time, content, cover } = draft;
    const whole = this.#whole.get(id);
    const place = whole && changedPart(whole, draft);
    const part = place === undefined ? undefined : content?.blocks?.[place];
    if (whole && part) {
      const { blocks } = withPictures({ blocks: [part] }, lighten);
      return this.#storage.setItem(this.#lastOf(id), JSON.stringify({ since: whole.time, time, place, blocks }));
    }
    const light = { ...draft, cover: lighten(cover), content: content && withPictures(content, lighten) };
    const isWritten = this.#storage.setItem(this.#noteOf(id), JSON.stringify(light));
    if (isWritten) {
      this.#whole.set(id, draft);
      this.#storage.removeItem(this.#lastOf(id));
    }
    return isWritten;
  }

  /** Unreadable as it may be. */
  read(id: string): string {
    return this.#storage.getItem(this.#noteOf(id)) ?? "";
  }

  get ids(): readonly string[] {
    const start = this.#noteOf("");
    return this.#storage
      .keys()
      .flatMap((key) => (key.startsWith(start) && !key.endsWith(LAST) ? key.slice(start.length) : []));
  }

  /** With what was written in one of its parts since. */
  completed(draft: ArticleDraft): ArticleDraft {
    const { since, time, place, blocks } = record(parsed(this.#storage.getItem(this.#lastOf(draft.id)) ?? ""));
    const [part] = Array.isArray(blocks) ? (blocks as readonly ArticleBlock[]) : [];
    const before = draft.time ?? "";
    // The part fits a draft as new as the last whole note and older than the part: in between nothing else has changed
    if (!part || before < text(since) || before >= text(time) || !draft.content?.blocks) return draft;
    const content = { ...draft.content, blocks: draft.content.blocks.toSpliced(Number(place), 1, part) };
    return { ...draft, content, time: text(time) };
  }

  /** The next note is written whole: somebody else may have written since, or not all of it could be kept. */
  begin(id: string): void {
    this.#whole.delete(id);
  }

  /** The list has all of the draft now, so its notes go. */
  moved(draft: ArticleDraft): void {
    this.remove(draft.id);
    this.#whole.set(draft.id, draft);
  }

  remove(id: string): void {
    this.#whole.delete(id);
    for (const key of [this.#noteOf(id), this.#lastOf(id)]) this.#storage.removeItem(key);
  }

  #noteOf(id: string): string {
    return this.#author() + noteOf(id);
  }

  #lastOf(id: string): string {
    return this.#noteOf(id) + LAST;
  }
}

const LAST = " last";

function noteOf(id: string): string {
  return `article ${id}`;
}

/** The place of the only part that is another one. Nothing when anything else is. */
function changedPart(before: ArticleDraft, after: ArticleDraft): number | undefined {
  const isSame = (Object.keys(after) as (keyof ArticleDraft)[]).every(
    (key) => key === "time" || key === "content" || after[key] === before[key],
  );
  const [old = [], blocks = []] = [before.content?.blocks, after.content?.blocks];
  if (!isSame || old.length !== blocks.length) return undefined;
  const places = blocks.flatMap((block, place) => (block === old[place] ? [] : place));
  return places.length === 1 ? places[0] : undefined;
}
