/** What video servers say of their videos. All that comes from them are a stranger's words. */
import type { EmbedHttpClient } from "./credentials";

/** Published, being processed, being fetched from elsewhere, a live stream that hasn't begun, one that has ended. */
export const STATE = { published: 1, processed: 2, fetched: 3, waiting: 4, ended: 5 } as const;
/** In these there is nothing to play yet. A stream that has ended becomes a film. */
export const NOT_YET: ReadonlySet<number> = new Set([STATE.processed, STATE.fetched, STATE.waiting, STATE.ended]);

export interface PlayableVideo {
  readonly id?: number;
  readonly uuid: string;
  /** Base address of its server; added here. */
  readonly host: string;
  /** Which host serves the pictures, if another one does. */
  readonly from?: string;
  readonly name?: string;
  readonly state: { readonly id: number };
  /** Seconds. */
  readonly duration: number;
  readonly isLive?: boolean;
  readonly isAudio?: boolean | number;
  /** Width by height. */
  readonly aspectRatio?: number;
  readonly thumbnailPath?: string | null;
  readonly previewPath?: string | null;
  readonly trackerUrls?: readonly string[];
  readonly streamingPlaylists?: readonly StreamingPlaylist[];
}

export interface StreamingPlaylist {
  /** 1 is HLS. */
  readonly type: number;
  readonly playlistUrl: string;
  readonly segmentsSha256Url?: string;
  readonly redundancies?: readonly { readonly baseUrl: string }[];
  readonly files?: readonly VideoFile[];
}

export interface VideoFile {
  readonly resolution: { readonly id: number; readonly label: string };
  readonly fps?: number;
  /** The whole video in this quality. */
  readonly fileDownloadUrl?: string;
}

/** All that is known on this page, by the id in the video's link. Services that hear of videos add to it. */
export const peertubeglobalcache = new Map<string, PlayableVideo>();

const USUAL_RATIO = 1.77;
/** Milliseconds for which a server may keep somebody waiting who wants to see something. */
const PATIENCE = 30_000;

/** `missing`: the server doesn't know the video; `unreachable`: it has given no usable answer. */
export class VideoFailure extends Error {
  override readonly name = "VideoFailure";

  constructor(readonly reason: "missing" | "unreachable") {
    super(reason);
  }
}

export class VideoFetcher {
  readonly #client: EmbedHttpClient;

  constructor(client: EmbedHttpClient) {
    this.#client = client;
  }

  getVideoUrl(id: string, host: string): string {
    return `${host}/api/v1/videos/${encodeURIComponent(id)}`;
  }

  getVideoViewsUrl(uuid: string, host: string): string {
    return `${this.getVideoUrl(uuid, host)}/views`;
  }

  /** The video's record, from memory unless there was nothing to play when it was told: by now there may be. */
  async loadVideoCache(id: string, host: string, signal: AbortSignal): Promise<PlayableVideo> {
    const known = peertubeglobalcache.get(id);
    // A record that a proxy has told may lack the playlists. Then the video's own server is asked
    if (known?.streamingPlaylists && !NOT_YET.has(known.state.id)) return { ...known, host };
    return this.loadVideoTotal(id, host, signal);
  }

  async loadVideoTotal(id: string, host: string, signal: AbortSignal): Promise<PlayableVideo> {
    const told = (await this.#ask(this.getVideoUrl(id, host), signal)) as PlayableVideo | null;
    if (typeof told !== "object" || !told?.state) throw new VideoFailure("unreachable");
    const from = peertubeglobalcache.get(id)?.from;
    const video: PlayableVideo = {
      ...told,
      host,
      ...(from !== undefined && { from }),
      aspectRatio: (told.aspectRatio ?? 0) > 0 ? (told.aspectRatio ?? USUAL_RATIO) : USUAL_RATIO,
    };
    peertubeglobalcache.set(id, video);
    return video;
  }

  /** How far behind a live stream has to be: 1 as usual, 2 more, 3 as little as possible. Some servers tell only its author. */
  async loadLatencyMode({ uuid, host }: PlayableVideo, signal: AbortSignal): Promise<number> {
    const url = `${host}/api/v1/videos/live/${encodeURIComponent(uuid)}`;
    const told = (await this.#ask(url, signal).catch(() => null)) as { readonly latencyMode?: unknown } | null;
    return Number(told?.latencyMode) || 1;
  }

  async #ask(url: string, signal: AbortSignal): Promise<unknown> {
    const asking = new AbortController();
    const stop = () => asking.abort();
    const timer = setTimeout(stop, PATIENCE);
    signal.addEventListener("abort", stop, { once: true });
    try {
      const answer = await this.#client.fetch(url, asking.signal);
      if (answer.status === 404) throw new VideoFailure("missing");
      if (answer.status !== 200) throw new VideoFailure("unreachable");
      return await answer.json();
    } catch (error) {
      throw error instanceof VideoFailure || signal.aborted ? error : new VideoFailure("unreachable");
    } finally {
      clearTimeout(timer);
      signal.removeEventListener("abort", stop);
    }
  }
}

/** Where its picture is; nothing when it has none. */
export function pictureOf({ previewPath, thumbnailPath, from, host }: PlayableVideo): string | undefined {
  const path = previewPath ?? thumbnailPath ?? undefined;
  if (!path || /^(?:https?:\/\/|file:\/\/\/|crvl:\/\/|blob:|data:image\/)/.test(path)) return path;
  return `${from ? `${new URL(host).protocol}//${from}` : host}${path}`;
}
