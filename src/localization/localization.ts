/**
 * The language of the interface: chooses it at start, answers every text through `e`, and changes it when a person asks.
 * Everybody who shows words has `e`.
 */
import { Shared } from "../base/async";
import { languageTag } from "../base/languages";
import { parameters } from "../base/parameters";
import { markup, type SafeHtml } from "../base/safe-html";
import { waitPromise } from "../base/wait";
import { catalogues, type Catalogues } from "./catalogues";
import { available, isLanguage, languageFor, type Language, type LanguageKey } from "./choice";
import english from "./en";
import { LanguageTexts, type Piece } from "./pieces";
import type { CatalogueText, Translate } from "./texts";

/** Everything else that has to follow when a person chooses another language. */
export interface LanguageHost {
  /** Takes a parameter out of the page's address. */
  removeParameters(name: string): void;
  /** Tells the mini-apps. */
  emit(event: "locale", key: LanguageKey): void;
  /** Draws the current page anew. */
  reload(): Promise<void>;
  /** Empties the platform's small caches, whose records hold texts. */
  clearlocal(): void;
  /** Tells the chat. */
  changeLocalization(): void;
}

/** Nobody waits longer for a language; English stands in until it comes. */
const PATIENCE = 5000;

export class Localization {
  readonly available = available;
  readonly #storage: Pick<Storage, "getItem" | "setItem">;
  readonly #host: LanguageHost;
  readonly #english: LanguageTexts;
  readonly #others = new Map<LanguageKey, LanguageTexts>();
  /** What the page has asked for so far. Every language that is chosen has to bring as much. */
  readonly #wanted = new Set<Piece>(["start"]);
  readonly #asked = new Map<Piece, Promise<void>>();
  readonly #completing = new Shared<void>();
  #key = languageFor(undefined);

  /** `name` is the product's name as people see it. */
  constructor(
    name: string,
    storage: Pick<Storage, "getItem" | "setItem">,
    host: LanguageHost,
    sources: Catalogues = catalogues,
  ) {
    this.#storage = storage;
    this.#host = host;
    this.#english = new LanguageTexts(async () => english, name);
    this.#english.add("start", english.start);
    for (const { key } of Object.values(available)) {
      const load = sources[key];
      if (load) this.#others.set(key, new LanguageTexts(load, name));
    }
  }

  /** The present language. */
  get key(): LanguageKey {
    return this.#key;
  }

  /**
   * The language tag for all that the browser writes: dates, numbers. English has the day before the month, as in all
   * that we write ourselves.
   */
  get tag(): string {
    return this.#key === "en" ? "en-GB" : languageTag(this.#key);
  }

  readonly e: Translate = (key, ...value) => this.lookup(key, ...value) as never;

  /** For keys that are put together at run time, such as those of error codes. Unknown ones come back as they are. */
  lookup(key: string, value?: unknown): CatalogueText {
    const entry = this.#others.get(this.#key)?.find(key) || this.#english.find(key) || this.#foreign(key);
    const text = typeof entry === "function" ? (entry as (value: unknown) => CatalogueText)(value) : entry;
    return (text as CatalogueText | undefined) || key;
  }

  /**
   * The text in any language that has been loaded. Whoever changes the language without a connection still reads words,
   * those of the language before.
   */
  #foreign(key: string): unknown {
    for (const texts of this.#others.values()) {
      const text = texts.find(key);
      if (text) return text;
    }
    return undefined;
  }

  /**
   * Fetches more texts, once, in the present language, and in English where that has none. Fails when neither come; whoever asks again
   * tries again.
   */
  more(piece: Piece): Promise<void> {
    const asked = this.#asked.get(piece);
    if (asked) return asked;
    this.#wanted.add(piece);
    // The long pages also use what all others do
    const others = piece === "pages" ? this.more("interface") : undefined;
    const coming = Promise.all([others, this.import()])
      .then(() => this.#standIn([piece]))
      .catch((error: unknown) => {
        this.#asked.delete(piece);
        throw error;
      });
    this.#asked.set(piece, coming);
    return coming;
  }

  /**
   * Asks once more for texts that were late or got lost, while English ones stand in. Nobody waits for it: what is
   * drawn once they are there has them.
   */
  complete(): void {
    if (this.#isMissing(this.#key)) void this.#completing.run(this.#key, () => this.import());
  }

  /** English texts for what the present language can't say. */
  async #standIn(pieces: readonly Piece[]): Promise<void> {
    const own = this.#textsOf(this.#key);
    await Promise.all(pieces.filter((piece) => !own.covers(piece)).map((piece) => this.#english.fetch(piece)));
  }

  #textsOf(key: LanguageKey): LanguageTexts {
    return this.#others.get(key) ?? this.#english;
  }

  /** Takes the language that the address asks for, else the last choice, else the browser's. Settles when its texts are there. */
  async init(): Promise<void> {
    const query = parameters();
    const asked = typeof query === "string" ? undefined : query["loc"];
    this.#choose(languageFor(asked || this.#storage.getItem("loc")));
    await this.import();
  }

  /**
   * Loads as much of a language as the page has asked for. This always settles: what does not come stays English, and whoever asks
   * again tries again.
   */
  async import(key = this.#key): Promise<void> {
    if (!this.#isMissing(key)) return;
    const wanted = [...this.#wanted];
    const pieces = wanted.map((piece) =>
      this.#textsOf(key)
        .fetch(piece)
        .then(() => this.setlang()),
    );
    await Promise.race([Promise.allSettled(pieces), waitPromise(PATIENCE)]);
    await this.#standIn(wanted).catch(() => {});
  }

  /** Changes the language and draws the page anew in it. Keys that name no language change nothing. */
  async set(key: string): Promise<void> {
    if (!isLanguage(key)) return;
    if (key === this.#key) {
      if (!this.#isMissing(key)) return;
      await this.import();
      if (this.#isMissing(key)) return;
    }
    // A language in the address would win over this choice at the next start
    this.#host.removeParameters("loc");
    this.#choose(key);
    this.#host.emit("locale", key);
    await this.import();
    // Somebody who has changed their mind meanwhile gets the later choice alone
    if (this.#key !== key) return;
    const reloaded = this.#host.reload();
    this.#host.clearlocal();
    this.#host.changeLocalization();
    await reloaded;
  }

  /** Changes the language and leaves what is on the page as it is. */
  async lightSet(key: string): Promise<void> {
    if (!isLanguage(key) || key === this.#key) return;
    this.#choose(key);
    await this.import();
  }

  /** Tells screen readers how to speak. While a language's texts are missing the page is an English one. */
  setlang(): void {
    document.documentElement.lang = languageTag(this.#others.get(this.#key)?.has("start") ? this.#key : "en");
  }

  locSave(): void {
    this.#storage.setItem("loc", this.#key);
  }

  current(): Language {
    return available[this.#key];
  }

  findByName(name: string): Language | undefined {
    return Object.values(available).find((language) => language.name === name);
  }

  availableMap<Field extends keyof Language>(field: Field): Language[Field][] {
    return Object.values(available).map((language) => language[field]);
  }

  /** A link to the present page in each language. */
  locLinks(): SafeHtml {
    return Object.values(available).reduce(
      (links, { key, name }) => markup`${links}<a elementsid="?loc=${key}" href="?loc=${key}">${name}</a>`,
      markup``,
    );
  }

  #choose(key: LanguageKey): void {
    this.#key = key;
    this.setlang();
    this.locSave();
  }

  #isMissing(key: LanguageKey): boolean {
    return [...this.#wanted].some((piece) => !this.#textsOf(key).has(piece));
  }
}
