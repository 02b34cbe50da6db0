/** Writes the browser's history and the back chain, and changes the parameters of the present address. */
import type { DesktopChannels } from "../page/desktop-channels";
import type { AddressBar } from "./address-bar";
import { shortOf, type BackChain, type BackEntry } from "./back-chain";
import { changeHref, splitHref, type Parameters } from "./href";
import type { HistoryApi, HistoryOptions } from "./nav";
import type { OpenWindows } from "./open-windows";

declare module "../page/desktop-channels" {
  interface Channels {
    "electron-url-changed": { told: string };
  }
}

export interface Writing extends HistoryOptions {
  /** A step back in the back chain. */
  readonly back?: boolean | undefined;
}

interface HistoryHost {
  readonly address: AddressBar;
  readonly chain: BackChain;
  readonly windows: OpenWindows;
  readonly channels: DesktopChannels | undefined;
  getScroll(): number;
  /** Nothing is written in the page that other sites show in a frame. */
  readonly silent: boolean;
  rewrite(href: string): string;
}

export class NavHistory implements HistoryApi {
  readonly #host: HistoryHost;

  constructor(host: HistoryHost) {
    this.#host = host;
  }

  /**
   * Writes a page into the history and the back chain. Answers the entry whose scroll position it takes over, if any.
   */
  add(href: string, options: Writing = {}): BackEntry | undefined {
    const { address, chain, windows, channels, getScroll, silent, rewrite } = this.#host;
    if (silent) return undefined;
    const reached = options.removefromback ? undefined : chain.add(href, getScroll, options.back);
    const written = rewrite(href);
    if (address.state?.href === written) return reached;
    // The scroll position is read only when it is needed: the browser has to lay the page out for it
    if (!options.replaceState)
      address.write({ scroll: getScroll(), windows: windows.placed(address.state?.windows) }, true);
    const hrefs = { href: written, page: windows.pageOf(written), lasting: windows.lastingOf(written) };
    const entry = { ...hrefs, windows: windows.kept(written) };
    address.write(options.replaceState ? entry : { ...entry, scroll: 0 }, options.replaceState === true);
    channels?.send("electron-url-changed", written);
    return reached;
  }

  /** If `href` is the page before this one, returns to it, at the place where it was left. Else answers false. */
  stepBack(href: string): boolean {
    const { address } = this.#host;
    const { before, page = "" } = address.state ?? {};
    if (!before) return false;
    // If this page differs from `href` only by a search, say, the page before may be another search in the same list.
    // Then only the very same address counts
    const isSame = shortOf(page) === shortOf(href) ? before.page === href : shortOf(before.page) === shortOf(href);
    if (!isSame) return false;
    address.back();
    return true;
  }

  addParameters(parameters: Parameters, options?: HistoryOptions): void {
    this.addRemoveParameters([], parameters, options);
  }

  removeParameters(names: string | readonly string[], options?: HistoryOptions): void {
    this.addRemoveParameters(names, {}, options);
  }

  addRemoveParameters(remove: string | readonly string[], add: Parameters, options?: HistoryOptions): void {
    const href = this.#host.address.href();
    const names = typeof remove === "string" ? [remove] : remove;
    if (options?.window && !this.#host.windows.claim(options.window, this.missing(add))) return;
    const changed = changeHref(href, add, [...names, "back"]);
    if (changed !== changeHref(href, {}, ["back"])) this.add(changed, { removefromback: true, ...options });
  }

  /** The parameters that an address does not carry yet. */
  missing(parameters: Parameters): readonly string[] {
    const present = splitHref(this.#host.address.href()).parameters;
    return Object.keys(parameters).filter((name) => !present[name]);
  }
}
