/** Decides which posts of a slideshow are put up next, and when the wall is so full that it begins anew. */

export interface Slide {
  readonly txid: string;
  /** A date and time. */
  readonly dt: string;
}

const BATCH = 20;
const FULL = 250;
/** A full wall is cleared only for more new posts than this. */
const ENOUGH = 3;

export class Wall {
  #known: readonly string[] = [];
  #shown: ReadonlySet<string> = new Set();
  /** What hung before the last posts were chosen. */
  #before = this.#shown;

  know(slides: readonly Slide[]): void {
    const byDate = slides.toSorted((one, other) => Date.parse(one.dt) - Date.parse(other.dt));
    this.#known = [...new Set(byDate.map(({ txid }) => txid))];
  }

  /** The newest posts that don't hang yet; `isAnew` takes all others away. */
  next(): { readonly ids: readonly string[]; readonly isAnew: boolean } {
    const ids = this.#known.filter((txid) => !this.#shown.has(txid)).slice(-BATCH);
    const isAnew = this.#shown.size > FULL && ids.length > ENOUGH;
    this.#before = this.#shown;
    this.#shown = new Set([...(isAnew ? [] : this.#shown), ...ids]);
    return { ids, isAnew };
  }

  /** The last posts couldn't be put up: all others still hang. */
  takeBack(): void {
    this.#shown = this.#before;
  }
}
