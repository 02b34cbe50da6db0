/**
 * The library that finds links knows every ending of a domain letter by letter, in thousands of objects. This folds them into a few tables of
 * a twentieth of their weight; what counts as a link stays the same. Every page that shows texts of people has them.
 */
import type { ScannerInit, State } from "linkifyjs";

type Step = State<string>;

interface Tree {
  /** One for each step. Steps that go on from one stand behind it. */
  readonly letters: string;
  /** Where what goes on from a step ends. */
  readonly ends: Uint16Array;
  /** Places in `rests`. */
  readonly kinds: Uint8Array;
  /** Steps without letters of their own: what a text is so far, and where it goes with any other letter. */
  readonly rests: readonly Step[];
}

/** A step of the scanner, as long as it stands there. */
class Letter {
  readonly #tree: Tree;
  readonly #place: number;
  readonly #rest: Step;
  readonly t: Step["t"];

  constructor(tree: Tree, place: number) {
    this.#tree = tree;
    this.#place = place;
    this.#rest = tree.rests[tree.kinds[place] ?? 0] as Step;
    this.t = this.#rest.t;
  }

  accepts(): boolean {
    return this.#rest.accepts();
  }

  go(letter: string): Step | null {
    const { letters, ends } = this.#tree;
    const end = ends[this.#place] ?? 0;
    for (let next = this.#place + 1; next < end; next = ends[next] ?? end)
      if (letters[next] === letter) return new Letter(this.#tree, next) as unknown as Step;
    return this.#rest.go(letter);
  }
}

/** To be registered with the library before its first use. */
export function foldEndings({ scanner: { start } }: { readonly scanner: ScannerInit }): void {
  const letters: string[] = [];
  const ends: number[] = [];
  const kinds: number[] = [];
  const rests: Step[] = [];
  const fold = (letter: string, step: Step): number => {
    const place = letters.push(letter) - 1;
    const following = Object.entries(step.j);
    let kind = rests.findIndex((rest) => isAlike(rest, step));
    if (kind === -1) kind = rests.push(Object.assign(step, { j: {} })) - 1;
    kinds[place] = kind;
    for (const [next, child] of following) fold(next, child);
    ends[place] = letters.length;
    return place;
  };
  const first = Object.entries(start.j).filter(([letter]) => /\p{L}/u.test(letter));
  const places = first.map(([letter, step]) => [letter, fold(letter, step)] as const);
  const tree = { letters: letters.join(""), ends: Uint16Array.from(ends), kinds: Uint8Array.from(kinds), rests };
  for (const [letter, place] of places) start.j[letter] = new Letter(tree, place) as unknown as Step;
}

/** They differ in their letters at most. */
function isAlike(one: Step, other: Step): boolean {
  const isSame = one.t === other.t && one.jd === other.jd && one.jr.length === other.jr.length;
  return isSame && one.jr.every((way, index) => way === other.jr[index]);
}
