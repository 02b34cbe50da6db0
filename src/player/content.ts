/** What one player is built from: a video's record and what the screen around it wants. */
import type { SegmentLoading } from "./engine";
import type { VideoLogger } from "./logger";
import type { PlaylistOptions } from "./playlist-menu";
import type { UpNextOptions } from "./up-next";
import { pictureOf, type PlayableVideo, type VideoFile } from "./video-records";
import type { WatchingOptions } from "./watching";

/** Makes what loads one film's segments, for each engine anew. */
export type MakeSegmentLoading = (film: Content, logger: VideoLogger) => SegmentLoading;

/** What screens may ask for. All of it is optional. */
export interface EmbedParameters {
  /** Plays by itself, as far as the browser lets it. */
  readonly autoplay?: boolean;
  readonly controls?: boolean;
  readonly controlBar?: boolean;
  /** Without it the viewer's last choice holds. */
  readonly muted?: boolean;
  readonly loop?: boolean;
  /** Pieces may be exchanged with other viewers, by a loader that can. */
  readonly p2p?: boolean;
  /** Shows the controls for fingers, whatever the page's layout is. */
  readonly mobile?: boolean;
  readonly subtitle?: string;
  /** Seconds. Without a start it goes on where the viewer stopped. */
  readonly start?: number;
  /** Where the viewer stopped, as the screen remembers it, for videos that the player itself doesn't know. */
  readonly left?: Promise<number>;
  readonly stop?: number;
  /** Back to the beginning when it has ended. */
  readonly resetOnEnd?: boolean;
  /** A file on the device, in place of the server's streams. */
  readonly localVideo?: { readonly src: string; readonly poster?: string };
  /** Only a picture with a button, until somebody wants the player. */
  readonly light?: boolean;
  /** Loads the pieces of a stream in place of the engine: with peers, from the device, with rules of its own. Without it the engine does. */
  readonly segmentLoading?: MakeSegmentLoading | Promise<MakeSegmentLoading | undefined>;
  readonly upNext?: UpNextOptions;
  readonly playlist?: PlaylistOptions;
}

export interface Content extends WatchingOptions {
  readonly autoplay: boolean;
  readonly controls: boolean;
  readonly controlBar: boolean;
  readonly loop: boolean;
  readonly p2pEnabled: boolean;
  readonly mobile: boolean;
  readonly isAudio: boolean;
  readonly latencyMode: number;
  /** Seconds, as the server says. */
  readonly duration: number;
  readonly poster: string | undefined;
  readonly playlistUrl: string | undefined;
  readonly segmentsSha256Url: string | undefined;
  readonly redundancyBaseUrls: readonly string[];
  readonly trackerAnnounce: readonly string[];
  readonly files: readonly VideoFile[];
  /** A plain file, where there is no stream. */
  readonly source: string | undefined;
  readonly hasSmallWindow: boolean;
  readonly segmentLoading: MakeSegmentLoading | undefined;
  readonly upNext: UpNextOptions | undefined;
  readonly playlist: PlaylistOptions | undefined;
}

export interface Surroundings {
  readonly latencyMode: number;
  readonly videoViewUrl: string;
  readonly hasSmallWindow: boolean;
  /** Where the viewer stopped. */
  readonly place: number;
  readonly segmentLoading?: MakeSegmentLoading | undefined;
}

const HLS = 1;

/** Fails for a video that its server can't stream. */
export function contentOf(video: PlayableVideo, parameters: EmbedParameters, around: Surroundings): Content {
  const { localVideo, start, stop } = parameters;
  const stream = localVideo
    ? undefined
    : video.streamingPlaylists?.find(({ type, playlistUrl }) => type === HLS && playlistUrl);
  if (!stream && !localVideo) throw new TypeError("The video has no stream");
  const isLive = video.isLive === true;
  return {
    autoplay: parameters.autoplay ?? false,
    controls: parameters.controls ?? true,
    controlBar: parameters.controlBar ?? true,
    loop: parameters.loop ?? false,
    p2pEnabled: parameters.p2p ?? true,
    mobile: parameters.mobile ?? false,
    muted: parameters.muted,
    subtitle: parameters.subtitle,
    startTime: isLive ? 0 : (start ?? around.place),
    stopTime: stop,
    videoUUID: video.uuid,
    videoViewUrl: around.videoViewUrl,
    isAudio: Boolean(video.isAudio),
    isLive,
    latencyMode: around.latencyMode,
    duration: video.duration,
    poster: localVideo?.poster ?? pictureOf(video),
    playlistUrl: stream?.playlistUrl,
    segmentsSha256Url: stream?.segmentsSha256Url,
    redundancyBaseUrls: (stream?.redundancies ?? []).map(({ baseUrl }) => baseUrl),
    trackerAnnounce: video.trackerUrls ?? [],
    files: stream?.files ?? [],
    source: localVideo?.src,
    hasSmallWindow: around.hasSmallWindow,
    segmentLoading: around.segmentLoading,
    upNext: parameters.upNext,
    playlist: parameters.playlist,
  };
}
