/**
 * Which of the two layouts the page has: for fingers ("touch") or for a wide page with a mouse ("wide"). The root
 * element carries exactly one of these classes.
 */
import type { Shell } from "./shell";
import { rifticker } from "./ticker";

/** Pixels. Narrower pages get the touch layout on every device. The style sheets change at the same width. */
const WIDE = 768;

/** Who has to hear that the layout changed, in this order. */
export interface LayoutHost {
  /** The chat, once there is one. */
  chat(): { changeMobile(): void; initevents(): void } | undefined;
  /** Starts the loaded screens again that are built differently in each layout. */
  restartScreens(): void;
}

export class Layout {
  readonly #shell: Pick<Shell, "kind" | "television">;
  readonly #host: LayoutHost;
  #touch = false;

  constructor(shell: Pick<Shell, "kind" | "television">, host: LayoutHost) {
    this.#shell = shell;
    this.#host = host;
  }

  /** The touch layout is on. */
  get mobileview(): boolean {
    return this.#touch;
  }

  istouchstyle(): void {
    const touch = this.#wanted();
    this.#touch = touch;
    rifticker.add(() => {
      const { classList } = document.documentElement;
      classList.toggle("touch", touch);
      classList.toggle("wide", !touch);
      // Wide pages never hide their bar, so they wouldn't bring it back either
      if (!touch) classList.remove("scrollmodedown");
    });
  }

  /** Called after the page has changed its size. */
  checkTouchStyle(): void {
    if (this.#wanted() === this.#touch) return;
    this.istouchstyle();
    const chat = this.#host.chat();
    chat?.changeMobile();
    chat?.initevents();
    this.#host.restartScreens();
  }

  #wanted(): boolean {
    const { kind, television } = this.#shell;
    if (kind === "desktop" || television) return false;
    // Not `isTablet`: it keeps its first answer, and the phone's shell may mark the device after the first layout
    const { classList } = document.documentElement;
    return kind === "phone" || classList.contains("mobile") || classList.contains("tablet") || innerWidth < WIDE;
  }
}
