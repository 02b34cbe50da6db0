/** Coins for one post: with a comment, for its author, or to lift it up. */
import type { ShortForm } from "../../records/profiles";

declare module "../../frame/load-record" {
  interface ScreenData {
    zelt: CoinOptions;
  }
}

export type Way = "zeltComment" | "sendToAuthor" | "liftUpThePost";

export interface CoinOptions {
  /** Of the post. */
  readonly id: string;
  /** Its author. */
  readonly userinfo: Pick<ShortForm, "address">;
  /** With which way it begins; with a comment, if nothing else is said. */
  readonly format?: Way;
}
