/**
 * The list of pages through which the application's own back control returns. It is kept on the device, so that the phone
 * reopens where its owner left. Which page extends it and which starts it anew is a table, `BACK_MAP`.
 */
import { joinHref, splitHref } from "./href";

export interface BackEntry {
  /** Path with the few parameters that tell pages apart; pages are compared by it. */
  readonly href: string;
  /** The page as it was opened; going back opens this. */
  readonly full: string;
  readonly scroll: number;
}

const ROOT: BackEntry = { href: "index", full: "index", scroll: 0 };
const STORED = "backchain";
/** Addresses with the same path are different pages if one of these parameters differs. They are kept in this order. */
const TELLING = ["fx", "video", "audio", "r", "read", "id"] as const;

const FROM_INDEX = ["author", "authorn", "share", "userpage", "post", "application", "home"];
const FROM_AUTHOR = [...FROM_INDEX, "collection"];

/**
 * For each page those that lead back to it when they were opened from it. It is a map and no object because it is asked
 * for any path, which may be an account's name, such as "constructor".
 */
const BACK_MAP: ReadonlyMap<string, readonly string[]> = new Map([
  ["index", FROM_INDEX],
  ["author", FROM_AUTHOR],
  ["authorn", FROM_AUTHOR],
  ["userpage", [...FROM_INDEX, "authorization", "registration", "pkview"]],
  ["home", ["application"]],
  ["application", ["home"]],
]);

export class BackChain {
  #chain: readonly BackEntry[] = [ROOT];
  readonly #storage: Pick<Storage, "getItem" | "setItem">;
  readonly #isScreen: (path: string) => boolean;

  /** `isScreen` tells screens from account names, which are pages of `authorn`. */
  constructor(storage: Pick<Storage, "getItem" | "setItem">, isScreen: (path: string) => boolean) {
    this.#storage = storage;
    this.#isScreen = isScreen;
    this.#load();
  }

  get chain(): readonly BackEntry[] {
    return this.#chain;
  }

  /** Where the back control leads. */
  get(): BackEntry | undefined {
    return this.#chain[1];
  }

  /**
   * Notes that a page is being opened; `scroll` tells how far the page before it is scrolled. Answers an entry if the
   * page that opens takes over its scroll position, as after a step back.
   */
  add(href: string, scroll: () => number = () => 0, back = false): BackEntry | undefined {
    const { path, parameters } = splitHref(href);
    const short = shortOf(href);
    const entry: BackEntry = { href: short, full: joinHref(path, { ...parameters, back: "" }), scroll: 0 };
    if (back || parameters["back"] !== undefined) {
      const reached = this.#chain.findIndex((other) => other.href === short);
      this.#save(this.#chain.slice(Math.max(reached, 0)));
      return this.#chain[0];
    }
    const telling = TELLING.filter((name) => parameters[name]);
    if (path === "index" && telling.every((name) => name === "id")) {
      this.#save([ROOT]);
      return undefined;
    }
    const [top = ROOT, ...rest] = this.#chain;
    if (top.href === short) {
      this.#save([{ ...entry, scroll: top.scroll }, ...rest]);
      return undefined;
    }
    if (telling.length === 0 && !this.#extends(path, top)) {
      this.#save([ROOT]);
      return undefined;
    }
    return this.#push(
      entry,
      { ...top, scroll: scroll() },
      rest,
      Boolean(parameters["fx"]) && splitHref(top.href).path === path,
    );
  }

  #push(entry: BackEntry, top: BackEntry, rest: readonly BackEntry[], onlyFx: boolean): BackEntry | undefined {
    const found = rest.findIndex((other) => other.href === entry.href);
    const others = rest.filter((_, index) => index !== found);
    // Opening the page before this one counts as a step back. The same path with an `fx` replaces the entry on top
    if (found === 0 && others.length > 0) {
      this.#save([entry, ...others]);
      return rest[0];
    }
    if (found === -1 && onlyFx && rest.length > 0) {
      this.#save([entry, ...rest]);
      return top;
    }
    this.#save([entry, top, ...others]);
    return undefined;
  }

  /** Forgets all pages but the present one and the root. */
  clear(): void {
    const [top = ROOT] = this.#chain;
    this.#save(this.#chain.length > 1 ? [{ ...top, scroll: 0 }, ROOT] : [ROOT]);
  }

  clearAll(): void {
    this.#save([ROOT]);
  }

  #extends(path: string, top: BackEntry): boolean {
    const from = splitHref(top.href).path;
    const children = BACK_MAP.get(from) ?? (this.#isScreen(from) ? [] : FROM_AUTHOR);
    return children.includes(this.#isScreen(path) ? path : "authorn");
  }

  #load(): void {
    try {
      const stored: unknown = JSON.parse(this.#storage.getItem(STORED) ?? "[]");
      const entries = Array.isArray(stored) ? stored.flatMap(readEntry) : [];
      if (entries.length > 0) this.#chain = entries;
    } catch {
      // What is stored can't be read: the chain begins with the root alone
    }
  }

  #save(chain: readonly BackEntry[]): void {
    this.#chain = chain;
    try {
      this.#storage.setItem(STORED, JSON.stringify(chain));
    } catch {
      // Without room the chain lives as long as the page
    }
  }
}

/** What pages are compared by. */
export function shortOf(href: string): string {
  const { path, parameters } = splitHref(href);
  return joinHref(path, Object.fromEntries(TELLING.map((name) => [name, parameters[name] ?? ""])));
}

function readEntry(stored: unknown): BackEntry[] {
  if (typeof stored !== "object" || stored === null || !("href" in stored) || typeof stored.href !== "string")
    return [];
  const { href } = stored;
  const full = "full" in stored && typeof stored.full === "string" ? stored.full : href;
  const scroll = "scroll" in stored && typeof stored.scroll === "number" ? stored.scroll : 0;
  return [{ href, full, scroll }];
}
