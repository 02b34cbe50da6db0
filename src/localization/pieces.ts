/**
 * The texts of one language, which come in pieces: "start" with the page, "interface" for what opens after the first screen, "pages"
 * for long pages. Each piece is a folder with a file for each family of texts.
 */
import type { Catalogue } from "./texts";

/** What a family's file exports as `texts`. It is called with the product's display name. */
export type Family = (name: string) => Catalogue;
/** All families of a folder, by file. */
export type Families = Readonly<Record<string, Family>>;

/** What a language's `index.ts` gives. Pieces that nobody has translated yet are missing. */
export interface Pieces {
  readonly start: Families;
  readonly interface?: () => Promise<{ readonly default: Families }>;
  readonly pages?: () => Promise<{ readonly default: Families }>;
}
export type Piece = keyof Pieces;

/**
 * Families that are needed first: those of the home screen, "write" for members alone, and behind it those for the page
 * of an author who is pressed there.
 */
const USUAL = "feed accounts comments write authors relations people common subscriptions collections".split(" ");

export class LanguageTexts {
  readonly #load: () => Promise<Pieces>;
  readonly #name: string;
  readonly #texts = new Map<string, unknown>();
  /** Families whose texts nobody has looked up yet. Most visits never need most of them. */
  readonly #unread: Family[] = [];
  readonly #here = new Set<Piece>();
  /** Pieces that need no English ones beside them. */
  readonly #whole = new Set<Piece>();

  constructor(load: () => Promise<Pieces>, name: string) {
    this.#load = load;
    this.#name = name;
  }

  find(key: string): unknown {
    while (!this.#texts.has(key)) {
      const family = this.#unread.shift();
      if (!family) break;
      for (const [name, text] of Object.entries(family(this.#name))) this.#texts.set(name, text);
    }
    return this.#texts.get(key);
  }

  has(piece: Piece): boolean {
    return this.#here.has(piece);
  }

  covers(piece: Piece): boolean {
    return this.#whole.has(piece);
  }

  add(piece: Piece, families?: Families): void {
    if (families) this.#whole.add(piece);
    const rank = ([file]: readonly [string, Family]) =>
      USUAL.findIndex((name) => file.endsWith(`/${name}.ts`)) + 1 || USUAL.length + 1;
    const files = Object.entries(families ?? {}).toSorted((one, other) => rank(one) - rank(other));
    this.#unread.push(...files.map(([, texts]) => texts));
    this.#here.add(piece);
  }

  /** Fails when the piece doesn't come; whoever asks again tries again. */
  async fetch(piece: Piece): Promise<void> {
    if (this.has(piece)) return;
    const language = await this.#load();
    this.add(piece, piece === "start" ? language.start : (await language[piece]?.())?.default);
  }
}
