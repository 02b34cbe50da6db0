/** Brings whoever comes back to a page to where they were, also when what stood there comes late: comments, payments, the footer. */
import type { Scope } from "../base/scope";
import type { PageActions } from "../page/events";
import { rifticker } from "../page/ticker";

/** Milliseconds after a page's start in which it is scrolled back. What comes later leaves people where they are. */
const LATE = 5000;
const MOVES = ["wheel", "pointerdown", "keydown", "touchstart"] as const;

/** The page, or what scrolls in a window. */
export interface Scrolling extends Pick<PageActions, "getScroll" | "scroll"> {
  readonly grows?: Element;
}

/** Closes as soon as the person does something: from then on the page's place and its focus are theirs. */
export function untilTheyMove(within: Scope): Scope {
  const life = within.child();
  for (const type of MOVES) life.listen(window, type, () => life.close(), { passive: true, capture: true });
  return life;
}

/**
 * Scrolls to the old position each time the page grows. The function that it answers is called once the page has
 * started.
 */
export function returnTo(place: number, actions: Scrolling, within: Scope): () => void {
  const life = untilTheyMove(within);
  const go = () => {
    if (!life.closed) actions.scroll(place);
  };
  const reach = () => {
    // Scrolls after everything else that the next frame draws, as that may still move the reader's line
    if (!life.closed && actions.getScroll() < place) rifticker.add(go);
  };
  const growth = new ResizeObserver(reach);
  growth.observe(actions.grows ?? document.body);
  life.own(() => growth.disconnect());
  return () => {
    reach();
    life.timeout(() => life.close(), LATE);
  };
}
