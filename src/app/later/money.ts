import type { Money, WalletDrawings } from "../../platform/money";
import { nothing } from "./answers";

/** Amounts are plain numbers until they are written as money, and nothing shows how much of them can be spent. */
export const laterMoney: Money = { coin: String };

export const laterWallet: WalletDrawings = { drawSpendLineActions: nothing };
