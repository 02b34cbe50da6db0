/**
 * What the wallet is opened with. Screens that need a payment ask it, and go on when the coins are sent:
 *
 *     const sent = await nav.api.ask("wallet", { api: true, action: "send", address, amount: 5 });
 */
declare module "../../frame/load-record" {
  interface ScreenData {
    wallet: WalletOptions;
  }
  interface ScreenAnswers {
    wallet: { readonly txid: string };
  }
}

/** The address may say the same; what is given here comes first. */
export interface WalletOptions {
  /** The task with which it begins. */
  readonly action?: "send" | "buy" | "stake" | "recieve" | "crowdfunding" | "htls";
  /** The post to whose author the action "htls" sends locked coins. No address can say either. */
  readonly htls?: string;
  /** The receiver. */
  readonly address?: string;
  /** Coins. */
  readonly amount?: number;
  readonly message?: string;
  /** Only the task, without balances and panels. */
  readonly simple?: boolean;
  /** The same, and no way out of the task to the rest of the wallet. */
  readonly api?: boolean;
  /** Hears that the form has sent the coins, also when it was closed before the network's answer. */
  readonly sendclbk?: (sent: { readonly txid: string }) => void;
}
