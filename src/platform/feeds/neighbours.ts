/** What feeds ask of services that have rooms of their own: topics, recommendations, search, videos, and posts kept on the device. */
import type { OnDemand } from "../../base/on-demand";
import type { Readiness, RecordOf } from "../../payloads/payload";
import type { pShare } from "../../payloads/shown-post";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly activity: ActivityMemory;
    readonly categories: CategoriesService;
    readonly localshares: SavedPosts;
    readonly paidsubscription: PaidSubscriptions;
    readonly recommendations: RecommendedPosts;
    readonly search: OnDemand<PostSearch>;
    readonly videos: VideosService;
  }
}

/** The topics that a person has chosen to read, or not to read. */
export interface CategoriesService {
  /** Those of chosen categories and those added one by one. */
  gettags(): readonly string[];
  gettagsexcluded(): readonly string[];
  readonly clbks: Readonly<Record<"selected" | "tags" | "excluded", Map<string, () => void>>>;
}

export interface RecommendedPosts {
  /** Chooses anew. */
  init(): Promise<void>;
  /** At most so many posts that the person may like, each only once. */
  getshares(count: number): Promise<readonly pShare[]>;
  /** Why a post was recommended, by its id. */
  readonly sharesinfo: ReadonlyMap<string, unknown>;
}

export interface SavedPosts {
  getShareIds(): readonly string[];
  getShare(id: string): SavedPost | undefined;
}

export interface SavedPost {
  readonly share?: { readonly share?: RecordOf };
  readonly user?: { readonly adr?: string };
  /** A date, or its text once it was stored. */
  readonly timestamp?: Date | string;
}

export interface PaidSubscriptions {
  /** What is known of the person's subscription to an author; nothing before somebody has asked. */
  checkvisibilityCache(author: string): { readonly error?: unknown; readonly result?: string } | undefined;
  checkvisibilityStrong(author: string): Promise<unknown>;
  /** Told whose subscription has become known. */
  readonly updatepaiddata: Map<string, (author: string) => void>;
}

export interface PostSearch {
  /** Posts that match, some at a time; `count` is how many there are. */
  posts(text: string, start: number, count: number): Promise<{ readonly data: readonly RecordOf[]; count?: number }>;
}

export interface VideosService {
  /** 0 is muted. */
  readonly volume: number;
  /** Whether a video of ours can be played by now. */
  readonly ready: Readiness;
  /** Asks for what isn't known yet of the posts' videos. */
  infoshares(posts: readonly pShare[]): Promise<void>;
  /** Servers that keep videos whose own server is gone. */
  setArchivedVideoServers(hosts: readonly string[]): void;
}

/** What the reader was looking for, and what their latest doings say about people. */
export interface ActivityMemory {
  addsearch(text: string): void;
  addtagsearch(text: string): void;
  /** The account that they like best. */
  getbestaddress(): string | undefined;
  /** 1, and more for each thing that they had to do with an account. */
  points(address: string): number;
  /** Recommendations needn't come again with the next choice of topics. */
  recommended(): void;
}
