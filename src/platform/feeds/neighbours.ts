/** What feeds ask of services that have rooms of their own: videos, subscriptions, and posts kept on the device. */
import type { Readiness, RecordOf } from "../../payloads/payload";
import type { pShare } from "../../payloads/shown-post";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly localshares: SavedPosts;
    readonly videos: VideosService;
  }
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

export interface WatchedVideo {
  readonly date: Date;
  readonly data: { readonly share?: pShare };
}

export interface VideosService {
  /** What is known of videos, by their links. */
  readonly storage: ReadonlyMap<string, unknown>;
  /** 0 is muted. */
  readonly volume: number;
  /** Whether a video of ours can be played by now. */
  readonly ready: Readiness;
  /** How much of a post's video the person has watched, from 0 to 100. */
  historyget(txid: string): { readonly percent: number };
  /** What was watched on this device, the latest first. */
  historygetall(): readonly WatchedVideo[];
  /** Asks for what isn't known yet of the posts' videos. */
  infoshares(posts: readonly pShare[]): Promise<void>;
  /** Servers that keep videos whose own server is gone. */
  setArchivedVideoServers(hosts: readonly string[]): void;
}
