/** What somebody has written into the calculator. */
export const LEAST = 50;
const MOST = 500_000;

/** Coins, with or without commas between thousands. Too few count as none, and so does what is no number. */
export function coinsIn(words: string): number {
  const coins = Number(words.replaceAll(/[\s,]/g, ""));
  return coins >= LEAST ? Math.min(coins, MOST) : 0;
}
