/** Stars and thumbs by what they were given to: posts, comments, mini-apps. */
export class Scores {
  readonly #given = new Map<string, Map<string, number>>();

  give(target: string, address: string, value: number): void {
    const scores = this.#given.get(target);
    if (scores) scores.set(address, value);
    else this.#given.set(target, new Map([[address, value]]));
  }

  /** Values by the address that gave them. */
  of(target: string): ReadonlyMap<string, number> {
    return this.#given.get(target) ?? NOTHING;
  }

  sum(target: string): number {
    let sum = 0;
    for (const value of this.of(target).values()) sum += value;
    return sum;
  }
}

const NOTHING: ReadonlyMap<string, number> = new Map();
