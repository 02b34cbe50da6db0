/** Tells a feed that its reader comes near its end. */
import type { Scope } from "../../base/scope";

/** So many pixels before its end a feed loads more posts. */
const AHEAD = { list: 2000, strip: 1000 };

export class FeedEnd {
  readonly #observer: IntersectionObserver;
  #isNear = false;

  /** `el` stands behind the last post. A `strip` scrolls by itself, sideways. */
  constructor(el: HTMLElement, near: () => void, scope: Scope, strip?: HTMLElement | false) {
    const options = strip
      ? { root: strip, rootMargin: `0px ${AHEAD.strip}px` }
      : { root: document, rootMargin: `0px 0px ${AHEAD.list}px` };
    this.#observer = new IntersectionObserver((seen) => {
      this.#see(seen);
      if (this.#isNear) near();
    }, options);
    this.#observer.observe(el);
    scope.own(() => this.#observer.disconnect());
  }

  get isNear(): boolean {
    // In a busy browser the observer may have seen a change and not called back yet
    this.#see(this.#observer.takeRecords());
    return this.#isNear;
  }

  #see(seen: readonly IntersectionObserverEntry[]): void {
    this.#isNear = seen.at(-1)?.isIntersecting ?? this.#isNear;
  }
}
