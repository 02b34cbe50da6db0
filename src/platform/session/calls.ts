/**
 * Calls are drawn and carried by an element of the network's makers. It tells of each call's life here, so that the lock, the screen, the sound
 * and the videos of the application go along.
 */
import { hexDecode } from "../../base/hex-text";
import type { Application } from "../../frame/application";
import { developerNote } from "../../page/phone/developer-note";
import type { ShortForm } from "../../records/profiles";
import { isAddress } from "../money/receivers";
import type { CallState } from "./pinlock/pinlock";

export interface ActiveCall {
  readonly call: unknown;
  readonly ui: CallWindow;
}

interface CallWindow {
  readonly view?: string;
  readonly root: HTMLElement;
  toMini(): void;
}

type App = Pick<Application, "localization" | "mobile" | "platform" | "sdk" | "zsdk">;

/** Milliseconds in which the call's window takes its new shape. */
const SHAPED = 100;
const KEY = "call";

export class Calls {
  readonly #app: App;
  readonly #pauseVideo: () => void;
  #shaping: ReturnType<typeof setTimeout> | undefined;

  constructor(app: App, pauseVideo: () => void) {
    this.#app = app;
    this.#pauseVideo = pauseVideo;
  }

  async changeTitle(text: string): Promise<void> {
    const { titleManager } = this.#app.platform;
    if (text) titleManager.add(text);
    else titleManager.clear();
  }

  /** By the name in the chat: the address in hexadecimal digits, and the chat's server. Never fails. */
  async getUserInfo(id: string): Promise<ShortForm> {
    const { sdk, zsdk } = this.#app;
    const decoded = hexDecode(id.split(":", 1).join("").replace("@", ""));
    const address = isAddress(decoded) ? decoded : "";
    if (address) await sdk.users.getone(address, true);
    return zsdk.userInfo.getShortForm(address);
  }

  async onError(error: unknown): Promise<void> {
    developerNote(String(error));
  }

  async onInitCall(): Promise<void> {
    await this.#app.sdk.pinlock.ifSet((lock) => lock.activity(true));
  }

  async onIncomingCall(): Promise<void> {
    if (document.fullscreenElement) await document.exitFullscreen().catch(() => {});
    this.#pauseVideo();
    await this.#tellLock("incoming");
  }

  async onConnected(call: unknown, ui: CallWindow): Promise<void> {
    const { mobile, platform } = this.#app;
    mobile.audiotoggle();
    this.#pauseVideo();
    mobile.unsleep(true);
    platform.activecall = { call, ui };
    platform.clbks._unfocus.set(KEY, () => void this.#shrink(ui));
    await Promise.all([this.#goOnBehind("mediaPlayback"), this.#tellLock("active"), this.changeView()]);
  }

  /** Also of a call that nobody has taken. */
  async onEnded(): Promise<void> {
    const { mobile, platform } = this.#app;
    platform.activecall = undefined;
    platform.clbks._unfocus.delete(KEY);
    mobile.unsleep(false);
    await Promise.all([this.#goOnBehind(false), this.#tellLock(false), this.changeView()]);
  }

  /** A call that fills the screen hides the phone's bars. */
  async changeView(): Promise<void> {
    const { mobile, platform } = this.#app;
    clearTimeout(this.#shaping);
    this.#shaping = setTimeout(() => {
      const { activecall } = platform;
      const isLarge = activecall !== undefined && activecall.ui.view !== "mini";
      mobile.statusbar.set("call", isLarge ? "fullscreen" : undefined);
    }, SHAPED);
  }

  /** Whoever leaves a phone's application goes on talking, and sees with whom. */
  async #shrink(ui: CallWindow): Promise<void> {
    const { pip } = this.#app.mobile;
    if (!(await pip?.supported())) return;
    ui.toMini();
    await pip?.enable(ui.root);
  }

  /** Where the phone can't show the call in a small picture. */
  async #goOnBehind(kind: "mediaPlayback" | false): Promise<void> {
    const { mobile } = this.#app;
    if (!(await mobile.pip?.supported())) mobile.backgroundMode(kind);
  }

  async #tellLock(state: CallState): Promise<void> {
    await this.#app.sdk.pinlock.ifSet((lock) => lock.call(state));
  }
}
