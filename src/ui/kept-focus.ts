/**
 * Buttons that take away what they stand in: a row, a part of a post, a change that waits. Keyboards and screen readers then go on beside it, not at
 * the page's top.
 */
import type { Scope } from "../base/scope";
import { rifticker } from "../page/ticker";
import { focused, takeFocus } from "./focus";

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

/** For what nobody can press while it works: whoever has pressed it goes on there, or at the heading of what has taken its place. */
export function giveFocusBack(pressed: HTMLElement | undefined, place: Element | null | undefined): void {
  rifticker.add(() => {
    if (focused()) return;
    const next = pressed?.isConnected ? pressed : place?.querySelector<HTMLElement>("h1, h2");
    if (next) takeFocus(next);
  });
}
