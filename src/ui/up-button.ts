/** The button back to the page's beginning, or to wherever a screen wants; feeds and author pages have it once somebody has read on. */
import type { Scope } from "../base/scope";
import type { Translate } from "../localization/texts";
import type { PageActions, PageEvents } from "../page/events";
import { rifticker } from "../page/ticker";
import { html, icon, type Content } from "./html";
import { clear, draw } from "./insert";
import "./up-button.css";

export interface UpButtonHost {
  readonly e: Translate;
  readonly actions: Pick<PageActions, "scroll" | "getScroll">;
  readonly events: Pick<PageEvents, "scroll" | "resize">;
}

export interface UpButtonOptions {
  readonly class?: string;
  readonly icon?: Content;
  readonly text?: string;
  /**
   * On wide pages, where it stands with its words: the distance from the upper edge of the browser's window, as in CSS.
   */
  readonly top?: () => string;
  /** Pixels that somebody has scrolled before it counts as active; 0 is always. */
  readonly scrollTop?: number;
  /** In place of the way to the page's beginning. */
  readonly click?: (active: boolean) => void;
}

export interface UpButton {
  /** Looks again where it stands, after the screen has moved it. */
  apply(): void;
  destroy(): void;
}

/** Pixels. Wider pages have room for words. */
const WIDE = 1280;
const THRESHOLD = 250;
const SETTLED = 200;

/** Ends with the scope, or earlier with `destroy`. */
export function upbutton(el: HTMLElement, host: UpButtonHost, within: Scope, options: UpButtonOptions = {}): UpButton {
  const { e, actions, events } = host;
  const { scrollTop = THRESHOLD, top, click = () => actions.scroll(0) } = options;
  const scope = within.child();
  let isActive = false;
  let isFull = innerWidth > WIDE;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const words = options.text ?? e("tothetop");
  const show = () =>
    draw(
      el,
      html`
        <button
          class="upbutton ${isFull ? "full" : "mini"} ${isActive ? "active" : ""} ${options.class ?? ""}"
          style="${isFull && top ? `top: ${top()}` : ""}"
          aria-label="${words}"
          @click=${() => click(isActive)}
        >
          ${options.icon ?? icon("caret-up")}${isFull ? html`<span>${words}</span>` : ""}
        </button>
      `,
    );
  const follow = (position: number) => {
    if (isActive === position >= scrollTop) return;
    isActive = !isActive;
    rifticker.add(() => {
      if (!scope.closed) show();
    });
  };
  const apply = () => {
    clearTimeout(timer);
    timer = setTimeout(() => {
      isFull = innerWidth > WIDE;
      show();
    }, SETTLED);
    follow(actions.getScroll());
  };
  scope.hear(events.scroll, follow);
  scope.hear(events.resize, apply);
  scope.own(() => {
    clearTimeout(timer);
    clear(el);
  });
  isActive = actions.getScroll() >= scrollTop;
  show();
  return { apply, destroy: () => scope.close() };
}
