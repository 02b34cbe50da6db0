/**
 * The way to the other viewers of a film: finds them, asks them for segments, and gives them those that are kept here. They are strangers. What
 * they send counts once it was checked, and they learn nothing but which film plays.
 */
import { sha1 } from "@noble/hashes/legacy.js";
import type { Segment, SegmentsStorage } from "../segment-store";
import {
  MediaPeerSegmentStatus,
  type LoaderSettings,
  type LoaderWorld,
  type PeerManager,
  type PeerNews,
  type SegmentsMap,
} from "./contract";
import { Emitter } from "./emitter";
import { MediaPeer } from "./media-peer";
import type { Line } from "./peer-lines";
import { charactersOf, hexOf, TrackerClient } from "./tracker-client";

export type PeerSettings = Pick<
  LoaderSettings,
  | "useP2P"
  | "trackerAnnounce"
  | "rtcConfig"
  | "peerRequestsPerAnnounce"
  | "p2pSegmentDownloadTimeout"
  | "webRtcMaxMessageSize"
  | "segmentValidator"
>;

interface Request {
  readonly peer: MediaPeer;
  readonly segment: Segment;
}

/** Says which loader this is, and in which version. */
const NAME = "-WW0006-";
const CHARACTERS = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";

export class P2PMediaManager extends Emitter<PeerNews> implements PeerManager {
  readonly #world: LoaderWorld;
  readonly #storage: SegmentsStorage;
  readonly #settings: PeerSettings;
  readonly #id: string;
  readonly #tracker: TrackerClient | undefined;
  /** Connected ones, by their ids. */
  readonly #peers = new Map<string, MediaPeer>();
  /** Others that may still connect. */
  readonly #candidates = new Set<MediaPeer>();
  /** By segment. */
  readonly #requests = new Map<string, Request>();
  /** Viewers who are being sent a segment. The value is the id of the one that they have asked for since. */
  readonly #serving = new Map<MediaPeer, string | undefined>();
  /** Ids of those who have sent something else than was promised. */
  readonly #liars = new Set<string>();
  #stream: string | undefined;
  #film = "";

  constructor(world: LoaderWorld, segmentsStorage: SegmentsStorage, settings: PeerSettings) {
    super();
    this.#world = world;
    this.#storage = segmentsStorage;
    this.#settings = settings;
    const { useP2P, trackerAnnounce: trackers, rtcConfig, peerRequestsPerAnnounce: wanted } = settings;
    const draw = () => CHARACTERS.charAt(Math.floor(world.random() * CHARACTERS.length));
    this.#id = useP2P ? NAME + Array.from({ length: 12 }, draw).join("") : "";
    if (!useP2P) return;
    this.#tracker = new TrackerClient(world, { trackers, id: this.#id, rtcConfig, wanted });
    this.#tracker.on("update", (news) => this.raise("tracker-update", news));
    this.#tracker.on("line", (line, peer) => this.#meet(line, peer));
  }

  setStreamSwarmId(streamSwarmId: string, masterSwarmId: string): void {
    if (streamSwarmId === this.#stream) return;
    this.#leave();
    this.#stream = streamSwarmId;
    this.#film = masterSwarmId;
    this.#tracker?.join(charactersOf(sha1(new TextEncoder().encode(`2${streamSwarmId}`))));
  }

  download(segment: Segment): boolean {
    const { id, range } = segment;
    if (this.#requests.has(id)) return false;
    const able = [...this.#peers.values()].filter((one) => one.canBeAsked(id));
    const peer = able[Math.floor(this.#world.random() * able.length)];
    if (!peer) return false;
    this.#requests.set(id, { peer, segment });
    peer.requestSegment(id, sizeOf(range));
    return true;
  }

  abort({ id }: Segment): readonly ArrayBuffer[] | undefined {
    const request = this.#requests.get(id);
    this.#requests.delete(id);
    // While this segment is being checked, its viewer may already be sending another one, which has to go on
    return request?.peer.getDownloadingSegmentId() === id ? request.peer.cancelSegmentRequest() : undefined;
  }

  isDownloading({ id }: Segment): boolean {
    return this.#requests.has(id);
  }

  getActiveDownloadsCount(): number {
    return this.#requests.size;
  }

  getPeers(): ReadonlyMap<string, MediaPeer> {
    return this.#peers;
  }

  getPeerId(): string {
    return hexOf(this.#id);
  }

  getOverallSegmentsMap(): ReadonlyMap<string, MediaPeerSegmentStatus> {
    const all = new Map<string, MediaPeerSegmentStatus>();
    for (const peer of this.#peers.values())
      for (const [id, state] of peer.getSegmentsMap())
        if (state === MediaPeerSegmentStatus.Loaded || !all.has(id)) all.set(id, state);
    return all;
  }

  sendSegmentsMap(peer: string, map: SegmentsMap): void {
    this.#peers.get(peer)?.sendSegmentsMap(this.#ofFilm(map));
  }

  sendSegmentsMapToAll(map: SegmentsMap): void {
    const own = this.#ofFilm(map);
    for (const peer of this.#peers.values()) peer.sendSegmentsMap(own);
  }

  destroy(): void {
    this.#leave();
    this.#tracker?.destroy();
  }

  /** Nobody has to know what else was watched here. */
  #ofFilm(map: SegmentsMap): SegmentsMap {
    const isOwn = (stream: string) => stream === this.#film || stream.startsWith(`${this.#film}+`);
    return Object.fromEntries(Object.entries(map).filter(([stream]) => isOwn(stream)));
  }

  #leave(): void {
    this.#stream = undefined;
    this.#requests.clear();
    const peers = [...this.#peers.values()];
    this.#peers.clear();
    for (const peer of [...peers, ...this.#candidates]) peer.destroy();
    for (const { id } of peers) this.raise("peer-closed", id);
  }

  #meet(line: Line, id: string): void {
    if (this.#stream === undefined || this.#peers.has(id) || this.#liars.has(id)) return line.close();
    const peer = new MediaPeer(line, id, this.#stream, this.#settings, this.#world.now);
    this.#candidates.add(peer);
    this.#hear(peer);
  }

  #hear(peer: MediaPeer): void {
    /** What the peer says of a segment counts only if it was asked for it. */
    const asked = (id: string, then: (segment: Segment) => void) => {
      const request = this.#requests.get(id);
      if (request?.peer === peer) then(request.segment);
    };
    const forget = (id: string) => asked(id, () => this.#requests.delete(id));

    peer.on("connect", () => this.#welcome(peer));
    peer.on("close", () => this.#forget(peer));
    peer.on("data-updated", () => this.raise("peer-data-updated"));
    peer.on("segment-request", (_, id) => void this.#serve(peer, id));
    peer.on("segment-start-load", (id) => asked(id, (segment) => this.raise("segment-start-load", segment)));
    peer.on("segment-size", (id, size) => asked(id, (segment) => this.raise("segment-size", segment, size)));
    peer.on("bytes-downloaded", (_, id, bytes) =>
      asked(id, (segment) => this.raise("bytes-downloaded", segment, bytes, peer.id)),
    );
    peer.on("segment-absent", (_, id) => {
      forget(id);
      this.raise("peer-data-updated");
    });
    peer.on("segment-loaded", (_, id, data) => asked(id, (segment) => void this.#check(peer, segment, data)));
    peer.on("segment-error", (_, id, description) =>
      asked(id, (segment) => {
        this.#expose(peer);
        this.raise("segment-error", segment, new Error(description), peer.id);
      }),
    );
    peer.on("segment-timeout", () => peer.destroy());
  }

  #welcome(peer: MediaPeer): void {
    if (this.#peers.has(peer.id)) return peer.destroy();
    this.#candidates.delete(peer);
    this.#peers.set(peer.id, peer);
    for (const other of this.#candidates) if (other.id === peer.id) other.destroy();
    this.raise("peer-connected", { id: peer.id });
  }

  #forget(peer: MediaPeer): void {
    this.#candidates.delete(peer);
    this.#serving.delete(peer);
    if (this.#peers.get(peer.id) !== peer) return;
    this.#peers.delete(peer.id);
    for (const [id, request] of this.#requests) if (request.peer === peer) this.#requests.delete(id);
    this.raise("peer-data-updated");
    this.raise("peer-closed", peer.id);
  }

  async #check(peer: MediaPeer, segment: Segment, data: ArrayBuffer): Promise<void> {
    const request = this.#requests.get(segment.id);
    let error: unknown;
    try {
      await this.#settings.segmentValidator?.({ ...segment, data }, "p2p", peer.id);
    } catch (failure) {
      error = failure ?? new Error("Wrong segment");
    }
    // Meanwhile it may have been given up, or the film has changed
    const isWanted = this.#requests.get(segment.id) === request;
    if (isWanted) this.#requests.delete(segment.id);
    if (error) this.#expose(peer);
    if (!isWanted) return;
    if (error) this.raise("segment-error", segment, error, peer.id);
    else this.raise("segment-loaded", segment, data, peer.id);
  }

  /** Ends the line to a viewer who has sent wrong bytes, and never opens another one. */
  #expose(peer: MediaPeer): void {
    this.#liars.add(peer.id);
    peer.destroy();
  }

  /** Sends segments to a viewer, one at a time. Of the requests that come meanwhile only the last one counts. */
  async #serve(peer: MediaPeer, id: string): Promise<void> {
    const film = this.#film;
    const isBusy = this.#serving.has(peer);
    this.#serving.set(peer, id);
    if (isBusy) return;
    for (let next: string | undefined = id; next !== undefined; next = this.#serving.get(peer)) {
      this.#serving.set(peer, undefined);
      // Whoever guesses an id would learn what else was watched here
      const isOfFilm = next.startsWith(`${film}+`);
      // If the store fails, say nothing: the other end stops waiting by itself
      const segment = isOfFilm ? await this.#storage.getSegment(next, film).catch(() => "unknown" as const) : undefined;
      if (this.#peers.get(peer.id) !== peer) return;
      if (segment === "unknown") continue;
      if (!segment?.data) peer.sendSegmentAbsent(next);
      else if (await peer.sendSegmentData(next, segment.data))
        this.raise("bytes-uploaded", segment, segment.data.byteLength, peer.id);
    }
    this.#serving.delete(peer);
  }
}

/** Bytes. */
function sizeOf(range: string | undefined): number | undefined {
  const [, first, last] = /^bytes=(\d+)-(\d+)$/.exec(range ?? "") ?? [];
  return first === undefined || last === undefined ? undefined : Number(last) - Number(first) + 1;
}
