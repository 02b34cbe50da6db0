/** What the list of further videos beside a post is embedded with. */
import type { NodeService } from "../../frame/services";
import type { pShare } from "../../payloads/shown-post";
import type { FeedPageQuery } from "../../platform/feeds/query";

declare module "../../frame/load-record" {
  interface ScreenData {
    recommendations: RecommendationsOptions;
  }
}

export interface RecommendationsOptions {
  readonly caption?: "othervideos";
  /** Where the posts come from, one after the other as the person scrolls. */
  readonly loaders: readonly {
    readonly loader: keyof Pick<NodeService["shares"], "getrecomendedcontents" | "gettopfeed">;
    readonly parameters: FeedPageQuery;
  }[];
  /** Begins at once, and doesn't wait for the person to scroll. */
  readonly startload?: boolean;
  /** The element that scrolls; the page without it. */
  readonly container?: HTMLElement;
  /** Both get all posts of a loader: first they are put in order, then some are left out. */
  readonly sorting?: (posts: readonly pShare[]) => readonly pShare[];
  readonly filter?: (posts: readonly pShare[]) => readonly pShare[];
  /** Changes a post's points; posts with the most come first. */
  readonly points?: (post: pShare, points: number) => number;
  /** Without it the video opens beside the feed. */
  readonly open?: (txid: string) => void;
}
