/** Where posts are kept on a device, and in which form. Browsers, phones and desktops each have a place of their own. */
import type { RecordOf } from "../payloads/payload";
import type { PlayableVideo, SegmentLoading } from "../player";
import type { Segment } from "../player/segment-store";

export interface SavedPost {
  /** The post's id. */
  readonly id: string;
  /** The exported post, with the pictures that are on the device. */
  readonly share: RecordOf;
  /** Where the post's pictures were, in the same order. Older versions didn't keep that. */
  readonly addresses?: readonly string[];
  /**
   * How many of `addresses`, from the first on, are the post's own pictures. The others stand in its article. Without a
   * number all are its own.
   */
  readonly own?: number;
  readonly user: RecordOf;
  /** A date's text. */
  readonly timestamp: string;
}

export interface SavedVideo {
  /** What its server has said of it. */
  readonly details: PlayableVideo;
  /** Phones have one file, which the page can load. */
  readonly src?: string;
  /** Bytes. */
  readonly size?: number;
  /** Desktops have the pieces in which its server streams it, as far as that has told enough of them. */
  readonly pieces?: SavedPieces;
}

/** What other viewers of the same video have to know. */
export interface SavedPieces {
  readonly segments: Readonly<Record<string, { readonly segment: Segment }>>;
  readonly masterSwarmId: string;
  readonly streamSwarmId: string;
  /** Where they lie. */
  readonly dir: string;
  readonly trackerUrls: readonly string[];
}

export interface SavedPlace {
  /** Ids of the posts that are here as a whole, the latest first, and those whose video has stopped half way, with its quality. */
  list(): Promise<{ readonly saved: readonly string[]; readonly paused?: ReadonlyMap<string, number> }>;
  read(id: string): Promise<SavedPost | undefined>;
  /** Makes the post count as saved, so it comes after all else. Fails with "storage" where there is no room. */
  write(post: SavedPost): Promise<void>;
  /** Answers the pictures' addresses on the device. Those that don't come keep the ones they had. */
  writeImages?(id: string, images: readonly string[]): Promise<readonly string[]>;
  /** In one of its qualities. False when it was paused. `progress` gets the part that is here, 0 to 1. */
  writeVideo?(id: string, video: PlayableVideo, quality: number, progress: Progress): Promise<boolean>;
  /** A post's video, if all of it is here; that with this id, or the one that there is. */
  readVideo?(id: string, video?: string): Promise<SavedVideo | undefined>;
  /** The bytes of a piece. */
  readPiece?(dir: string, name: string): Promise<Uint8Array<ArrayBuffer> | undefined>;
  /** Hands the player the pieces of a post's video, where it doesn't lie here as one file. */
  loadingFor?(id: string): () => SegmentLoading;
  /** Stops the download before its next piece. In the same quality it can go on from there. */
  pause?(id: string): Promise<void>;
  /** Takes a pause back while the piece before it is still coming. */
  goOn?(id: string): Promise<void>;
  delete(id: string): Promise<void>;
}

export type Progress = (done: number) => void;

/** The posts' ids, the latest first. */
export function latestFirst(posts: readonly SavedPost[]): readonly string[] {
  const dateOf = ({ timestamp }: SavedPost) => Date.parse(timestamp) || 0;
  return posts.toSorted((one, other) => dateOf(other) - dateOf(one)).map(({ id }) => id);
}
