/** When phones hide the bars at the top and the bottom: on the way down a long page, until the person scrolls back up. */

export type Panels = "neutral" | "hide" | "show";

/** Scrolling less than this from one look to the next is no wish. */
const STEP = 40;
/** Above this position the panels always show; a playing video wants the page for itself earlier. */
export const LONG_PAGE = 900;
export const VIDEO_PAGE = 65;

/** What one look after another tells about the panels; nothing when it changes nothing. */
export function panelsAfter(previous: number, position: number, threshold: number): Panels | undefined {
  if (position < threshold) return "neutral";
  if (position === threshold || position <= previous - STEP) return "show";
  return position > previous + STEP ? "hide" : undefined;
}
