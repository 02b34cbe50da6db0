/**
 * Turns hrefs into screens: finds the entry of the module map, loads the screen's code, writes history and opens it as the
 * page, in a window or inside another screen. Made once by the application.
 */
import { Shared } from "../base/async";
import { CodedError, codeOf } from "../base/coded-error";
import { hexDecode } from "../base/hex-text";
import { makeid } from "../base/ids";
import type { OwnLinks } from "../base/own-links";
import { Scope } from "../base/scope";
import { waitPromise } from "../base/wait";
import { ricfbl } from "../page/idle";
import { insert } from "../ui/insert";
import { notReached } from "../ui/not-reached";
import { admit, Refused } from "./access";
import { AddressBar, DEFAULT_PATH, readState, type HistoryState, type KeptWindow } from "./address-bar";
import type { Application } from "./application";
import { BackChain } from "./back-chain";
import { NavHistory } from "./history";
import { changeHref, joinHref, splitHref } from "./href";
import { hostOf } from "./hosts";
import { Links, type LinkHost } from "./links";
import { isPage, isPart, type LoadRecord, type Opened, type OpeningRecord } from "./load-record";
import type { ScreenModule } from "./module";
import type { ModuleEntry } from "./module-map";
import type { CurrentPage, Nav, NavApi } from "./nav";
import type { ScreenId } from "./screen-ids";
import { PageFocus } from "./page-focus";
import { isSameWindow, OpenWindows, windowParameter, withoutWindows, type OpenWindow } from "./open-windows";
import { dim, showBusy } from "./waiting-signs";

/** Finds the screen for a path that isn't in the table of screens: an account's name. */
export type Resolver = (path: string) => Promise<OpeningRecord | undefined>;

export interface NavigationHost {
  readonly app: Application;
  readonly page: Window;
  readonly storage: Pick<Storage, "getItem" | "setItem">;
  readonly links: LinkHost;
  readonly dynamic: Resolver;
  /** Keeps a loaded screen among the application's modules. */
  loaded(module: ScreenModule): void;
  /** Installs or removes pull-to-refresh after windows have come or gone. */
  windowsChanged(): void;
}

interface Page extends CurrentPage {
  readonly module: ScreenModule;
  readonly completeHref: string;
  opened?: Opened;
}

/** What a record has turned out to ask for. */
interface Asked {
  readonly record: OpeningRecord;
  readonly entry: ModuleEntry;
  /** Neither a screen nor an account has this address. */
  readonly missing: boolean;
  /** The number of pages that had been asked for by then. */
  readonly turn: number;
  /** Asks for the same once more. */
  readonly again: () => void;
}

/** Milliseconds after which bars and footer come although the first screen isn't there yet. */
const BARS_PATIENCE = 1000;
/** Milliseconds after which whoever waits for restored windows goes on without them: a server may never answer them. */
const WINDOWS_PATIENCE = 5000;
/** Milliseconds in which a window is still new: the second half of a double press may ask for it once more. */
const ARRIVAL = 1000;
/** Second paths of screens. Chats and older links carry them. */
const ALIASES: ReadonlyMap<string, string> = new Map([
  ["i", "transactionview"],
  ["miniapps", "home"],
  ["send", "wallet"],
]);

export class Navigation implements Nav {
  readonly api: NavApi;
  readonly get: Nav["get"];
  readonly clbks: Nav["clbks"] = { history: new Map() };
  addParameters: Nav["addParameters"];
  /** Codes of failures that the person knows of, or hears of from somebody else. */
  readonly quiet = ["anonimus", "notshown", "closed", "stays"];
  readonly #host: NavigationHost;
  readonly #address: AddressBar;
  readonly #chain: BackChain;
  readonly #history: NavHistory;
  readonly #links: Links;
  /** Removes the note that says why a page couldn't open. */
  #complaint: (() => void) | undefined;
  readonly #windows = new OpenWindows();
  readonly #focus: PageFocus;
  readonly #loading = new Shared<ScreenModule>();
  /** Windows that are on their way or have just come. */
  readonly #coming = new Set<Pick<Asked, "record" | "turn"> & { readonly opening: Promise<Opened> }>();
  #current: Page | undefined;
  /**
   * A page has been shown before. From the second page on the focus moves to each new one, also when the application
   * has started over.
   */
  #hasShown = false;
  /** Counts requests for pages: a screen that arrives after a newer one was asked for is dropped. */
  #turn = 0;
  /** How many pages are still on their way to the scroll position that the history knows for them. */
  #returning = 0;
  #listening: Scope | undefined;
  #restoring: Promise<unknown> | undefined;

  constructor(host: NavigationHost) {
    this.#host = host;
    const { app, page, storage } = host;
    this.#address = new AddressBar(page, app.shell, app.meta.publicPath);
    this.#chain = new BackChain(storage, (path) => this.#entryOf(path) !== undefined);
    this.#history = new NavHistory({
      address: this.#address,
      chain: this.#chain,
      windows: this.#windows,
      channels: app.shell.channels,
      getScroll: () => app.actions.getScroll(),
      silent: app.meta.embedded,
      rewrite: (href) => this.addParameters?.(href) ?? href,
    });
    this.#focus = new PageFocus(app.el.content);
    this.#links = new Links(host.links, (href) => this.#history.stepBack(href));
    this.get = {
      href: () => this.#address.href(),
      pathname: () => this.#address.pathname(),
      hostname: () => this.#address.hostname(),
    };
    this.api = {
      load: (record) => unheard(this.#load(record)),
      go: (record) => unheard(this.#go(record)),
      ask: (id, essenseData, options) => this.#ask(id, essenseData, options),
      links: (el, scope, additionalActions) =>
        this.#links.bind(el, scope, (record) => void this.api.go(record), additionalActions),
      history: this.#history,
      backChainGet: () => this.#chain.get(),
      backChainClear: () => this.#chain.clear(),
    };
  }

  get current(): CurrentPage | undefined {
    return this.#current;
  }

  get hasWindows(): boolean {
    return this.#windows.ofPage.length > 0;
  }

  get ownLinks(): OwnLinks {
    return this.#host.links.own;
  }

  thisSiteLink(href: string): string {
    return this.#links.inApp(href);
  }

  /**
   * Opens the always-present screens and then the first page. Settles when that page is ready or has failed; `drawn` hears
   * already when its markup stands. Runs again whenever the application closes everything and starts over.
   */
  async start(href?: string, drawn: () => void = () => {}): Promise<void> {
    const { app, page } = this.#host;
    this.#current = undefined;
    // On a phone the application reopens on the page where it was left
    if (!this.#listening && app.shell.kind === "phone")
      this.#address.write({ href: this.#chain.chain[0]?.full ?? DEFAULT_PATH }, true);
    if (!this.#listening && !app.meta.embedded) {
      this.#listening = new Scope();
      this.#listening.listen(page, "popstate", ({ state }) => void this.#moved(readState(state)));
      // Notes the scroll position for a reload. Also when the page is hidden: phones may end it then without another
      // event. A page that is still on its way back to its old position has none to note
      const keepPlace = () => {
        if (this.#returning > 0) return;
        this.#address.keepPlace(app.actions.getScroll(), this.#windows.placed(this.#address.state?.windows));
      };
      this.#listening.listen(page, "pagehide", keepPlace);
      this.#listening.listen(page.document, "visibilitychange", () => page.document.hidden && keepPlace());
      // Serves all links in the page's content. Those of a page that has ended still work until the next page is drawn
      this.api.links(app.el.content, this.#listening);
    }
    // Menu and bars draw first. Nobody waits for them here, so the page's own code and records load at the same time
    const always = Object.values(app.map);
    const present = this.openAlwaysPresent(always.filter(({ afterwards }) => !afterwards));
    if (app.meta.embedded) return present;
    const address = this.#address.href();
    const encoded = splitHref(address).parameters["path"];
    const wanted = href ?? (encoded ? hexDecode(encoded) : address);
    // After a reload the page comes back with its place and its windows
    const { state } = this.#address;
    const kept = state?.href === wanted ? state : undefined;
    const asked = kept?.page ?? withoutWindows(wanted);
    const opening = asked === "blank" || splitHref(asked).path === "" ? DEFAULT_PATH : asked;
    if (splitHref(opening).path === DEFAULT_PATH) this.#chain.clearAll();
    // For a reader who returns to a place further down, the page waits for the bars: one that came later would push
    // their line down
    const shown = this.#show(opening, { scroll: kept?.scroll, drawn }, kept?.scroll ? present : undefined);
    const rest = Promise.race([shown, waitPromise(BARS_PATIENCE)])
      .then(() => new Promise<void>(ricfbl))
      .then(() => this.openAlwaysPresent(always.filter(({ afterwards }) => afterwards)));
    const [isThere] = await Promise.all([shown, present, rest]);
    if (isThere) this.#restoreWindows(kept?.windows);
  }

  /** Settles when the windows that came back with the page stand, too. What opened sooner would lie below them. */
  async windowsBack(): Promise<void> {
    await Promise.race([this.#restoring, waitPromise(WINDOWS_PATIENCE)]);
  }

  /**
   * Shows the page that the address names already. If it fails, the person has been told, and the caller isn't. Answers
   * false when another page has been asked for meanwhile. Waits for `before`, if given.
   */
  async #show(href: string, more: Partial<OpeningRecord>, before?: Promise<void>): Promise<boolean> {
    const record: OpeningRecord = { href, history: true, loadDefault: true, replaceState: true, ...more };
    const asked = this.#turn;
    this.#returning += 1;
    if (before) await before;
    if (asked !== this.#turn) {
      this.#returning -= 1;
      return false;
    }
    const loading = this.#load(record).catch(() => {});
    const turn = this.#turn;
    await loading;
    this.#returning -= 1;
    return turn === this.#turn;
  }

  /** Menu, bars and footer. One that fails keeps nobody waiting. */
  async openAlwaysPresent(entries: readonly ModuleEntry[]): Promise<void> {
    if (this.#host.app.meta.embedded) return;
    await Promise.all(
      entries
        .filter((entry) => entry.now)
        .map(async (entry) => {
          const opened = this.api.load({ id: entry.id }).catch((error: unknown) => {
            // Its code couldn't be loaded: it is tried again once the device is online
            if (codeOf(error) === "notloaded")
              this.#host.page.addEventListener("online", () => void this.openAlwaysPresent([entry]), { once: true });
            // "closed": the application has started over and opened it again meanwhile
            else if (codeOf(error) !== "closed") reportError(error);
          });
          if (!entry.dontwait) await opened;
        }),
    );
  }

  closeWindows(): void {
    this.#windows.closeAll();
  }

  /** From now on somebody else tells people about failures with this code. A note about one goes: its button doesn't help any more. */
  hush(code: string): void {
    this.quiet.push(code);
    this.#complaint?.();
  }

  /** Ends everything that is open, before the application starts over. */
  closeAll(): void {
    this.closeWindows();
    // If the person returns to this page, it opens at the present scroll position
    this.#address.write({ scroll: this.#host.app.actions.getScroll() }, true);
    this.#current?.module.stop();
  }

  /** Runs the page again with fresh data. */
  async restartCurrent(): Promise<void> {
    this.#complaint?.();
    try {
      await this.#current?.module.restart();
    } catch (error) {
      this.#explain(error);
      throw error;
    }
  }

  async #again(): Promise<void> {
    await this.restartCurrent().catch(() => {});
  }

  /**
   * Opens a screen that asks something. Settles with the answer, or with nothing when the screen has ended without one.
   */
  #ask(id: ScreenId, essenseData: unknown, options: Parameters<NavApi["ask"]>[2] = {}): Promise<undefined> {
    const place = options.el ? { ...options, eid: makeid() } : { ...options, inWnd: true };
    return new Promise((resolve, reject) => {
      const record = { id, essenseData, ...place, answered: resolve } as OpeningRecord;
      this.#load(record).catch((error: unknown) => (codeOf(error) === "closed" ? resolve(undefined) : reject(error)));
    });
  }

  async #go(record: LoadRecord & { readonly exclude?: readonly string[] }): Promise<Opened> {
    const { exclude, ...wanted } = record;
    if (!wanted.href?.startsWith("?")) return this.#load(wanted);
    const { parameters } = splitHref(wanted.href);
    const href = changeHref(this.#address.href(), parameters, exclude);
    return this.#load({ ...wanted, href });
  }

  async #load(asked: OpeningRecord): Promise<Opened> {
    // The screen around `el` is looked up now. When the new screen's code has come, it may have left the page
    const within = asked.within ?? (isPart(asked) && asked.el instanceof Element ? hostOf(asked.el) : undefined);
    const given = { ...asked, within };
    if (given.timeout) await waitPromise(given.timeout);
    const page = isPage(given) && given.open !== false;
    const turn = page ? ++this.#turn : this.#turn;
    const again = () => void this.api.load(asked as LoadRecord);
    const wanted: Asked = { ...(await this.#resolve(given)), turn, again };
    return wanted.record.inWnd && wanted.record.open !== false ? this.#openOnce(wanted) : this.#open(wanted);
  }

  /**
   * People repeat a press when no window appears at once. Of two equal requests one window comes; of two equal
   * questions the second ends without an answer.
   */
  async #openOnce(wanted: Asked): Promise<Opened> {
    const { record, turn } = wanted;
    const same = [...this.#coming].find((one) => one.turn === turn && isSameWindow(one.record, record));
    if (same && record.answered) throw new CodedError("closed");
    if (same) return same.opening;
    const forget = () => void this.#coming.delete(coming);
    const drawn = () => void this.#host.page.setTimeout(forget, ARRIVAL);
    const coming = { record, turn, opening: this.#open({ ...wanted, record: { ...record, drawn, closed: forget } }) };
    this.#coming.add(coming);
    coming.opening.catch(forget);
    return coming.opening;
  }

  async #open({ record, entry, missing, turn, again }: Asked): Promise<Opened> {
    const page = isPage(record) && record.open !== false;
    if (page || record.inWnd) this.#host.app.localization.complete();
    const done = record.inWnd ? showBusy(this.#host.app.widgets) : () => {};
    try {
      const module = await this.#moduleOf(entry).catch((error: unknown) => {
        // Without a network the screen's code can't come. The person is told, and can try again
        if (page || record.inWnd || record.inTooltip) this.#explain(error, again, page && !this.#current);
        throw error;
      });
      // If another page was asked for meanwhile, a page that comes late is dropped. So is a window that the address
      // would name: it belongs to the page over which it was asked for
      const isLate = turn !== this.#turn && (page || (record.inWnd === true && record.history === true));
      if (isLate && !record.independent) throw new CodedError("closed");
      if (record.open === false) return { id: entry.id, container: undefined, handle: undefined, close: () => {} };
      await this.#followLanguage(record);
      await this.#checkAccess(entry, record);
      const drawn = () => {
        done();
        record.drawn?.();
      };
      const opening = { ...record, drawn };
      const opened = page
        ? await this.#openPage(module, opening)
        : await (record.inWnd ? this.#openWindow(module, opening) : module.run(opening));
      if (missing) throw new CodedError("notfound");
      return opened;
    } finally {
      done();
    }
  }

  /**
   * Fails when the person may not open the screen. Then the screen opens where they can change that, such as the
   * sign-in; without one a page that stands stays.
   */
  async #checkAccess(entry: ModuleEntry, record: OpeningRecord): Promise<void> {
    try {
      await admit(this.#host.app, entry);
    } catch (error) {
      const nothingStands = isPage(record) && !this.#current;
      const instead = error instanceof Refused ? error.instead : undefined;
      const href = instead ?? (nothingStands ? "authorization" : undefined);
      const { loadDefault: replaceState = false, drawn = () => {} } = record;
      if (href !== undefined) await this.#load({ href, history: true, replaceState, drawn });
      throw error;
    }
  }

  /** Finds what a record asks for. What nobody knows opens the not-found page under the address that was asked for. */
  async #resolve(given: OpeningRecord): Promise<Pick<Asked, "record" | "entry" | "missing">> {
    const { app, dynamic } = this.#host;
    const byId = given.id && app.map[given.id];
    const asked = given.href ?? byId?.href;
    if (asked === undefined) throw new CodedError("notfound");
    const completeHref = this.#withSavedParameters(asked, given.saveparameters);
    const { path } = splitHref(completeHref);
    const known = byId ?? this.#entryOf(path);
    const found = known ? undefined : await dynamic(path).catch(() => undefined);
    const entry = known ?? app.map[found?.id ?? "page404"];
    const isOfPage = given.href === undefined && !isPage(given);
    const record: OpeningRecord = {
      ...given,
      ...found,
      id: entry.id,
      href: path,
      ...(!isOfPage && { completeHref }),
    };
    return { record, entry, missing: !known && !found };
  }

  #withSavedParameters(href: string, names: readonly string[] = []): string {
    const { parameters } = splitHref(this.#address.href());
    const saved = names.filter((name) => parameters[name]).map((name) => [name, parameters[name] ?? ""]);
    const { path, parameters: own } = splitHref(href);
    return saved.length > 0 ? joinHref(path, { ...Object.fromEntries(saved), ...own }) : href;
  }

  #entryOf(path: string): ModuleEntry | undefined {
    const href = ALIASES.get(path) ?? path;
    return Object.values(this.#host.app.map).find((entry) => entry.href === href && !entry.now && !entry.isPart);
  }

  async #moduleOf(entry: ModuleEntry): Promise<ScreenModule> {
    const { app, loaded } = this.#host;
    const known = app.module(entry.id);
    if (known) return known;
    return this.#loading.run(entry.id, async () => {
      const texts = entry.texts === "start" ? undefined : app.localization.more(entry.texts);
      const [{ default: module }] = await Promise.all([entry.load(), texts]).catch((error: unknown) => {
        throw new CodedError("notloaded", { cause: error });
      });
      module.bind(app, entry);
      loaded(module);
      return module;
    });
  }

  async #openPage(module: ScreenModule, record: OpeningRecord): Promise<Opened> {
    const { actions, mobile } = this.#host.app;
    const { href = DEFAULT_PATH, completeHref = href } = record;
    const turn = this.#turn;
    const before = this.#current;
    const toTop = () => {
      if (!record.noscroll && !record.goback) actions.scrollToTop();
      mobile.removescrollmodedown();
    };
    const isReturn = record.scroll !== undefined;
    if (before && !isReturn) this.#focus.leave(before.completeHref);
    if (before?.opened && !record.force && !module.map.exhandler) {
      if (before.href === href && record.handler && before.module.handlesParameters) {
        this.#history.add(completeHref, record);
        this.#current = { ...before, completeHref };
        if (!isReturn) toTop();
        await before.module.parametersHandler(isReturn);
        this.#focus.arrive(completeHref, isReturn);
        this.#tidy(completeHref, false);
        this.#tellChange(href);
        return before.opened;
      }
      if (before.completeHref === completeHref && !record.loadDefault) {
        toTop();
        return before.opened;
      }
    }
    if (before && !(await before.module.mayLeave(completeHref))) {
      // After a step through the history the address names the other page already. It follows the page that stays
      if (record.loadDefault) this.#history.add(before.completeHref, { removefromback: true });
      throw new CodedError("stays");
    }
    const goback = record.reload ? undefined : this.#history.add(completeHref, record);
    before?.module.stop();
    this.#complaint?.();
    mobile.removescrollmodedown();
    const page: Page = { href, completeHref, module, map: module.map };
    this.#current = page;
    this.#tellChange(href);
    this.#tidy(completeHref, true);
    const restore = dim(record.fade);
    let isDrawn = !this.#hasShown;
    this.#hasShown = true;
    // Without a page before, as after a reload, no link is known by which the person has left
    const isWayBack = before !== undefined && (isReturn || record.back === true);
    // Runs when the markup stands. What the new page still waits for it shows by itself
    const drawn = () => {
      restore();
      record.drawn?.();
      if (!isDrawn && this.#current === page) this.#focus.arrive(completeHref, isWayBack);
      isDrawn = true;
    };
    try {
      page.opened = await module.run({ ...record, drawn, goback: record.loadDefault ? undefined : goback });
      return page.opened;
    } catch (error) {
      this.#explain(error);
      // The screen has nothing to show, for example because it needs data that only another screen can hand it. Then
      // the not-found page takes its place
      if (codeOf(error) === "notshown" && turn === this.#turn)
        await this.#load({ id: "page404", href: completeHref, history: true, replaceState: true });
      throw error;
    } finally {
      restore();
    }
  }

  async #openWindow(module: ScreenModule, record: OpeningRecord): Promise<Opened> {
    const own = { ...splitHref(record.completeHref ?? "").parameters, [windowParameter(module.id)]: "true" };
    const life = record.within?.child() ?? new Scope();
    const added = record.history ? [...(record.added ?? this.#history.missing(own))] : [];
    const covered = record.history
      ? this.#windows.coveredBy(module.id, own, this.#address.state?.page ?? this.#address.href())
      : {};
    const window: OpenWindow = { module, record, own, added, covered, life };
    this.#windows.add(window);
    if (record.history) this.#history.addParameters(own, { replaceState: record.replaceState === true });
    this.#host.windowsChanged();
    try {
      const opened = await module.run({
        ...record,
        within: life,
        closed: (key, parameters) => this.#windowClosed(window, key, parameters),
      });
      if (opened.container && "find" in opened.container) [window.scroller] = opened.container.find(".wndcontent");
      return opened;
    } catch (error) {
      this.#windowClosed(window, life.closed ? "auto" : undefined, []);
      throw error;
    }
  }

  #windowClosed(window: OpenWindow, key: string | undefined, parameters: readonly string[]): void {
    this.#windows.delete(window);
    window.record.closed?.(key, parameters);
    this.#host.windowsChanged();
    if (key === "auto" || !window.record.history) return;
    const below = this.#windows.last(window.module.id)?.own ?? window.covered;
    const names = [...window.added, ...parameters].filter((name) => !(name in below));
    this.#history.addRemoveParameters(names, below, { replaceState: true, removefromback: false });
    this.#tellChange(this.#address.href());
  }

  /** The person moved through the browser's history. */
  async #moved(left: HistoryState | undefined): Promise<void> {
    // The language that was chosen last stays, whatever older addresses name
    const state = left && withoutLanguage(left);
    const before = this.#address.moved(state);
    if (!state) return;
    if (before && state.index < before.index && this.#host.app.widgets.stepOut()) {
      // The step has only closed a menu or a dialog. So the browser goes back to the entry that it has left
      this.#address.moved(before);
      return this.#host.page.history.go(before.index - state.index);
    }
    if (state !== left) this.#address.write({}, true);
    // Closed windows leave entries in the history that look like their neighbours. They are skipped: a step to them
    // would seem to do nothing
    const shown = this.#windows.shownOf(state);
    const looksSame = before && this.#windows.shownOf(before) === shown;
    if (looksSame && before.index !== state.index)
      return this.#host.page.history.go(before.index < state.index ? 1 : -1);
    if (shown !== state.href) this.#address.write({ href: shown }, true);
    const samePage = this.#current !== undefined && before?.page === state.page;
    this.#tidy(state.href, !samePage);
    for (const { module } of this.#windows.ofPage) void module.parametersHandler();
    if (samePage) this.#tellChange(splitHref(state.href).path);
    const isThere = samePage || (await this.#show(state.page, { handler: true, scroll: state.scroll }));
    if (isThere) this.#restoreWindows(state.windows);
    this.#host.app.shell.channels?.send("electron-url-changed", state.href);
  }

  /** The code of all comes first: a lower window whose code came late would cover the upper one. */
  #restoreWindows(windows: HistoryState["windows"] = []): void {
    const turn = this.#turn;
    const open = (window: KeptWindow) =>
      this.#load({ ...window, inWnd: true, history: true, replaceState: true } as OpeningRecord);
    const codes = windows.map(({ id }) => this.#moduleOf(this.#host.app.map[id]));
    const restoring: Promise<unknown> = Promise.allSettled(codes).then(() => {
      // Meanwhile the person may have gone to another page, or back to fewer windows
      const isWanted = turn === this.#turn && restoring === this.#restoring;
      const missing = isWanted ? windows.filter((window) => !this.#windows.hasKept(window)) : [];
      return Promise.allSettled(missing.map(open));
    });
    this.#restoring = restoring;
  }

  #tidy(href: string, pageChanges: boolean): void {
    this.#windows.closeFor(href, pageChanges);
    const { app } = this.#host;
    if (app.mobileview && !splitHref(href).parameters["pc"]) app.platform.matrixchat.backtoapp();
  }

  #tellChange(href: string): void {
    for (const listener of this.clbks.history.values()) {
      try {
        listener(href);
      } catch (error) {
        reportError(error);
      }
    }
  }

  /** An address may ask for a language. */
  async #followLanguage({ completeHref = "" }: OpeningRecord): Promise<void> {
    const { loc } = splitHref(completeHref).parameters;
    if (loc) await this.#host.app.localization.set(loc);
  }

  /**
   * Says why a page couldn't open, with a button to try again. The page before still stands, but it has ended; `isFirst`:
   * there is none.
   */
  #explain(error: unknown, retry: () => void = () => void this.#again(), isFirst = false): void {
    if (error instanceof CodedError && this.quiet.includes(String(error.code))) return;
    const { app, page } = this.#host;
    const { e } = app.localization;
    if (!(error instanceof CodedError)) reportError(error);
    this.#complaint?.();
    // Without a network people aren't told to reload: then they would have no page at all
    const isCut = codeOf(error) === "notloaded" && (!app.isonline() || app.errors.connection());
    const why = isCut ? "e13231" : "errorreload";
    const end = isFirst
      ? this.#standIn(why, retry)
      : app.widgets.sitemessage(e(why), { delay: "inf", action: { text: e("tryagain"), do: retry } });
    if (isCut || isFirst) {
      // Where no page stands yet, the one that was asked for comes by itself
      const over = () => (isFirst && !this.#current ? retry() : end());
      page.addEventListener("online", over, { once: true });
      // Some networks are there and lead nowhere: then the browser doesn't tell when that is over
      app.errors.clbks.set("notloaded", () => {
        if (app.errors.connection()) return;
        app.errors.clbks.delete("notloaded");
        over();
      });
    }
    this.#complaint = end;
  }

  /** The code for notes may not have come either, so these words need none. Answers how to take them away. */
  #standIn(why: "e13231" | "errorreload", retry: () => void): () => void {
    const { el, localization } = this.#host.app;
    insert(el.content, notReached(localization.e, retry, { why }), "html");
    const words = el.content.firstElementChild;
    return () => words?.remove();
  }
}

/** The entry without the parameter that would change the language. */
function withoutLanguage(state: HistoryState): HistoryState {
  const { href, page, lasting } = state;
  if (!splitHref(href).parameters["loc"]) return state;
  const without = (one: string) => changeHref(one, {}, ["loc"]);
  return { ...state, href: without(href), page: without(page), ...(lasting && { lasting: without(lasting) }) };
}

/** Most callers only want the screen to open and don't catch its failure: that is no error of the page. */
function unheard<Id extends ScreenId>(opening: Promise<Opened>): Promise<Opened<Id>> {
  opening.catch(() => {});
  return opening as Promise<Opened<Id>>;
}
