/**
 * Keeps pieces of films and their playlists in the browser's database: a film that is seen again plays from the device, and others can get its
 * pieces from there. All players of the page share one store of each kind. Whatever the database refuses counts as not kept.
 */
import { openDB, type DBSchema, type IDBPDatabase } from "idb";
import {
  SegmentsMemoryStorage,
  type Asset,
  type AssetsStorage,
  type Segment,
  type SegmentsStorage,
} from "./segment-store";

type Described = Omit<Segment, "data">;

interface Films extends DBSchema {
  assets: {
    key: [requestUri: string, requestRange: string, masterSwarmId: string];
    value: Asset & { readonly requestRange: string; readonly stored?: number };
  };
  /** Apart from their bytes, so that nobody has to read those to know what is here. */
  segments: {
    key: [id: string, masterSwarmId: string];
    value: Described & { readonly lastAccessed: number };
    indexes: { masterSwarmId: string };
  };
  segmentsData: {
    key: [id: string, masterSwarmId: string];
    value: { readonly id: string; readonly masterSwarmId: string; readonly data: ArrayBuffer };
  };
}

type Database = IDBPDatabase<Films>;
/** By id, without their bytes. */
type Entries = Map<string, { readonly segment: Segment }>;

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
/**
 * Milliseconds that a playlist is kept. Not longer: a film that was watched while its server was still busy with it has
 * more qualities the next day.
 */
const PLAYLIST = 24 * HOUR;
const MOST = 300;
const IN_MEMORY = { cachedSegmentExpiration: 5 * MINUTE, cachedSegmentsCount: 45 };
/** Milliseconds between two looks through the database. */
const PAUSE = 15_000;

let opened: Promise<Database> | undefined;

export function initIndexedDbVideo(): Promise<Database> {
  const forget = () => (opened = undefined);
  return (opened ??= openDB<Films>("assets", 1, {
    upgrade: (db) => {
      db.createObjectStore("assets", { keyPath: ["requestUri", "requestRange", "masterSwarmId"] });
      const segments = db.createObjectStore("segments", { keyPath: ["id", "masterSwarmId"] });
      segments.createIndex("masterSwarmId", "masterSwarmId", { multiEntry: true });
      db.createObjectStore("segmentsData", { keyPath: ["id", "masterSwarmId"] });
    },
    // Phones close the database of a page that has rested for long. The next access opens it again
    terminated: forget,
  }).catch((error: unknown) => {
    forget();
    throw error;
  }));
}

export class IdbSegmentsStorage implements SegmentsStorage {
  readonly #db: () => Promise<Database>;
  readonly #memory = new SegmentsMemoryStorage(IN_MEMORY);
  /**
   * The stored pieces of each film, without their bytes. They are read once, since the loader asks before each piece
   * and after each message of another viewer.
   */
  readonly #maps = new Map<string, Entries>();
  #isSafe = false;
  #pause: ReturnType<typeof setTimeout> | undefined;
  #isLocked: ((id: string) => boolean) | undefined;

  constructor(db = initIndexedDbVideo) {
    this.#db = db;
    void this.clearDb();
  }

  async storeSegment(segment: Segment): Promise<void> {
    const { data, ...described } = segment;
    this.#maps.get(segment.masterSwarmId)?.set(segment.id, { segment: described });
    await this.#memory.storeSegment(segment);
    if (!data) return;
    // Browsers that are short of room delete all that a site has stored, keys and drafts included, unless it has asked
    // them not to. Firefox would ask the person, in the middle of the film
    if (!this.#isSafe && !navigator.userAgent.includes("Firefox")) void navigator.storage?.persist().catch(() => {});
    this.#isSafe = true;
    const isKept = await orNothing(async () => {
      const { id, masterSwarmId } = segment;
      const writing = (await this.#db()).transaction(["segments", "segmentsData"], "readwrite");
      await Promise.all([
        writing.objectStore("segments").put({ ...described, lastAccessed: Date.now() }),
        writing.objectStore("segmentsData").put({ id, masterSwarmId, data }),
        writing.done,
      ]);
      return true;
    });
    // The piece is only in memory, and not for long. So what is stored of this film has to be read anew
    if (!isKept) this.#maps.delete(segment.masterSwarmId);
  }

  async getSegment(id: string, masterSwarmId: string): Promise<Segment | undefined> {
    const known = await this.#memory.getSegment(id);
    if (known) return known;
    const found = await orNothing(async () => {
      const reading = (await this.#db()).transaction(["segments", "segmentsData"]);
      return Promise.all([
        reading.objectStore("segments").get([id, masterSwarmId]),
        reading.objectStore("segmentsData").get([id, masterSwarmId]),
      ]);
    });
    const [described, bytes] = found ?? [];
    if (!described || !bytes) return undefined;
    const { lastAccessed: _, ...segment } = { ...described, data: bytes.data };
    await this.#memory.storeSegment(segment);
    return segment;
  }

  async getSegmentsMap(masterSwarmId: string): Promise<ReadonlyMap<string, { readonly segment: Segment }>> {
    const known = this.#maps.get(masterSwarmId);
    if (known) return known;
    const stored = await orNothing(async () =>
      (await this.#db()).getAllFromIndex("segments", "masterSwarmId", masterSwarmId),
    );
    const map: Entries = new Map(stored?.map((segment) => [segment.id, { segment }]));
    for (const [id, { segment }] of await this.#memory.getSegmentsMap(masterSwarmId)) {
      const { data: _, ...described } = segment;
      map.set(id, { segment: described });
    }
    if (stored) this.#maps.set(masterSwarmId, map);
    return map;
  }

  async clean(masterSwarmId: string, isLocked: (id: string) => boolean): Promise<boolean> {
    this.#isLocked = isLocked;
    this.#clearSoon();
    return this.#memory.clean(masterSwarmId, isLocked);
  }

  /** Other players use it, too. */
  async destroy(): Promise<void> {}

  #clearSoon(): void {
    const isLocked = this.#isLocked;
    if (this.#pause !== undefined || !isLocked) return;
    this.#isLocked = undefined;
    this.#pause = setTimeout(() => {
      this.#pause = undefined;
      this.#clearSoon();
    }, PAUSE);
    void this.clearDb(isLocked);
  }

  /** Removes from the database what is too old or too much. */
  async clearDb(isLocked: (id: string) => boolean = () => false): Promise<void> {
    await orNothing(async () => {
      const db = await this.#db();
      const removed = (await db.getAll("segments"))
        .filter(({ id }) => !isLocked(id))
        .toSorted((one, other) => other.lastAccessed - one.lastAccessed)
        .filter(({ lastAccessed }, place) => isOld(lastAccessed, HOUR) || place > MOST);
      if (removed.length === 0) return;
      const writing = db.transaction(["segments", "segmentsData"], "readwrite");
      for (const { id, masterSwarmId } of removed) {
        this.#maps.get(masterSwarmId)?.delete(id);
        void writing.objectStore("segments").delete([id, masterSwarmId]);
        void writing.objectStore("segmentsData").delete([id, masterSwarmId]);
      }
      await writing.done;
    });
  }
}

export class IdbAssetsStorage implements AssetsStorage {
  readonly #db: () => Promise<Database>;

  constructor(db = initIndexedDbVideo) {
    this.#db = db;
    void this.#clear();
  }

  async storeAsset(asset: Asset): Promise<void> {
    const kept = { ...asset, requestRange: asset.requestRange ?? "", stored: Date.now() };
    await orNothing(async () => (await this.#db()).put("assets", kept));
  }

  async getAsset(
    requestUri: string,
    requestRange: string | undefined,
    masterSwarmId: string,
  ): Promise<Asset | undefined> {
    const key: Films["assets"]["key"] = [requestUri, requestRange ?? "", masterSwarmId];
    const found = await orNothing(async () => (await this.#db()).get("assets", key));
    return found && !isOutdated(found) ? found : undefined;
  }

  async #clear(): Promise<void> {
    await orNothing(async () => {
      const writing = (await this.#db()).transaction("assets", "readwrite");
      for await (const cursor of writing.store) if (isOutdated(cursor.value)) void cursor.delete();
      await writing.done;
    });
  }
}

function isOutdated({ data, stored = 0 }: Films["assets"]["value"]): boolean {
  return isOld(stored, typeof data === "string" ? PLAYLIST : HOUR);
}

/** Also what comes from the future: the device's clock was wrong then. */
function isOld(time: number, limit: number): boolean {
  return Math.abs(Date.now() - time) > limit;
}

async function orNothing<Value>(work: () => Promise<Value>): Promise<Value | undefined> {
  try {
    return await work();
  } catch {
    return undefined;
  }
}
