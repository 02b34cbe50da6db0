/**
 * What people send to others, or show on another site:
 *
 *     const embedding = { type: "post", id: post.txid } as const;
 *     nav.api.load({ id: "socialshare2", inWnd: true, history: true, essenseData: { url, caption, embedding } });
 */
import type { SharingCard } from "../../payloads/shown";

declare module "../../frame/load-record" {
  interface ScreenData {
    socialshare2: SharingOptions;
  }
}

export interface SharingOptions {
  /** The link; without it that of the page. */
  readonly url?: string;
  /** There is no link, only words or pictures. */
  readonly withouturl?: boolean;
  readonly caption?: string;
  readonly title?: string;
  /** What the shared thing says of itself; `tags` come from mini-apps. */
  readonly sharing?: Partial<SharingCard> & { readonly tags?: readonly string[] };
  readonly embedding?: EmbeddingTarget;
  /** The link doesn't say at first who sent it. */
  readonly notincludedRef?: boolean;
  readonly canmakepost?: boolean;
  /** CSS for the window's body. */
  readonly style?: string;
}

/** What another site can show, with its id or address. */
export type EmbeddingTarget =
  | { readonly type: "post" | "channel" | "connect" | "collection"; readonly id: string }
  | {
      readonly type: "comment";
      /** The post's. */
      readonly id: string;
      readonly commentid: string;
      readonly parentid?: string;
    };
