/**
 * What a post is opened with: as a page, in a window, inside another screen or in the small video window. All of it is
 * optional; without `share` and `shareobj` the address names the post.
 *
 *     nav.api.load({ id: "post", href: `post?s=${txid}`, inWnd: true, history: true, essenseData: { share: txid, like } });
 */
import type { EssenseData } from "../../frame/load-record";
import type { pShare } from "../../payloads/shown-post";

declare module "../../frame/load-record" {
  interface ScreenData {
    post: PostOptions;
  }
}

export interface PostOptions extends Pick<EssenseData<"comments">, "reply"> {
  /** Its id. */
  readonly share?: string;
  /** A post that needn't be on the chain yet. */
  readonly shareobj?: pShare;
  /** How the path of its own links begins; "index?" without it. */
  readonly hr?: string;
  /** Tells its thread of comments apart from others of the same post. */
  readonly eid?: string;
  /** It stands inside the post that reposts it. */
  readonly repost?: boolean;
  /** That post has no words of its own. */
  readonly fromempty?: boolean;
  readonly comments?: "no" | "last" | "all";
  /** The reader has pressed the number of comments: those come into sight. */
  readonly toComments?: boolean;
  readonly video?: boolean;
  /** In the small video window. */
  readonly pip?: boolean;
  readonly autoplay?: boolean;
  /** Seconds. */
  readonly startTime?: number;
  /** Part of a screen that isn't the post's own page, or of another site. */
  readonly openapi?: boolean;
  /** Not published yet. */
  readonly preview?: boolean;
  /** For jurors, who also see posts of locked authors. */
  readonly jury?: boolean;
  /** Shows another video in place of this one. */
  readonly opensvi?: (txid: string) => void;
  /** The person has rated it. */
  readonly like?: (post: pShare) => void;
  /** Leaves the small video window; the video goes on at the same moment. */
  readonly expand?: (state: { readonly startTime: number }) => void;
  /** Called when the post has closed, whoever closed it. */
  readonly close?: () => void;
}
