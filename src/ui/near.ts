/** Tells when somebody comes near a part of the page. For what is large, and stands where few scroll. */
import type { Scope } from "../base/scope";

/** Part of the height of the browser's window, or of the part of the page that scrolls around the element. */
const AHEAD = "50%";

/** Settles once the element can nearly be seen; never, if the scope closes before. */
export function near(el: Element, scope: Scope): Promise<void> {
  return new Promise((resolve) => {
    const watch = new IntersectionObserver(
      (seen) => {
        if (!seen.some(({ isIntersecting }) => isIntersecting)) return;
        watch.disconnect();
        resolve();
      },
      { root: document, rootMargin: AHEAD, scrollMargin: AHEAD },
    );
    watch.observe(el);
    scope.own(() => watch.disconnect());
  });
}
