/**
 * What the phone's shell can do for the page. Screens call it everywhere: in browsers and on the desktop, and where a phone
 * lacks a plugin, nothing happens.
 */
import { CodedError } from "../base/coded-error";
import type { Translate } from "../localization/texts";
import { Bars } from "./bars";
import { inputs } from "./inputs";
import { developerNote } from "./phone/developer-note";
import type { Keyboard } from "./phone/keyboard";
import type { ScreenOrientationLock } from "./phone/orientation";
import type { SystemPictureInPicture } from "./phone/picture-in-picture";
import type { SafeArea } from "./phone/safe-area";
import type { PageScroll } from "./page-scroll";
import type { Shell } from "./shell";
import { rifticker } from "./ticker";

/** The rest of the application. Most of it is made later, so it is asked at every use. */
export interface MobileHost {
  theme(): string | undefined;
  readonly e: Translate;
  scrolling(): Pick<PageScroll, "fullscreenmode" | "backupscroll">;
}

export class Mobile {
  readonly #shell: Shell;
  readonly #host: MobileHost;
  #leavingFullscreen: ReturnType<typeof setTimeout> | undefined;

  readonly statusbar: Bars;
  /** Set at the start, where the phone's system has them. */
  keyboard: Keyboard | undefined;
  pip: SystemPictureInPicture | undefined;
  safeArea: SafeArea | undefined;
  screen: ScreenOrientationLock | undefined;
  readonly inputs = inputs;

  constructor(shell: Shell, host: MobileHost) {
    this.#shell = shell;
    this.#host = host;
    this.statusbar = new Bars(shell, () => host.theme());
  }

  /** Pixels under the status bar; notes at the top edge place themselves below. */
  get margintop(): number {
    return this.safeArea?.margintop ?? 0;
  }

  get barinsets(): SafeArea["barinsets"] {
    return this.safeArea?.barinsets;
  }

  readonly vibration = {
    /** A short tick under the finger. Android's is coarse, so it comes only where it is asked for. */
    small: (alsoOnAndroid = false): void => {
      const { haptics, vibrate } = this.#shell.plugins;
      if (this.#shell.ios) haptics?.impact("medium");
      else if (alsoOnAndroid) vibrate?.(50);
    },
  };

  /** Lets the person choose in the phone's own sheet. Answers the label's index; fails with "cancel" without a choice. */
  async menu(labels: readonly string[]): Promise<number> {
    const { actionSheet } = this.#shell.plugins;
    if (!actionSheet) throw new CodedError("notsupported");
    const theme = this.#host.theme() === "white" ? "light" : "dark";
    const index = (await actionSheet.show({ labels, cancel: this.#host.e("ucancel"), theme })) - 1;
    if (labels[index] === undefined) throw new CodedError("cancel");
    return index;
  }

  /** Keeps the screen from going dark: calls, uploads, the camera, long videos. */
  unsleep(on: boolean): void {
    const { keepAwake } = this.#shell.plugins;
    if (on) keepAwake?.on();
    else keepAwake?.off();
  }

  /** Lets the app go on behind others, with a notice that says why. */
  backgroundMode(kind: "mediaPlayback" | "mediaUploading" | boolean): void {
    const { background } = this.#shell.plugins;
    if (!background) return;
    if (kind === false) {
      background.disable();
      background.defaults({ type: "mediaPlayback" });
      return;
    }
    if (kind !== true) {
      const { e } = this.#host;
      const texts = `foreground_service_${kind}` as const;
      background.defaults({ type: kind, title: e(`${texts}_title`), text: e(`${texts}_text`) });
    }
    background.enable();
  }

  /**
   * A player has entered or left the system's full screen. `scrollsBack` is false when its page has gone, too: the next
   * page keeps its own position.
   */
  fullscreenmode(on: boolean, scrollsBack = true): void {
    if (!this.#shell.ios)
      rifticker.add(() => {
        if (on) this.screen?.unlock();
        else this.screen?.lock();
        this.statusbar.set("video", on ? "fullscreen" : undefined);
      });
    this.unsleep(on);
    const scrolling = this.#host.scrolling();
    clearTimeout(this.#leavingFullscreen);
    if (on) scrolling.fullscreenmode = true;
    else
      this.#leavingFullscreen = setTimeout(() => {
        scrolling.fullscreenmode = false;
        if (scrollsBack) scrolling.backupscroll();
        // Nobody was told of sizes and positions while the video had the full screen. This also keeps the way back from
        // counting as the person's scrolling
        window.dispatchEvent(new Event("resize"));
      }, 10);
  }

  /** Chooses where a call is heard. */
  audiotoggle(route = "SPEAKER"): void {
    this.#shell.plugins.audioRoute?.set(route);
  }

  /** Brings back the panels that scrolling has hidden. */
  removescrollmodedown(): void {
    const { classList } = document.documentElement;
    if (classList.contains("scrollmodedown")) rifticker.add(() => classList.remove("scrollmodedown"));
  }

  supportimagegallery(): boolean {
    return this.#shell.plugins.photoLibrary !== undefined;
  }

  memory(): void {
    this.#shell.plugins.webView?.onLowMemory(() => developerNote("Memory is low"));
  }

  async webviewchecker(): Promise<void> {
    const { webView } = this.#shell.plugins;
    if (webView) developerNote("Web view", await webView.describe().catch((error: unknown) => error));
  }
}
