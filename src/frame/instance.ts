/** One instance of a screen and its openings, one after the other. Made and kept by the screen's module. */
import { codeOf } from "../base/coded-error";
import { makeid } from "../base/ids";
import { Scope } from "../base/scope";
import { isMobile } from "../page/device";
import { tell } from "../page/listeners";
import { rifticker } from "../page/ticker";
import type { Template } from "../ui/html";
import { clear, draw, insert } from "../ui/insert";
import { showBackgrounds } from "../ui/pictures";
import type { Popover, Wnd } from "../ui/widgets";
import { admit } from "./access";
import type { Application } from "./application";
import { splitHref } from "./href";
import { endLostParts, forgetHost, hostOf, noteHost, notePart } from "./hosts";
import { isPage, isPart, type EssenseData, type HandleOf, type Opened, type OpeningRecord } from "./load-record";
import type { ScreenModule, ScreenParts } from "./module";
import type { ModuleEntry } from "./module-map";
import type { CommonData, Essense, OpeningOf, Screen, WithHandle } from "./screen";
import { returnTo, type Scrolling } from "./reader-place";
import type { ScreenId } from "./screen-ids";
import type { Services } from "./services";

interface Opening<Id extends ScreenId> {
  readonly record: OpeningRecord<Id>;
  readonly scope: Scope;
  /** Holds the screen's markup once it is drawn. */
  el?: HTMLElement;
  /** Called with the person's answer, or with nothing when the screen has ended without one. */
  answered?: OpeningRecord["answered"];
  /** Draws that markup with other data. */
  again?(template: Template): void;
  wnd?: Wnd;
  popover?: Popover;
}

interface Owner<Id extends ScreenId, Data extends object> {
  readonly id: Id;
  readonly app: Application;
  readonly map: ModuleEntry;
  readonly parts: ScreenParts<Id, Data>;
  readonly iclbks: ScreenModule["iclbks"];
  inited: boolean;
}

export class Instance<Id extends ScreenId, Data extends object> {
  readonly essense: Essense<Data, Id> & WithHandle<Id>;
  /** Called when a window or part has ended, so that its module forgets the instance. Those of pages are kept. */
  dropped: () => void = () => {};
  readonly #owner: Owner<Id, Data>;
  #opening: Opening<Id> | undefined;

  constructor(owner: Owner<Id, Data>) {
    this.#owner = owner;
    this.essense = owner.parts.create(this.#screen());
  }

  /** Open in a window or popover. */
  get floats(): boolean {
    return this.#opening?.wnd !== undefined || this.#opening?.popover !== undefined;
  }

  async open(record: OpeningRecord<Id>): Promise<Opened<Id>> {
    const before = this.#opening;
    const opening: Opening<Id> = { record, scope: new Scope(), answered: record.answered };
    // A window that restarts stays where it is and gets new content
    if (record.restartModule && before?.wnd) Object.assign(opening, { wnd: before.wnd, el: before.el });
    // From here on the instance belongs to the new opening, also while the old one ends
    this.#opening = opening;
    this.#finish(before);
    // Whoever has asked the screen something goes on waiting while it restarts
    if (!record.restartModule) before?.answered?.();
    try {
      return await this.#run(opening);
    } catch (error) {
      delete opening.answered;
      if (isPage(record)) this.#finish(opening);
      else this.#close(opening);
      throw error;
    } finally {
      record.drawn?.();
    }
  }

  async restart(): Promise<void> {
    const { record } = this.#opening ?? {};
    if (!record) return;
    // Its parameters may have changed since the page was opened. And a restart is no return to the place where it was
    // left
    const { completeHref } = (isPage(record) && this.#owner.app.nav.current) || record;
    await this.open({
      ...record,
      ...(completeHref !== undefined && { completeHref }),
      scroll: undefined,
      goback: undefined,
      restartModule: true,
    });
  }

  async #run(opening: Opening<Id>): Promise<Opened<Id>> {
    const { record, scope } = opening;
    const { app, map } = this.#owner;
    const add = typeof map.add === "function" ? map.add(record) : map.add;
    const given = typeof record.el === "string" ? app.el[record.el] : record.el;
    const target = "insert" in add ? undefined : (given ?? app.el[add.el]);
    // This screen also ends with what is around its element: a card can be scrolled away before its list ends
    const around = target && isPart(record) ? hostOf(target) : undefined;
    for (const host of new Set([record.within, around])) this.#endWith(host, opening, target);
    const state = await scope.wait(admit(app, map));
    this.#owner.inited = true;

    const fast = record.restartModule === true || (await this.#placeholder(target, record));

    const { parameters } = splitHref(record.completeHref ?? app.nav.get.href());
    const essenseData: Partial<EssenseData<Id>> = record.essenseData ?? {};
    const place = placeOf(record);
    const stands = isPage(record) ? "page" : isPart(record) ? "part" : "window";
    // Changes that listeners are told before the screen stands are kept until `init` was called, which can show them
    const missed = new Map<string, () => void>();
    let isReady = false;
    const hear: OpeningOf["hear"] = (listeners, listener) =>
      void scope.hear(listeners, (...words) => {
        const call = () => scope.closed || listener(...words);
        if (isReady) call();
        else missed.set(`${missed.size}`, call);
      });
    const query: OpeningOf<Id> = { state, essenseData, parameters, stands, returns: place !== undefined, scope, hear };
    const data = await scope.wait(this.essense.getdata(query));
    const shape = (shown: Data) => this.#owner.parts.index({ ...shown, ...this.#common(query) });
    const template = shape(data);
    const el =
      "insert" in add
        ? await this.#drawOver(add.insert, given, template, opening)
        : await this.#drawInto(target ?? app.el.content, template, opening, fast);
    record.drawn?.();
    this.#name(el, opening);

    const show = (shown: Data) => {
      opening.again?.(shape(shown));
      if (el.isConnected) endLostParts(scope);
      void showBackgrounds(el).catch(() => {});
    };
    const { wnd, popover } = opening;
    const started = { ...query, el, wnd, popover, fast, draw: lastInFrame(show, scope) };
    const returns = place !== undefined && !this.essense.keepsPlace;
    const hasStarted = returns ? returnTo(place, isPage(record) ? app.actions : scrollingOf(el), scope) : () => {};
    const work = this.essense.init?.(started);
    isReady = true;
    tell(missed);
    await scope.wait(exceptClosed(work));
    hasStarted();
    return {
      id: this.#owner.id,
      container: opening.wnd ?? opening.popover,
      handle: ("handle" in this.essense ? this.essense.handle : undefined) as HandleOf<Id>,
      close: (key) => this.#close(opening, key),
    };
  }

  /** Names the screen in the browser's title and history: by its heading, else by what its kind is called. */
  #name(el: HTMLElement, { record, scope, wnd }: Opening<Id>): void {
    const { titleManager } = this.#owner.app.platform;
    const { header, label = "" } = this.essense.wnd ?? {};
    const heading = el.querySelector(isPage(record) ? "h1" : "h1, .post-title")?.textContent.trim();
    if (isPage(record)) titleManager.opened(heading || (header ? "" : label), header);
    else if (wnd && record.history)
      scope.own(titleManager.window(heading || (typeof header === "string" ? header : label)));
  }

  /** Draws the screen's placeholder while its data is on the way, on phones only. Answers whether it did. */
  async #placeholder(target: HTMLElement | undefined, record: OpeningRecord<Id>): Promise<boolean> {
    const { app, map, parts } = this.#owner;
    if (!target || !map.preshell || !parts.preshell || !isMobile()) return false;
    const template = parts.preshell({ e: app.localization.e });
    await rifticker.frame();
    insert(target, template, "html");
    this.#scroll(record);
    return true;
  }

  async #drawInto(target: HTMLElement, template: Template, opening: Opening<Id>, fast: boolean): Promise<HTMLElement> {
    const { record, scope } = opening;
    // The jump to the top and the new content fall into one frame
    if (!placeOf(record)) this.#scroll(record);
    // A page is drawn at once, as somebody waits for it. Parts wait for the next frame, as many may come together
    if (isPart(record) && !record.insertimmediately && !fast) await scope.wait(rifticker.frame());
    const { el, again } = insert(target, template, record.inner ?? "html");
    Object.assign(opening, { el, again });
    this.#bindContent(el, opening);
    if (placeOf(record)) this.#scroll(record);
    return el;
  }

  async #drawOver(
    kind: "wnd" | "tooltip",
    given: HTMLElement | undefined,
    template: Template,
    opening: Opening<Id>,
  ): Promise<HTMLElement> {
    if (!opening.el) await opening.scope.wait(this.#owner.app.widgets.prepare());
    const open = () =>
      kind === "wnd" ? this.#openWindow(given, template, opening) : this.#openPopover(given, template, opening);
    const el = opening.el ? insert(opening.el, template, "html").el : await opening.scope.wait(open());
    Object.assign(opening, { el, again: (next: Template) => draw(el, next) });
    this.#bindContent(el, opening);
    return el;
  }

  #openWindow(parent: HTMLElement | undefined, template: Template, opening: Opening<Id>): Promise<HTMLElement> {
    const { essenseData, history, pip } = opening.record;
    const type = essenseData && "type" in essenseData ? essenseData.type : undefined;
    return new Promise((resolve) => {
      const descriptor = this.essense.wnd ?? {};
      const wnd = this.#owner.app.widgets.wnd({
        // `clbk`, and with it the screen's `init`, must not wait until the window has moved in
        fastClbk: true,
        ...descriptor,
        content: template,
        ...(pip && { pip }),
        ...(history && { hasPlace: true }),
        ...(typeof type === "string" && { type }),
        ...(parent && { el: parent }),
        clbk: (shown, el) => {
          descriptor.clbk?.(shown, el);
          resolve(el.querySelector<HTMLElement>(".wndcontent") ?? el);
        },
      });
      wnd.essenseDestroy = (key) => this.#floatClosed(key);
      opening.wnd = wnd;
    });
  }

  #openPopover(anchor: HTMLElement | undefined, template: Template, opening: Opening<Id>): Promise<HTMLElement> {
    return new Promise((resolve, reject) => {
      if (!anchor) return reject(new TypeError("A popover needs the element that it belongs to"));
      opening.popover = this.#owner.app.widgets.tooltip({
        ...this.essense.tooltip,
        el: anchor,
        content: template,
        open: true,
        clbk: ({ el }) => resolve(el),
        destroy: () => this.#floatClosed(),
      });
    });
  }

  #bindContent(el: HTMLElement, { scope, record }: Opening<Id>): void {
    noteHost(el, { scope, isPart: isPart(record) });
    this.#owner.app.nav.api.links(el, scope, record.additionalActions);
    void showBackgrounds(el).catch(() => {});
  }

  #scroll(record: OpeningRecord<Id>): void {
    const place = placeOf(record);
    if (!isPage(record) || record.noscroll || (place !== undefined && this.essense.keepsPlace)) return;
    this.#owner.app.actions.scroll(place ?? 0);
  }

  /** Ends the opening with its host, or when `place` has left the page. Both may happen before the screen stands. */
  #endWith(host: Scope | undefined, opening: Opening<Id>, place: HTMLElement | undefined): void {
    const { scope } = opening;
    const end = () => {
      if (scope.closed) return;
      if (opening.wnd) this.#close(opening, "auto");
      else this.#end(opening);
    };
    if (!host) return;
    scope.own(host.own(end));
    if (place) notePart(host, scope, place, end);
  }

  /** The window or popover has gone, whoever closed it. */
  #floatClosed(key?: string): void {
    const opening = this.#opening;
    if (!opening) return;
    delete opening.wnd;
    delete opening.popover;
    this.#end(opening, key);
    opening.record.closed?.(key, this.essense.clearparameters ?? []);
  }

  close(key?: string): void {
    if (this.#opening) this.#close(this.#opening, key);
  }

  /** Ends the page's opening; the next page draws over what stands. */
  end(): void {
    this.#finish(this.#opening);
  }

  /** Ends an opening and takes it from the page: closes its window or popover, or empties its element. */
  #close(opening: Opening<Id>, key?: string): void {
    const { wnd, popover, el, scope } = opening;
    if (wnd) wnd.close?.(false, key);
    else if (popover) popover.close();
    else if (!scope.closed) {
      this.#end(opening, key);
      if (el) clear(el);
    }
  }

  #end(opening: Opening<Id>, key?: string): void {
    const stays = this.#finish(opening, key);
    opening.answered?.();
    if (!stays && this.#opening === opening) this.dropped();
  }

  /** Runs the screen's own end, once, and gives everything back. Answers whether the instance wants to stay. */
  #finish(opening: Opening<Id> | undefined, key?: string): boolean {
    if (!opening || opening.scope.closed) return false;
    let stays = false;
    try {
      if (opening.el) stays = this.essense.destroy?.(key) === true;
    } catch (error) {
      reportError(error);
    }
    opening.scope.close();
    // The markup of a page stays until the next one is drawn. It keeps its closed scope, so nothing can be embedded
    // there
    if (opening.el && isPart(opening.record)) forgetHost(opening.el, opening.scope);
    return stays;
  }

  async #redirect(href: string): Promise<void> {
    await this.#owner.app.nav.api.load({ href, history: true, replaceState: true });
  }

  #common({ state, essenseData }: Pick<OpeningOf<Id>, "state" | "essenseData">): CommonData<Id> {
    const { app, map } = this.#owner;
    return { app, e: app.localization.e, state, module: map, user: app.user, essenseData, zsdk: app.zsdk };
  }

  /** Services come from the application by inheritance, so that those made later are found too. */
  #screen(): Screen<Id> {
    const { id, app, iclbks } = this.#owner;
    const members: Omit<Screen<Id>, keyof Services> = {
      id,
      app,
      iclbks,
      e: app.localization.e,
      embed: (other, el, essenseData) =>
        app.nav.api.load({ id: other, el, eid: makeid(), essenseData, within: this.#opening?.scope }),
      answer: (value) => {
        this.#opening?.answered?.(value);
        this.close();
      },
      close: (key) => this.close(key),
      redirect: (href) => this.#redirect(href),
      restart: () => this.restart(),
    };
    return Object.create(app, Object.getOwnPropertyDescriptors(members)) as Screen<Id>;
  }
}

/** Shows the last of the data that is given until the next frame, as long as the scope is open. */
function lastInFrame<Data extends object>(show: (data: Data) => void, scope: Scope): (data: Data) => void {
  let next: Data | undefined;
  return (data) => {
    const isWaiting = next !== undefined;
    next = data;
    if (isWaiting) return;
    rifticker.add(() => {
      const last = next;
      next = undefined;
      if (last && !scope.closed) show(last);
    });
  };
}

/**
 * Waits for a screen's work. The code "closed" only says that something in it gave way to something newer: no failure.
 */
export async function exceptClosed(work: Promise<void> | void): Promise<void> {
  try {
    await work;
  } catch (error) {
    if (codeOf(error) !== "closed") throw error;
  }
}

/** A window scrolls by itself. */
function scrollingOf(el: HTMLElement): Scrolling {
  return { grows: el.firstElementChild ?? el, getScroll: () => el.scrollTop, scroll: (to) => void (el.scrollTop = to) };
}

/** Where the page or the window was scrolled to when the person left it. */
function placeOf({ scroll, goback }: OpeningRecord): number | undefined {
  return scroll ?? goback?.scroll;
}
