/** Curves for movements that follow a finger. */

/** Steep at first, then hardly moving: pulling a page down works against it. */
export function easeOutQuint(x: number): number {
  return 1 - (1 - x) ** 10;
}
