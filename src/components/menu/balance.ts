/** The person's coins in the bar. A change counts up or down to the new sum, so that it is noticed. */
import { rand } from "../../base/ids";
import type { Scope } from "../../base/scope";

const DURATION = { shortest: 400, longest: 1200 };

export class CountedSum {
  /** What stands in the bar at this moment. */
  shown = 0;
  readonly #scope: Scope;
  readonly #draw: () => void;
  #sum: number | undefined;

  constructor(scope: Scope, draw: () => void) {
    this.#scope = scope;
    this.#draw = draw;
  }

  /** Takes a new sum. The first one is shown at once. */
  follow(sum: number): void {
    const before = this.#sum;
    if (sum === before) return;
    this.#sum = sum;
    if (before !== undefined && !matchMedia("(prefers-reduced-motion: reduce)").matches)
      return this.#count(before, sum);
    this.shown = sum;
    this.#draw();
  }

  #count(from: number, to: number): void {
    const begin = performance.now();
    const duration = rand(DURATION.shortest, DURATION.longest);
    const step = () => {
      // A newer sum has begun its own count
      if (this.#scope.closed || this.#sum !== to) return;
      const part = Math.min((performance.now() - begin) / duration, 1);
      this.shown = Number((from + (to - from) * part).toFixed(8));
      this.#draw();
      if (part < 1) requestAnimationFrame(step);
    };
    requestAnimationFrame(step);
  }
}
