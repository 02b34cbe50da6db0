/** Sells what an author writes only for those who pay. */
declare module "../../frame/load-record" {
  interface ScreenData {
    getpaidsubscription: SubscriptionOptions;
  }
}

export interface SubscriptionOptions {
  /** The author's address. */
  readonly address: string;
}
