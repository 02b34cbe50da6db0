/**
 * The interfaces between the parts of the film loader, and to the world outside. The loader asks no page for anything:
 * clock, random numbers, requests, lines to other viewers and their tracker are handed in, so that tests can play them.
 */
import type { Segment, SegmentsStorage } from "../segment-store";

/** Everything that comes from outside. */
export interface LoaderWorld {
  readonly fetch: typeof fetch;
  /** Milliseconds that only ever grow. */
  readonly now: () => number;
  /** At least 0, below 1. */
  readonly random: () => number;
  /** A line to another viewer, not open yet. */
  readonly connect: (configuration: RTCConfiguration) => PeerLine;
  readonly openSocket: (address: string) => TrackerSocket;
}

/** What is used of a connection between two viewers. */
export type PeerLine = Pick<
  RTCPeerConnection,
  | "createDataChannel"
  | "createOffer"
  | "createAnswer"
  | "setLocalDescription"
  | "setRemoteDescription"
  | "localDescription"
  | "iceGatheringState"
  | "connectionState"
  | "addEventListener"
  | "removeEventListener"
  | "close"
>;

/** What is used of its one channel. */
export type PeerChannel = Pick<
  RTCDataChannel,
  | "binaryType"
  | "bufferedAmount"
  | "bufferedAmountLowThreshold"
  | "readyState"
  | "addEventListener"
  | "removeEventListener"
  | "close"
> & { send(data: string | ArrayBuffer | ArrayBufferView<ArrayBuffer>): void };

export type TrackerSocket = Pick<
  WebSocket,
  "readyState" | "send" | "close" | "addEventListener" | "removeEventListener"
>;

export type Method = "http" | "p2p";

/** When a download began, had its first byte and its last one, as `now` tells. */
export interface Timing {
  readonly start: number;
  readonly first: number;
  readonly end: number;
}

/** Fails when a piece's bytes don't match the digest that the film's server names. */
export interface SegmentValidator {
  (segment: Segment & { readonly data: ArrayBuffer }, method: Method, peer?: string): Promise<void>;
  /** Fetches the digests, and fails if there are none. A validator without it has them from the beginning. */
  readonly begin?: () => Promise<void>;
  /** Whether the digest of this piece is there already. */
  readonly knows?: (segment: Segment) => boolean;
}

/** Times are milliseconds. */
export interface LoaderSettings {
  readonly cachedSegmentExpiration: number;
  readonly cachedSegmentsCount: number;
  readonly useP2P: boolean;
  /** Takes from others and offers nothing. */
  readonly consumeOnly: boolean;
  readonly requiredSegmentsPriority: number;
  readonly skipSegmentBuilderPriority: number;
  readonly simultaneousHttpDownloads: number;
  readonly httpDownloadProbability: number;
  readonly httpDownloadProbabilityInterval: number;
  readonly httpDownloadProbabilitySkipIfNoPeers: boolean;
  readonly httpFailedSegmentTimeout: number;
  readonly httpDownloadMaxPriority: number;
  readonly httpDownloadInitialTimeout: number;
  readonly httpDownloadInitialTimeoutPerSegment: number;
  readonly httpUseRanges: boolean;
  readonly simultaneousP2PDownloads: number;
  readonly p2pDownloadMaxPriority: number;
  readonly p2pSegmentDownloadTimeout: number;
  readonly webRtcMaxMessageSize: number;
  readonly trackerAnnounce: readonly string[];
  readonly peerRequestsPerAnnounce: number;
  readonly rtcConfig: RTCConfiguration;
  readonly segmentsStorage?: SegmentsStorage | undefined;
  readonly segmentValidator?: SegmentValidator | undefined;
  readonly segmentUrlBuilder?: ((segment: Segment) => string) | undefined;
  readonly bufferedSegmentsCount?: number | undefined;
}

/** The pieces that a viewer has, by stream: their sequence numbers joined by "|", and the state of each. */
export type SegmentsMap = Readonly<
  Record<string, readonly [sequences: string, states: readonly MediaPeerSegmentStatus[]]>
>;

export const MediaPeerSegmentStatus = { Loaded: 0, LoadingByHttp: 1 } as const;
export type MediaPeerSegmentStatus = (typeof MediaPeerSegmentStatus)[keyof typeof MediaPeerSegmentStatus];

/** What the peer manager tells. */
export interface PeerNews {
  /** Its address isn't told: it might end in a log. */
  "peer-connected": [peer: { readonly id: string }];
  "peer-closed": [id: string];
  "peer-data-updated": [];
  "tracker-update": [news: { readonly complete?: unknown; readonly incomplete?: unknown }];
  "segment-start-load": [segment: Segment];
  "segment-size": [segment: Segment, bytes: number];
  "segment-loaded": [segment: Segment, data: ArrayBuffer, peer: string];
  "segment-error": [segment: Segment, error: unknown, peer: string];
  "bytes-downloaded": [segment: Segment, bytes: number, peer: string];
  "bytes-uploaded": [segment: Segment, bytes: number, peer: string];
}

/**
 * The way to the other viewers of one film. `P2PMediaManager` is the real one; the tests of `HybridLoader` have one of
 * their own in `engine-testing.ts`.
 */
export interface PeerManager {
  on<Name extends keyof PeerNews>(name: Name, listener: (...news: PeerNews[Name]) => void): () => void;
  /** Joins the viewers of this stream, and leaves those of the one before. */
  setStreamSwarmId(streamSwarmId: string, masterSwarmId: string): void;
  /** Says whether a peer was asked for it. */
  download(segment: Segment): boolean;
  /** Gives back what had come so far. */
  abort(segment: Segment): readonly ArrayBuffer[] | undefined;
  isDownloading(segment: Segment): boolean;
  getActiveDownloadsCount(): number;
  /** Those that are connected. */
  getPeers(): ReadonlyMap<string, unknown>;
  getPeerId(): string;
  getOverallSegmentsMap(): ReadonlyMap<string, MediaPeerSegmentStatus>;
  sendSegmentsMap(peer: string, map: SegmentsMap): void;
  sendSegmentsMapToAll(map: SegmentsMap): void;
  destroy(): void;
}

/** What `HybridLoader` tells. The player's figures and its choice of servers come from it. */
export interface LoaderNews {
  /** `timing` is that of the server's download, from its beginning to its last byte. Pieces from viewers have none. */
  segment_loaded: [segment: Segment, peer?: string, timing?: Timing];
  segment_error: [segment: Segment, error: unknown, peer?: string];
  segment_size: [segment: Segment, bytes: number];
  segment_abort: [segment: Segment];
  segment_start_load: [method: Method, segment: Segment];
  peer_connect: PeerNews["peer-connected"];
  peer_close: PeerNews["peer-closed"];
  piece_bytes_downloaded: [method: Method, segment: Segment, bytes: number, peer?: string];
  piece_bytes_uploaded: [method: Method, segment: Segment, bytes: number, peer?: string];
}

export const Events = {
  SegmentLoaded: "segment_loaded",
  SegmentError: "segment_error",
  SegmentSize: "segment_size",
  SegmentAbort: "segment_abort",
  SegmentStartLoad: "segment_start_load",
  PeerConnect: "peer_connect",
  PeerClose: "peer_close",
  PieceBytesDownloaded: "piece_bytes_downloaded",
  PieceBytesUploaded: "piece_bytes_uploaded",
} as const satisfies Record<string, keyof LoaderNews>;
