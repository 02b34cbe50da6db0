/**
 * The browser's key-value storage, made safe to use: it may be forbidden, and it may be full. Then values live as long as the
 * page, and nobody has to guard a read or a write.
 */
export interface DeviceStorage extends Pick<Storage, "getItem" | "removeItem" | "key" | "length"> {
  /** False when the value will be gone with the page. */
  setItem(key: string, value: string): boolean;
}

export function openDeviceStorage(place: () => Storage): DeviceStorage {
  let stored: Storage | undefined;
  try {
    stored = place();
  } catch {
    // Forbidden by the person's settings
  }
  const memory = new Map<string, string>();
  const keys = () => [...new Set([...(stored ? Object.keys(stored) : []), ...memory.keys()])];
  return {
    getItem: (key) => memory.get(key) ?? stored?.getItem(key) ?? null,
    setItem(key, value) {
      try {
        if (!stored) throw new TypeError("No storage");
        stored.setItem(key, value);
        memory.delete(key);
        return true;
      } catch {
        memory.set(key, value);
        return false;
      }
    },
    removeItem(key) {
      memory.delete(key);
      stored?.removeItem(key);
    },
    key: (index) => keys()[index] ?? null,
    get length() {
      return keys().length;
    },
  };
}
