/** Amounts for whoever is about to pay them: nothing of them is rounded away. */
import { coinsOf, type Units } from "../../base/amounts";
import { writeAmount } from "../../base/written-amounts";
import { mp } from "./money-texts";

/** "1,016.377", and at least two decimals. */
export function exactCoins(amount: Units): string {
  const [, decimals = ""] = writeAmount(amount).split(".");
  return mp.coin(coinsOf(amount), { precision: Math.max(2, decimals.length) });
}
