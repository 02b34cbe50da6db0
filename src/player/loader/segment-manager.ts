/**
 * Knows a film's playlists. When the player asks for a piece, it tells `HybridLoader` what will be played from there
 * on, and hands over the piece when it comes. Whatever stands in no playlist is fetched directly and kept, so that a
 * film that is seen again plays from the device.
 */
import { Scope } from "../../base/scope";
import type { AssetsStorage, Segment } from "../segment-store";
import { Events, type LoaderWorld, type Timing } from "./contract";
import type { HybridLoader } from "./hybrid-loader";
import { inTime } from "./hybrid-loader-pieces";
import { request, type Progress, type Wanted } from "./http-downloads-request";
import { absolute, isPlaylist, parsePlaylist, type Playlist, type PlaylistPiece } from "./playlists";

export interface SegmentSettings {
  /** How many pieces ahead are thought of. */
  readonly forwardSegmentCount: number;
  /** By which the film's viewers find each other; without it the master playlist's address. */
  readonly swarmId?: string | undefined;
  readonly assetsStorage?: AssetsStorage | undefined;
}

export type Patience = Pick<Wanted, "hasFailed">;

/** Seconds in the film. */
export interface PlayPosition {
  readonly start: number;
  readonly duration: number;
}

export interface LoadedPiece {
  readonly content: ArrayBuffer;
  readonly downloadBandwidth: number;
  /** The piece came from a server, so its times tell how fast the line is. */
  readonly bwEstimateSample?: boolean;
  readonly timing?: Timing | undefined;
}

interface KnownPlaylist extends Playlist {
  readonly requestUrl: string;
  readonly streamSwarmId: string;
  readonly streamId: string | undefined;
  /** The index of each piece, by address and range. */
  readonly places: ReadonlyMap<string, number>;
}

interface PendingSegmentRequest extends PlaylistPiece {
  readonly id: string;
  readonly playlistRequestUrl: string;
  readonly succeed: (piece: LoadedPiece | undefined) => void;
  readonly fail: (error: unknown) => void;
}

interface PlayQueueEntry extends PlaylistPiece {
  readonly sequence: number;
  playPosition?: PlayPosition | undefined;
}

const ENDED = 0.2;

export class SegmentManager {
  readonly settings: SegmentSettings;
  readonly loader: HybridLoader;
  readonly #world: LoaderWorld;
  readonly #life = new Scope();
  #master: { readonly requestUrl: string; readonly variants: readonly string[] } | undefined;
  readonly #playlists = new Map<string, KnownPlaylist>();
  #pending: PendingSegmentRequest | undefined;
  /** The pieces that the player has asked for and not played past, one after the other without a gap. */
  #playQueue: readonly PlayQueueEntry[] = [];
  /** The picture stands still. */
  #isStalled = false;

  constructor(world: LoaderWorld, loader: HybridLoader, settings: Partial<SegmentSettings>) {
    this.#world = world;
    this.loader = loader;
    this.settings = { forwardSegmentCount: 20, ...settings };
    // A database takes a moment to open, which it has while the playlists come
    if (settings.swarmId) loader.segmentsStorage.getSegmentsMap(settings.swarmId).catch(() => {});
    this.#life.own(
      loader.on(Events.SegmentLoaded, (segment, peer, timing) => this.#loaded(segment, peer === undefined, timing)),
    );
    this.#life.own(
      loader.on(Events.SegmentError, (segment, error) => {
        // One server or viewer has failed. Others may still have the piece
        if (this.#isPending(segment) && loader.isOutOfReach(segment)) this.#settle()?.fail(error);
      }),
    );
    this.#life.own(
      loader.on(Events.SegmentAbort, (segment) => {
        if (this.#isPending(segment)) this.#settle()?.fail(new Error("Loading aborted: internal abort"));
      }),
    );
  }

  getSettings(): SegmentSettings {
    return this.settings;
  }

  async destroy(): Promise<void> {
    this.#settle()?.fail(new Error("Loading aborted: object destroyed"));
    this.#life.close();
    this.#master = undefined;
    this.#playlists.clear();
    this.#playQueue = [];
    await this.loader.destroy();
  }

  // ---------- Playlists ----------

  async loadPlaylist(
    url: string,
    patience: Patience,
    owner = this.#life,
  ): Promise<{ readonly responseURL: string; readonly response: string }> {
    const { assetsStorage } = this.settings;
    const masterSwarmId = this.#masterSwarmId ?? withoutQuery(url);
    const kept = assetsStorage && (await inTime(assetsStorage.getAsset(url, undefined, masterSwarmId)));
    const isKept = typeof kept?.data === "string";
    const answer = isKept ? { url: kept.responseUri, data: kept.data } : await this.#text(url, patience, owner);
    const { url: responseURL, data: response } = answer;
    const playlist = parsePlaylist(response, responseURL);
    // A list that still grows has to be asked for again
    if (!isKept && isPlaylist(response) && (playlist.isComplete || playlist.variants.length > 0))
      void assetsStorage?.storeAsset({
        masterManifestUri: this.#master?.requestUrl ?? url,
        masterSwarmId,
        requestUri: url,
        responseUri: responseURL,
        data: response,
      });
    this.#processPlaylist(url, playlist);
    return { responseURL, response };
  }

  async #text(url: string, patience: Patience, owner: Scope): Promise<{ readonly url: string; readonly data: string }> {
    const answer = await request(this.#world, { url, ...patience }, owner);
    return { url: answer.url, data: new TextDecoder().decode(answer.data) };
  }

  #processPlaylist(requestUrl: string, playlist: Playlist): void {
    if (playlist.variants.length > 0) {
      this.#master = { requestUrl, variants: playlist.variants };
      for (const [url, known] of this.#playlists) this.#know(url, known);
      return;
    }
    this.#know(requestUrl, playlist);
    if (this.#pending?.playlistRequestUrl === requestUrl) this.#updateWindow();
  }

  /** Playlists that belong to no quality are forgotten: their pieces are fetched directly. */
  #know(requestUrl: string, playlist: Playlist): void {
    const quality = this.#master?.variants.indexOf(absolute(requestUrl)) ?? -1;
    if (this.#master && quality < 0) return void this.#playlists.delete(requestUrl);
    const masterSwarmId = this.#masterSwarmId;
    const streamId = quality < 0 ? undefined : `V${quality}`;
    this.#playlists.set(requestUrl, {
      ...playlist,
      requestUrl,
      streamId,
      streamSwarmId: streamId ? `${masterSwarmId}+${streamId}` : (masterSwarmId ?? withoutQuery(requestUrl)),
      places: new Map(playlist.pieces.map((piece, place) => [keyOf(piece), place] as const).toReversed()),
    });
  }

  get #masterSwarmId(): string | undefined {
    return this.settings.swarmId || (this.#master && withoutQuery(this.#master.requestUrl));
  }

  // ---------- Pieces ----------

  /** Settles with nothing if it is aborted. */
  async loadSegment(piece: PlaylistPiece, playPosition?: PlayPosition): Promise<LoadedPiece | undefined> {
    const wanted = { url: absolute(piece.url), range: piece.range };
    const [playlist, place] = this.#find(wanted) ?? [];
    if (!playlist || place === undefined) throw new Error("The piece stands in no playlist");
    const sequence = playlist.mediaSequence + place;
    if (this.#playQueue.at(-1)?.sequence !== sequence - 1) this.#playQueue = [];
    this.#settle()?.fail(new Error("Cancel segment request: simultaneous segment requests are not supported"));
    const loading = new Promise<LoadedPiece | undefined>((succeed, fail) => {
      this.#pending = {
        ...wanted,
        id: `${playlist.streamSwarmId}+${sequence}`,
        playlistRequestUrl: playlist.requestUrl,
        succeed,
        fail,
      };
    });
    const pending = this.#pending;
    this.#playQueue = [...this.#playQueue, { ...wanted, sequence, playPosition }];
    const first = this.#loadWindow(playlist, place);
    // Nobody waits for the store, which may be busy: meanwhile the piece may come from elsewhere
    if (first)
      void this.loader.getSegment(first.id).then((stored) => {
        if (stored && this.#pending === pending) this.#loaded(stored, false);
      });
    return loading;
  }

  isListed(piece: PlaylistPiece): boolean {
    return this.#find({ ...piece, url: absolute(piece.url) }) !== undefined;
  }

  /** How far its server has come with the piece that is waited for; nothing while it isn't at work on it. */
  progressOf(piece: PlaylistPiece): Progress | undefined {
    const key = keyOf({ ...piece, url: absolute(piece.url) });
    return this.#pending && keyOf(this.#pending) === key ? this.loader.progressOf(this.#pending.id) : undefined;
  }

  /** Whatever isn't exchanged with other viewers: beginnings of files, subtitles, sound with a playlist of its own. */
  async loadAsset({ url, range }: PlaylistPiece, patience: Patience, owner = this.#life): Promise<LoadedPiece> {
    const [only, ...others] = this.#playlists.keys();
    const alone = others.length === 0 ? only : undefined;
    const masterSwarmId = this.#masterSwarmId ?? (alone && withoutQuery(alone));
    const masterManifestUri = this.#master?.requestUrl ?? alone;
    const { assetsStorage } = this.settings;
    const kept = masterSwarmId && assetsStorage && (await inTime(assetsStorage.getAsset(url, range, masterSwarmId)));
    if (kept && typeof kept.data !== "string") return { content: kept.data, downloadBandwidth: 0 };
    const { url: responseUri, data } = await request(this.#world, { url, range, ...patience }, owner);
    if (masterSwarmId && masterManifestUri)
      void assetsStorage?.storeAsset({
        masterManifestUri,
        masterSwarmId,
        requestUri: url,
        requestRange: range,
        responseUri,
        // A copy: the player's engine hands the bytes over to a worker, which empties this buffer
        data: data.slice(0),
      });
    return { content: data, downloadBandwidth: 0 };
  }

  /** Ends the waiting for a piece. Whether it still comes is the loader's affair. */
  abortSegment(piece: PlaylistPiece): void {
    if (this.#isPending({ ...piece, url: absolute(piece.url) })) this.abortCurrentSegment();
  }

  abortCurrentSegment(): void {
    this.#settle()?.succeed(undefined);
  }

  #loaded(segment: Segment, isFromServer: boolean, timing?: Timing): void {
    if (!this.#isPending(segment) || !segment.data) return;
    const { succeed } = this.#pending!;
    this.#pending = undefined;
    succeed({
      // A copy: the player's engine hands the bytes over to a worker, which empties its buffer
      content: segment.data.slice(0),
      downloadBandwidth: segment.downloadBandwidth ?? 0,
      bwEstimateSample: isFromServer,
      timing,
    });
  }

  /** Ends the waiting for the present piece, and returns its request. */
  #settle(): PendingSegmentRequest | undefined {
    const pending = this.#pending;
    this.#pending = undefined;
    if (pending) this.loader.rest();
    return pending;
  }

  #isPending(piece: PlaylistPiece): boolean {
    return this.#pending !== undefined && keyOf(this.#pending) === keyOf(piece);
  }

  #find(piece: PlaylistPiece): readonly [KnownPlaylist, number] | undefined {
    const key = keyOf(piece);
    for (const playlist of this.#playlists.values()) {
      const place = playlist.places.get(key);
      if (place !== undefined) return [playlist, place];
    }
    return undefined;
  }

  /** Tells the loader what will be played from one piece on. Returns that piece. */
  #loadWindow(playlist: KnownPlaylist, from: number): Segment | undefined {
    const { requestUrl, streamSwarmId, streamId, mediaSequence } = playlist;
    const urgency = this.#isStalled ? 0 : Math.max(0, this.#playQueue.length - 1);
    const segments = playlist.pieces
      .slice(from, from + this.settings.forwardSegmentCount)
      .map(({ url, range }, index): Segment => {
        const sequence = String(mediaSequence + from + index);
        return {
          id: `${streamSwarmId}+${sequence}`,
          url,
          masterSwarmId: this.#masterSwarmId ?? streamSwarmId,
          masterManifestUri: this.#master?.requestUrl ?? requestUrl,
          streamId,
          sequence,
          range,
          priority: urgency + index,
        };
      });
    void this.loader.load(segments, streamSwarmId);
    return segments[0];
  }

  // ---------- What is played ----------

  setPlayingSegment(piece: PlaylistPiece, playPosition: PlayPosition): void {
    const key = keyOf({ ...piece, url: absolute(piece.url) });
    const place = this.#playQueue.findIndex((entry) => keyOf(entry) === key);
    const entry = this.#playQueue[place];
    if (!entry) return;
    entry.playPosition = playPosition;
    this.#isStalled = false;
    this.#playQueue = this.#playQueue.slice(place);
    this.#updateWindow();
  }

  /**
   * Forgets all pieces that end before `time`, also after a jump: while they are in the queue, what is needed now seems
   * less urgent.
   */
  setPlayingSegmentByCurrentTime(time: number): void {
    const place = this.#playQueue.findIndex(
      ({ playPosition }) => !playPosition || playPosition.start + playPosition.duration - time >= ENDED,
    );
    if (place === 0 || this.#playQueue.length === 0) return;
    this.#playQueue = place < 0 ? [] : this.#playQueue.slice(place);
    this.#updateWindow();
  }

  /**
   * The picture stands still, so the next piece is urgent, however many are in the queue: other viewers have had their
   * time.
   */
  stalled(time: number): void {
    this.#isStalled = true;
    this.setPlayingSegmentByCurrentTime(time);
    this.#updateWindow();
  }

  #updateWindow(): void {
    const playlist = this.#pending && this.#playlists.get(this.#pending.playlistRequestUrl);
    const place = this.#pending && playlist?.places.get(keyOf(this.#pending));
    if (playlist && place !== undefined) this.#loadWindow(playlist, place);
  }
}

function keyOf({ url, range = "" }: PlaylistPiece): string {
  return `${url} ${range}`;
}

function withoutQuery(url: string): string {
  return url.replace(/\?.*/s, "");
}
