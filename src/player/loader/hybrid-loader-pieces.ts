/** The pieces of a film that this device has: those in its store, and in memory those that no store has yet. */
import type { Segment, SegmentsStorage } from "../segment-store";

export type Whole = Segment & { readonly data: ArrayBuffer };
export type Stored = ReadonlyMap<string, { readonly segment: Segment }>;

/** Milliseconds. A browser's database may take its time, or never answer. */
const LONGEST_LOOK = 1000;
/** Most bytes in memory that wait for a store, or for digests to be checked by. */
const HELD = 16 * 1024 * 1024;

export class Pieces {
  readonly #storage: SegmentsStorage;
  readonly #held = new Map<string, Whole>();
  /** The store names them, but has lost their bytes. */
  readonly #lost = new Set<string>();
  /** Pieces that the store is being asked for. One that arrives meanwhile is taken out. */
  readonly #sought = new Set<string>();
  #stored: Stored = new Map();
  /** Bytes of the largest one so far. */
  largest = 1;

  constructor(storage: SegmentsStorage) {
    this.#storage = storage;
  }

  get held(): readonly Whole[] {
    return [...this.#held.values()];
  }

  /** The stored pieces of one film, of which other viewers may hear. */
  ofFilm(masterSwarmId: string): readonly Segment[] {
    return [...this.#stored.values()]
      .map(({ segment }) => segment)
      .filter((segment) => segment.masterSwarmId === masterSwarmId && !this.#lost.has(segment.id));
  }

  has(id: string): boolean {
    return this.#held.has(id) || (this.#stored.has(id) && !this.#lost.has(id));
  }

  /** Learns what the store has by now. */
  async look(masterSwarmId: string): Promise<void> {
    this.#stored = (await inTime(this.#storage.getSegmentsMap(masterSwarmId))) ?? this.#stored;
    for (const id of this.#held.keys()) if (this.#stored.has(id) && !this.#lost.has(id)) this.#held.delete(id);
  }

  /**
   * `wanted` has the piece's present address. A stored piece from another address is of an earlier version of the film,
   * and doesn't count.
   */
  async get(id: string, masterSwarmId: string, wanted?: Segment): Promise<Segment | undefined> {
    this.#sought.add(id);
    const segment = this.#held.get(id) ?? (await inTime(this.#storage.getSegment(id, masterSwarmId)));
    const hasCome = !this.#sought.delete(id);
    const isSame = !wanted || (segment && placeOf(segment) === placeOf(wanted));
    if (segment?.data && isSame) {
      this.largest = Math.max(this.largest, segment.data.byteLength);
      return segment;
    }
    // The store has lost the piece, unless it has arrived from elsewhere meanwhile: then the store may have it by now
    if (!hasCome) this.#lost.add(id);
    return this.#held.get(id);
  }

  /**
   * Keeps a piece in memory. The oldest ones go when there are too many, except those in `next`: they are about to be
   * played, and would only be fetched again.
   */
  hold(piece: Whole, next: readonly Segment[]): void {
    this.largest = Math.max(this.largest, piece.data.byteLength);
    this.#held.set(piece.id, piece);
    this.#sought.delete(piece.id);
    let bytes = 0;
    for (const { id, data } of this.held.toReversed()) {
      bytes += data.byteLength;
      if (bytes > HELD && !next.some((needed) => needed.id === id)) this.#held.delete(id);
    }
  }

  async keep(piece: Whole): Promise<void> {
    await this.#storage.storeSegment(piece);
    this.#lost.delete(piece.id);
  }

  async destroy(): Promise<void> {
    this.#held.clear();
    await this.#storage.destroy();
  }
}

/** A piece's address without the query, into which servers may write something new each time. */
function placeOf({ url, range = "" }: Segment): string {
  return `${url.replace(/\?.*/s, "")} ${range}`;
}

/** Nothing, where a store fails or takes too long. */
export async function inTime<Value>(look: Promise<Value>): Promise<Value | undefined> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const late = new Promise<undefined>((resolve) => {
    timer = setTimeout(() => resolve(undefined), LONGEST_LOOK);
  });
  try {
    return await Promise.race([look, late]);
  } catch {
    return undefined;
  } finally {
    clearTimeout(timer);
  }
}
