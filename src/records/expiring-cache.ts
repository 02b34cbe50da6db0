/**
 * Keeps records over restarts, each with its own time to live, in a database of the browser. The record store uses it; whatever
 * fails here is only a miss there.
 */
import { openDB, type IDBPDatabase } from "idb";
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

export class ResoursesDB implements RecordCache {
  readonly #name: string;
  readonly #version: number;
  readonly #stores: readonly string[];
  readonly #grace: number;
  #isNew: boolean;
  readonly #opening = new Shared<IDBPDatabase>();
  #db: IDBPDatabase | undefined;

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
    this.#isNew = isNew;
  }

  /** The connection, which all share. Another version's records are never taken over. */
  getdb(): Promise<IDBPDatabase> {
    if (this.#db) return Promise.resolve(this.#db);
    return this.#opening.run("", async () => {
      const db = await this.#open().catch((cause: unknown) => {
        throw new CodedError("ZCryptoStorage error initiating IndexedDB", { cause });
      });
      this.#db = db;
      this.#isNew = false;
      for (const store of db.objectStoreNames) {
        const delay = SWEEP.from + Math.floor(Math.random() * (SWEEP.to - SWEEP.from + 1));
        setTimeout(() => void this.#sweep(store).catch(() => {}), delay);
      }
      return db;
    });
  }

  async get(store: string, id: string, getold = false): Promise<{ data: unknown; date: number }> {
    if (this.#isNew) throw new CodedError("Data does not exist");
    const db = await this.getdb();
    const kept = (await db.get(store, id)) as Kept | undefined;
    if (!kept) throw new CodedError("Data does not exist");
    const { message, cachedTo, date = now() } = kept;
    if (!message) throw new CodedError("Message property does not exist");
    if (!getold && now() >= cachedTo) {
      if (now() - this.#grace < cachedTo) throw new CodedError("Data does not exist");
      await db.delete(store, id);
      throw new CodedError("delete");
    }
    return { data: message, date };
  }

  async set(store: string, seconds: number, id: string, message: unknown): Promise<true> {
    const date = now();
    const kept: Kept = { id, message, cachedTo: date + seconds, date };
    await (await this.getdb()).put(store, kept);
    return true;
  }

  async setMany(store: string, seconds: number, messages: ReadonlyMap<string, unknown>): Promise<void> {
    const date = now();
    const transaction = (await this.getdb()).transaction(store, "readwrite");
    for (const [id, message] of messages) {
      const kept: Kept = { id, message, cachedTo: date + seconds, date };
      transaction.store.put(kept).catch(() => {});
    }
    await transaction.done;
  }

  async clear(store: string, id: string): Promise<true> {
    await (await this.getdb()).delete(store, id);
    return true;
  }

  clearMany(store: string, ids: readonly string[]): Promise<readonly true[]> {
    return Promise.all(ids.map((id) => this.clear(store, id)));
  }

  async clearAll(store: string): Promise<true> {
    await (await this.getdb()).clear(store);
    return true;
  }

  #open(): Promise<IDBPDatabase> {
    return new Promise((resolve, reject) => {
      let isBlocked = false;
      const opening = openDB(this.#name, this.#version, {
        upgrade: (db, oldVersion) => {
          if (oldVersion !== 0) for (const store of Array.from(db.objectStoreNames)) db.deleteObjectStore(store);
          for (const store of this.#stores)
            if (!db.objectStoreNames.contains(store)) db.createObjectStore(store, { keyPath: "id" });
        },
        blocked: () => {
          isBlocked = true;
          reject(new CodedError("blocked"));
        },
        // Another window has a newer version: this one lets go, and does without from now on
        blocking: () => {
          this.#db?.close();
          this.#db = undefined;
        },
        terminated: () => (this.#db = undefined),
      });
      opening.then((db) => (isBlocked ? db.close() : resolve(db)), reject);
    });
  }

  async #sweep(store: string): Promise<void> {
    let cursor = await this.#db?.transaction(store, "readwrite").store.openCursor();
    const until = now() - this.#grace;
    while (cursor) {
      if ((cursor.value as Kept).cachedTo <= until) await cursor.delete();
      cursor = await cursor.continue();
    }
  }
}

export function now(): number {
  return Math.floor(Date.now() / 1000);
}
