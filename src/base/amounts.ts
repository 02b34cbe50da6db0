/**
 * Amounts of coins. They are counted in whole base units, which have a type of their own; decimals exist in fields, in labels and where
 * nodes and stored acts write whole coins. Everything that moves or shows money uses it.
 */
declare const unit: unique symbol;

/** Whole base units. A sum of two is a plain number again until `units` has checked it. */
export type Units = number & { readonly [unit]: true };
/** Coins with their decimals, as nodes write them. Base units don't pass for them. */
export type Coins = number & { readonly [unit]?: never };

export const DECIMALS = 8;
/** One coin. */
export const COIN = units(10 ** DECIMALS);
/** All coins that there will ever be. */
export const ALL_COINS = units(21_000_000 * COIN);

/** Lets a number through that is a whole amount, however it was reckoned. */
export function units(value: number): Units {
  if (!Number.isSafeInteger(value)) throw new RangeError(`No whole amount: ${value}`);
  return value as Units;
}

/** From coins as nodes write them, as a number or as text. What is no number stays none. */
export function unitsOf(coins: Coins | string): Units {
  return Math.round(Number(coins) * COIN) as Units;
}

/** An amount as coins with decimals, for what still travels or lies in storage in that form. */
export function coinsOf(amount: Units): Coins {
  return amount / COIN;
}
