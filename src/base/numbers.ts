/** Rounding and small questions about numbers. */

/** False for nothing, 0 and texts that read as 0. */
export function boolnum(n: unknown): boolean {
  return Boolean(n) && Number(n) !== 0;
}

/** Rounds halves away from zero, by the exact binary value. Amounts of coins are rounded with it. */
export function toFixed(n: number, d: number): number {
  return Number(n.toFixed(d));
}

/** Rounds halves upwards. */
export function dround(n: number, d: number): number {
  return Math.round(n * 10 ** d) / 10 ** d;
}

export function isInt(n: number): boolean {
  return n % 1 === 0;
}
