/** Nodes list a locked output under its receiver's address, though only a secret opens it. Whoever counts what somebody has got asks here. */
import type { TransactionRecord } from "./wire/records";

export function isLocked({ scriptPubKey }: Pick<TransactionRecord["vout"][number], "scriptPubKey">): boolean {
  return scriptPubKey.type === "htlc";
}
