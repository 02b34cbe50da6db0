/**
 * What the composer of posts is opened with. A new post needs nothing of it:
 *
 *     nav.api.load({ id: "share", inWnd: true, essenseData: { repost: txid } });
 */
import type { Share } from "../../payloads/share";

declare module "../../frame/load-record" {
  interface ScreenData {
    share: ComposerOptions;
  }
}

export interface ComposerOptions {
  /** A published post to change; its `aliasid` names it. */
  readonly share?: Share;
  /** The `shash` of that post as it was published: as long as it is the same, there is nothing to send. */
  readonly hash?: string;
  /** Id of a post to repost. */
  readonly repost?: string;
  readonly videoLink?: string;
  /** The video's, for the caption. */
  readonly name?: string;
  readonly url?: string;
  readonly description?: string;
  readonly tags?: readonly string[];
  /** Addresses or data URLs. */
  readonly images?: readonly string[];
  /**
   * Another site has brought the post: it begins without the usual tags. Like all that is brought, it has a draft of
   * its own.
   */
  readonly dontsave?: boolean;
  /** The name of a draft of what was brought earlier, to go on with. */
  readonly draft?: string;
  /** Folded up until somebody touches it. */
  readonly minimized?: boolean;
  /** Stays open with its content after a post was sent. */
  readonly notClear?: boolean;
  /** Called when a post was sent. Without it the composer itself leads the person on. */
  readonly post?: (sent: Share) => void;
  /** Called when its window has closed, or the person no longer wants to change the post. */
  readonly close?: () => void;

  // For a screen that lets people choose the author and the time by itself

  readonly time?: Date;
  readonly selectTime?: (time: Date | null) => void;
  readonly type?: (when: string) => void;
  readonly address?: (author: string) => void;
  /** Called when the parts of the post stand in another order. */
  readonly changeArrange?: () => void;
}
