/** Which transaction is shown. Its address may name it as `txid` or `stx`. */
import type { TransactionRecord } from "../../net/wire/records";

declare module "../../frame/load-record" {
  interface ScreenData {
    transactionview: TransactionOptions;
  }
}

export interface TransactionOptions {
  readonly txid?: string;
  /** The node to ask. */
  readonly node?: string;
  /** If it answers false, nothing is shown of the transaction. */
  readonly verify?: (transaction: TransactionRecord) => boolean;
  /** The transaction may be on its way: asks again until it is there. */
  readonly checkauto?: boolean;
  /** People may pass the receipt on. */
  readonly share?: boolean;
}
