/** Milliseconds. Chromium may never call a page idle whose window has just got another size. */
const PATIENCE = 10_000;

/** Runs something once, when the page has nothing better to do. */
export function ricfbl(action: () => void): void {
  // Safari can't tell when it is idle
  if ("requestIdleCallback" in globalThis) requestIdleCallback(() => action(), { timeout: PATIENCE });
  else setTimeout(action, 10);
}
