/**
 * The browser's key-value storage, made safe to use: it may be forbidden, and it may be full. Then values live as long
 * as the page, or until another tab stores something newer, and nobody has to guard a read or a write.
 */
export interface DeviceStorage extends Pick<Storage, "getItem" | "removeItem"> {
  /** False when the value will be gone with the page. */
  setItem(key: string, value: string): boolean;
  keys(): readonly string[];
  /**
   * Whether the browser has stored anything at all. Where storage is forbidden it hasn't; where it is merely full it
   * has.
   */
  readonly isUsed: boolean;
}

/**
 * Blocks after which a height that grows with each one is worth storing again. Browsers bring what a site stores to the
 * disk 60 times an hour at most. A page that used this up by itself would delay what people write and pay, and a crash
 * would lose that.
 */
export const BLOCKS_UNSTORED = 10;

/**
 * Stores a value only if it will last. Otherwise the old one stays, also for this page, where `setItem` alone would
 * keep the new one in memory. Answers whether it was stored.
 */
export function replaceItem(storage: DeviceStorage, key: string, value: string): boolean {
  const before = storage.getItem(key);
  if (storage.setItem(key, value)) return true;
  if (before === null) storage.removeItem(key);
  else storage.setItem(key, before);
  return false;
}

/**
 * Keys that begin so hold what only makes life nicer: how far a video was watched. When there is no room left, they are
 * removed, the oldest first.
 */
const GIVES_WAY = "videohistory_";

/** What could not be stored, and what was stored in its place at that moment. */
interface Unstored {
  readonly value: string;
  readonly behind: string | null;
}

export function openDeviceStorage(place: () => Storage): DeviceStorage {
  let stored: Storage | undefined;
  try {
    stored = place();
  } catch {
    // Forbidden by the person's settings
  }
  const memory = new Map<string, Unstored>();
  return {
    getItem(key) {
      const present = stored?.getItem(key) ?? null;
      const own = memory.get(key);
      if (own?.behind === present) return own.value;
      memory.delete(key);
      return present;
    },
    setItem(key, value) {
      try {
        if (!stored) throw new TypeError("No storage");
        write(stored, key, value);
        memory.delete(key);
        return true;
      } catch {
        memory.set(key, { value, behind: stored?.getItem(key) ?? null });
        return false;
      }
    },
    removeItem(key) {
      memory.delete(key);
      stored?.removeItem(key);
    },
    get isUsed() {
      return stored !== undefined && stored.length > 0;
    },
    keys: () => [...new Set([...(stored ? Object.keys(stored) : []), ...memory.keys()])],
  };
}

function write(place: Storage, key: string, value: string): void {
  for (;;)
    try {
      return place.setItem(key, value);
    } catch (error) {
      if (key.startsWith(GIVES_WAY) || !makeRoom(place)) throw error;
    }
}

/** Removes the older half of the entries that may go; answers false when there are none. */
function makeRoom(place: Storage): boolean {
  const dateOf = (key: string) => /"date":"([^"]*)"/.exec(place.getItem(key) ?? "")?.[1] ?? "";
  const found = Object.keys(place).filter((key) => key.startsWith(GIVES_WAY));
  const oldest = found.toSorted((one, other) => dateOf(one).localeCompare(dateOf(other)));
  for (const key of oldest.slice(0, Math.ceil(found.length / 2))) place.removeItem(key);
  return found.length > 0;
}
