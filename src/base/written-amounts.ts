/** Amounts of coins as people type them, for fields and payments. */
import { ALL_COINS, DECIMALS, units, type Units } from "./amounts";
import { readDecimal, writeDecimal, type Unread } from "./decimals";

export interface ReadAmount {
  readonly amount: Units;
  /** More decimals were written than `decimals`. */
  readonly rounded: boolean;
}

/** What a person wrote. Sums beyond all coins there are become that many, so that they stay exact. */
export function readAmount(text: string, decimals = DECIMALS): ReadAmount | Unread {
  const read = readDecimal(text, decimals);
  if (typeof read === "string") return read;
  const amount = read.steps * 10n ** BigInt(DECIMALS - decimals);
  const most = BigInt(ALL_COINS);
  return { amount: units(Number(amount > most ? most : amount < -most ? -most : amount)), rounded: read.rounded };
}

/** "1234.5" */
export function writeAmount(amount: Units): string {
  return writeDecimal(BigInt(amount), DECIMALS);
}
