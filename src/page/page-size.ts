/** The page's one size: follows the browser's window, keeps the lengths that style sheets read, and tells everybody. */
import type { Scope } from "../base/scope";
import type { Layout } from "./layout";
import { tell } from "./listeners";
import { debounce } from "./pace";
import type { PageScroll } from "./page-scroll";
import type { Shell } from "./shell";
import { rifticker } from "./ticker";

/** Milliseconds until a new size is taken as final, and again until the scroll jumps that it has caused are over. */
const SETTLING = 100;

export interface SizeHost {
  readonly shell: Pick<Shell, "kind" | "ios">;
  readonly scrolling: Pick<PageScroll, "events" | "actions" | "fullscreenmode" | "blockScroll">;
  readonly layout: Pick<Layout, "istouchstyle" | "checkTouchStyle">;
  readonly inputFocused: () => boolean;
}

export class PageSize {
  readonly #host: SizeHost;
  #height = 0;
  #width = 0;

  constructor(host: SizeHost) {
    this.#host = host;
  }

  /** The inner size of the browser's window; 0 before the start. */
  get height(): number {
    return this.#height;
  }

  get width(): number {
    return this.#width;
  }

  start(scope: Scope): void {
    const { shell, layout, scrolling } = this.#host;
    this.#measure();
    const androidShell = shell.kind === "phone" && !shell.ios;
    const { style } = document.documentElement;
    style.setProperty("--keyboardheight", "0px");
    // The phone's system tells the height of its own bar later
    style.setProperty("--app-margin-bottom-default", androidShell ? "0px" : "40px");
    this.#write();
    layout.istouchstyle();

    let release: (() => void) | undefined;
    const settle = debounce(
      () => {
        // This has to happen on every path, or nobody would be told of scrolling again
        release = scope.timeout(() => (scrolling.blockScroll = false), SETTLING);
        // A keyboard that opens under an input must not lay the page out anew
        if (this.#host.inputFocused()) window.addEventListener("focusout", later, { once: true, signal: scope.signal });
        else this.#resized();
      },
      SETTLING,
      scope,
    );
    const later = () => settle();
    scope.listen(window, "resize", () => {
      release?.();
      scrolling.blockScroll = true;
      settle();
    });
  }

  #resized(): void {
    const { scrolling, layout } = this.#host;
    if (scrolling.fullscreenmode) return;
    const scrollTop = scrolling.actions.getScroll();
    this.#measure();
    const { height, width } = this;
    rifticker.add(() => {
      this.#write();
      tell(scrolling.events.resize, { scrollTop, height, width });
    });
    layout.checkTouchStyle();
  }

  #measure(): void {
    this.#height = innerHeight;
    this.#width = innerWidth;
  }

  #write(): void {
    document.documentElement.style.setProperty("--vh", `${this.#height / 100}px`);
  }
}
