/** Handlers for events that come in bursts. What is called for each event costs next to nothing. */
import type { Scope } from "../base/scope";

/**
 * Runs the action at once for the first event, then at most every so many milliseconds, the last time after the last
 * event.
 */
export function throttle(action: () => void, milliseconds: number, scope: Scope): () => void {
  let waiting = false;
  let again = false;
  const run = () => {
    waiting = true;
    again = false;
    scope.timeout(() => {
      waiting = false;
      if (again) run();
    }, milliseconds);
    action();
  };
  return () => {
    if (waiting) again = true;
    else run();
  };
}

/** Runs the action once, so many milliseconds after the last event. */
export function debounce(action: () => void, milliseconds: number, scope: Scope): () => void {
  let waiting = false;
  let last = 0;
  const wait = (left: number) => {
    scope.timeout(() => {
      const rest = last + milliseconds - performance.now();
      if (rest > 0) return wait(rest);
      waiting = false;
      action();
    }, left);
  };
  return () => {
    last = performance.now();
    if (waiting) return;
    waiting = true;
    wait(milliseconds);
  };
}
