/**
 * Scrolls the page or a part of it within a set time. With the browsers' own smooth scrolling nobody can choose the
 * time.
 */

export type Axis = "Top" | "Left";

/** Without an element, or with the application's main one, the page itself scrolls. */
export function ownScroller(el: Element | null | undefined): Element | undefined {
  return el && el.id !== "application" ? el : undefined;
}

/** With 0 milliseconds it jumps. */
export function _scrollTop(position: number, el?: Element | null, milliseconds = 200, axis: Axis = "Top"): void {
  const target = ownScroller(el) ?? document.scrollingElement ?? document.documentElement;
  const end = Number.isFinite(position) ? position : 0;
  const go = (to: number) =>
    target.scrollTo({ [axis === "Top" ? "top" : "left"]: to, behavior: "instant" } satisfies ScrollToOptions);
  if (!milliseconds || matchMedia("(prefers-reduced-motion: reduce)").matches) return go(end);

  const start = target[`scroll${axis}`];
  const from = performance.now();
  let reached = start;
  const step = () => {
    // The position isn't where the last step has left it: the person or a newer call is scrolling, and this one gives
    // way
    if (Math.abs(target[`scroll${axis}`] - reached) > 1.5) return;
    const share = Math.min(1, (performance.now() - from) / milliseconds);
    go(start + (end - start) * (0.5 - Math.cos(share * Math.PI) / 2));
    reached = target[`scroll${axis}`];
    if (share < 1) requestAnimationFrame(step);
  };
  requestAnimationFrame(step);
}
