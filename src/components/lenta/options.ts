/** What a feed is opened with. All lists of posts are this one screen; these options make the difference. */
import type { PostType } from "../../net/wire/records";
import type { pShare } from "../../payloads/shown-post";
import type { FeedPage } from "../../platform/feeds/shares";
import type { ScreenId } from "../../frame/screen-ids";

declare module "../../frame/load-record" {
  interface ScreenData {
    lenta: FeedOptions;
  }
}

const MODES = ["recommended", "sub", "best", "hot", "b", "saved", "jury"] as const;
/** False is the common feed, or that of an author. */
export type FeedMode = (typeof MODES)[number] | false;

/** Loaders that take the place of the mode's own one. */
export type LoaderKey =
  | ("hierarchical" | "historical" | "getprofilefeed" | "getsubscribesfeed" | "gettopfeed")
  | ("recommended" | "best" | "txids" | "getbyidsp" | "getsavedbyids");

export interface FeedOptions {
  /** Whose posts; everybody's without it. */
  readonly author?: string;
  /** Exactly these posts. */
  readonly txids?: readonly string[];
  readonly r?: string | null;
  readonly saved?: boolean;
  /** Where mode "b" begins. */
  readonly beginmaterial?: string;
  /** The post after which the feed begins. */
  readonly from?: string;
  /** Only videos, side by side on wide pages. */
  readonly video?: boolean;
  readonly videomobile?: boolean;
  readonly read?: boolean;
  readonly audio?: boolean;
  readonly searchValue?: string;
  readonly searchTags?: readonly string[];
  /** Topics for which boosted posts are chosen. */
  readonly tags?: readonly string[];
  readonly lang?: string;
  readonly count?: number;
  readonly page?: number;
  readonly loader?: () => Promise<FeedPage>;
  readonly loaderkey?: LoaderKey;
  /** New posts of followed people come first. */
  readonly includesub?: boolean;
  readonly includerec?: boolean;
  readonly includeboost?: boolean;
  /** Under this name it is remembered what the person has seen. */
  readonly observe?: string;
  /** The author's pinned post comes first. */
  readonly getpin?: boolean;
  readonly allowblocked?: boolean;
  readonly filter?: (post: pShare) => boolean;
  /** Leaves out posts of authors who are in the list already. */
  readonly filterTopAuthors?: boolean;
  readonly shuffle?: boolean;
  /** Tells after each page whether the feed has ended. */
  readonly ended?: (posts: readonly pShare[]) => boolean;
  readonly afterload?: (posts: readonly pShare[], error: unknown) => void;
  /** Called with the posts of the first page. */
  readonly hasshares?: (posts: readonly pShare[]) => void;
  /** Shows a post in its own way, in place of the window over the page; `back` leads to where the reader is now. */
  readonly opensvi?: (txid: string, back: () => void) => void;
  readonly canloadmorescroll?: () => boolean;
  readonly notscrollloading?: boolean;
  /** A strip that scrolls sideways inside `window`. */
  readonly horizontal?: boolean;
  readonly window?: HTMLElement;
  /** The address says where the reader is. */
  readonly fixposition?: boolean;
  /** The reader's place is kept under this name for when they come back. */
  readonly place?: string;
  /** The reader comes back: the feed opens at the place that was kept. */
  readonly goback?: boolean;
  /** Part of another screen, to which the address belongs. */
  readonly second?: boolean;
  /** In a page that other sites show. */
  readonly openapi?: boolean;
  /** How much of its conversation stands under each post: all, the last comment, or nothing, which is the default. */
  readonly comments?: "no" | "last" | "all";
  /** The first video that somebody plays fills the screen. */
  readonly enterFullScreenVideo?: boolean;
  readonly renderClbk?: () => void;
  readonly cancelsearch?: () => void;
  /** Screens that stand between posts: after the post at `position`, counted from 1. */
  readonly extra?: readonly ExtraBlock[];
}

export interface ExtraBlock {
  readonly key: ScreenId;
  readonly position: number;
  essenseData(): Readonly<Record<string, unknown>>;
}

/** What the opener asks for comes before what the address does. */
export function modeOf({ r, txids, saved }: FeedOptions, address: Readonly<Record<string, string>>): FeedMode {
  const asked = MODES.find((mode) => mode === (r ?? address["r"])) ?? false;
  if (txids && asked !== "b") return false;
  return saved || address["saved"] ? "saved" : asked;
}

export function typeOf({
  video,
  videomobile,
  read,
  audio,
}: FeedOptions): Extract<PostType, "video" | "article" | "audio"> | undefined {
  if (audio) return "audio";
  if (read) return "article";
  return video || videomobile ? "video" : undefined;
}

/** Whether the feed shows what somebody searches for. */
export function isSearch({ searchValue, searchTags = [] }: FeedOptions): boolean {
  return Boolean(searchValue) || searchTags.length > 0;
}
