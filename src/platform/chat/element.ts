/**
 * The chat element in the page: what it is told, how it is shown over the application and hidden again, and its notices
 * while nobody looks at the desktop's window.
 */
import { MD5 } from "../../base/fingerprints";
import { bytesToHex } from "../../base/hex-bytes";
import { Scope } from "../../base/scope";
import { waitPromise } from "../../base/wait";
import type { Application } from "../../frame/application";
import { splitHref } from "../../frame/href";
import { isTablet } from "../../page/device";
import { importScript } from "../../page/foreign-files";
import { tell } from "../../page/listeners";
import { rifticker } from "../../page/ticker";
import { SwipeParallaxNew } from "../../ui/gestures";
import { openLayer } from "../../ui/layers";
import { drawRoundedImage } from "../../ui/rounded-picture";
import type { Chat } from "./chat";
import type { ChatCore, ChatEvent } from "./core";
import "./chat.css";

const TAG = "zudoro-zazerev";
const FILE = "chat/zudoro-zazerev.min.js";
const CALLS = "chat/corvellaCalls.min.js";
const BAR = "chat";
const SCROLLING = 300;
const PICTURE = 200;
/**
 * `SWIPE`: pixels that a finger has to go to leave the chat. `UNSWIPED`: parts of the chat that fingers move
 * themselves, so that a swipe there doesn't leave it.
 */
const SWIPE = 30;
const UNSWIPED = '[class*="noswipepnt"]';
const CAPTIONS = { encrypted: "e13345", message: "e133452", invite: "e133453" } as const;

/**
 * Loads the chat's package from the application's own files and nowhere else, as the element gets the person's key. If
 * the package for calls doesn't come, people can write to each other without it.
 */
export async function loadElement({ meta }: Pick<Application, "meta">): Promise<{ readonly hasCalls: boolean }> {
  const load = (file: string) => importScript(`${file}?v=${encodeURIComponent(meta.version)}`);
  const calls =
    meta.calls === true &&
    load(CALLS).then(
      () => true,
      () => false,
    );
  await load(FILE);
  return { hasCalls: await calls };
}

export class ChatElement {
  readonly #chat: Chat;
  readonly #hasCalls: boolean;
  readonly #scope = new Scope();
  readonly #wrapper = document.createElement("div");
  readonly #element = document.createElement(TAG);
  #swipe: SwipeParallaxNew | undefined;
  #isShown = false;
  /**
   * Whether the chat was opened over the whole page, which then can't be scrolled. Noted, as the layout may have
   * changed by the time it closes.
   */
  #coversPage = false;
  /** Gives up the place above the windows that were open when the chat was asked for. */
  #sink = () => {};

  constructor(chat: Chat, hasCalls: boolean) {
    this.#chat = chat;
    this.#hasCalls = hasCalls;
    const { platform, user } = chat.app;
    this.#wrapper.className = "chat";
    this.refresh();
    const key = user.keys()?.privateKey;
    // Properties, not attributes: the key must not stand in the page's markup
    Object.assign(this.#element, {
      privatekey: key ? bytesToHex(key) : "",
      link: (core: ChatCore) => this.link(core),
      unlink: () => this.unlink(),
      ...(hasCalls && { getCallsOptions: platform.getCallsOptions }),
    });
    this.#wrapper.append(this.#element);
    document.body.append(this.#wrapper);
    this.listen();
  }

  destroy(): void {
    this.#hide();
    this.#release();
    this.#scope.close();
    this.#swipe?.destroy();
    const { matrix } = globalThis as { readonly matrix?: { destroy?(): void } };
    matrix?.destroy?.();
    this.#wrapper.remove();
  }

  /** Takes the token for push messages away. The element itself tells its server. */
  forgetDevice(): void {
    this.#element.setAttribute("fcmtoken", "");
  }

  refresh(): void {
    const { localization, mobile, mobileview, options, platform, sdk, user, zeltdisable } = this.#chat.app;
    const address = user.address.value;
    const flag = (on: boolean) => (on ? "true" : "");
    const attributes = {
      address,
      tessarine: flag(!mobileview),
      recording: "true",
      iscallsenabled: flag(this.#hasCalls),
      mobile: flag(mobileview),
      ctheme: sdk.theme.current || "white",
      localization: localization.key,
      fcmtoken: this.#chat.pushToken,
      viewtype: isTablet() ? "split" : "single",
      isSoundAvailable: String(sdk.usersettings.meta.sound.value !== false),
      zeltdisabled: String(zeltdisable),
      massmailingenabled: String(platform.istest() || sdk.user.type() !== ""),
      device: MD5(options.device + address),
      cssrules: "[]",
      pip: String(mobile.pip?.enabled === true),
    };
    for (const [name, value] of Object.entries(attributes)) this.#element.setAttribute(name, value);
  }

  /** Listens for the chat's notices, and on touch screens for the swipe that leaves it. */
  listen(): void {
    this.#chat.clbks.NOTIFICATION.set("global", (event) => void this.#notify(event).catch(reportError));
    const isTouch = this.#chat.app.mobileview;
    if (isTouch === (this.#swipe !== undefined)) return;
    this.#swipe?.destroy();
    this.#swipe = isTouch ? this.#swipeAway() : undefined;
  }

  #swipeAway(): SwipeParallaxNew {
    const mayLeave = () => {
      const { core } = this.#chat;
      return core !== undefined && core.canback?.() !== false;
    };
    const isFree = (event: TouchEvent) =>
      !event.composedPath().some((part) => part instanceof Element && part.matches(UNSWIPED));
    const left = {
      trueshold: SWIPE,
      constraints: (event: TouchEvent) => mayLeave() && isFree(event),
      clbk: () => mayLeave() && this.#leave(),
    };
    return new SwipeParallaxNew({ el: this.#wrapper, directions: { left } }).init();
  }

  link(core: ChatCore): void {
    const { app } = this.#chat;
    // The person has signed out while the element was loading
    if (this.#scope.closed) return;
    core.update({ block: { height: app.platform.currentBlock } });
    Object.assign(core, {
      apptochat: (link?: string) => this.#show(link),
      backtoapp: (link?: string) => this.#leave(link),
      activeChange: (isShown: boolean) => this.#activate(isShown),
    });
    this.#chat.core = core;
    core.hideOptimization(app.mobileview);
    core.hideInParent(app.mobileview);
    core.externalLink(this.#chat);
    this.#tellMenus();
    void this.#chat.connect().catch(reportError);
  }

  unlink(): void {
    if (this.#scope.closed) return;
    this.#chat.connectWith = this.#chat.joinRoom = undefined;
    this.#hide();
    this.#release();
  }

  #release(): void {
    const { core } = this.#chat;
    if (!core) return;
    core.destroyExternalLink();
    this.#chat.core = undefined;
    this.#tellMenus();
  }

  #tellMenus(): void {
    const { nav } = this.#chat.app;
    tell(nav.clbks.history, nav.get.href());
  }

  #show(link?: string): void {
    const { app, core } = this.#chat;
    blur();
    if (link) core?.gotoRoute(link);
    this.#activate(true);
    this.#sink();
    this.#sink = openLayer(this.#wrapper, { modal: false, focus: false });
    if (this.#isShown) return;
    this.#isShown = true;
    this.#wrapper.classList.add("active");
    this.#coversPage = app.mobileview;
    if (this.#coversPage) {
      app.mobile.statusbar.push(BAR, "theme");
      app.actions.offScroll();
      app.nav.api.history.addParameters({ pc: "1" });
    }
    core?.hideInParent(false);
    if (app.mobileview) core?.hideOptimization(false);
    tell(this.#chat.clbks.SHOWING, true);
  }

  /** Hides the chat. A link that was pressed in it opens in the application. */
  #leave(link?: string): void {
    const { app } = this.#chat;
    if (app.mobileview || this.#coversPage) app.nav.api.history.removeParameters(["pc"], { replaceState: true });
    if (link) {
      const own = app.nav.thisSiteLink(link);
      const { path, parameters } = splitHref(own);
      if (path === "index" && parameters["ext"])
        return void app.sdk.external.open(parameters["ext"]).catch(reportError);
      const isPost = path === "index" && !parameters["v"] && (parameters["s"] || parameters["i"] || parameters["p"]);
      const href = isPost ? own.replace(/^index/, "post") : own;
      void app.nav.api.load({ href, history: true, handler: true }).catch(() => {});
    }
    this.#hide();
  }

  #hide(): void {
    const { app, core } = this.#chat;
    this.#activate(false);
    if (!this.#isShown) return;
    this.#isShown = false;
    this.#wrapper.classList.remove("active");
    app.mobile.statusbar.pop(BAR);
    blur();
    this.#sink();
    core?.cancelshare?.();
    core?.hideInParent(app.mobileview);
    core?.hideOptimization(app.mobileview);
    if (this.#coversPage) void waitPromise(SCROLLING).then(() => app.actions.onScroll());
    this.#coversPage = false;
    tell(this.#chat.clbks.SHOWING, false);
  }

  /** While the chat is shown, the small window makes room for it and the screen stays awake. */
  #activate(isShown: boolean): void {
    const { mobile } = this.#chat.app;
    rifticker.add(() => document.documentElement.classList.toggle("chat-active", isShown));
    mobile.unsleep(isShown);
  }

  async #notify(event: ChatEvent): Promise<void> {
    const { localization, shell } = this.#chat.app;
    const { ctype, icon = "", title = "", roomId } = event;
    const { type, content = {}, decrypted } = event.event?.event ?? {};
    if (!shell.channels || document.hasFocus() || !ctype || !(ctype in CAPTIONS) || type !== "m.room.message") return;
    await localization.more("interface").catch(() => {});
    const { e } = localization;
    const { msgtype, message = "" } = content;
    const words = msgtype === "m.image" ? e("image") : msgtype === "m.file" ? e("file") : (decrypted?.body ?? message);
    const image = await drawRoundedImage(icon, PICTURE / 2, PICTURE, PICTURE);
    const notice = { title: `${title} ${e(CAPTIONS[ctype])}`, body: words.trim(), image, roomid: roomId };
    shell.channels.send("electron-notification-show", notice);
  }
}

function blur(): void {
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
}
