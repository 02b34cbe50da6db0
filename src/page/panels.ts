/** When phones hide the bars at the top and the bottom: on the way down a long page, until the person scrolls back up. */

export type Panels = "neutral" | "hide" | "show";

/**
 * Pixels. People who scroll less from one look at the position to the next want neither to hide the panels nor to see
 * them.
 */
const STEP = 40;
/** Above this position the panels always show; a playing video wants the page for itself earlier. */
export const LONG_PAGE = 900;
export const VIDEO_PAGE = 65;

/** What the panels do after a scroll from one position to the next; nothing when they stay as they are. */
export function panelsAfter(previous: number, position: number, threshold: number): Panels | undefined {
  if (position < threshold) return "neutral";
  if (position === threshold || position <= previous - STEP) return "show";
  return position > previous + STEP ? "hide" : undefined;
}
