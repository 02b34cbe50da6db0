/**
 * Decides for each piece of a film that will be played next whether its server or another viewer is asked for it, and keeps what has come.
 * Viewers save the server's work; the picture never waits for them.
 */
import { Scope } from "../../base/scope";
import { SegmentsMemoryStorage, type Segment, type SegmentsStorage } from "../segment-store";
import { BandwidthApproximator } from "./bandwidth";
import {
  Events,
  MediaPeerSegmentStatus,
  type LoaderNews,
  type LoaderSettings,
  type LoaderWorld,
  type Method,
  type PeerManager,
  type SegmentsMap,
  type Timing,
} from "./contract";
import { Emitter } from "./emitter";
import { HttpMediaManager } from "./http-downloads";
import type { Progress } from "./http-downloads-request";
import { Pieces, type Whole } from "./hybrid-loader-pieces";
import { loaderSettings } from "./hybrid-loader-settings";

export type ConnectPeers = (storage: SegmentsStorage, settings: LoaderSettings) => PeerManager;

/**
 * Milliseconds for each step towards the film's viewers: the tracker's answer, the first connection, the first piece.
 * When one takes longer, the server is asked for whatever the player wants.
 */
const GRACE = 5000;
/** Between two tries to get the film's digests. */
const PAUSE = 5000;
const LONGEST_PAUSE = 300_000;
/** Milliseconds until a new viewer is told once more which pieces are here. */
const TELL_AGAIN = 1000;
/** Bytes that are fetched ahead of the player. */
const AHEAD = 32 * 1024 * 1024;

export class HybridLoader extends Emitter<LoaderNews> {
  readonly settings: LoaderSettings;
  readonly segmentsStorage: SegmentsStorage;
  readonly httpManager: HttpMediaManager;
  readonly bandwidthApproximator = new BandwidthApproximator();
  readonly #world: LoaderWorld;
  readonly #connectPeers: ConnectPeers;
  readonly #pieces: Pieces;
  readonly #life = new Scope();
  #masterSwarmId: string | undefined;
  #streamSwarmId = "";
  /** The most urgent first. */
  #queue: readonly Segment[] = [];
  /** From `load` to `rest`: the player waits for the first piece of the queue, or has got it and plays on. */
  #isWanted = false;
  /**
   * The player has asked for the same quality twice in a row. Before that, more pieces would only delay the first
   * picture.
   */
  #isSettled = false;
  #beganAt = -Infinity;
  /** Since when the server isn't asked, so that viewers may come first. */
  #heldSince: number | undefined;

  #wantsPeers: boolean;
  #peers: { readonly manager: PeerManager; readonly life: Scope } | undefined;
  #joined = new Joined("", 0);
  #digests: "unknown" | "asked" | "there" = "unknown";
  #digestsPause = PAUSE;

  constructor(world: LoaderWorld, settings: Partial<LoaderSettings>, connectPeers: ConnectPeers) {
    super();
    this.#world = world;
    this.#connectPeers = connectPeers;
    this.settings = loaderSettings(settings);
    this.#wantsPeers = this.settings.useP2P;
    this.segmentsStorage = this.settings.segmentsStorage ?? new SegmentsMemoryStorage(this.settings, world.now);
    this.#pieces = new Pieces(this.segmentsStorage);
    this.httpManager = new HttpMediaManager(world, this.settings, (id) => this.#isOffered(id));
    this.#hearServers();
  }

  static isSupported(): boolean {
    return typeof RTCPeerConnection === "function" && "createDataChannel" in RTCPeerConnection.prototype;
  }

  getSettings(): LoaderSettings {
    return this.settings;
  }

  getDetails(): { readonly peerId: string } {
    return { peerId: this.#peers?.manager.getPeerId() ?? "" };
  }

  /** Bytes a millisecond. */
  getBandwidthEstimate(): number {
    return this.bandwidthApproximator.getBandwidth(this.#world.now());
  }

  // ---------- What the player wants ----------

  /** What will be played from now on, the piece that is needed first at the head. */
  async load(segments: readonly Segment[], streamSwarmId: string): Promise<void> {
    if (this.#life.closed) return;
    this.#begin();
    this.#masterSwarmId = segments[0]?.masterSwarmId ?? this.#masterSwarmId;
    this.#isSettled = this.#streamSwarmId === streamSwarmId;
    this.#streamSwarmId = streamSwarmId;
    const wanted = new Set(segments.map(({ id }) => id));
    const left = this.#queue.filter(({ id }) => !wanted.has(id));
    this.#queue = segments;
    this.#isWanted = true;
    for (const segment of left) {
      if (this.httpManager.isDownloading(segment)) this.httpManager.abort(segment);
      else this.#peers?.manager.abort(segment);
      this.raise(Events.SegmentAbort, segment);
    }
    this.#joinPeers();
    await this.#review();
    const masterSwarmId = this.#masterSwarmId;
    if (masterSwarmId === undefined || this.#life.closed) return;
    const isLocked = (id: string) => this.#queue.some((segment) => segment.id === id);
    if (await this.segmentsStorage.clean(masterSwarmId, isLocked)) await this.#review(true);
  }

  /** The player doesn't wait any more. What is on its way may come; nothing else is begun before the next `load`. */
  rest(): void {
    this.#isWanted = false;
  }

  async getSegment(id: string): Promise<Segment | undefined> {
    if (this.#masterSwarmId === undefined) return undefined;
    const wanted = this.#queue.find((one) => one.id === id);
    const segment = await this.#pieces.get(id, this.#masterSwarmId, wanted);
    if (!segment) void this.#review();
    else if (this.#mayHavePeers()) this.#getDigests();
    return segment;
  }

  /** Nothing while no server is at work on this piece. */
  progressOf(id: string): Progress | undefined {
    return this.httpManager.getActiveDownloads().get(id)?.progress;
  }

  /** Neither its server nor another viewer has this piece now. */
  isOutOfReach(segment: Segment): boolean {
    return this.httpManager.isFailed(segment) && !this.#isOffered(segment.id);
  }

  async destroy(): Promise<void> {
    if (this.#life.closed) return;
    this.#queue = [];
    this.#life.close();
    this.httpManager.destroy();
    this.#leavePeers();
    this.#masterSwarmId = undefined;
    await this.#pieces.destroy();
  }

  #begin(): void {
    if (this.#beganAt > -Infinity) return;
    this.#beganAt = this.#world.now();
    const { httpDownloadProbabilityInterval: interval, httpDownloadInitialTimeoutPerSegment: patience } = this.settings;
    this.#life.interval(() => void this.#tick(), interval);
    if (this.settings.httpDownloadInitialTimeout <= 0 || patience <= 0 || !this.#mayHavePeers()) return;
    this.#heldSince = this.#beganAt;
    this.#getDigests();
  }

  // ---------- Who is asked ----------

  /** Looks at the queue again; the viewers hear of changes. */
  async #review(hasChanged = false): Promise<void> {
    if (!(await this.#look())) return;
    const hasStarted = this.#askForQueue();
    if (hasStarted || hasChanged) this.#tell();
  }

  /** Says whether it is still the same film. */
  async #look(): Promise<boolean> {
    const masterSwarmId = this.#masterSwarmId;
    if (masterSwarmId === undefined) return false;
    await this.#pieces.look(masterSwarmId);
    return masterSwarmId === this.#masterSwarmId;
  }

  /** Says whether a server was asked for something. */
  #askForQueue(): boolean {
    const { httpManager: http, settings } = this;
    const peers = this.#peers?.manager;
    const offered = peers?.getOverallSegmentsMap();
    const hasIt = (id: string) => offered?.get(id) === MediaPeerSegmentStatus.Loaded;
    const mayAskServer = this.#mayAskServer();
    let hasStarted = false;
    for (const [place, segment] of this.#reach().entries()) {
      const { id, priority } = segment;
      if (this.#pieces.has(id)) continue;
      if (http.isDownloading(segment)) {
        http.updatePriority(segment);
        continue;
      }
      const isUrgent = priority <= settings.requiredSegmentsPriority;
      if (mayAskServer && !http.isFailed(segment) && this.#isForServer(place === 0, isUrgent, hasIt(id))) {
        if (http.getActiveDownloadsCount() >= settings.simultaneousHttpDownloads) {
          const other = this.#queue.findLast((later, index) => index > place && http.isDownloading(later));
          if (other) http.abort(other);
        }
        if (http.getActiveDownloadsCount() < settings.simultaneousHttpDownloads) {
          http.download(segment, peers?.abort(segment));
          hasStarted = true;
          continue;
        }
      }
      if (!peers || !this.#isWanted || peers.isDownloading(segment)) continue;
      const isFull = () => peers.getActiveDownloadsCount() >= settings.simultaneousP2PDownloads;
      if (isUrgent && hasIt(id) && isFull()) {
        const other = this.#queue.findLast((later, index) => index > place && peers.isDownloading(later));
        if (other) peers.abort(other);
      }
      if (!isFull() && (isUrgent ? hasIt(id) : priority <= settings.p2pDownloadMaxPriority)) peers.download(segment);
    }
    return hasStarted;
  }

  #isForServer(isFirst: boolean, isUrgent: boolean, isOffered: boolean): boolean {
    const { isTroubled } = this.httpManager;
    if (!this.#isWanted || (isTroubled && isOffered)) return false;
    // The player needs this piece next, but has enough for a while: other viewers may have it soon, if there are any
    if (isFirst) return isUrgent || !(isOffered || this.#peersHelp());
    return isUrgent && this.#isSettled && !isTroubled;
  }

  /** As far ahead as there is room for in memory. */
  #reach(): readonly Segment[] {
    const { requiredSegmentsPriority } = this.settings;
    return this.#queue.slice(0, Math.max(requiredSegmentsPriority + 1, Math.floor(AHEAD / this.#pieces.largest)));
  }

  #isOffered(id: string): boolean {
    return this.#peers?.manager.getOverallSegmentsMap().get(id) === MediaPeerSegmentStatus.Loaded;
  }

  #mayAskServer(): boolean {
    if (this.#heldSince === undefined) return true;
    const waited = this.#world.now() - this.#heldSince;
    const { httpDownloadInitialTimeout, httpDownloadInitialTimeoutPerSegment } = this.settings;
    const first = this.#queue.find(({ id }) => !this.#pieces.has(id));
    const isStarving = first && first.priority <= 0 && waited > httpDownloadInitialTimeoutPerSegment;
    if (waited < httpDownloadInitialTimeout && !isStarving) return false;
    this.#heldSince = undefined;
    return true;
  }

  /** A server or viewer that had failed may be asked again by now, and viewers have had their time. */
  async #tick(): Promise<void> {
    if (!this.#isWanted) return;
    await this.#review();
    if (this.#isWanted) this.#drawDownload();
  }

  /**
   * Now and then, by chance, a viewer fetches a piece that nobody has from the server, so that the others can get it
   * here.
   */
  #drawDownload(): void {
    const { httpManager: http, settings } = this;
    const peers = this.#peers?.manager;
    if (this.#heldSince !== undefined || settings.consumeOnly) return;
    if (http.getActiveDownloadsCount() >= settings.simultaneousHttpDownloads) return;
    if (settings.httpDownloadProbabilitySkipIfNoPeers && !peers?.getPeers().size) return;
    const offered = peers?.getOverallSegmentsMap();
    const candidates = this.#reach().filter(
      (segment) =>
        segment.priority <= settings.httpDownloadMaxPriority &&
        !this.#pieces.has(segment.id) &&
        !offered?.has(segment.id) &&
        !http.isDownloading(segment) &&
        !http.isFailed(segment) &&
        !peers?.isDownloading(segment),
    );
    if (this.#world.random() > settings.httpDownloadProbability * candidates.length) return;
    const chosen = candidates[Math.floor(this.#world.random() * candidates.length)];
    if (!chosen) return;
    http.download(chosen);
    this.#tell();
  }

  // ---------- What comes ----------

  #hearServers(): void {
    const http = this.httpManager;
    const method: Method = "http";
    http.on("segment-start-load", (segment) => this.raise(Events.SegmentStartLoad, method, segment));
    http.on("segment-size", (segment, bytes) => this.raise(Events.SegmentSize, segment, bytes));
    http.on("bytes-downloaded", (segment, bytes) => {
      this.bandwidthApproximator.addBytes(bytes, this.#world.now());
      this.raise(Events.PieceBytesDownloaded, method, segment, bytes);
    });
    http.on(
      "segment-loaded",
      (segment, data, timing, isChecked) => void this.#arrived({ ...segment, data }, isChecked, undefined, timing),
    );
    http.on("segment-error", (segment, error) => this.#failed(segment, error));
  }

  /** The player gets a piece at once. It is stored and offered to other viewers only once it matches its digest. */
  async #arrived(segment: Whole, isChecked: boolean, peer?: string, timing?: Timing): Promise<void> {
    if (this.#masterSwarmId === undefined) return;
    const whole = { ...segment, downloadBandwidth: this.getBandwidthEstimate() };
    this.#pieces.hold(whole, this.#queue.slice(0, this.settings.requiredSegmentsPriority + 1));
    this.raise(Events.SegmentLoaded, whole, peer, timing);
    const keeping = isChecked ? this.#pieces.keep(whole) : this.#digests === "there" ? this.#check(whole) : undefined;
    // The file with a long film's digests is large, and mustn't delay the first picture
    if (this.#isSettled) this.#getDigests();
    await this.#review();
    await keeping;
    await this.#review(true);
  }

  async #check(segment: Whole): Promise<void> {
    const isRight = await this.settings.segmentValidator?.(segment, "http").then(
      () => true,
      () => false,
    );
    if (isRight && !this.#life.closed) await this.#pieces.keep(segment);
  }

  #failed(segment: Segment, error: unknown, peer?: string): void {
    this.raise(Events.SegmentError, segment, error, peer);
    void this.#review();
  }

  // ---------- Other viewers ----------

  /** Whether other viewers of this film may know of this one. If not, all connections to them end at once. */
  usePeers(isWanted: boolean): void {
    this.#wantsPeers = isWanted;
    if (!isWanted) return this.#leavePeers();
    // If the whole film is stored here, no piece arrives any more that would make it ask for the digests
    if (this.#isSettled && this.#mayHavePeers()) this.#getDigests();
    this.#joinPeers();
  }

  #mayHavePeers(): boolean {
    return this.#wantsPeers && this.settings.trackerAnnounce.length > 0 && Boolean(this.settings.segmentValidator);
  }

  /** Fetches the server's digests. Without them nobody could check what strangers send. */
  #getDigests(): void {
    const { segmentValidator } = this.settings;
    if (!segmentValidator || this.#digests !== "unknown" || this.#life.closed) return;
    this.#digests = "asked";
    Promise.resolve(segmentValidator.begin?.()).then(
      async () => {
        this.#digests = "there";
        this.#joinPeers();
        await Promise.all(this.#pieces.held.map((segment) => this.#check(segment)));
        await this.#review(true);
      },
      () => {
        this.#life.timeout(() => (this.#digests = "unknown"), this.#digestsPause);
        this.#digestsPause = Math.min(2 * this.#digestsPause, LONGEST_PAUSE);
      },
    );
  }

  #joinPeers(): void {
    if (this.#life.closed || !this.#mayHavePeers() || this.#digests !== "there") return;
    if (this.#masterSwarmId === undefined || !this.#streamSwarmId) return;
    if (this.#joined.stream !== this.#streamSwarmId) this.#joined = new Joined(this.#streamSwarmId, this.#world.now());
    this.#peers ??= this.#meetPeers();
    this.#peers.manager.setStreamSwarmId(this.#streamSwarmId, this.#masterSwarmId);
  }

  #leavePeers(): void {
    const { manager, life } = this.#peers ?? {};
    this.#peers = undefined;
    this.#joined = new Joined("", 0);
    // The listeners end last: they still hear which viewers have gone
    manager?.destroy();
    life?.close();
    void this.#review();
  }

  /** Whether other viewers send pieces, or may do so in a moment. */
  #peersHelp(): boolean {
    if (!this.#mayHavePeers()) return false;
    const { hasHelped, lastStep } = this.#joined;
    if (hasHelped) return (this.#peers?.manager.getPeers().size ?? 0) > 0;
    return this.#world.now() - (this.#peers ? lastStep : this.#beganAt) < GRACE;
  }

  #meetPeers(): { readonly manager: PeerManager; readonly life: Scope } {
    const manager = this.#connectPeers(this.segmentsStorage, { ...this.settings, useP2P: true });
    const life = new Scope();
    const method: Method = "p2p";
    const hear: PeerManager["on"] = (name, listener) => life.own(manager.on(name, listener));
    hear("segment-start-load", (segment) => this.raise(Events.SegmentStartLoad, method, segment));
    hear("segment-size", (segment, bytes) => this.raise(Events.SegmentSize, segment, bytes));
    hear("segment-loaded", (segment, data, peer) => {
      this.#joined.hasHelped = true;
      void this.#arrived({ ...segment, data }, true, peer);
    });
    hear("segment-error", (segment, error, peer) => this.#failed(segment, error, peer));
    hear("bytes-downloaded", (...news) => this.raise(Events.PieceBytesDownloaded, method, ...news));
    hear("bytes-uploaded", (...news) => this.raise(Events.PieceBytesUploaded, method, ...news));
    hear("peer-connected", (peer) => {
      this.#joined.step("connected", this.#world.now());
      this.raise(Events.PeerConnect, peer);
      const tell = () => void this.#look().then((isSame) => isSame && this.#tell(peer.id));
      tell();
      // Chromium now and then loses what comes right after a line has opened
      life.timeout(tell, TELL_AGAIN);
    });
    hear("peer-closed", (id) => this.raise(Events.PeerClose, id));
    hear("peer-data-updated", () => void this.#review());
    hear("tracker-update", ({ incomplete }) => {
      this.#joined.step("announced", this.#world.now());
      if (this.#heldSince === undefined || typeof incomplete !== "number" || incomplete > 1) return;
      this.#heldSince = undefined;
      void this.#review();
    });
    return { manager, life };
  }

  /** Tells one viewer, or all, which pieces of this film are here, and which are on their way here. */
  #tell(peer?: string): void {
    const manager = this.#peers?.manager;
    if (!manager || this.settings.consumeOnly) return;
    const here = this.#pieces
      .ofFilm(this.#masterSwarmId ?? "")
      .map((segment) => [segment, MediaPeerSegmentStatus.Loaded] as const);
    const coming = this.#queue
      .filter((segment) => this.httpManager.isDownloading(segment))
      .map((segment) => [segment, MediaPeerSegmentStatus.LoadingByHttp] as const);
    const map = segmentsMap([...here, ...coming]);
    if (peer === undefined) manager.sendSegmentsMapToAll(map);
    else manager.sendSegmentsMap(peer, map);
  }
}

/**
 * How far this viewer has come with meeting the others of one stream. Each step has its own time limit, since on slow
 * devices each takes long.
 */
class Joined {
  readonly stream: string;
  lastStep: number;
  hasHelped = false;
  readonly #steps = new Set<string>();

  constructor(stream: string, now: number) {
    this.stream = stream;
    this.lastStep = now;
  }

  step(name: "announced" | "connected", now: number): void {
    if (!this.#steps.has(name)) this.lastStep = now;
    this.#steps.add(name);
  }
}

function segmentsMap(all: readonly (readonly [Segment, MediaPeerSegmentStatus])[]): SegmentsMap {
  const streams = new Map<string, [sequences: string[], states: MediaPeerSegmentStatus[]]>();
  for (const [{ masterSwarmId, streamId, sequence }, state] of all) {
    const stream = streamId ? `${masterSwarmId}+${streamId}` : masterSwarmId;
    const [sequences, states] = streams.get(stream) ?? [[], []];
    sequences.push(sequence);
    states.push(state);
    streams.set(stream, [sequences, states]);
  }
  return Object.fromEntries(
    [...streams].map(([stream, [sequences, states]]) => [stream, [sequences.join("|"), states]]),
  );
}
