/** Has the desktop's own process keep posts as files, and videos in the pieces in which their servers stream them: those can stop and go on. */
import { CodedError } from "../base/coded-error";
import { Scope } from "../base/scope";
import type { DesktopChannels } from "../page/desktop-channels";
import { record, text } from "../payloads/reading";
import type { PlayableVideo, SegmentLoading } from "../player";
import { parselink } from "../base/peertube-link";
import { loadingFromDesktop } from "./saved-film-loading";
import type { Kept, Progress, SavedPlace, SavedPost } from "./saved-place";

declare module "../page/desktop-channels" {
  interface Channels {
    getShareList: {
      ask: () => {
        readonly savedShares?: readonly string[];
        readonly pausedShares?: readonly { readonly shareId: string; readonly resolutionId: string }[];
      };
    };
    getShareData: { ask: (id: string) => SavedPost };
    getVideoData: { ask: (id: string, video: string) => unknown };
    saveShareData: { ask: (post: SavedPost) => unknown };
    /** Answers where they lie now. */
    saveShareImages: { ask: (id: string, images: readonly string[]) => readonly string[] };
    /** False when it was paused. */
    saveShareVideo: { ask: (id: string, video: PlayableVideo, quality: number) => boolean };
    getVideoDownloadProgress: { ask: (id: string) => unknown };
    setVideoDownloadStatus: { ask: (id: string, status: "paused") => unknown };
    deleteShareWithVideo: { ask: (id: string) => unknown };
  }
}

const LOOK = 500;

export class SavedOnDesktop implements SavedPlace {
  readonly #channels: DesktopChannels;

  constructor(channels: DesktopChannels) {
    this.#channels = channels;
  }

  get #ask(): NonNullable<DesktopChannels["ask"]> {
    const { ask } = this.#channels;
    if (!ask) throw new CodedError("desktop");
    return ask.bind(this.#channels);
  }

  loadingFor(id: string): () => SegmentLoading {
    return () => loadingFromDesktop(this.#channels, id);
  }

  async list(): Promise<{ readonly kept: readonly Kept[]; readonly paused: ReadonlyMap<string, number> }> {
    const { savedShares = [], pausedShares = [] } = await this.#ask("getShareList");
    const kept = await Promise.all(savedShares.map((id) => this.#read(id).catch(() => undefined)));
    return {
      kept: kept.filter((one) => one !== undefined),
      paused: new Map(pausedShares.map(({ shareId, resolutionId }) => [shareId, Number(resolutionId)])),
    };
  }

  async #read(id: string): Promise<Kept> {
    const post = await this.#ask("getShareData", id);
    const { id: video } = parselink(text(post.share["u"]));
    const found = video ? record(await this.#ask("getVideoData", id, video)) : {};
    const details = record(record(found["infos"])["videoDetails"]);
    return { post, ...(text(details["uuid"]) && { video: { details: details as unknown as PlayableVideo } }) };
  }

  async write(post: SavedPost): Promise<void> {
    await this.#ask("saveShareData", post);
  }

  async writeImages({ id }: SavedPost, images: readonly string[]): Promise<readonly string[]> {
    return this.#ask("saveShareImages", id, images).catch(() => []);
  }

  async writeVideo({ id }: SavedPost, video: PlayableVideo, quality: number, progress: Progress): Promise<boolean> {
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

  async pause(id: string): Promise<void> {
    await this.#ask("setVideoDownloadStatus", id, "paused");
  }

  async delete(id: string): Promise<void> {
    await this.#ask("deleteShareWithVideo", id);
  }
}
