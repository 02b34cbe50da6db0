/** Holds the page still while windows, sheets or menus stand over it. Holders may overlap; the last one lets go. */
import type { ShellPlugins } from "./shell";
import { rifticker } from "./ticker";

/** How long the page's own jumps may follow a change, in milliseconds. */
const UNREST = 100;

export class ScrollLock {
  readonly #keyboard: ShellPlugins["keyboard"];
  #holders = 0;
  #quietFrom = 0;

  /** The phone's keyboard scrolls the page by itself, except on iOS; hand it over where it has to be told. */
  constructor(keyboard: ShellPlugins["keyboard"]) {
    this.#keyboard = keyboard;
  }

  /** Scroll events say nothing about the person right now: the lock was just taken or released. */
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
      // The page keeps its width, and windows cover the place of its scrollbar
      const scrollbar = innerWidth - clientWidth;
      if (!held) style.paddingInlineEnd = "";
      else if (scrollbar > 0) style.paddingInlineEnd = `${scrollbar}px`;
      style.overflow = held ? "hidden" : "";
      this.#keyboard?.disableScroll(held);
    });
  }
}
