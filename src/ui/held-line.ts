/**
 * Keeps the line that somebody reads where it is when a list gets another width, because a phone is turned or the
 * browser's window is pulled. Browsers hold a place only while the width stays.
 */
import type { Scope } from "../base/scope";
import { inputs } from "../page/inputs";
import { debounce } from "../page/pace";

/**
 * The element at the reader's line, with those around it; the innermost comes first. `part` says how far into it the
 * line lies, `top` at which height that is on the screen.
 */
interface Place {
  readonly around: readonly Element[];
  readonly part: number;
  readonly top: number;
}

/** Milliseconds after the last scrolling, and after another width until all has found its new place. */
const RESTED = 100;
const SETTLED = 1000;

/**
 * `line` answers how far below the upper edge of the browser's window the reader's eyes begin; NaN while they are at
 * something else. What doesn't stand in the page itself names what scrolls it.
 */
export function holdLine(list: HTMLElement, line: () => number, scope: Scope, scroller?: Element): void {
  const root = scroller ?? document.documentElement;
  let place: Place | undefined;
  /** A field that still has the focus, though its writer has scrolled on and reads. */
  let left: Element | undefined;
  // The observer tells the first width. To ask for it here would make the browser lay out the page before it has to
  let width = 0;
  let heldUntil = 0;
  let heldAt = Infinity;
  const note = debounce(
    () => {
      // Whoever turns the phone back finds the same line, not the one that came to stand there
      if (list.clientWidth !== width || Math.abs(root.scrollTop - heldAt) <= 1) return;
      // Who is at the page's top stays there, whatever comes above the list
      place = root.scrollTop > 0 ? placeIn(list, line()) : undefined;
      const field = inputs.focused;
      const { top = 0, bottom = 0 } = field?.getBoundingClientRect() ?? {};
      left = bottom > 0 && top < innerHeight ? undefined : field;
    },
    RESTED,
    scope,
  );
  const hold = () => {
    // Whoever writes looks at the field, not at the line above it
    const field = inputs.focused;
    if (field && field !== left && list.contains(field)) return field.scrollIntoView({ block: "nearest" });
    if (Number.isNaN(line())) place = undefined;
    const piece = place?.around.find(({ isConnected }) => isConnected);
    if (!place || !piece) return;
    const { top, height } = piece.getBoundingClientRect();
    const moved = top + height * (piece === place.around[0] ? place.part : 0) - place.top;
    if (Math.abs(moved) > 1) root.scrollBy({ top: moved, behavior: "instant" });
    heldAt = root.scrollTop;
  };
  const observer = new ResizeObserver(() => {
    const { clientWidth } = list;
    // An empty list has no width
    if (width > 0 && clientWidth > 0 && clientWidth !== width) heldUntil = performance.now() + SETTLED;
    width = clientWidth;
    if (performance.now() < heldUntil) hold();
  });
  observer.observe(list);
  scope.own(() => observer.disconnect());
  scope.listen(scroller ?? window, "scroll", note, { passive: true });
  // From here on the reader decides
  for (const move of ["wheel", "touchmove", "keydown"] as const)
    scope.listen(window, move, () => (heldUntil = 0), { passive: true });
  // Turning may have brought the field back, and its writer goes on
  scope.listen(list, "input", () => (left = undefined));
}

function placeIn(list: Element, line: number): Place | undefined {
  const around: Element[] = [];
  let here: Element | undefined = list;
  let place: Omit<Place, "around"> = { part: 0, top: line };
  while (here && !hasWords(here)) {
    const next: Element | undefined = [...here.children].find((child) => {
      const { bottom, height } = child.getBoundingClientRect();
      // What sticks to an edge lies over the lines that are read
      return height > 0 && bottom > line && getComputedStyle(child).position !== "sticky";
    });
    if (next) {
      const { top, height } = next.getBoundingClientRect();
      place = top < line ? { part: (line - top) / height, top: line } : { part: 0, top };
      around.unshift(next);
    }
    here = next;
  }
  return around.length > 0 ? { around, ...place } : undefined;
}

function hasWords({ childNodes }: Element): boolean {
  return [...childNodes].some((node) => node.nodeType === Node.TEXT_NODE && node.nodeValue?.trim());
}
