/**
 * Who has given a post how many stars. It stands in a window, or is found by its address `postscores?p=<txid>`:
 *
 *     nav.api.load({ id: "postscores", inWnd: true, history: true, essenseData: { share: post.txid } });
 */
import type { pShare } from "../../payloads/shown-post";

declare module "../../frame/load-record" {
  interface ScreenData {
    postscores: ScoresOptions;
  }
}

export interface ScoresOptions {
  /** The post's id. */
  readonly share?: string;
  /** Called when the reader has given stars from here. */
  readonly like?: (post: pShare) => void;
}
