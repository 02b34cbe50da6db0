/** Puts a floating piece at the element it belongs to, on the side with room, and keeps it there while the page moves. */
import type { Scope } from "../base/scope";
import { rifticker } from "../page/ticker";

export type Side = "bottom" | "top" | "left" | "right";

const GAP = 8;

export function keepAt(floating: HTMLElement, anchor: Element, scope: Scope, side: Side = "bottom"): void {
  floating.style.position = "fixed";
  let pending: number | undefined;
  const place = () => {
    pending ??= rifticker.add(() => {
      pending = undefined;
      const { x, y } = placeAt(anchor.getBoundingClientRect(), floating.getBoundingClientRect(), side);
      floating.style.inset = `${y}px auto auto ${x}px`;
    });
  };
  place();
  scope.own(() => rifticker.cancel(pending));
  scope.listen(window, "resize", place);
  scope.listen(document, "scroll", place, { capture: true, passive: true });
  const sizes = new ResizeObserver(place);
  sizes.observe(floating);
  scope.own(() => sizes.disconnect());
}

/** The corner of a piece of this size, inside the window; opposite to `side` where there is more room. */
export function placeAt(
  anchor: Pick<DOMRect, "left" | "right" | "top" | "bottom" | "width" | "height">,
  { width, height }: Pick<DOMRect, "width" | "height">,
  side: Side,
  page = { width: innerWidth, height: innerHeight },
): { x: number; y: number } {
  const room = {
    bottom: page.height - anchor.bottom,
    top: anchor.top,
    right: page.width - anchor.right,
    left: anchor.left,
  };
  const opposite = { bottom: "top", top: "bottom", left: "right", right: "left" } as const;
  const vertical = side === "top" || side === "bottom";
  const need = (vertical ? height : width) + 2 * GAP;
  const used = room[side] < need && room[opposite[side]] > room[side] ? opposite[side] : side;
  // Menus end where their button ends when they would leave the window
  const along = anchor.left + width + GAP > page.width ? anchor.right - width : anchor.left;
  const x = { bottom: along, top: along, right: anchor.right + GAP, left: anchor.left - width - GAP }[used];
  const y = { bottom: anchor.bottom + GAP, top: anchor.top - height - GAP, left: anchor.top, right: anchor.top }[used];
  return { x: within(x, width, page.width), y: within(y, height, page.height) };
}

function within(position: number, size: number, limit: number): number {
  return Math.round(Math.max(GAP, Math.min(position, limit - size - GAP)));
}
