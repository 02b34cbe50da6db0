/**
 * The browser's address and history. The site, the phone's shell and the desktop's serve the page from different
 * folders. Only this file knows them: all other code sees in-app hrefs, a path with its parameters.
 */
import { decodeSeoLinks } from "../base/parameters";
import { openDeviceStorage } from "../page/device-storage";
import type { Shell } from "../page/shell";
import { changeHref, splitHref } from "./href";
import type { ScreenId } from "./screen-ids";

/** What every entry of the history carries. */
export interface HistoryState {
  readonly href: string;
  /** The page's own part of the href, without what windows have added. */
  readonly page: string;
  /** The href without the parameters of windows that can't be opened again from the history. */
  readonly lasting?: string;
  /** Marks our own entries. */
  readonly lfox: true;
  /** Counts the entries, to tell back from forward. */
  readonly index: number;
  /** The page before this one. Windows over this one have entries of their own in between. */
  readonly before?: Pick<HistoryState, "page" | "index"> | undefined;
  /** Where the page was scrolled to when it was left. */
  readonly scroll?: number;
  /** Windows over the page that open again when the person returns to this entry. */
  readonly windows?: readonly KeptWindow[];
}

export interface KeptWindow {
  readonly id: ScreenId;
  readonly href: string | undefined;
  readonly essenseData: unknown;
  /** Parameters that the address got with this window. */
  readonly added: readonly string[];
  /** Where its content was scrolled to when the page was left. */
  readonly scroll?: number | undefined;
}

/** The note for a reload. */
interface Place extends Partial<Pick<HistoryState, "href" | "index" | "scroll">> {
  readonly places?: readonly (number | null)[];
}

export const DEFAULT_PATH = "index";
const PAGE_FILE = /\.html$/;
const PLACE = "place";

export class AddressBar {
  readonly #window: Pick<Window, "location" | "history">;
  readonly #prefix: string;
  readonly #session = openDeviceStorage(() => sessionStorage);
  #present: HistoryState | undefined;

  constructor(page: Pick<Window, "location" | "history">, shell: Shell, publicPath: string) {
    this.#window = page;
    this.#prefix = prefixOf(page.location, shell, publicPath);
    this.#present = this.#withPlace(readState(page.history.state));
    page.history.scrollRestoration = "manual";
  }

  /** The path alone. */
  pathname(): string {
    return splitHref(this.href()).path;
  }

  /** Path and query. Search engines' ways of writing addresses are undone. */
  href(): string {
    const { pathname, search, hash } = this.#window.location;
    const path = pathname.startsWith(this.#prefix)
      ? pathname.slice(this.#prefix.length)
      : pathname.replace(/^.*\//, "");
    // Old addresses have nothing but "#!" and what is otherwise their path
    const written = decodeSeoLinks(
      (decodePath(path).replace(PAGE_FILE, "") + search || hash.replace(/^#(?:!|.*)/s, "")).replaceAll("&amp;", "&"),
    );
    return written === "" || written === "blank" ? DEFAULT_PATH : written.replace(/^\?/, `${DEFAULT_PATH}?`);
  }

  hostname(): string {
    return `${this.#window.location.hostname}/`;
  }

  /** The state of the present entry, if it is one of ours. */
  get state(): HistoryState | undefined {
    return this.#present;
  }

  /** The browser has moved to another entry; answers the one that it left. */
  moved(state: HistoryState | undefined): HistoryState | undefined {
    const left = this.#present;
    this.#present = state;
    return left;
  }

  /**
   * Goes to the page before. A second call does nothing until the browser has moved: it would lead out of the
   * application.
   */
  back(): void {
    const { before, index = 0 } = this.#present ?? {};
    if (!this.#present || !before) return;
    this.#present = { ...this.#present, before: undefined };
    this.#window.history.go(before.index - index);
  }

  /**
   * Notes the scroll positions of the page and its windows for a reload. They can't go into the history: browsers forget
   * what a page writes there while it ends.
   */
  keepPlace(scroll: number, windows: readonly KeptWindow[]): void {
    const { href, index } = this.#present ?? {};
    const places = windows.map((one) => one.scroll);
    this.#session.setItem(PLACE, JSON.stringify({ href, index, scroll, places }));
  }

  #withPlace(state: HistoryState | undefined): HistoryState | undefined {
    try {
      const { href = "", index, scroll, places = [] } = JSON.parse(this.#session.getItem(PLACE) ?? "{}") as Place;
      // A feed may have written its `fx` while the page ended: that is in the note, but not in the history
      const lasting = (one: string) => changeHref(one, {}, ["fx"]);
      const isHere = state?.index === index && lasting(state?.href ?? "") === lasting(href);
      if (!state || !isHere || typeof scroll !== "number") return state;
      const windows = state.windows?.map((one, order) => ({ ...one, scroll: places[order] ?? undefined }));
      return { ...state, scroll, ...(windows && { windows }) };
    } catch {
      return state;
    }
  }

  /** Adds an entry or changes the present one. */
  write(change: Partial<Omit<HistoryState, "lfox" | "index">>, replace: boolean): void {
    const { history } = this.#window;
    const present = this.#present;
    const href = change.href ?? present?.href ?? this.href();
    const page = change.page ?? present?.page ?? href;
    const index = (present?.index ?? 0) + (replace ? 0 : 1);
    const isNext = !replace && present !== undefined && present.page !== page;
    const before = isNext ? { page: present.page, index: present.index } : present?.before;
    const state: HistoryState = { ...(replace && present), ...change, href, page, index, before, lfox: true };
    const write = (entry: HistoryState) =>
      replace
        ? history.replaceState(entry, "", this.#prefix + href)
        : history.pushState(entry, "", this.#prefix + href);
    try {
      write(state);
    } catch {
      // The history can't store functions. If a window was handed some, the entry goes without its windows
      write({ ...state, windows: [] });
    }
    this.#present = state;
  }
}

/** Other scripts and other versions write history too. */
export function readState(state: unknown): HistoryState | undefined {
  if (typeof state !== "object" || state === null || !("lfox" in state) || state.lfox !== true) return undefined;
  return "href" in state && typeof state.href === "string" ? (state as HistoryState) : undefined;
}

function prefixOf({ pathname }: Location, shell: Shell, publicPath: string): string {
  const folder = pathname.slice(0, pathname.lastIndexOf("/") + 1);
  if (shell.kind === "web") return pathname.startsWith(publicPath) ? publicPath : folder;
  return shell.kind === "phone" && shell.ios ? "/" : folder;
}

export function decodePath(path: string): string {
  try {
    return decodeURI(path);
  } catch {
    return path;
  }
}
