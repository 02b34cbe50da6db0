/** Where records are kept over restarts: in a database, or in key-value storage for pages that get none. */
import type { DeviceStorage } from "../page/device-storage";
import type { Shell } from "../page/shell";
import { GRACE, ResoursesDB, type RecordCache } from "../records/expiring-cache";
import { KeyValueCache } from "../records/key-value-cache";
import { CACHE } from "../records/record-store";

/** The version of the records that this device has. */
const STORED = "recordsversion";

export function openRecordCache({ kind }: Pick<Shell, "kind">, storage: DeviceStorage): RecordCache {
  const { name, version, stores } = CACHE;
  if ("indexedDB" in globalThis) {
    const isNew = storage.getItem(STORED) !== String(version);
    const cache = new ResoursesDB(name, version, stores, { grace: kind === "web" ? 0 : GRACE, isNew });
    // Opening takes a while, and the first screen reads from it
    cache.getdb().then(
      () => storage.setItem(STORED, String(version)),
      () => {},
    );
    return cache;
  }
  return new KeyValueCache(name, version, [() => localStorage, () => sessionStorage]);
}
