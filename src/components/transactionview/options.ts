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
  /** Nothing is shown of a transaction that it refuses. */
  readonly verify?: (transaction: TransactionRecord) => boolean;
  /** It may be on its way: asks again until it is there. */
  readonly checkauto?: boolean;
  /** People may hand it on. */
  readonly share?: boolean;
}
