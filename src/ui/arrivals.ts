/** How windows, sheets and menus come and go. */
import type { Scope } from "../base/scope";
import { isTablet } from "../page/device";
import { throttle } from "../page/pace";
import { SwipeParallaxNew, type Way } from "./gestures";

/** Milliseconds that something takes to arrive or to leave: `--calm` of the tokens. Nothing travels with reduced motion. */
export function travelTime(): number {
  return matchMedia("(prefers-reduced-motion: reduce)").matches ? 0 : 220;
}

/** Takes a piece that is on its way out from everybody: pointers, the focus and screen readers pass it by. */
export function retire(el: HTMLElement): void {
  el.inert = true;
  el.ariaHidden = "true";
}

/** Lets a piece fade or sink before it leaves the page. */
export function leave(el: HTMLElement): void {
  const time = travelTime();
  if (time === 0) return el.remove();
  retire(el);
  el.classList.add("leaving");
  setTimeout(() => el.remove(), time);
}

export interface Pull {
  /** What moves with the finger. */
  readonly sheet: HTMLElement;
  /** What answers to the finger, if that is only a part of the sheet. */
  readonly area?: HTMLElement | undefined;
  /** What scrolls inside the sheet; it can be pulled only from its top. */
  readonly scroller: Element;
  readonly way?: Way;
  readonly close: () => void;
}

/** Lets a finger pull a sheet away, on phones and tablets. */
export function pullAway({ sheet, area = sheet, scroller, way = "down", close }: Pull, scope: Scope): void {
  if (!isTablet()) return;
  let swipe: SwipeParallaxNew | undefined;
  const disarm = () => {
    swipe?.destroy();
    swipe = undefined;
  };
  // Ordinary scrolling inside a sheet never passes through the gesture
  const arm = () => {
    if (scroller.scrollTop > 1) return disarm();
    const away = { trueshold: 20, distance: 100, clbk: close, constraints: atTop };
    swipe ??= new SwipeParallaxNew({ el: area, transformel: sheet, directions: { [way]: away } }).init();
  };
  arm();
  scope.listen(scroller, "scroll", throttle(arm, 50, scope), { passive: true });
  scope.own(disarm);
}

/** Inside a part that is scrolled, a finger scrolls back first. */
function atTop({ target }: TouchEvent): boolean {
  const area = target instanceof Element ? target.closest(".customscroll") : null;
  return !area || area.scrollTop <= 1;
}
