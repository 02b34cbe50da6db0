/**
 * Records of one kind by their ids. What is known, from this visit or an earlier one, is there at once; whoever asks for it again
 * after a while gets the old record first and a fresh one as soon as a node has answered.
 */
import { waitPromise } from "../base/wait";
import { AHEAD, now, type RecordCache } from "./expiring-cache";
import type { RecordOf } from "../payloads/payload";

export interface ShelfHost {
  readonly cache: RecordCache;
  /** A record has changed, or no answer came for one that isn't known yet. */
  changed(kind: string, id: string): void;
}

export interface ShelfOptions<Value, Raw extends object = RecordOf> {
  /** Its name in the cache and towards listeners. */
  readonly kind: string;
  /** Seconds after which a record is worth asking for again. */
  readonly fresh: number;
  /** How many stay at hand. Whole answers go, the oldest first, and come back from the cache or the network. */
  readonly most?: number;
  /** Asks a node; answers what it knows, by id. */
  fetch(ids: readonly string[], isLight: boolean): Promise<ReadonlyMap<string, Raw>>;
  read(record: Raw, known: Value | undefined): Value;
  /** A light record that may not do for those who want the whole one. */
  isLight?(value: Value): boolean;
}

interface Entry<Value> {
  /** Nothing when no node knows it. */
  readonly value: Value | undefined;
  readonly date: number;
  /** Asked for again by the next who wants it, however new it is. */
  readonly isOutdated?: true;
  /** Counts answers: what came with one stays and goes together. */
  readonly answer: number;
}

/** Milliseconds for the cache. Without a connection there is nothing else, so a slow device has enough time. */
const PATIENCE = 2000;

export class Shelf<Value, Raw extends object = RecordOf> {
  readonly #host: ShelfHost;
  readonly #options: ShelfOptions<Value, Raw>;
  readonly #entries = new Map<string, Entry<Value>>();
  readonly #asked = new Map<string, Promise<void>>();
  /** Unknown ones for which no answer came. */
  readonly #unanswered = new Set<string>();
  /** The cache has let somebody wait in vain. Until it answers, nobody else waits for it. */
  #isCacheSilent = false;
  #answers = 0;
  /** Counts calls of `forget`: answers to what was asked before the last one aren't taken any more. */
  #round = 0;

  constructor(host: ShelfHost, options: ShelfOptions<Value, Raw>) {
    this.#host = host;
    this.#options = options;
  }

  get(id: string): Value | undefined {
    return this.#entries.get(id)?.value;
  }

  /**
   * When the record was loaded, in seconds. 0 for one that is still to come: the device's clock was set back since, and nobody
   * knows how old the record is.
   */
  dateOf(id: string): number {
    const { date = 0 } = this.#entries.get(id) ?? {};
    return date > now() + AHEAD ? 0 : date;
  }

  /** Nobody has said yet whether there is such a record. */
  isOpen(id: string): boolean {
    return !this.#entries.has(id) && !this.#unanswered.has(id);
  }

  values(): Value[] {
    return [...this.#entries.values()].flatMap(({ value }) => value ?? []);
  }

  put(id: string, record: Raw, date?: number): void {
    this.putAll(new Map([[id, record]]), date);
  }

  /** Of what the person has just made. What a node has said of it since is newer. */
  putNew(id: string, record: Raw): void {
    if (this.get(id) === undefined) this.put(id, record);
  }

  /** Takes in the records of one answer, except those of which newer ones are here. */
  putAll(records: ReadonlyMap<string, Raw>, date = now()): void {
    for (const [id, record] of records) this.#take(id, record, date);
    this.#hold([...records.keys()]);
  }

  /** Stores a node's records on the device, where they stay when they have left the memory. */
  async keep(records: ReadonlyMap<string, Raw>): Promise<void> {
    const { kind, fresh } = this.#options;
    await this.#host.cache.setMany(kind, fresh, records).catch(() => {});
  }

  /** Something has happened to a record that is here. */
  change(id: string, change: (value: Value) => void): void {
    const value = this.get(id);
    if (value === undefined) return;
    change(value);
    this.#host.changed(this.#options.kind, id);
  }

  /** Settles when there is something for each id that any node knows. */
  async load(ids: readonly string[], { refresh = false, isLight = true } = {}): Promise<void> {
    const wanted = [...new Set(ids)].filter(Boolean);
    if (!refresh) await Promise.all(wanted.filter((id) => !this.#entries.has(id)).map((id) => this.#recall(id)));
    const open = refresh ? wanted : wanted.filter((id) => !this.#isFresh(id, isLight));
    this.#hold(wanted);
    if (open.length === 0) return;
    const loading = this.#fetch(open, isLight).finally(() => this.#hold(wanted));
    if (refresh || open.some((id) => !this.#has(id, isLight))) return loading;
    // What is there will do until the answer comes
    loading.catch(() => {});
  }

  /**
   * Something has happened to a record, here or elsewhere. The next who wants it asks a node again, also after a reload.
   * Answers that feeds got before don't count any more.
   */
  outdate(id: string): void {
    const entry = this.#entries.get(id);
    if (entry) this.#entries.set(id, { ...entry, date: now(), isOutdated: true });
    void this.#host.cache.clear(this.#options.kind, id).catch(() => {});
  }

  forget(): void {
    this.#round += 1;
    this.#entries.clear();
    this.#asked.clear();
    this.#unanswered.clear();
  }

  drop(id: string): void {
    this.#entries.delete(id);
    void this.#host.cache.clear(this.#options.kind, id).catch(() => {});
  }

  #take(id: string, record: Raw, date: number): void {
    if (this.dateOf(id) > date) return;
    const { value: known, answer = this.#answers } = this.#entries.get(id) ?? {};
    this.#entries.set(id, { value: this.#options.read(record, known), date, answer });
    // Whoever was told that no answer came has to hear of this one
    const wasMissed = this.#unanswered.delete(id);
    if (known !== undefined || wasMissed) this.#host.changed(this.#options.kind, id);
  }

  /** Notes that these were wanted last, and together. If there are more than `most` records, the oldest answers go. */
  #hold(ids: readonly string[]): void {
    const { most } = this.#options;
    if (most === undefined) return;
    this.#answers += 1;
    for (const id of ids) {
      const entry = this.#entries.get(id);
      this.#entries.delete(id);
      if (entry) this.#entries.set(id, { ...entry, answer: this.#answers });
    }
    while (this.#entries.size > most) {
      const [first] = this.#entries.values();
      const oldest: string[] = [];
      for (const [id, { answer }] of this.#entries) {
        if (answer !== first?.answer) break;
        oldest.push(id);
      }
      if (this.#entries.size - oldest.length < most) return;
      for (const id of oldest) this.#entries.delete(id);
    }
  }

  #has(id: string, isLight: boolean): boolean {
    const entry = this.#entries.get(id);
    if (!entry) return false;
    return isLight || entry.value === undefined || !this.#options.isLight?.(entry.value);
  }

  #isFresh(id: string, isLight: boolean): boolean {
    const { isOutdated = false } = this.#entries.get(id) ?? {};
    return this.#has(id, isLight) && !isOutdated && this.dateOf(id) + this.#options.fresh > now();
  }

  /** From an earlier visit, however old. Browsers' databases hang now and then: what comes later is taken all the same. */
  async #recall(id: string): Promise<void> {
    let isSilent = true;
    const reading = this.#read(id).finally(() => (this.#isCacheSilent = isSilent = false));
    await Promise.race([reading, this.#isCacheSilent || waitPromise(PATIENCE)]);
    if (isSilent) this.#isCacheSilent = true;
  }

  async #read(id: string): Promise<void> {
    const round = this.#round;
    const kept = await this.#host.cache.get(this.#options.kind, id, true).catch(() => undefined);
    if (kept && round === this.#round && !this.#entries.has(id)) this.#take(id, kept.data as Raw, kept.date);
  }

  async #fetch(ids: readonly string[], isLight: boolean): Promise<void> {
    const keyOf = (id: string) => `${isLight ? "" : "whole "}${id}`;
    const free = ids.filter((id) => !this.#asked.has(keyOf(id)));
    if (free.length > 0) {
      const asking = this.#ask(free, isLight).finally(() => {
        for (const id of free) if (this.#asked.get(keyOf(id)) === asking) this.#asked.delete(keyOf(id));
      });
      for (const id of free) this.#asked.set(keyOf(id), asking);
    }
    await Promise.all(new Set(ids.flatMap((id) => this.#asked.get(keyOf(id)) ?? [])));
  }

  async #ask(ids: readonly string[], isLight: boolean): Promise<void> {
    const round = this.#round;
    const records = await this.#options.fetch(ids, isLight).catch((error: unknown) => {
      if (round === this.#round) this.#giveUp(ids);
      throw error;
    });
    if (round !== this.#round) return;
    void this.keep(new Map([...records].filter(([id]) => ids.includes(id))));
    for (const id of ids) {
      const record = records.get(id);
      if (record) this.#take(id, record, now());
      else if (!this.get(id)) this.#entries.set(id, { value: undefined, date: now(), answer: this.#answers });
    }
  }

  /** No answer came. Listeners are told once for each unknown record: each time they might ask again, for ever. */
  #giveUp(ids: readonly string[]): void {
    for (const id of ids) {
      if (!this.isOpen(id)) continue;
      this.#unanswered.add(id);
      this.#host.changed(this.#options.kind, id);
    }
  }
}
