/**
 * What nodes have answered, kept for a while: screens ask for the same page of a feed from several places at once, and again when somebody comes back to
 * it. Feeds, comments and profiles go with the next block.
 */

interface Lifetime {
  /** Seconds. */
  readonly time: number;
  /** The last block that has cleared the answers; only where blocks do. */
  block?: number;
}

const MOST = 200;
/** Phones on mobile lines ask less often how a node is. */
const ANDROID: Lifetime = { time: 1800, block: 0 };

const CKEYS: Readonly<Record<string, Lifetime>> = {
  getlastcomments: { time: 960, block: 0 },
  getcomments: { time: 360, block: 0 },
  search: { time: 2000 },
  gettags: { time: 82_000 },
  getnodeinfo: { time: 360, block: 0 },
  getrawtransactionwithmessagebyid: { time: 460, block: 0 },
  gethierarchicalstrip: { time: 460, block: 0 },
  getprofilefeed: { time: 460, block: 0 },
  getsubscribesfeed: { time: 460, block: 0 },
  gethotposts: { time: 460, block: 0 },
  getuserprofile: { time: 560, block: 0 },
};

interface Entry {
  readonly method: string;
  readonly data: unknown;
  /** Milliseconds since 1970. */
  readonly time: number;
}

export class LocalNodeCache {
  readonly #now: () => number;
  readonly #most: number;
  readonly #lifetimes: ReadonlyMap<string, Lifetime>;
  /** The one written longest ago first. */
  readonly #entries = new Map<string, Entry>();
  readonly #waiting = new Map<string, { readonly method: string; readonly answer: Promise<unknown> }>();

  constructor({ now = Date.now, maxEntries = MOST, android = false } = {}) {
    this.#now = now;
    this.#most = maxEntries;
    const all = android ? { ...CKEYS, getnodeinfo: ANDROID } : CKEYS;
    this.#lifetimes = new Map(Object.entries(all).map(([method, lifetime]) => [method, { ...lifetime }]));
  }

  /** An earlier answer, that of the same question which is on its way, or a new one. `isFresh`: a new one in any case. Failures aren't kept. */
  wrap(method: string, key: string, ask: () => Promise<unknown>, isFresh = false): Promise<unknown> {
    if (!this.#lifetimes.has(method)) return ask();
    const name = `${method}::${key}`;
    if (!isFresh) {
      const entry = this.#read(name);
      if (entry) return Promise.resolve(entry.data);
      const waiting = this.#waiting.get(name);
      if (waiting) return waiting.answer;
    }
    const answer = ask().then(
      (data) => {
        // What was asked before a block came is not kept after it: whoever has just seen their comment confirmed would miss it
        if (this.#leave(name, answer)) this.#write(name, { method, data, time: this.#now() });
        return data;
      },
      (error: unknown) => {
        this.#leave(name, answer);
        throw error;
      },
    );
    this.#waiting.set(name, { method, answer });
    return answer;
  }

  /** The chain has grown. */
  block(height: number): void {
    for (const [method, lifetime] of this.#lifetimes) {
      // Also a lower one: then the height before was false
      if (lifetime.block === undefined || lifetime.block === height) continue;
      lifetime.block = height;
      for (const kept of [this.#entries, this.#waiting])
        for (const [name, entry] of kept) if (entry.method === method) kept.delete(name);
    }
  }

  #read(name: string): Entry | undefined {
    const entry = this.#entries.get(name);
    const seconds = entry && this.#lifetimes.get(entry.method)?.time;
    // The clock may have been set back
    if (entry && Math.abs(this.#now() - entry.time) < Number(seconds) * 1000) return entry;
    this.#entries.delete(name);
    return undefined;
  }

  #write(name: string, entry: Entry): void {
    this.#entries.delete(name);
    this.#entries.set(name, entry);
    const [oldest] = this.#entries.keys();
    if (this.#entries.size > this.#most && oldest !== undefined) this.#entries.delete(oldest);
  }

  /** Ends the waiting for an answer. False if a newer question has taken its place, or a block has come since. */
  #leave(name: string, answer: Promise<unknown>): boolean {
    return this.#waiting.get(name)?.answer === answer && this.#waiting.delete(name);
  }
}
