/** Has the desktop's own process keep posts as files, and videos in the pieces in which their servers stream them: those can stop and go on. */
import { CodedError } from "../base/coded-error";
import { Scope } from "../base/scope";
import { DesktopTor } from "../net/desktop-tor";
import type { DesktopChannels } from "../page/desktop-channels";
import { record } from "../payloads/reading";
import type { PlayableVideo, SegmentLoading } from "../player";
import { loadingFromDesktop } from "./saved-film-loading";
import type { Progress, SavedPieces, SavedPlace, SavedPost, SavedVideo } from "./saved-place";

export interface SavedList {
  readonly savedShares: readonly string[];
  readonly pausedShares: readonly { readonly shareId: string; readonly resolutionId: string }[];
}

export interface SavedFilmRecord {
  readonly id: string;
  /** Names the post. */
  readonly video: { readonly internalURL: string };
  readonly infos: { readonly thumbnail: string; readonly videoDetails: PlayableVideo } & Partial<SavedPieces>;
  /** Bytes of all its files. */
  readonly size: number;
}

declare module "../page/desktop-channels" {
  interface Channels {
    getShareList: { ask: () => SavedList };
    getShareData: { ask: (id: string) => SavedPost };
    getVideoData: { ask: (id: string, video?: string) => SavedFilmRecord | null };
    getVideoSegment: { ask: (dir: string, name: string) => Uint8Array<ArrayBuffer> | null };
    saveShareData: { ask: (post: SavedPost) => void };
    /** Answers the names of the pictures' files. One that doesn't come keeps its address. */
    saveShareImages: { ask: (id: string, images: readonly string[]) => readonly string[] };
    /** False when it was paused. */
    saveShareVideo: { ask: (id: string, video: PlayableVideo, quality: number) => boolean };
    getVideoDownloadProgress: {
      ask: (id: string) => { readonly status: string; readonly progress: number } | undefined;
    };
    setVideoDownloadStatus: { ask: (id: string, status: "paused" | "downloading") => void };
    deleteShareWithVideo: { ask: (id: string) => void };
  }
}

const LOOK = 500;

export class SavedOnDesktop implements SavedPlace {
  readonly #channels: DesktopChannels;
  readonly #tor: DesktopTor;

  constructor(channels: DesktopChannels, api: ConstructorParameters<typeof DesktopTor>[0]) {
    this.#channels = channels;
    this.#tor = new DesktopTor(api, channels);
  }

  get #ask(): NonNullable<DesktopChannels["ask"]> {
    const { ask } = this.#channels;
    if (!ask) throw new CodedError("desktop");
    return ask.bind(this.#channels);
  }

  loadingFor(id: string): () => SegmentLoading {
    return () => loadingFromDesktop(this.#channels, id);
  }

  async list(): Promise<{ readonly saved: readonly string[]; readonly paused: ReadonlyMap<string, number> }> {
    const { savedShares, pausedShares } = await this.#ask("getShareList");
    return {
      saved: savedShares,
      paused: new Map(pausedShares.map(({ shareId, resolutionId }) => [shareId, Number(resolutionId)])),
    };
  }

  read(id: string): Promise<SavedPost> {
    return this.#ask("getShareData", id);
  }

  async readVideo(id: string, video?: string): Promise<SavedVideo | undefined> {
    const found = await this.#ask("getVideoData", id, video);
    if (!found) return undefined;
    const { size, infos } = found;
    const { videoDetails: details, segments, masterSwarmId, streamSwarmId, dir, trackerUrls = [] } = infos;
    const hasPieces = segments && masterSwarmId && streamSwarmId && dir;
    return {
      details,
      size,
      ...(hasPieces && { pieces: { segments, masterSwarmId, streamSwarmId, dir, trackerUrls } }),
    };
  }

  async readPiece(dir: string, name: string): Promise<Uint8Array<ArrayBuffer> | undefined> {
    return (await this.#ask("getVideoSegment", dir, name)) ?? undefined;
  }

  async write(post: SavedPost): Promise<void> {
    await this.#ask("saveShareData", post);
  }

  async writeImages(id: string, images: readonly string[]): Promise<readonly string[]> {
    await this.#stayBehindTor();
    return this.#ask("saveShareImages", id, images);
  }

  async writeVideo(id: string, video: PlayableVideo, quality: number, progress: Progress): Promise<boolean> {
    await this.#stayBehindTor();
    const life = new Scope();
    const look = async () => {
      const done = record(await this.#ask("getVideoDownloadProgress", id).catch(() => undefined))["progress"];
      if (typeof done === "number" && !life.closed) progress(done);
    };
    life.interval(() => void look(), LOOK);
    try {
      return await this.#ask("saveShareVideo", id, video, quality);
    } finally {
      life.close();
    }
  }

  async #stayBehindTor(): Promise<void> {
    if (!(await this.#tor.letsProcessAsk())) throw new CodedError("network");
  }

  async pause(id: string): Promise<void> {
    await this.#ask("setVideoDownloadStatus", id, "paused");
  }

  async goOn(id: string): Promise<void> {
    await this.#ask("setVideoDownloadStatus", id, "downloading");
  }

  async delete(id: string): Promise<void> {
    await this.#ask("deleteShareWithVideo", id);
  }
}
