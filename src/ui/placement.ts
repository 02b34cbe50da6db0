/** Puts a floating piece at the element it belongs to, on the side with room, and keeps it there while the page moves. */
import type { Scope } from "../base/scope";
import { rifticker } from "../page/ticker";

export type Side = "bottom" | "top" | "left" | "right";

export interface Place {
  readonly anchor: Element;
  readonly side?: Side | undefined;
  /** Called when the anchor was scrolled out of sight. */
  readonly lost: () => void;
}

const GAP = 8;

/** The style sheet reads the place from `--x` and `--y`, or has a better one for small pages. */
export function keepAt(floating: HTMLElement, { anchor, side = "bottom", lost }: Place, scope: Scope): void {
  let pending: number | undefined;
  let seen = false;
  const place = () => {
    pending ??= rifticker.add(() => {
      pending = undefined;
      // The anchor may have gone because its list was drawn anew: the floating piece stays where it is
      if (!anchor.isConnected) return;
      const { clientWidth: width, clientHeight: height } = document.documentElement;
      const at = anchor.getBoundingClientRect();
      const visible = at.bottom > 0 && at.top < height && at.right > 0 && at.left < width;
      if (seen && !visible) return lost();
      seen ||= visible;
      const { x, y } = placeAt(at, { width: floating.offsetWidth, height: floating.offsetHeight }, side, {
        width,
        height,
      });
      floating.style.setProperty("--x", `${x}px`);
      floating.style.setProperty("--y", `${y}px`);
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

type Size = Pick<DOMRect, "width" | "height">;

/** The corner of a piece of this size, inside the page; opposite to `side` where there is more room. */
export function placeAt(
  anchor: Pick<DOMRect, "left" | "right" | "top" | "bottom">,
  { width, height }: Size,
  side: Side,
  page: Size,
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
  // A menu that would reach beyond the page's edge ends where its button ends
  const along = anchor.left + width + GAP > page.width ? anchor.right - width : anchor.left;
  const x = { bottom: along, top: along, right: anchor.right + GAP, left: anchor.left - width - GAP }[used];
  const y = { bottom: anchor.bottom + GAP, top: anchor.top - height - GAP, left: anchor.top, right: anchor.top }[used];
  return { x: within(x, width, page.width), y: within(y, height, page.height) };
}

function within(position: number, size: number, limit: number): number {
  return Math.round(Math.max(GAP, Math.min(position, limit - size - GAP)));
}
