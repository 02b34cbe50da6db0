/** What viewers take with them from one video to the next, and where they stopped: kept on the device, read by the next player. */

export interface PlayerStorage {
  getItem(key: string): string | null;
  setItem(key: string, value: string): unknown;
}

type Name = "volume" | "mute" | "last-subtitle" | "video-watch-history" | "average-bandwidth" | "rate" | "quality";

/** Of so many videos it is remembered where the viewer stopped. The room is needed for keys and drafts. */
const MOST = 300;
/** A film that was seen to here has been seen. */
const SEEN = 0.95;

interface Watched {
  /** Seconds. */
  readonly duration: number;
  readonly date: string;
}

/**
 * What a playing film has to have stored is stored when this changes: together, so that it costs one write to the disk.
 * Browsers allow a site 60 an hour. More would delay what people write and pay, and a crash would lose that.
 */
export function clockMinute(): number {
  return Math.trunc(Date.now() / 60_000);
}

export class StoredValues {
  readonly #storage: PlayerStorage;

  constructor(storage: PlayerStorage) {
    this.#storage = storage;
  }

  get(name: Name): string | undefined {
    return this.#storage.getItem(`player_${name}`) ?? undefined;
  }

  set(name: Name, value: string): void {
    this.#storage.setItem(`player_${name}`, value);
  }

  /** The stored number if it lies between `least` and `most`; nothing for any other text. */
  number(name: Name, least: number, most: number): number | undefined {
    const value = Number.parseFloat(this.get(name) ?? "");
    return value >= least && value <= most ? value : undefined;
  }

  /** Where the viewer stopped, in seconds; 0 for those that were seen to the end, `unknown` for those that are new here. */
  place(uuid: string, duration = Infinity, unknown = 0): number {
    const { duration: place = unknown } = this.#history[uuid] ?? {};
    return place < duration * SEEN ? place : 0;
  }

  keepPlace(uuid: string, seconds: number): void {
    const { [uuid]: _, ...others } = this.#history;
    const newest = Object.entries(others)
      .toSorted(([, one], [, other]) => other.date.localeCompare(one.date))
      .slice(0, MOST - 1);
    const watched: Watched = { duration: seconds, date: new Date().toISOString() };
    this.set("video-watch-history", JSON.stringify({ ...Object.fromEntries(newest), [uuid]: watched }));
  }

  get #history(): Readonly<Record<string, Watched>> {
    try {
      const stored: unknown = JSON.parse(this.get("video-watch-history") ?? "{}");
      if (!isRecord(stored)) return {};
      return Object.fromEntries(
        Object.entries(stored).filter((entry): entry is [string, Watched] => isWatched(entry[1])),
      );
    } catch {
      // A damaged list mustn't keep a video from playing: the next entry begins a new one
      return {};
    }
  }
}

function isWatched(value: unknown): value is Watched {
  return isRecord(value) && typeof value["duration"] === "number" && typeof value["date"] === "string";
}

export function isRecord(value: unknown): value is Readonly<Record<string, unknown>> {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}
