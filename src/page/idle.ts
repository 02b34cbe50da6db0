/** Runs something once, when the page has nothing better to do. */
export function ricfbl(action: () => void): void {
  // Safari can't tell when it is idle
  if ("requestIdleCallback" in globalThis) requestIdleCallback(() => action());
  else setTimeout(action, 10);
}
