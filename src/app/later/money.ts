import type { Money } from "../../platform/money/money";

/** Amounts are plain numbers until they are written as money. */
export const laterMoney: Money = { coin: String };
