/** Fetches pieces of a film from its own server or from those that have a copy, and remembers for a while which ones it couldn't get. */
import { Scope } from "../../base/scope";
import type { LoaderSettings, LoaderWorld, Timing } from "./contract";
import { Emitter } from "./emitter";
import { joined, request, type Answer, type Progress } from "./http-downloads-request";
import type { Segment } from "../segment-store";

interface HttpNews {
  "segment-start-load": [segment: Segment];
  "segment-size": [segment: Segment, bytes: number];
  "bytes-downloaded": [segment: Segment, bytes: number];
  /** Unchecked are pieces of the film's own server whose digest is missing, or has turned out to be wrong. */
  "segment-loaded": [segment: Segment, data: ArrayBuffer, timing: Timing, isChecked: boolean];
  "segment-error": [segment: Segment, error: unknown];
}

interface Download {
  readonly life: Scope;
  readonly initialPriority: number;
  readonly segmentUrl: string;
  progress: Progress;
}

/** Milliseconds without a byte after which a server has failed; the second where the piece can be had elsewhere. */
const QUIET = 10_000;
const QUIET_BESIDE_OTHERS = 4000;
const LONGEST = 60_000;
const TROUBLE = 15_000;
const DOUBTFUL = 2;

export class HttpMediaManager extends Emitter<HttpNews> {
  readonly #world: LoaderWorld;
  readonly #settings: LoaderSettings;
  /** Whether another viewer has this piece. */
  readonly #isOffered: (id: string) => boolean;
  readonly #life = new Scope();
  readonly #downloads = new Map<string, Download>();
  readonly #failedUntil = new Map<string, number>();
  /** Pieces that another server with a copy didn't deliver. Only the film's own server is asked for them. */
  readonly #ownOnly = new Set<string>();
  /** Pieces that came from the film's own server, but don't match the digest that it names. */
  readonly #wrong = new Set<string>();
  /** How many digests in a row have turned out to be wrong. */
  #wrongDigests = 0;
  #troubledUntil = -Infinity;

  constructor(world: LoaderWorld, settings: LoaderSettings, isOffered: (id: string) => boolean = () => false) {
    super();
    this.#world = world;
    this.#settings = settings;
    this.#isOffered = isOffered;
  }

  /** `pieces`: the beginning of the segment, if another viewer has sent it already. */
  download(segment: Segment, pieces?: readonly ArrayBuffer[]): void {
    if (this.#life.closed || this.#downloads.has(segment.id)) return;
    const now = this.#world.now();
    for (const [id, time] of this.#failedUntil) if (time <= now) this.#failedUntil.delete(id);
    const isUrgent = segment.priority <= this.#settings.skipSegmentBuilderPriority;
    const segmentUrl = isUrgent ? segment.url : this.buildSegmentUrl(segment);
    const life = this.#life.child();
    const download = {
      life,
      initialPriority: segment.priority,
      segmentUrl,
      progress: { start: now, first: 0, loaded: 0, total: 0 },
    };
    this.#downloads.set(segment.id, download);
    life.own(() => {
      if (this.#downloads.get(segment.id) === download) this.#downloads.delete(segment.id);
    });
    const asked = { ...segment, requestUrl: segmentUrl };
    this.raise("segment-start-load", asked);
    void this.#run(asked, download, pieces);
  }

  /** A piece that has become urgent mustn't wait for a server that has failed with others: it is asked for anew. */
  updatePriority(segment: Segment): void {
    const download = this.#downloads.get(segment.id);
    if (!download) throw new Error(`Cannot update priority of not downloaded segment ${segment.id}`);
    const { requiredSegmentsPriority } = this.#settings;
    if (segment.priority > requiredSegmentsPriority || download.initialPriority <= requiredSegmentsPriority) return;
    if ([segment.url, this.buildSegmentUrl(segment)].includes(download.segmentUrl)) return;
    this.abort(segment);
    this.download(segment);
  }

  abort({ id }: Pick<Segment, "id">): void {
    this.#downloads.get(id)?.life.close();
  }

  isDownloading({ id }: Pick<Segment, "id">): boolean {
    return this.#downloads.has(id);
  }

  isFailed({ id }: Pick<Segment, "id">): boolean {
    return (this.#failedUntil.get(id) ?? -Infinity) > this.#world.now();
  }

  getActiveDownloads(): ReadonlyMap<string, { readonly progress: Progress }> {
    return this.#downloads;
  }

  getActiveDownloadsCount(): number {
    return this.#downloads.size;
  }

  buildSegmentUrl(segment: Segment): string {
    const { segmentUrlBuilder } = this.#settings;
    // Only pieces that can be checked are fetched from servers with copies: a copy may have been changed
    const mayChoose = this.#canCheck(segment) && !this.#ownOnly.has(segment.id);
    return (mayChoose && segmentUrlBuilder?.(segment)) || segment.url;
  }

  /** The film's own server has failed just now, and answered nothing since. */
  get isTroubled(): boolean {
    return this.#troubledUntil > this.#world.now();
  }

  destroy(): void {
    this.#life.close();
  }

  async #run(segment: Segment, download: Download, pieces: readonly ArrayBuffer[] = []): Promise<void> {
    const { life, segmentUrl } = download;
    const { id, range } = segment;
    const before = !range && this.#settings.httpUseRanges ? pieces.map((piece) => new Uint8Array(piece)) : [];
    try {
      const answer = await request(
        this.#world,
        {
          url: segmentUrl,
          range,
          from: before.reduce((length, piece) => length + piece.length, 0),
          // What lies in the browser's own cache would be wrong again
          cache: this.#wrong.has(id) ? "reload" : undefined,
          hasFailed: (quiet, whole) =>
            whole >= LONGEST || quiet >= (!isOwn(segment) || this.#isOffered(id) ? QUIET_BESIDE_OTHERS : QUIET),
          heard: (bytes, progress) => {
            download.progress = progress;
            this.raise("bytes-downloaded", segment, bytes);
            if (progress.total) this.raise("segment-size", segment, progress.total);
          },
        },
        life,
      );
      const data =
        before.length > 0 && answer.status === 206 ? joined([...before, new Uint8Array(answer.data)]) : answer.data;
      await this.#finish({ ...segment, responseUrl: answer.url, data }, answer, life);
    } catch (error) {
      if (life.closed) return;
      life.close();
      this.#fail(segment, error);
    }
  }

  async #finish(segment: Segment & { readonly data: ArrayBuffer }, { timing }: Answer, life: Scope): Promise<void> {
    const isChecked = this.#canCheck(segment) && (await life.wait(this.#isRight(segment)));
    life.close();
    if (isOwn(segment)) this.#troubledUntil = -Infinity;
    this.raise("segment-loaded", segment, segment.data, timing, isChecked);
  }

  #canCheck(segment: Segment): boolean {
    const { segmentValidator } = this.#settings;
    return Boolean(segmentValidator && (segmentValidator.knows?.(segment) ?? true));
  }

  /**
   * Whether a piece matches its digest. If not, this fails, and the piece is fetched again. When the film's own server
   * sends a wrong piece a second time, the digest must be wrong: the piece is accepted, but as unchecked. After a few
   * such digests in a row, the first download is accepted, too.
   */
  async #isRight(segment: Segment & { readonly data: ArrayBuffer }): Promise<boolean> {
    try {
      await this.#settings.segmentValidator?.(segment, "http");
      if (isOwn(segment)) this.#wrongDigests = 0;
      return true;
    } catch (error) {
      const isTheServers = isOwn(segment) && (this.#wrong.has(segment.id) || this.#wrongDigests >= DOUBTFUL);
      if (!isTheServers) throw new WrongPiece(error);
      this.#wrongDigests += 1;
      return false;
    }
  }

  #fail(segment: Segment, error: unknown): void {
    const { id } = segment;
    if (!isOwn(segment)) this.#ownOnly.add(id);
    else if (error instanceof WrongPiece) this.#wrong.add(id);
    else {
      this.#troubledUntil = this.#world.now() + TROUBLE;
      this.#failedUntil.set(id, this.#world.now() + this.#settings.httpFailedSegmentTimeout);
    }
    this.raise("segment-error", segment, error instanceof WrongPiece ? error.cause : error);
  }
}

/** It came whole, but isn't what the film's server has named. */
class WrongPiece extends Error {
  constructor(cause: unknown) {
    super("wrong piece", { cause });
  }
}

function isOwn({ url, requestUrl }: Segment): boolean {
  return requestUrl === url;
}
