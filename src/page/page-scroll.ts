/**
 * The page's one scroll position: tells it to everybody, hides and shows the phone's panels with it, and carries out the
 * scroll actions that screens share.
 */
import type { Scope } from "../base/scope";
import { _scrollTop } from "./animated-scroll";
import type { PageActions, PageEvents } from "./events";
import { tell } from "./listeners";
import { debounce, throttle } from "./pace";
import { LONG_PAGE, type Panels, panelsAfter, VIDEO_PAGE } from "./panels";
import { ScrollLock } from "./scroll-lock";
import type { ShellPlugins } from "./shell";
import type { Bars } from "./bars";
import { rifticker } from "./ticker";

/**
 * Milliseconds from one look at the position to the next, until scrolling counts as settled, and in which a scroll
 * event counts as caused by the program.
 */
const PACE = 100;
/** Beyond this position the page counts as scrolled. */
const SCROLLED = 120;

export interface ScrollHost {
  /** The touch layout is on. */
  readonly touch: () => boolean;
  /** A video is registered as playing. */
  readonly video: () => boolean;
  readonly bars: Pick<Bars, "set">;
  readonly pullToRefresh: { initparallax(): void; destroyparallax(): void };
  /** Takes the focus from the menu's search box. */
  readonly blursearch: () => void;
  /** Given where the phone's keyboard scrolls the page by itself and has to be told to stop. */
  readonly keyboard?: ShellPlugins["keyboard"];
}

export class PageScroll {
  readonly events: PageEvents = { scroll: new Map(), delayedscroll: new Map(), resize: new Map() };
  readonly actions: PageActions = {
    scroll: (position) => this.#scrollTo(position),
    getScroll: () => this.#read(),
    scrollToTop: () => this.#scrollTo(0),
    wscroll: () => this.#scrollTo(this.#scrollTop),
    backupscroll: () => this.backupscroll(),
    up: _scrollTop,
    offScroll: () => this.#lock.take(),
    onScroll: () => this.#lock.release(),
  };
  /** A video has the full screen. Meanwhile nobody is told how the page behind it moves. */
  fullscreenmode = false;
  /** The page is changing its size. The jumps that this causes are nobody's scrolling. */
  blockScroll = false;

  readonly #host: ScrollHost;
  readonly #lock: ScrollLock;
  readonly #root = document.documentElement;
  /** Where the program has scrolled to last, and the position that was read last. */
  #scrollTop = 0;
  #lastScrollTop = 0;
  /** The page's width when that position was read. */
  #lastWidth = 0;
  #pending: number | undefined;
  #byProgramUntil = 0;
  #panels: Panels = "neutral";
  #scrolled = false;
  #touching = false;

  constructor(host: ScrollHost) {
    this.#host = host;
    this.#lock = new ScrollLock(host.keyboard);
  }

  start(scope: Scope): void {
    const look = throttle(this.#look, PACE, scope);
    const settle = debounce(this.#settle, PACE, scope);
    const touch = (event: TouchEvent) => (this.#touching = event.touches.length > 0);
    const passive = { passive: true };
    scope.listen(
      window,
      "scroll",
      () => {
        // This is the jump that the lock itself causes. `look` would run when the lock has calmed down, and take it for
        // scrolling
        if (this.#lock.changing) return;
        look();
        settle();
      },
      passive,
    );
    for (const type of ["touchstart", "touchend", "touchcancel"] as const) scope.listen(window, type, touch, passive);
  }

  get lastScrollTop(): number {
    return this.#lastScrollTop;
  }

  /** Hides the phone's panels, or shows them again. */
  scrollmodedown(down: boolean): void {
    rifticker.add(() => toggle(this.#root, "scrollmodedown", down));
  }

  /**
   * Scrolls back to where the page was before a video took the full screen. Not while a phone is still turned: with
   * another width other posts stand at that position, and the browser keeps the old ones in view by itself.
   */
  backupscroll(): void {
    if (innerWidth === this.#lastWidth) this.#scrollTo(this.#lastScrollTop);
  }

  #read(): number {
    if (!this.fullscreenmode) {
      this.#lastScrollTop = scrollY;
      this.#lastWidth = innerWidth;
    }
    return scrollY;
  }

  #scrollTo(position: number): void {
    rifticker.cancel(this.#pending);
    this.#pending = rifticker.add(() => {
      this.#pending = undefined;
      this.#byProgramUntil = performance.now() + PACE;
      scrollTo({ top: position, behavior: "instant" });
      this.#scrollTop = position;
    });
  }

  get #ignored(): boolean {
    return this.fullscreenmode || this.blockScroll || this.#lock.changing;
  }

  get #byProgram(): boolean {
    return performance.now() < this.#byProgramUntil;
  }

  readonly #look = (): void => {
    if (this.#ignored) return;
    const previous = this.#lastScrollTop;
    const position = this.#read();
    tell(this.events.scroll, position, this.#byProgram);

    if (position > 0) this.#host.pullToRefresh.destroyparallax();
    else this.#host.pullToRefresh.initparallax();
    this.#markScrolled(position > SCROLLED);
    this.#applyPanels();
    if (this.#host.touch()) this.#movePanels(previous, position);
  };

  readonly #settle = (): void => {
    if (this.#ignored) return;
    rifticker.add(() => tell(this.events.delayedscroll, this.#lastScrollTop, this.#byProgram));
    if (this.#touching || !this.#host.touch()) return;
    this.#applyPanels();
    this.#panels = "neutral";
  };

  #markScrolled(scrolled: boolean): void {
    if (scrolled === this.#scrolled) return;
    this.#scrolled = scrolled;
    rifticker.add(() => {
      toggle(this.#root, "scrolled", scrolled);
      if (scrolled) this.#host.bars.set("page", undefined);
      else if (this.#root.classList.contains("allcontent")) this.#host.bars.set("page", "topfade");
    });
  }

  #movePanels(previous: number, position: number): void {
    const panels = panelsAfter(previous, position, this.#host.video() ? VIDEO_PAGE : LONG_PAGE);
    if (panels === undefined) return;
    this.#panels = panels;
    if (panels === "neutral") this.scrollmodedown(false);
    if (panels !== "hide" || this.#root.classList.contains("scrollmodedown")) return;
    this.scrollmodedown(true);
    this.#host.blursearch();
  }

  #applyPanels(): void {
    if (this.#panels !== "neutral") this.scrollmodedown(this.#panels === "hide");
  }
}

function toggle({ classList }: Element, name: string, on: boolean): void {
  if (classList.contains(name) !== on) classList.toggle(name, on);
}
