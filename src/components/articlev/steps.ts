/**
 * What stood in an article before, step by step, for Ctrl+Z. The browser's own undo knows nothing of parts that were
 * split, joined or moved, and takes whole paragraphs with it.
 */
import type { ArticleBlock } from "../../payloads/article-document";

/** Where somebody writes: the place of the part, and how many letters of it stand before. */
export interface Caret {
  readonly place: number;
  readonly letters: number;
}

/** A key or a press, and where the caret was before. All that follows from it, however late, is one step. */
export interface Act {
  readonly caret: Caret | undefined;
}

export interface Standing {
  readonly blocks: readonly ArticleBlock[];
  readonly caret: Caret | undefined;
}

/** Milliseconds. What is typed in one part without such a pause goes in one step. */
const PAUSE = 1000;
const MOST = 200;

export class Steps {
  #present: readonly ArticleBlock[];
  readonly #past: Standing[] = [];
  readonly #future: Standing[] = [];
  #act: Act | undefined;
  /** In which part somebody typed last, and when. */
  #typing: { readonly place: number; readonly time: number } | undefined;

  constructor(blocks: readonly ArticleBlock[]) {
    this.#present = blocks;
  }

  get present(): readonly ArticleBlock[] {
    return this.#present;
  }

  note(blocks: readonly ArticleBlock[], act: Act | undefined, time = Date.now()): void {
    const { start, end } = difference(this.#present, blocks);
    const isInPlace = blocks.length === this.#present.length;
    if (isInPlace && start === end) return;
    const place = isInPlace && end - start === 1 ? start : undefined;
    const typing = this.#typing;
    if (act !== this.#act) {
      const goesOn = typing !== undefined && typing.place === place && time - typing.time < PAUSE;
      if (!goesOn) this.#past.push({ blocks: this.#present, caret: act?.caret });
      if (this.#past.length > MOST) this.#past.shift();
      this.#future.length = 0;
    }
    this.#act = act;
    this.#typing = place === undefined ? undefined : { place, time };
    this.#present = blocks;
  }

  back(caret: Caret | undefined): Standing | undefined {
    return this.#go(this.#past, this.#future, caret);
  }

  forth(caret: Caret | undefined): Standing | undefined {
    return this.#go(this.#future, this.#past, caret);
  }

  #go(from: Standing[], to: Standing[], caret: Caret | undefined): Standing | undefined {
    const next = from.pop();
    if (!next) return undefined;
    to.push({ blocks: this.#present, caret });
    this.#present = next.blocks;
    this.#typing = undefined;
    return next;
  }
}

/** Where `after` differs from `before`: from `start` up to `end`. What is the same at both ends is left out. */
export function difference<Item>(
  before: readonly Item[],
  after: readonly Item[],
): { readonly start: number; readonly end: number } {
  const shorter = Math.min(before.length, after.length);
  let start = 0;
  while (start < shorter && before[start] === after[start]) start += 1;
  let same = 0;
  while (same < shorter - start && before.at(-1 - same) === after.at(-1 - same)) same += 1;
  return { start, end: after.length - same };
}
