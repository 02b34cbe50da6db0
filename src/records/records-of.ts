/** What every kind of record offers: reading at once, loading, taking in answers, and what still waits in the queue for it. */
import type { ActKind, PayloadOf } from "../payloads/acts";
import type { RecordOf } from "../payloads/payload";
import type { Publication } from "../payloads/shown";
import type { Action, ShownOf } from "../queue/action";
import type { RecordStoreHost } from "./host";
import { Shelf, type ShelfOptions } from "./shelf";

type Filter<Kind extends ActKind> = (act: ShownOf<Kind>) => boolean;

/** Acts of some kinds, of all when none is named, that are on their way, as they are shown. */
export class PendingActs<Kind extends ActKind> {
  readonly #host: RecordStoreHost;
  readonly #kinds: readonly string[];

  constructor(host: RecordStoreHost, ...kinds: readonly Kind[]) {
    this.#host = host;
    this.#kinds = kinds;
  }

  /** Also those that were refused, while something can be done about it. */
  tempGet(filter: Filter<Kind> = () => true): ShownOf<Kind>[] {
    return this.actions()
      .map((action) => action.get() as ShownOf<Kind>)
      .filter(filter);
  }

  /** Without refused ones: what is to be expected of the chain. */
  expected(filter: Filter<Kind> = () => true): ShownOf<Kind>[] {
    return this.tempGet((act) => act.rejected === undefined && filter(act));
  }

  /** The list with those behind it that pass the filter. Nodes may list an act before its block; it isn't there twice. */
  tempAdd<Item extends object>(list: readonly Item[], filter?: Filter<Kind>): (Item | ShownOf<Kind>)[] {
    const listed = new Set(list.flatMap(idsOf));
    const isListed = (act: ShownOf<Kind>) => [...idsOf(act), ...txidsOf(act.__action)].some((id) => listed.has(id));
    return [...list, ...this.tempGet(filter).filter((act) => !isListed(act))];
  }

  /** The list without what an act that passes the filter is about. What only a refused one is about stays. */
  tempRemove<Item>(
    list: readonly Item[],
    isAbout: (act: ShownOf<Kind>, item: Item) => boolean,
    filter?: Filter<Kind>,
  ): Item[] {
    const acts = this.expected(filter);
    return list.filter((item) => !acts.some((act) => isAbout(act, item)));
  }

  actions(test: (payload: PayloadOf<Kind>) => boolean = () => true): readonly Action[] {
    const isMeant = ({ object }: Action) =>
      (this.#kinds.length === 0 || this.#kinds.includes(object.type)) && test(object as PayloadOf<Kind>);
    return this.#host.queue.getCurrentAccount()?.getTempActions(undefined, isMeant, true) ?? [];
  }
}

/** Under which transactions the network may know an act. */
export function txidsOf({ transaction, ttxid, ttxids }: Action): readonly string[] {
  return [transaction, ttxid, ...ttxids].filter((id) => typeof id === "string");
}

function idsOf(item: object): readonly string[] {
  const { txid, id, actionId } = item as Readonly<Record<string, unknown>>;
  return [txid, id, actionId].filter((one): one is string => typeof one === "string" && one !== "");
}

export abstract class RecordsOf<Kind extends ActKind, Value extends object> extends PendingActs<Kind> {
  protected readonly host: RecordStoreHost;
  protected readonly shelf: Shelf<Value>;

  constructor(host: RecordStoreHost, type: Kind, options: ShelfOptions<Value>) {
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
    const found = this.cleanData(records).map((record) => [this.idOf(record), record] as const);
    if (!saved) this.shelf.putAll(new Map(found), date);
    else
      this.shelf.putAll(
        new Map(found.flatMap(([id, record]) => (this.shelf.get(id) ? [] : [[id, { ...record, ___temp: true }]]))),
        0,
      );
    return found.map(([key]) => ({ key }));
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
  removals: PendingActs<"contentDelete">,
): Partial<Value> | undefined {
  const edit = acts.findLast(({ editing, rejected }) => editing && !rejected);
  const isLeaving = removals.expected((act) => act.txid === txid).length > 0;
  if (!edit && !isLeaving) return undefined;
  const changes: Partial<Value> = edit ? pick(edit, [...content, ...MARKS]) : {};
  return isLeaving ? { ...changes, deleted: true } : changes;
}

/** A copy, so that what the chain has said stays as it was. */
export function withChanges<Value extends object, Changes extends Partial<Value>>(
  value: Value,
  changes: Changes,
): Value & Changes {
  const copy = Object.create(Object.getPrototypeOf(value) as object) as object;
  return Object.assign(copy, value, changes);
}

/** The named fields alone. */
export function pick<Value extends object, Key extends keyof Value>(
  value: Value,
  keys: readonly Key[],
): Pick<Value, Key> {
  return Object.fromEntries(keys.map((key) => [key, value[key]])) as Pick<Value, Key>;
}
