/** Where posts are kept on a device, and in which form. Browsers, phones and desktops each have a place of their own. */
import type { RecordOf } from "../payloads/payload";
import type { PlayableVideo, SegmentLoading } from "../player";

export interface SavedPost {
  /** The post's id. */
  readonly id: string;
  /** Exported, as is its author. */
  readonly share: RecordOf;
  readonly user: RecordOf;
  /** A date's text. */
  readonly timestamp: string;
}

export interface SavedVideo {
  /** What its server has said of it. */
  readonly details: PlayableVideo;
  /** Phones have one file, which the page can load. */
  readonly src?: string;
}

export interface Kept {
  readonly post: SavedPost;
  readonly video?: SavedVideo | undefined;
}

export interface SavedPlace {
  list(): Promise<{ readonly kept: readonly Kept[]; readonly paused?: ReadonlyMap<string, number> }>;
  /** Fails with "storage" where there is no room. */
  write(post: SavedPost): Promise<void>;
  /** Answers the pictures' addresses on the device. */
  writeImages?(post: SavedPost, images: readonly string[]): Promise<readonly string[]>;
  /** In one of its qualities. False when it was paused. `progress` gets the part that is here, 0 to 1. */
  writeVideo?(post: SavedPost, video: PlayableVideo, quality: number, progress: Progress): Promise<boolean>;
  /** Hands the player the pieces of a post's video, where it doesn't lie here as one file. */
  loadingFor?(id: string): () => SegmentLoading;
  /** Before the next piece. The same quality goes on where it was. */
  pause?(id: string): Promise<void>;
  delete(id: string): Promise<void>;
}

export type Progress = (done: number) => void;
