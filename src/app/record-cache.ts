/** Where records are kept over restarts: in a database, or in key-value storage for pages that get none. */
import type { Shell } from "../page/shell";
import { GRACE, ResoursesDB, type RecordCache } from "../records/expiring-cache";
import { KeyValueCache } from "../records/key-value-cache";
import { CACHE } from "../records/record-store";

export function openRecordCache({ kind }: Pick<Shell, "kind">, isFirstVisit: boolean): RecordCache {
  const { name, version, stores } = CACHE;
  if ("indexedDB" in globalThis) {
    const cache = new ResoursesDB(name, version, stores, {
      grace: kind === "web" ? 0 : GRACE,
      isNew: isFirstVisit,
    });
    // Opening takes a while, and the first screen reads from it
    cache.getdb().catch(() => {});
    return cache;
  }
  return new KeyValueCache(name, version, [() => localStorage, () => sessionStorage]);
}
