/** Pins an element to an edge of the view while the block that it belongs to scrolls past. */
import type { Scope } from "../base/scope";
import { rifticker } from "../page/ticker";

/** Pixels by which the block counts as higher, and as longer at its end. */
type Offset = readonly [top: number, bottom: number];

export interface CaptionOptions {
  /** What is pinned. */
  readonly caption: HTMLElement;
  /** The block; the caption's parent unless told otherwise. */
  readonly container?: HTMLElement;
  /** What scrolls, if not the page. */
  readonly _in?: HTMLElement;
  readonly pos?: "top" | "bottom";
  readonly offset?: Offset;
  /** Leaves no gap where the caption was. */
  readonly removeSpacer?: boolean;
  readonly spacerHeight?: number;
  readonly zIndex?: number;
  /** Counts in place of the caption's height at the block's end. */
  readonly iniHeight?: number;
  /** Replace the scroll positions between which the caption is pinned. */
  readonly calculations?: {
    top?(caption: HTMLElement, offset: Offset): number;
    bottom?(caption: HTMLElement, offset: Offset): number;
  };
}

export class Caption {
  readonly #options: CaptionOptions;
  readonly #container: HTMLElement;
  #offset: Offset;
  #scroller: HTMLElement | undefined;
  #owner: Scope | undefined;
  #following: Scope | undefined;
  #spacer: HTMLElement | undefined;
  #pinned = false;

  constructor(options: CaptionOptions) {
    this.#options = options;
    this.#container = options.container ?? options.caption.parentElement ?? options.caption;
    this.#offset = options.offset ?? [0, 0];
    this.#scroller = options._in;
  }

  /** Follows the scrolling until `destroy`, or until the scope closes. */
  init(owner: Scope): this {
    this.#owner = owner;
    this.#follow();
    return this;
  }

  setOffset(offset: Offset): void {
    this.#offset = offset;
    this.clear();
    this.action();
  }

  setIn(scroller?: HTMLElement): void {
    this.#scroller = scroller;
    this.#follow();
    this.action();
  }

  destroy(): void {
    this.#following?.close();
  }

  /** Pins or unpins after where the page is now. */
  readonly action = (): void => {
    // A block that is not shown has no place
    if (this.#container.getClientRects().length === 0) return;
    const { caption, pos = "top" } = this.#options;
    const scrolled = this.#scroller?.scrollTop ?? scrollY;
    const { top, bottom } = this.#limits(scrolled);
    const edge = pos === "top" ? scrolled : scrolled + (this.#scroller?.clientHeight ?? innerHeight);
    const end = pos === "top" ? bottom : bottom + caption.offsetHeight;
    if (edge <= top || edge >= end) this.clear();
    else if (this.#pinned) this.#fit();
    else this.#pin();
  };

  clear(): void {
    if (!this.#pinned) return;
    this.#pinned = false;
    const { caption, pos = "top" } = this.#options;
    rifticker.add(() => {
      this.#spacer?.remove();
      caption.classList.remove("cf_caption");
      Object.assign(caption.style, { position: "", zIndex: "", width: "auto", [pos]: "0px" });
    });
  }

  #follow(): void {
    this.#following?.close();
    const scope = this.#owner?.child();
    this.#following = scope;
    scope?.own(() => this.clear());
    scope?.listen(this.#scroller ?? window, "scroll", this.action, { passive: true });
    scope?.listen(window, "resize", () => this.#pinned && this.#fit(), { passive: true });
  }

  /** The scroll positions between which the view's edge lies in the block. */
  #limits(scrolled: number): { top: number; bottom: number } {
    const { caption, iniHeight = caption.offsetHeight, calculations } = this.#options;
    const block = this.#container.getBoundingClientRect();
    const view = this.#scroller?.getBoundingClientRect().top ?? 0;
    const top = block.top - view + scrolled - this.#offset[0];
    return {
      top: calculations?.top?.(caption, this.#offset) ?? top,
      bottom: calculations?.bottom?.(caption, this.#offset) ?? top + block.height + this.#offset[1] - iniHeight,
    };
  }

  #pin(): void {
    this.#pinned = true;
    const { caption, pos = "top", zIndex = 3, removeSpacer, spacerHeight } = this.#options;
    const { width, height } = caption.getBoundingClientRect();
    const pinnedWidth = removeSpacer ? this.#container.clientWidth : width;
    rifticker.add(() => {
      if (!removeSpacer) {
        this.#spacer = document.createElement("div");
        this.#spacer.className = "cf_spacer";
        Object.assign(this.#spacer.style, { width: `${width}px`, height: `${spacerHeight ?? height}px` });
        caption.before(this.#spacer);
      }
      caption.classList.add("cf_caption");
      const place = { position: "fixed", zIndex: String(zIndex), [pos]: `${this.#offset[0]}px` };
      Object.assign(caption.style, { ...place, width: `${pinnedWidth}px` });
    });
  }

  #fit(): void {
    const width = `${this.#container.clientWidth}px`;
    const { style } = this.#options.caption;
    if (style.width !== width) rifticker.add(() => (style.width = width));
  }
}
