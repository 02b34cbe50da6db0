/**
 * Some buttons remove the part of the page in which they stand: a row, a part of a post, a change that waits. The focus
 * would be lost with them, and keyboards and screen readers would begin at the page's top. So it goes to what is around
 * that part.
 */
import type { Scope } from "../base/scope";
import { rifticker } from "../page/ticker";
import { focused, takeFocus } from "./focus";

/** Parts of the page that can take the focus, because they have a name to read out. */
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

/**
 * A button that can't be pressed while it works loses the focus. This gives it back, to the button or to the heading of
 * what has taken its place.
 */
export function giveFocusBack(pressed: HTMLElement | undefined, place: Element | null | undefined): void {
  rifticker.add(() => {
    if (focused()) return;
    const next = pressed?.isConnected ? pressed : place?.querySelector<HTMLElement>("h1, h2");
    if (next) takeFocus(next);
  });
}
