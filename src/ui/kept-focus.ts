/**
 * Buttons that take away what they stand in: a row, a part of a post, a change that waits. Keyboards and screen readers then go on beside it, not at
 * the page's top.
 */
import type { Scope } from "../base/scope";
import { focused } from "./focus";

/** What has a name to read out. */
const PLACES = "details, :is(form, section, [role='group'], [role='list']):is([aria-label], [aria-labelledby])";

export function keepFocusIn(el: HTMLElement, scope: Scope): void {
  let latest: Element | undefined;
  let places: readonly HTMLElement[] = [];
  scope.listen(el, "focusin", ({ target }) => {
    if (!(target instanceof Element)) return;
    latest = target;
    places = [...el.querySelectorAll<HTMLElement>(PLACES)].filter((place) => place.contains(target)).toReversed();
  });
  const changes = new MutationObserver(() => {
    if (!latest || latest.isConnected || focused()) return;
    latest = undefined;
    const place = places.find(({ isConnected }) => isConnected);
    if (place) place.tabIndex = -1;
    place?.focus({ preventScroll: true });
  });
  changes.observe(el, { childList: true, subtree: true });
  scope.own(() => changes.disconnect());
}
