/** What others ask of the wallet. */
import type { OnDemand } from "../../base/on-demand";
import type { Content } from "../../ui/html";
import type { ManyOutputsSender } from "./many-outputs";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly wallet: WalletDrawings & OnDemand<ManyOutputsSender>;
  }
}

export interface WalletDrawings {
  /** Draws which part of a balance can be spent now; nothing while it is all of it. */
  drawSpendLineActions(balance: { readonly actual: number; readonly tempbalance: number } | undefined): Content;
}
