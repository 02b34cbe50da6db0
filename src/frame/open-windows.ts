/** The windows over the page. Those opened with history are parameters of the address and live as long as it names them. */
import type { Scope } from "../base/scope";
import type { HistoryState, KeptWindow } from "./address-bar";
import { changeHref, splitHref, type Parameters } from "./href";
import type { OpeningRecord } from "./load-record";
import type { ScreenModule } from "./module";

export interface OpenWindow {
  readonly module: ScreenModule;
  readonly record: OpeningRecord;
  /** What the address says while this window is the last of its kind. */
  readonly own: Parameters;
  /** Parameters that the address got with this window. */
  readonly added: string[];
  /** What the page's own address says where this window's parameters stand: a post may open over another post. */
  readonly covered: Parameters;
  /** Closing it closes the window, or keeps it from coming while its data is still on the way. */
  readonly life: Scope;
  /** What scrolls in it, once it stands. */
  scroller?: Element | undefined;
}

/** In the address while the chat stands over the whole page. */
const CHAT = "pc";

/** A window's own parameter in the address. */
export function windowParameter(id: string): string {
  return `m${id}`;
}

export class OpenWindows {
  readonly #windows = new Set<OpenWindow>();

  /** Windows that belong to the page; independent ones stay whatever happens below them. */
  get ofPage(): readonly OpenWindow[] {
    return [...this.#windows].filter(({ record }) => !record.independent);
  }

  add(window: OpenWindow): void {
    this.#windows.add(window);
  }

  delete(window: OpenWindow): void {
    this.#windows.delete(window);
  }

  has(id: string): boolean {
    return [...this.#windows].some(({ module }) => module.id === id);
  }

  /** Whether this very window is open. */
  hasKept(window: KeptWindow): boolean {
    return this.#find(window) !== undefined;
  }

  /** A screen may have several, each with another href. */
  #find({ id, href }: KeptWindow): OpenWindow | undefined {
    return [...this.#windows].find(({ module, record }) => module.id === id && record.completeHref === href);
  }

  /** The same windows, with where they are scrolled to now. */
  placed(windows: readonly KeptWindow[] = []): readonly KeptWindow[] {
    return windows.map((window) => ({ ...window, scroll: this.#find(window)?.scroller?.scrollTop ?? window.scroll }));
  }

  /** The latest window of a screen that the address can name. When it closes, that is the one below it. */
  last(id: string): OpenWindow | undefined {
    return [...this.#windows].findLast(({ module, record }) => module.id === id && record.history);
  }

  /** Closes what the new address no longer names, and what it never named once the page itself changes. */
  closeFor(href: string, pageChanges: boolean): void {
    const { parameters } = splitHref(href);
    const fits = ({ own }: OpenWindow) => Object.entries(own).every(([name, value]) => parameters[name] === value);
    for (const window of this.ofPage) {
      const { module, record } = window;
      const named = record.history ? windowParameter(module.id) in parameters : !pageChanges;
      // Of two posts over each other the upper one closes when the address names the lower one again
      const below = this.ofPage.slice(0, this.ofPage.indexOf(window)).filter((other) => other.module === module);
      if (!named || (record.history && !fits(window) && below.some(fits))) window.life.close();
    }
  }

  closeAll(): void {
    for (const window of this.#windows) window.life.close();
  }

  /** The windows that an address names. Those over the page before are still open when the next page is written. */
  #namedBy(href: string): readonly OpenWindow[] {
    const { parameters } = splitHref(href);
    return this.ofPage.filter(({ module }) => windowParameter(module.id) in parameters);
  }

  /** What the history keeps, so that windows come back with their place in it. */
  kept(href: string): readonly KeptWindow[] {
    return this.#namedBy(href)
      .filter(({ module, record }) => module.restorable && record.history)
      .map(({ module, record, added }) => ({
        id: module.id,
        href: record.completeHref,
        essenseData: record.essenseData,
        added,
        // For whoever goes on and comes back once more
        scroll: record.scroll,
      }));
  }

  /**
   * Notes that these parameters leave the address with a screen's window. Answers false when the address names no such
   * window.
   */
  claim(id: string, parameters: readonly string[]): boolean {
    const window = this.last(id);
    window?.added.push(...parameters);
    return window !== undefined;
  }

  /** What remains of an href when the windows that can't come back have closed. */
  lastingOf(href: string): string {
    return without(
      href,
      this.#namedBy(href).filter(({ module }) => !module.restorable),
    );
  }

  /** What an entry of the history can show now: without windows that have closed for good. */
  shownOf({ href, lasting = href }: HistoryState): string {
    const stays = splitHref(lasting).parameters;
    const isLost = namedWindows(href).some((name) => !(name in stays) && !this.has(name.slice(1)));
    return isLost ? lasting : href;
  }

  /** The page's own part of an href: what remains without its windows, and without the chat that stands over it on phones. */
  pageOf(href: string): string {
    return changeHref(without(href, this.#namedBy(href)), {}, [CHAT]);
  }

  /** What a window of this screen will cover of the page's address. */
  coveredBy(id: string, own: Parameters, page: string): Parameters {
    const below = this.last(id);
    if (below) return below.covered;
    const { path, parameters } = splitHref(page);
    // A link may ask the home page for a window. What it says of that goes with the window
    const isPages = (name: string) => path === id || (name in own && parameters[name] !== own[name]);
    return Object.fromEntries(Object.entries(parameters).filter(([name]) => isPages(name)));
  }
}

/** An href as it is once these windows have closed. */
function without(href: string, windows: readonly OpenWindow[]): string {
  const { parameters } = splitHref(href);
  const uncovered = windows.flatMap(({ own, covered }) =>
    Object.entries(covered).filter(([name]) => parameters[name] === own[name]),
  );
  return changeHref(
    href,
    Object.fromEntries(uncovered),
    windows.flatMap(({ added }) => added),
  );
}

/**
 * Whether both records ask for the same window. Their data is compared by its members, as callers make it anew with
 * each press.
 */
export function isSameWindow(one: OpeningRecord, other: OpeningRecord): boolean {
  const isAlike = one.id === other.id && one.within === other.within && one.eid === other.eid;
  return isAlike && one.completeHref === other.completeHref && written(one) === written(other);
}

function written({ essenseData }: OpeningRecord): unknown {
  try {
    return JSON.stringify(essenseData);
  } catch {
    return essenseData;
  }
}

/** An href without its windows, for a start that has nothing to open them with. */
export function withoutWindows(href: string): string {
  return changeHref(href, {}, namedWindows(href));
}

function namedWindows(href: string): readonly string[] {
  const { parameters } = splitHref(href);
  return Object.keys(parameters).filter((name) => /^m[a-z]/i.test(name) && parameters[name] === "true");
}
