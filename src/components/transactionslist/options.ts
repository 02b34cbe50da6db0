/** Whose payments are listed. */
declare module "../../frame/load-record" {
  interface ScreenData {
    transactionslist: PaymentsListOptions;
  }
}

export interface PaymentsListOptions {
  /** Whose payments are listed; the account's own without them. */
  readonly addresses?: readonly string[];
  /** Only the latest, as a part of the wallet. */
  readonly preview?: boolean;
}
