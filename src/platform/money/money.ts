/** What others ask of the wallet. */

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly wallet: WalletDrawings;
  }
}

export interface WalletDrawings {
  /** Draws which part of a balance can be spent now. */
  drawSpendLineActions(holder: HTMLElement, balance: { readonly actual: number; readonly tempbalance: number }): void;
}
