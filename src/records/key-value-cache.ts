/**
 * Keeps records for pages that get no database, as in some private windows: all of them as one text in the browser's
 * key-value storage, written a few seconds after the first change.
 */
import { CodedError } from "../base/coded-error";
import { now, type RecordCache } from "./expiring-cache";

interface Kept {
  readonly id: string;
  /** JSON text. */
  readonly message: string;
  readonly cachedTo: number;
  readonly date?: number;
}
type Stores = Record<string, Record<string, Kept>>;

const WRITE_DELAY = 5000;

export class KeyValueCache implements RecordCache {
  readonly #name: string;
  readonly #version: number;
  readonly #storage: Storage | undefined;
  #stores: Stores | undefined;
  #writing: ReturnType<typeof setTimeout> | undefined;

  constructor(storageName: string, version: number, places: readonly (() => Storage)[]) {
    this.#name = storageName;
    this.#version = version;
    this.#storage = places.map(writable).find((storage) => storage !== undefined);
  }

  async get(store: string, id: string): Promise<{ data: unknown; date: number }> {
    const records = this.#of(store);
    const kept = records[id];
    if (!kept) throw new CodedError("empty3");
    const drop = (code: string): CodedError => {
      delete records[id];
      return new CodedError(code);
    };
    if (!kept.message) throw drop("empty1");
    if (now() >= kept.cachedTo) throw drop("delete");
    try {
      return { data: JSON.parse(kept.message) as unknown, date: kept.date ?? now() };
    } catch {
      throw drop("empty2");
    }
  }

  async set(store: string, seconds: number, id: string, message: unknown): Promise<true> {
    const date = now();
    this.#of(store)[id] = { id, message: JSON.stringify(message), cachedTo: date + seconds, date };
    this.#write();
    return true;
  }

  /** The place is small and belongs to records that somebody has asked for. */
  async setMany(): Promise<void> {}

  async clear(store: string, id: string): Promise<true> {
    delete this.#of(store)[id];
    this.#write();
    return true;
  }

  clearMany(store: string, ids: readonly string[]): Promise<readonly true[]> {
    return Promise.all(ids.map((id) => this.clear(store, id)));
  }

  async clearAll(store: string): Promise<true> {
    delete this.getdb()[store];
    this.#write();
    return true;
  }

  /** Reads the text once; what has expired or belongs to another version stays out. */
  getdb(): Stores {
    if (this.#stores) return this.#stores;
    this.#stores = {};
    try {
      const kept = JSON.parse(this.#storage?.getItem(this.#name) ?? "") as { version: unknown; data: Stores };
      if (kept.version !== this.#version) return this.#stores;
      for (const [store, records] of Object.entries(kept.data)) {
        const fresh = Object.entries(records).filter(([, { cachedTo }]) => now() < cachedTo);
        this.#stores[store] = Object.fromEntries(fresh);
      }
    } catch {
      // Nothing there, or nothing readable
    }
    return this.#stores;
  }

  #of(store: string): Record<string, Kept> {
    return (this.getdb()[store] ??= {});
  }

  #write(): void {
    this.#writing ??= setTimeout(() => {
      this.#writing = undefined;
      const text = JSON.stringify({ name: this.#name, version: this.#version, data: this.#stores });
      try {
        this.#storage?.setItem(this.#name, text);
      } catch {
        // Full; the records live as long as the page
      }
    }, WRITE_DELAY);
  }
}

function writable(place: () => Storage): Storage | undefined {
  try {
    const storage = place();
    storage.setItem("t", "1");
    storage.removeItem("t");
    return storage;
  } catch {
    return undefined;
  }
}
