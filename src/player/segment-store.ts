/**
 * Pieces of films and their playlists, as they are kept on the device: for who watches again, and for other viewers of the same film. The
 * loader of films takes any store of this shape; live streams have the one in memory.
 */

/** A piece of a film in one quality. */
export interface Segment {
  /** The film's swarm, the stream and the sequence, joined by "+". */
  readonly id: string;
  readonly url: string;
  readonly masterSwarmId: string;
  readonly masterManifestUri: string;
  /** "V" and the number of the quality. */
  readonly streamId?: string | undefined;
  readonly sequence: string;
  /** "bytes=<first>-<last>", both included. */
  readonly range?: string | undefined;
  /** 0 is needed now, each further piece one more. */
  readonly priority: number;
  readonly requestUrl?: string;
  readonly responseUrl?: string;
  readonly data?: ArrayBuffer;
  /** Bytes a millisecond, as estimated when it came. */
  readonly downloadBandwidth?: number;
}

/** A playlist, or another file that is no piece. */
export interface Asset {
  readonly masterManifestUri: string;
  readonly masterSwarmId: string;
  readonly requestUri: string;
  readonly requestRange?: string | undefined;
  readonly responseUri: string;
  readonly data: string | ArrayBuffer;
}

export interface SegmentsStorage {
  storeSegment(segment: Segment): Promise<void>;
  getSegment(id: string, masterSwarmId: string): Promise<Segment | undefined>;
  /** Those of this film alone: other viewers are told of them. */
  getSegmentsMap(masterSwarmId: string): Promise<ReadonlyMap<string, { readonly segment: Segment }>>;
  /** Removes what is too old or too much; says whether it has removed anything. */
  clean(masterSwarmId: string, isLocked: (id: string) => boolean): Promise<boolean>;
  destroy(): Promise<void>;
}

export interface AssetsStorage {
  storeAsset(asset: Asset): Promise<void>;
  getAsset(requestUri: string, requestRange: string | undefined, masterSwarmId: string): Promise<Asset | undefined>;
}

export interface Limits {
  /** Milliseconds since a piece was last asked for. */
  readonly cachedSegmentExpiration: number;
  readonly cachedSegmentsCount: number;
}

/** Bytes that may lie in memory. Fifty pieces of a large film would be more than twice that. */
const MOST = 48 * 1024 * 1024;

interface Entry {
  readonly segment: Segment;
  lastAccessed: number;
}

/** For live streams, and where nothing can be kept on the device. */
export class SegmentsMemoryStorage implements SegmentsStorage {
  readonly #limits: Limits;
  readonly #now: () => number;
  /** The one asked for longest ago stands first. */
  readonly #entries = new Map<string, Entry>();

  constructor(limits: Limits, now = () => performance.now()) {
    this.#limits = limits;
    this.#now = now;
  }

  async storeSegment(segment: Segment): Promise<void> {
    this.#touch(segment);
  }

  async getSegment(id: string): Promise<Segment | undefined> {
    const segment = this.#entries.get(id)?.segment;
    if (segment) this.#touch(segment);
    return segment;
  }

  async getSegmentsMap(masterSwarmId: string): Promise<ReadonlyMap<string, { readonly segment: Segment }>> {
    return new Map([...this.#entries].filter(([, { segment }]) => segment.masterSwarmId === masterSwarmId));
  }

  async clean(_masterSwarmId: string, isLocked: (id: string) => boolean): Promise<boolean> {
    const before = this.#entries.size;
    const oldest = this.#now() - this.#limits.cachedSegmentExpiration;
    let bytes = [...this.#entries.values()].reduce((sum, { segment }) => sum + sizeOf(segment), 0);
    for (const [id, { segment, lastAccessed }] of this.#entries) {
      const isTooMuch = this.#entries.size > this.#limits.cachedSegmentsCount || bytes > MOST;
      if ((lastAccessed >= oldest && !isTooMuch) || isLocked(id)) continue;
      this.#entries.delete(id);
      bytes -= sizeOf(segment);
    }
    return this.#entries.size < before;
  }

  async destroy(): Promise<void> {
    this.#entries.clear();
  }

  #touch(segment: Segment): void {
    this.#entries.delete(segment.id);
    this.#entries.set(segment.id, { segment, lastAccessed: this.#now() });
  }
}

function sizeOf({ data }: Segment): number {
  return data?.byteLength ?? 0;
}
