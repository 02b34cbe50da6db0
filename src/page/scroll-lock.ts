/** Holds the page still while windows, sheets or menus stand over it. Holders may overlap; the last one lets go. */
import type { ShellPlugins } from "./shell";
import { rifticker } from "./ticker";

/** Milliseconds after a change of the lock in which the page may still jump by itself. */
const UNREST = 100;

export class ScrollLock {
  readonly #keyboard: ShellPlugins["keyboard"];
  #holders = 0;
  #quietFrom = 0;

  /**
   * On phones other than iPhones the keyboard scrolls the page by itself. Hand it over where it has to be told to stop.
   */
  constructor(keyboard: ShellPlugins["keyboard"]) {
    this.#keyboard = keyboard;
  }

  /** The lock was taken or released just now: scroll events don't come from the person. */
  get changing(): boolean {
    return performance.now() < this.#quietFrom;
  }

  take(): boolean {
    this.#holders++;
    if (this.#holders > 1) return false;
    this.#apply();
    return true;
  }

  release(): void {
    this.#holders = Math.max(0, this.#holders - 1);
    if (this.#holders === 0) this.#apply();
  }

  #apply(): void {
    this.#quietFrom = performance.now() + UNREST;
    rifticker.add(() => {
      const held = this.#holders > 0;
      const { style, clientWidth } = document.documentElement;
      // The page keeps its width when its scrollbar goes, so that nothing in it moves sideways
      const scrollbar = innerWidth - clientWidth;
      if (!held) style.paddingInlineEnd = "";
      else if (scrollbar > 0) style.paddingInlineEnd = `${scrollbar}px`;
      style.overflow = held ? "hidden" : "";
      this.#keyboard?.disableScroll(held);
    });
  }
}
