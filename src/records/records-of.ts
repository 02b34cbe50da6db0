/** What every kind of record offers: reading at once, loading, taking in answers, and what still waits in the queue for it. */
import type { RecordOf } from "../payloads/payload";
import type { Publication } from "../payloads/shown";
import type { Action, ShownAct } from "../queue/action";
import type { RecordStoreHost } from "./host";
import { Shelf, type ShelfOptions } from "./shelf";

type Filter = (act: ShownAct) => boolean;

/** Acts of one kind that are on their way, as they are shown. */
export class PendingActs {
  readonly #host: RecordStoreHost;
  readonly #type: string;

  constructor(host: RecordStoreHost, type: string) {
    this.#host = host;
    this.#type = type;
  }

  tempGet(filter: Filter = () => true): ShownAct[] {
    return this.actions()
      .map((action) => action.get())
      .filter(filter);
  }

  /** The list with those behind it that pass the filter. */
  tempAdd<Item>(list: readonly Item[], filter: Filter = () => true): Item[] {
    return [...list, ...(this.tempGet(filter) as Item[])];
  }

  /** The list without what an act that passes the filter is about. */
  tempRemove<Item>(list: readonly Item[], isAbout: (act: ShownAct, item: Item) => boolean, filter?: Filter): Item[] {
    const acts = this.tempGet(filter);
    return list.filter((item) => !acts.some((act) => isAbout(act, item)));
  }

  actions(): readonly Action[] {
    return this.#host.queue.getCurrentAccount()?.getTempActions(this.#type) ?? [];
  }
}

export abstract class RecordsOf<Value extends object> extends PendingActs {
  protected readonly host: RecordStoreHost;
  protected readonly shelf: Shelf<Value>;

  constructor(host: RecordStoreHost, type: string, options: ShelfOptions<Value>) {
    super(host, type);
    this.host = host;
    this.shelf = new Shelf(host, options);
  }

  /** Makes a node's record ready; nothing when it is none. */
  protected abstract clean(record: unknown): RecordOf | undefined;
  protected abstract idOf(record: RecordOf): string;
  /** The record with what its author is changing right now. */
  protected abstract overlaid(id: string, known: Value | undefined): Value | undefined;

  get(id: string): Value | undefined {
    return this.overlaid(id, this.shelf.get(id));
  }

  /** As the chain has it. */
  getclear(id: string): Value | undefined {
    return this.shelf.get(id);
  }

  /** In this order; what isn't there is left out. */
  gets(ids: readonly string[]): Value[] {
    return ids.flatMap((id) => this.get(id) ?? []);
  }

  load(ids: string | readonly string[], refresh = false): Promise<unknown> {
    return this.shelf.load(typeof ids === "string" ? [ids] : ids, { refresh });
  }

  cleanData(records: readonly unknown[]): RecordOf[] {
    return records.map((record) => this.clean(record)).filter((record) => record !== undefined);
  }

  /**
   * Takes in a node's records or exported ones, which it gave at `date` (seconds). Those that were `saved` on the device never
   * replace others.
   */
  insertFromResponseSmall(records: readonly unknown[], saved = false, date?: number): { readonly key: string }[] {
    return this.cleanData(records).map((record) => {
      const key = this.idOf(record);
      if (!saved) this.shelf.put(key, record, date);
      else if (!this.shelf.get(key)) this.shelf.put(key, { ...record, ___temp: true }, 0);
      return { key };
    });
  }

  async insertFromResponse(records: readonly unknown[]): Promise<{ readonly key: string }[]> {
    return this.insertFromResponseSmall(records);
  }

  forget(): void {
    this.shelf.forget();
  }
}

/** Marks of the queue on what isn't in a block yet. */
const MARKS = ["editing", "temp", "relay", "actionId", "actor", "rejected"] as const;

/** What the author of something is doing to it right now: the last edit of its `content`, and its end. Nothing when there is neither. */
export function authorsChanges<Value extends Publication>(
  txid: string,
  content: readonly (keyof Value)[],
  acts: readonly Value[],
  removals: PendingActs,
): Partial<Value> | undefined {
  const edit = acts.findLast(({ editing, rejected }) => editing && !rejected);
  const isLeaving = removals.tempGet((act) => act.txid === txid && !act.rejected).length > 0;
  if (!edit && !isLeaving) return undefined;
  const changes: Partial<Value> = edit ? pick(edit, [...content, ...MARKS]) : {};
  return isLeaving ? { ...changes, deleted: true } : changes;
}

/** A copy, so that what the chain has said stays as it was. */
export function withChanges<Value extends object>(value: Value, changes: Partial<Value>): Value {
  const copy = Object.create(Object.getPrototypeOf(value) as object) as Value;
  return Object.assign(copy, value, changes);
}

/** The named fields alone. */
export function pick<Value extends object, Key extends keyof Value>(
  value: Value,
  keys: readonly Key[],
): Pick<Value, Key> {
  return Object.fromEntries(keys.map((key) => [key, value[key]])) as Pick<Value, Key>;
}
