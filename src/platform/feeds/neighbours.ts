/** What feeds ask of services that have rooms of their own: recommendations, videos, and posts kept on the device. */
import type { Readiness, RecordOf } from "../../payloads/payload";
import type { pShare } from "../../payloads/shown-post";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly localshares: SavedPosts;
    readonly paidsubscription: PaidSubscriptions;
    readonly recommendations: RecommendedPosts;
    readonly videos: VideosService;
  }
}

export interface RecommendedPosts {
  /** Chooses anew. */
  init(): Promise<void>;
  /** At most so many posts that the person may like, each only once. */
  getshares(count: number): Promise<readonly pShare[]>;
  /** What the person likes has changed: plans soon, once for many calls. */
  scheduler(): void;
  /** They gave a post the most stars. */
  successRecommendation(post: pShare): void;
  /** Why a post was recommended, by its id. */
  readonly sharesinfo: ReadonlyMap<string, unknown>;
}

export interface SavedPosts {
  getShareIds(): readonly string[];
  getShare(id: string): SavedPost | undefined;
  /** With their pictures and videos. Fails when one could not be deleted. */
  deleteAll(): Promise<void>;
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

export interface VideosService {
  /** What is known of videos, by their links. */
  readonly storage: ReadonlyMap<string, unknown>;
  /** 0 is muted. */
  readonly volume: number;
  /** Whether a video of ours can be played by now. */
  readonly ready: Readiness;
  /** Asks for what isn't known yet of the posts' videos. */
  infoshares(posts: readonly pShare[]): Promise<void>;
  /** Servers that keep videos whose own server is gone. */
  setArchivedVideoServers(hosts: readonly string[]): void;
}
