/** Brings an element into view, in the page or in a part of it that scrolls by itself. Lengths are pixels. */
import { _scrollTop, type Axis, ownScroller } from "../page/animated-scroll";
import { isAndroidShell } from "../page/system";

export { _scrollTop };

/** Centres the target: on the screen from top to bottom, in the container from side to side. */
export function _scrollTo(
  target?: Element | null,
  container?: Element | null,
  time?: number,
  offset = 0,
  axis: Axis = "Top",
): void {
  if (!target) return;
  const { width, height } = target.getBoundingClientRect();
  const room = axis === "Top" ? innerHeight : (container?.clientWidth ?? innerWidth);
  let centring = ((axis === "Top" ? height : width) - room) / 2;
  // The keyboard of Android covers the lower half
  if (axis === "Top" && isAndroidShell()) centring += innerHeight / 4;
  _scrollTop(place(target, container, axis) + centring + offset, container, time, axis);
}

/** Puts the target's top edge, moved by the offset, at the top of the view. */
export function _scrollToTop(target?: Element | null, container?: Element | null, time?: number, offset = 0): void {
  if (target) _scrollTop(place(target, container, "Top") + offset, container, time);
}

/** Puts the target's bottom edge, moved by the offset, at the top of the view. */
export function _scrollToBottom(target?: Element | null, container?: Element | null, time?: number, offset = 0): void {
  if (target) _scrollToTop(target, container, time, target.getBoundingClientRect().height + offset);
}

/** Where the target begins in the scrolled content. */
function place(target: Element, container: Element | null | undefined, axis: Axis): number {
  const side = axis === "Top" ? "top" : "left";
  const start = target.getBoundingClientRect()[side];
  const scroller = ownScroller(container);
  if (!scroller) return start + (axis === "Top" ? scrollY : scrollX);
  return start - scroller.getBoundingClientRect()[side] + scroller[`scroll${axis}`];
}
