/** The windows over the page. Those opened with history are parameters of the address and live as long as it names them. */
import type { Scope } from "../base/scope";
import type { HistoryState, KeptWindow } from "./address-bar";
import { changeHref, splitHref } from "./href";
import type { OpeningRecord } from "./load-record";
import type { ScreenModule } from "./module";

export interface OpenWindow {
  readonly module: ScreenModule;
  readonly record: OpeningRecord;
  /** Parameters that the address got with this window. */
  readonly added: string[];
  /** Closing it closes the window, or keeps it from coming while its data is still on the way. */
  readonly life: Scope;
}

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

  /** Closes what the new address no longer names, and what it never named once the page itself changes. */
  closeFor(href: string, pageChanges: boolean): void {
    const { parameters } = splitHref(href);
    for (const window of this.ofPage) {
      const named = window.record.history ? windowParameter(window.module.id) in parameters : !pageChanges;
      if (!named) window.life.close();
    }
  }

  closeAll(): void {
    for (const window of this.#windows) window.life.close();
  }

  /** What the history keeps, so that windows come back with their place in it. */
  kept(): readonly KeptWindow[] {
    return this.ofPage
      .filter(({ module, record }) => module.restorable && record.history)
      .map(({ module, record, added }) => ({
        id: module.id,
        href: record.completeHref,
        essenseData: record.essenseData,
        added,
      }));
  }

  /** Counts parameters among those of a screen's window; false when the address names no such window. */
  claim(id: string, parameters: readonly string[]): boolean {
    const window = [...this.#windows].findLast(({ module, record }) => module.id === id && record.history);
    window?.added.push(...parameters);
    return window !== undefined;
  }

  /** What remains of an href when the windows that can't come back have closed. */
  lastingOf(href: string): string {
    const passing = this.ofPage.filter(({ module }) => !module.restorable);
    return changeHref(
      href,
      {},
      passing.flatMap(({ added }) => added),
    );
  }

  /** What an entry of the history can show now: without windows that have closed for good. */
  shownOf({ href, lasting = href }: HistoryState): string {
    const stays = splitHref(lasting).parameters;
    const isLost = namedWindows(href).some((name) => !(name in stays) && !this.has(name.slice(1)));
    return isLost ? lasting : href;
  }

  /** The page's own part of an href: what remains without its windows. */
  pageOf(href: string): string {
    return changeHref(
      href,
      {},
      this.ofPage.flatMap(({ added }) => added),
    );
  }
}

/** An href without windows that nobody can open any more. */
export function withoutWindows(href: string): string {
  return changeHref(href, {}, namedWindows(href));
}

function namedWindows(href: string): readonly string[] {
  const { parameters } = splitHref(href);
  return Object.keys(parameters).filter((name) => /^m[a-z]/i.test(name) && parameters[name] === "true");
}
