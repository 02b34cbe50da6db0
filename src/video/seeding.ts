/**
 * Offers the pieces of videos that are saved on the desktop to other viewers of the same videos. Nothing is offered until somebody asks for
 * it here.
 */
import type { Application } from "../frame/application";
import type { SegmentsStorage } from "../player/segment-store";
import type { SavedPieces } from "./saved-place";

/** By stream: the sequences joined by "|", and what is known of each. */
type SegmentsMap = Readonly<Record<string, readonly [sequences: string, states: readonly number[]]>>;

/** The player's way to other viewers of a film. */
export interface PeerManager {
  on(event: "peer-connected", listener: (peer: { readonly id: string }) => void): unknown;
  on(event: "peer-data-updated", listener: () => void): unknown;
  on(event: "tracker-update", listener: (news: { readonly incomplete?: unknown }) => void): unknown;
  setStreamSwarmId(streamSwarmId: string, masterSwarmId: string): void;
  sendSegmentsMap(peer: string, map: SegmentsMap): void;
  sendSegmentsMapToAll(map: SegmentsMap): void;
  destroy(): void;
}

export interface PeerSettings {
  readonly useP2P: boolean;
  readonly rtcConfig: RTCConfiguration;
  readonly peerRequestsPerAnnounce: number;
  /** Milliseconds. */
  readonly p2pSegmentDownloadTimeout: number;
  readonly webRtcMaxMessageSize: number;
  readonly trackerAnnounce: readonly string[];
}

export type PeerManagerOf = (storage: SegmentsStorage, settings: PeerSettings) => PeerManager;

type App = Pick<Application, "meta" | "sdk">;

const LOADED = 0;

export class P2Pvideo {
  readonly #app: App;
  readonly #connect: PeerManagerOf;
  /** By the film's master playlist. */
  readonly managers = new Map<string, P2PManager>();

  constructor(app: App, connect: PeerManagerOf) {
    this.#app = app;
    this.#connect = connect;
  }

  async initlocalsvideo(): Promise<void> {
    const videos = await this.#app.sdk.localshares.getAllVideos();
    await Promise.all(videos.map((video) => this.initlocalvideo(video)));
  }

  async initlocalvideo(video: SavedPieces): Promise<void> {
    const { internal } = await this.#app.sdk.videotransport.stores();
    if (this.managers.has(video.masterSwarmId)) return;
    const manager = this.#connect(internal, {
      useP2P: true,
      rtcConfig: { iceServers: [...(this.#app.meta.relays ?? [])] },
      peerRequestsPerAnnounce: 10,
      p2pSegmentDownloadTimeout: 60_000,
      webRtcMaxMessageSize: 64 * 1024 - 1,
      trackerAnnounce: video.trackerUrls,
    });
    this.managers.set(video.masterSwarmId, new P2PManager(internal, manager, video));
  }
}

export class P2PManager {
  readonly #storage: SegmentsStorage;
  readonly #masterSwarmId: string;
  #manager: PeerManager | undefined;

  constructor(storage: SegmentsStorage, manager: PeerManager, { masterSwarmId, streamSwarmId }: SavedPieces) {
    this.#storage = storage;
    this.#masterSwarmId = masterSwarmId;
    this.#manager = manager;
    const tell = (peer?: string) => void this.sendmap(peer).catch(reportError);
    manager.on("peer-connected", ({ id }) => tell(id));
    manager.on("peer-data-updated", () => tell());
    manager.on("tracker-update", ({ incomplete }) => {
      if (typeof incomplete === "number" && incomplete <= 1) tell();
    });
    manager.setStreamSwarmId(streamSwarmId, masterSwarmId);
  }

  /** To one viewer, or to all. */
  async sendmap(peer?: string): Promise<void> {
    const map = createSegmentsMap(await this.#storage.getSegmentsMap(this.#masterSwarmId));
    if (peer === undefined) this.#manager?.sendSegmentsMapToAll(map);
    else this.#manager?.sendSegmentsMap(peer, map);
  }

  destroy(): void {
    this.#manager?.destroy();
    this.#manager = undefined;
  }
}

function createSegmentsMap(segments: Awaited<ReturnType<SegmentsStorage["getSegmentsMap"]>>): SegmentsMap {
  const sequences = new Map<string, string[]>();
  for (const { segment } of segments.values()) {
    const { masterSwarmId, streamId, sequence } = segment;
    const stream = streamId ? `${masterSwarmId}+${streamId}` : masterSwarmId;
    sequences.set(stream, [...(sequences.get(stream) ?? []), sequence]);
  }
  return Object.fromEntries([...sequences].map(([stream, all]) => [stream, [all.join("|"), all.map(() => LOADED)]]));
}
