/** For tests: a cache in memory that outlives the pages which use it. */
import { CodedError } from "../base/coded-error";
import { now, type RecordCache } from "./expiring-cache";

export function memoryCache(): RecordCache {
  const kept = new Map<string, { readonly data: unknown; readonly date: number; readonly until: number }>();
  return {
    get: async (store, id, getold) => {
      const found = kept.get(`${store} ${id}`);
      if (!found || (!getold && now() >= found.until)) throw new CodedError("Data does not exist");
      return { ...found, data: structuredClone(found.data) };
    },
    set: async (store, seconds, id, message) => {
      kept.set(`${store} ${id}`, { data: structuredClone(message), date: now(), until: now() + seconds });
      return true;
    },
    async setMany(store, seconds, messages) {
      for (const [id, message] of messages) await this.set(store, seconds, id, message);
    },
    clear: async (store, id) => {
      kept.delete(`${store} ${id}`);
      return true;
    },
    clearMany: async () => [],
    clearAll: async (store) => {
      for (const key of kept.keys()) if (key.startsWith(`${store} `)) kept.delete(key);
      return true;
    },
  };
}
