/** Coins for one post: with a comment, for its author, or to lift it up. */
import type { ShortForm } from "../../records/profiles";

declare module "../../frame/load-record" {
  interface ScreenData {
    zelt: CoinOptions;
  }
}

export type Way = "zeltComment" | "sendToAuthor" | "liftUpThePost";

export interface CoinOptions {
  /** The post's id. */
  readonly id: string;
  /** Its author. */
  readonly userinfo: Pick<ShortForm, "address">;
  /** The way with which the window begins; with a comment, if nothing else is said. */
  readonly format?: Way;
}
