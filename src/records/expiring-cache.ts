/**
 * Keeps records over restarts, each with its own time to live, in a database of the browser. The record store uses it; whatever
 * fails here is only a miss there.
 */
import { Shared } from "../base/async";
import { CodedError } from "../base/coded-error";

/** A place to keep records in. Reading fails with a code when there is nothing, or nothing fresh enough. */
export interface RecordCache {
  /** `getold` answers what has expired, too, until it is swept out. */
  get(store: string, id: string, getold?: boolean): Promise<{ readonly data: unknown; readonly date: number }>;
  set(store: string, seconds: number, id: string, message: unknown): Promise<true>;
  /** Many at once, if there is room for so much. */
  setMany(store: string, seconds: number, messages: ReadonlyMap<string, unknown>): Promise<void>;
  clear(store: string, id: string): Promise<true>;
  clearMany(store: string, ids: readonly string[]): Promise<readonly true[]>;
  clearAll(store: string): Promise<true>;
}

interface Kept {
  readonly id: string;
  readonly message: unknown;
  /** Seconds since 1970. */
  readonly cachedTo: number;
  readonly date?: number;
}

/** In the shells, which work offline, what has expired can be asked for this much longer. */
export const GRACE = 365 * 24 * 60 * 60;
const SWEEP = { from: 15_000, to: 40_000 };

/** Seconds by which clocks of two moments may differ. */
export const AHEAD = 60;

export class ResoursesDB implements RecordCache {
  readonly #name: string;
  readonly #version: number;
  readonly #stores: readonly string[];
  readonly #grace: number;
  /** Into which nothing has ever been put. */
  readonly #empty: Set<string>;
  readonly #opening = new Shared<IDBDatabase>();
  #db: IDBDatabase | undefined;

  /** `grace` is in seconds. With `isNew` nothing has been kept yet, and nobody waits for the database to hear that. */
  constructor(
    storageName: string,
    version: number,
    stores: readonly string[],
    { grace = 0, isNew = false }: { readonly grace?: number; readonly isNew?: boolean } = {},
  ) {
    this.#name = storageName;
    this.#version = version;
    this.#stores = stores;
    this.#grace = grace;
    this.#empty = new Set(isNew ? stores : []);
  }

  /** The connection, which all share. Another version's records are never taken over. */
  getdb(): Promise<IDBDatabase> {
    if (this.#db) return Promise.resolve(this.#db);
    return this.#opening.run("", async () => {
      const db = await this.#open().catch((cause: unknown) => {
        throw new CodedError("ZCryptoStorage error initiating IndexedDB", { cause });
      });
      this.#db = db;
      for (const store of db.objectStoreNames) {
        const delay = SWEEP.from + Math.floor(Math.random() * (SWEEP.to - SWEEP.from + 1));
        setTimeout(() => void this.#sweep(store).catch(() => {}), delay);
      }
      return db;
    });
  }

  async get(store: string, id: string, getold = false): Promise<{ data: unknown; date: number }> {
    if (this.#empty.has(store)) throw new CodedError("Data does not exist");
    const db = await this.getdb();
    const kept = (await done(db.transaction(store).objectStore(store).get(id))) as Kept | undefined;
    if (!kept) throw new CodedError("Data does not exist");
    const { message, cachedTo, date = now() } = kept;
    if (!message) throw new CodedError("Message property does not exist");
    // Kept while the device's clock was ahead of what it is now: nobody knows how old it is
    const isAhead = date > now() + AHEAD;
    if (isAhead && !getold) throw new CodedError("Data does not exist");
    if (!getold && now() >= cachedTo) {
      if (now() - this.#grace < cachedTo) throw new CodedError("Data does not exist");
      await this.clear(store, id);
      throw new CodedError("delete");
    }
    return { data: message, date: isAhead ? 0 : date };
  }

  async set(store: string, seconds: number, id: string, message: unknown): Promise<true> {
    const date = now();
    const kept: Kept = { id, message, cachedTo: date + seconds, date };
    await this.#write(store, (records) => records.put(kept));
    return true;
  }

  async setMany(store: string, seconds: number, messages: ReadonlyMap<string, unknown>): Promise<void> {
    const date = now();
    await this.#write(store, (records) => {
      for (const [id, message] of messages) {
        const kept: Kept = { id, message, cachedTo: date + seconds, date };
        records.put(kept);
      }
    });
  }

  async clear(store: string, id: string): Promise<true> {
    await this.#write(store, (records) => records.delete(id));
    return true;
  }

  clearMany(store: string, ids: readonly string[]): Promise<readonly true[]> {
    return Promise.all(ids.map((id) => this.clear(store, id)));
  }

  async clearAll(store: string): Promise<true> {
    await this.#write(store, (records) => records.clear());
    return true;
  }

  /** Settles when the change is on the device. */
  async #write(store: string, change: (records: IDBObjectStore) => unknown): Promise<void> {
    this.#empty.delete(store);
    const transaction = (await this.getdb()).transaction(store, "readwrite");
    change(transaction.objectStore(store));
    await new Promise<void>((resolve, reject) => {
      transaction.addEventListener("complete", () => resolve());
      transaction.addEventListener("abort", () => reject(new CodedError("notkept", { cause: transaction.error })));
    });
  }

  #open(): Promise<IDBDatabase> {
    return new Promise((resolve, reject) => {
      let isBlocked = false;
      const opening = indexedDB.open(this.#name, this.#version);
      opening.addEventListener("upgradeneeded", () => {
        const db = opening.result;
        for (const store of Array.from(db.objectStoreNames)) db.deleteObjectStore(store);
        for (const store of this.#stores) db.createObjectStore(store, { keyPath: "id" });
      });
      opening.addEventListener("blocked", () => {
        isBlocked = true;
        reject(new CodedError("blocked"));
      });
      opening.addEventListener("error", () => reject(new CodedError("notopened", { cause: opening.error })));
      opening.addEventListener("success", () => {
        const db = opening.result;
        if (isBlocked) return db.close();
        const forget = () => (this.#db = undefined);
        // Another tab has a newer version: this one lets go, and does without from now on
        db.addEventListener("versionchange", () => {
          db.close();
          forget();
        });
        db.addEventListener("close", forget);
        resolve(db);
      });
    });
  }

  async #sweep(store: string): Promise<void> {
    const until = now() - this.#grace;
    if (!this.#db) return;
    await this.#write(store, (records) => {
      const search = records.openCursor();
      search.addEventListener("success", () => {
        const cursor = search.result;
        if (!cursor) return;
        if ((cursor.value as Kept).cachedTo <= until) cursor.delete();
        cursor.continue();
      });
    });
  }
}

function done<Answer>(request: IDBRequest<Answer>): Promise<Answer> {
  return new Promise((resolve, reject) => {
    request.addEventListener("success", () => resolve(request.result));
    request.addEventListener("error", () => reject(new CodedError("notread", { cause: request.error })));
  });
}

export function now(): number {
  return Math.floor(Date.now() / 1000);
}
