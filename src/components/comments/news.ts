/** What others say while somebody reads. It waits as long as it would move the line that is being read, or come between written words. */
import type { pComment } from "../../payloads/shown-comment";
import type { Levels } from "./levels";
import type { CommentsOptions } from "./options";
import type { Writing } from "./writing";

export interface NewsHost {
  readonly levels: Levels;
  writing(): Writing | undefined;
  readonly options: Partial<CommentsOptions>;
  /** Only the last comment is shown. */
  isFolded(): boolean;
  /** The whole conversation. */
  el(): Element | undefined;
  elementOf(key: string): Element | undefined;
}

export class News {
  readonly #host: NewsHost;
  #waiting: readonly pComment[] = [];

  constructor(host: NewsHost) {
    this.#host = host;
  }

  get count(): number {
    return this.#waiting.length;
  }

  add(comment: pComment): void {
    this.#waiting = [...this.#waiting, comment];
  }

  clear(): void {
    this.#waiting = [];
  }

  /** Takes in what moves nothing. Answers whether there was any. */
  settle(): boolean {
    const before = this.#waiting.length;
    this.#waiting = this.#waiting.filter((comment) => !this.#isElsewhere(comment));
    if (!this.#host.writing()?.isBusy) this.#waiting = this.#waiting.filter((comment) => !this.#takeIn(comment));
    return this.#waiting.length !== before;
  }

  /** The reader wants to see all of it. Answers the first. */
  takeAll(): pComment | undefined {
    const [first] = this.#waiting;
    for (const comment of this.#waiting) if (!this.#isElsewhere(comment)) this.#put(comment);
    this.#waiting = [];
    return first;
  }

  #put(comment: pComment): string {
    return this.#host.levels.add(comment, !comment.parentid && this.#host.options.fromtop === true);
  }

  /** Its thread was closed meanwhile, or loaded again: whoever opens it finds the comment there. */
  #isElsewhere({ id, parentid }: pComment): boolean {
    const { levels } = this.#host;
    return !levels.isOpen(parentid) || levels.has(parentid, levels.keyOf(id));
  }

  #takeIn(comment: pComment): boolean {
    const { levels, writing, isFolded, el, elementOf } = this.#host;
    if (isFolded() && !comment.parentid) {
      const all = el();
      if (all && isInView(all)) return false;
      levels.replace([comment]);
      return true;
    }
    const key = this.#put(comment);
    const entries = levels.entries(writing()?.answering);
    const next = entries[entries.findIndex((entry) => entry.key === key) + 1];
    const following = next && elementOf(next.key);
    // What begins above the visible part is held in its place by the browser
    if (!following || !isInView(following) || following.getBoundingClientRect().top < 0) return true;
    levels.remove(key);
    return false;
  }
}

function isInView(el: Element): boolean {
  const { top, bottom } = el.getBoundingClientRect();
  return bottom > 0 && top < innerHeight;
}
