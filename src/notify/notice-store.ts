/**
 * One account's notices, the newest first, and up to which block they are complete. They lie on the device, where all
 * tabs add to the same list.
 */
import { shortened } from "../base/text";
import { waitPromise } from "../base/wait";
import { BLOCKS_UNSTORED, type DeviceStorage } from "../page/device-storage";
import { exclusively } from "../page/taking-turns";
import { wordsOf } from "../payloads/article-text";
import type { RecordOf } from "../payloads/payload";
import { listOf, parsed, record, text } from "../payloads/reading";
import { Shown } from "../payloads/shown";
import { shownFrom } from "../payloads/shown-kinds";
import { pShare } from "../payloads/shown-post";
import { keyOf, kindOf, timeOf, type Notice } from "./notice";

const NAME = "notificationsv15";
const EARLIER = "notificationsv";
export const MOST = 150;
/** Milliseconds. */
const GATHERING = 100;
/** Letters of one text. Whole articles would leave no room for drafts and payments. */
const LONGEST = 2000;

export interface NoticeStoreHost {
  readonly storage: DeviceStorage;
  readonly address: string;
  /** The node's time in seconds. */
  now(): number;
  /** There are others, or some have been seen. */
  changed(): void;
}

export class NoticeStore {
  readonly #host: NoticeStoreHost;
  readonly key: string;
  #notices: readonly Notice[] = [];
  #block = 0;
  /** The same as it lies on the device, where it may be a little lower: then a little more is asked for again. */
  #stored = 0;
  /** The chain's height, above which `#block` can't be. */
  #highest = Infinity;
  #earlier: ReadonlySet<string>;
  #saving: Promise<void> | undefined;
  #hurry = () => {};

  constructor(host: NoticeStoreHost) {
    this.#host = host;
    this.key = host.address + NAME;
    this.#forgetOldVersions();
    this.#take();
    this.#earlier = new Set(this.#notices.map(keyOf));
  }

  get notices(): readonly Notice[] {
    return this.#notices;
  }

  /** Everything up to this height is in the list; 0 before the first time. */
  get block(): number {
    return this.#block;
  }

  get unseen(): number {
    return this.#notices.filter((notice) => !notice.seen && kindOf(notice)).length;
  }

  /** It was stored before this tab opened, so this tab's records have it. What other tabs add later is news to them. */
  isEarlier(key: string): boolean {
    return this.#earlier.has(key);
  }

  find(key: string): Notice | undefined {
    return this.#notices.find((notice) => keyOf(notice) === key);
  }

  /** Settles when it lies on the device. */
  add(notice: Notice): Promise<void> {
    this.#merge([notice]);
    this.#host.changed();
    return this.#save();
  }

  cover(height: number): void {
    if (height <= this.#block) return;
    this.#block = height;
    this.#highest = Math.max(this.#highest, height);
    if (Math.abs(height - this.#stored) >= BLOCKS_UNSTORED) void this.#save();
  }

  /** The chain's height. A mark above it would hide all that happens until the chain gets there. */
  limit(height: number): void {
    this.#highest = height;
    if (this.#block <= height) return;
    this.#block = height;
    void this.#save();
  }

  seenAll(): void {
    const seen = this.#host.now();
    this.#notices = this.#notices.map((notice) => (notice.seen ? notice : { ...notice, seen }));
    void this.#save();
    this.#host.changed();
  }

  /** Another tab has stored something. */
  follow(): void {
    this.#take();
    this.#host.changed();
  }

  /** Many changes at once are one. What a closing page doesn't store stands above the stored mark, and is asked for again. */
  #save(): Promise<void> {
    return (this.#saving ??= Promise.race([
      waitPromise(GATHERING),
      new Promise<void>((hurry) => (this.#hurry = hurry)),
    ]).then(() => exclusively(this.key, () => this.#write())));
  }

  /** Stores at once what waits for that. The account leaves the page, and may be back in a moment. */
  storeNow(): void {
    if (this.#block !== this.#stored) void this.#save();
    this.#hurry();
  }

  /**
   * The page closes, and has no time to take a turn. So it may overwrite a notice that another tab stores at this very
   * moment. Nothing is lost: the mark covers only blocks whose notices this tab has, too. Where the list has gone,
   * somebody has cleared the device.
   */
  leave(): void {
    if (this.#block !== this.#stored && this.#host.storage.getItem(this.key) !== null) this.#write();
  }

  /** Other tabs may have stored something since this one has looked, so both lists become one. */
  #write(): void {
    this.#saving = undefined;
    this.#take();
    const notifications = this.#notices.map(exported);
    this.#host.storage.setItem(this.key, JSON.stringify({ block: this.#block, notifications }, shortTexts));
    this.#stored = this.#block;
  }

  #take(): void {
    const { block, notifications } = record(parsed(this.#host.storage.getItem(this.key)));
    this.#stored = Number(block) || 0;
    this.#block = Math.max(this.#block, Math.min(this.#stored, this.#highest));
    const known = new Set(this.#notices.map(keyOf));
    const stored = Array.isArray(notifications) ? listOf(notifications as readonly unknown[]).map(record) : [];
    // Only what is new here is worth being made again
    this.#merge(stored.flatMap((one) => (known.has(keyOf(one)) ? (one as Notice) : (imported(one) ?? []))));
  }

  /** Of two that say the same the one that is here stays, and seen stays seen. */
  #merge(others: readonly Notice[]): void {
    const all = new Map(this.#notices.map((notice) => [keyOf(notice), notice]));
    const added = new Map<string, Notice>();
    for (const other of others) {
      const key = keyOf(other);
      const known = all.get(key);
      if (!known) added.set(key, other);
      else if (other.seen && !known.seen) all.set(key, { ...known, seen: other.seen });
    }
    this.#notices = [...added.values(), ...all.values()]
      .toSorted((one, other) => timeOf(other) - timeOf(one))
      .slice(0, MOST);
  }

  #forgetOldVersions(): void {
    const { storage } = this.#host;
    for (const key of storage.keys()) if (key.includes(EARLIER) && !key.includes(NAME)) storage.removeItem(key);
  }
}

function exported(notice: Notice): RecordOf {
  const values = Object.entries(notice).filter(([, value]) => Boolean(value));
  return Object.fromEntries(values.map(([name, value]) => [name, value instanceof Shown ? shownValue(value) : value]));
}

function shownValue(shown: Shown): RecordOf {
  const values = shown.export();
  // An article is many short texts
  const words = shown instanceof pShare ? { m: wordsOf(shown.message), p: {} } : {};
  return { exported: { ...values, ...words }, type: shown.type };
}

function shortTexts(_: string, value: unknown): unknown {
  return typeof value === "string" && value.length > LONGEST ? shortened(value, LONGEST) : value;
}

/** Nothing for what nobody can read any more. */
function imported(stored: RecordOf): Notice | undefined {
  try {
    return Object.fromEntries(
      Object.entries(stored).map(([name, value]) => {
        const { exported: values, type } = record(value);
        return [name, values ? shownFrom(text(type), record(values)) : value];
      }),
    );
  } catch {
    return undefined;
  }
}
