/** Goes on with a list each time its reader comes near its end. */
import type { Scope } from "../base/scope";

export interface Going {
  /** How far before its end, as a margin. */
  readonly ahead: string;
  /** Brings the next rows. Answers whether the end may still be near and has more behind it. */
  readonly more: () => Promise<boolean>;
}

/** `end` stands behind the last row. Answers a function that looks anew, for whoever changes the list meanwhile. */
export function watchListEnd(end: Element, { ahead, more }: Going, scope: Scope): () => void {
  const watch = new IntersectionObserver(
    (looks) => {
      // A busy browser reports several looks at once, and only the last is true
      if (!looks.at(-1)?.isIntersecting) return;
      void more().then((goesOn) => {
        if (goesOn) look();
      });
    },
    { root: end.closest(".customscroll") ?? document, rootMargin: ahead },
  );
  scope.own(() => watch.disconnect());
  // The observer tells only of changes. When it begins anew, it tells where `end` is now
  const look = () => {
    watch.unobserve(end);
    if (!scope.closed) watch.observe(end);
  };
  look();
  return look;
}
