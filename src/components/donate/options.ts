/**
 * Asks how many coins somebody shall get, and sends them if it is told to:
 *
 *     const gift = await nav.api.ask("donate", { receiver, send: true, min: 0.5 });
 */
declare module "../../frame/load-record" {
  interface ScreenData {
    donate: DonateOptions;
  }
  interface ScreenAnswers {
    donate: Gift;
  }
}

export interface DonateOptions {
  /** The address that gets them. */
  readonly receiver: string;
  /** The number of coins with which the field begins. */
  readonly value?: number;
  /** The least number of coins. */
  readonly min?: number;
  /** Sends them at once. Otherwise whoever asked does that later, or in a way of their own. */
  readonly send?: boolean;
  /** The transfer says that it is a donation. */
  readonly donatemode?: boolean;
  /** Called when the coins are sent, also if the window was closed before the network's answer. */
  readonly sendclbk?: (sent: { readonly txid: string }) => void;
}

export interface Gift {
  /** Coins. */
  readonly value: number;
  /** The transaction's id; missing while the payment waits in the queue, and if nothing was sent. */
  readonly txid?: string;
  /** Sends the coins if the window hasn't, and answers the link to the transaction. */
  readonly send?: () => Promise<string>;
}
