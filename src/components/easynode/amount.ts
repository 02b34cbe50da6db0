/** What somebody has written into the calculator. */
export const LEAST = 50;
const MOST = 500_000;

/**
 * How many coins the words name, with or without signs between thousands: commas, or what the language of `tag` writes
 * there. Too few coins count as none, and so does what is no number.
 */
export function coinsIn(words: string, tag: string): number {
  const hasPoints = new Intl.NumberFormat(tag).format(1e6).includes(".");
  // In these languages "1.000" is a thousand, while "1.5" is a number with a decimal
  const plain = hasPoints && /^\s*\d{1,3}(\.\d{3})+\s*$/.test(words) ? words.replaceAll(".", "") : words;
  const coins = Number(plain.replaceAll(/[\s,]/g, ""));
  return coins >= LEAST ? Math.min(coins, MOST) : 0;
}
