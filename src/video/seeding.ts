/**
 * Offers the pieces of videos that are saved on the desktop to other viewers of the same videos. Nothing is offered until somebody asks for
 * it here, and only while the person lets others see this device.
 */
import type { Application } from "../frame/application";
import { mayMeetOf } from "../cards/film-loading";
import { MediaPeerSegmentStatus, type PeerManager, type SegmentsMap } from "../player/loader/contract";
import { PAGE_WORLD } from "../player/loader/page-world";
import { P2PMediaManager, type PeerSettings } from "../player/loader/peer-manager";
import { safeTrackers } from "../player/loader/tracker-client";
import type { SegmentsStorage } from "../player/segment-store";
import type { SavedPieces } from "./saved-place";

type App = Pick<Application, "api" | "meta" | "sdk" | "shell">;

interface Surroundings {
  readonly connect: (storage: SegmentsStorage, settings: PeerSettings) => PeerManager;
  readonly mayMeet: () => boolean;
}

/** Milliseconds between two looks at whether others may still see this device. */
const PACE = 500;

export class P2Pvideo {
  readonly #app: App;
  readonly #surroundings: Surroundings;
  /** What was asked for, by the film's master playlist. */
  readonly #wanted = new Map<string, SavedPieces>();
  /** What is offered now, by the film's master playlist, too. */
  readonly #managers = new Map<string, P2PManager>();

  constructor(app: App, surroundings?: Surroundings) {
    this.#app = app;
    this.#surroundings = surroundings ?? {
      connect: (storage, settings) => new P2PMediaManager(PAGE_WORLD, storage, settings),
      mayMeet: mayMeetOf(app),
    };
  }

  async initlocalsvideo(): Promise<void> {
    const videos = await this.#app.sdk.localshares.getAllVideos();
    await Promise.all(videos.map((video) => this.initlocalvideo(video)));
  }

  async initlocalvideo(video: SavedPieces): Promise<void> {
    const { internal } = await this.#app.sdk.videotransport.stores();
    if (this.#wanted.size === 0) setInterval(() => this.#review(internal), PACE);
    if (!this.#wanted.has(video.masterSwarmId)) this.#wanted.set(video.masterSwarmId, video);
    this.#review(internal);
  }

  #review(storage: SegmentsStorage): void {
    const mayMeet = this.#surroundings.mayMeet();
    for (const [film, video] of this.#wanted) {
      const manager = this.#managers.get(film);
      if (mayMeet && !manager) this.#managers.set(film, this.#offer(storage, video));
      if (mayMeet || !manager) continue;
      this.#managers.delete(film);
      manager.destroy();
    }
  }

  #offer(storage: SegmentsStorage, video: SavedPieces): P2PManager {
    const manager = this.#surroundings.connect(storage, {
      useP2P: true,
      rtcConfig: { iceServers: [...(this.#app.meta.relays ?? [])] },
      peerRequestsPerAnnounce: 10,
      p2pSegmentDownloadTimeout: 60_000,
      webRtcMaxMessageSize: 64 * 1024 - 1,
      trackerAnnounce: safeTrackers(video.trackerUrls, video.masterSwarmId),
    });
    return new P2PManager(storage, manager, video);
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
  return Object.fromEntries(
    [...sequences].map(([stream, all]) => [stream, [all.join("|"), all.map(() => MediaPeerSegmentStatus.Loaded)]]),
  );
}
