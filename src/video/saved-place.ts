/** Where posts are kept on a device, and in which form. Browsers, phones and desktops each have a place of their own. */
import type { RecordOf } from "../payloads/payload";
import type { PlayableVideo, SegmentLoading } from "../player";
import type { Segment } from "../player/segment-store";

export interface SavedPost {
  /** The post's id. */
  readonly id: string;
  /** Exported, as is its author. Its pictures are those on the device. */
  readonly share: RecordOf;
  /** Where its pictures were, in the same order. Older versions didn't keep that. */
  readonly addresses?: readonly string[];
  /** So many of them, the first ones, are the post's own; the others stand in its article. Without a number all are. */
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
  /** Before the next piece. The same quality goes on where it was. */
  pause?(id: string): Promise<void>;
  /** Takes a pause back that hasn't come to its end. */
  goOn?(id: string): Promise<void>;
  delete(id: string): Promise<void>;
}

export type Progress = (done: number) => void;

/** Their ids. */
export function latestFirst(posts: readonly SavedPost[]): readonly string[] {
  const dateOf = ({ timestamp }: SavedPost) => Date.parse(timestamp) || 0;
  return posts.toSorted((one, other) => dateOf(other) - dateOf(one)).map(({ id }) => id);
}
