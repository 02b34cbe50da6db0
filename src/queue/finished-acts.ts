/**
 * Acts that are done or refused and have left an account's list. They are remembered, as a tab that slept meanwhile
 * would begin them again.
 */
import type { RecordOf } from "../payloads/payload";
import type { Action } from "./action";
import { HOUR } from "./host";
import { isOrdered, type Remains } from "./orders";

const REMEMBERED = 24 * HOUR;
/** For orders that were sent: whoever keeps an order's id may give it again much later. */
const PAID_REMEMBERED = 366 * 24 * HOUR;
/** So many are remembered however old they look: the clock may have jumped. */
const ALWAYS_REMEMBERED = 20;
/**
 * Orders of a whole year, comments among them, would leave no room on the device for anything else. If there are more
 * than this, the oldest that are done go after a day.
 */
const MOST_REMEMBERED = 500;
/** The same for payments from forms, which stay longer: somebody may make dozens of them a day. */
const MOST_WITH_FORMS = 2000;
/** The fields that say what has become of an act. */
const RESULT = ["updated", "ttxid", "ttxids", "refused", "transaction", "completed", "rejected"] as const;

export class FinishedActs {
  readonly #now: () => number;
  /** By id. */
  readonly #acts = new Map<string, RecordOf>();

  constructor(now: () => number) {
    this.#now = now;
  }

  get ids(): readonly string[] {
    return [...this.#acts.keys()];
  }

  has(id: string): boolean {
    return this.#acts.has(id);
  }

  get(id: string): Remains {
    const {
      transaction = null,
      rejected = null,
      completed = false,
      refused = [],
      inputs = [],
      outputs = [],
      settings = {},
    } = this.#acts.get(id) ?? {};
    return { id, transaction, rejected, completed, refused, inputs, outputs, settings } as Remains;
  }

  /** Answers what is remembered of an act's stored form; nothing when it is too long ago. */
  add(entry: RecordOf): RecordOf | undefined {
    const { id = "", until, inputs = [], outputs = [], settings, ...act } = entry as Partial<Action>;
    const span = isOrdered(id) && act.transaction ? PAID_REMEMBERED : REMEMBERED;
    const isOld = new Date(until ?? 0).getTime() + span < this.#now();
    if (isOld && this.#acts.size >= ALWAYS_REMEMBERED) {
      this.#acts.delete(id);
      return undefined;
    }
    const result = Object.fromEntries(RESULT.map((name) => [name, act[name]]));
    const known = this.#acts.get(id);
    // A tab that runs an earlier version leaves `press` out
    const press = settings?.press ?? (known as Partial<Action> | undefined)?.settings?.press;
    // Another tab may not have heard yet that the act is done
    const isNews = !known?.["completed"] || act.completed;
    // Whom it pays matters until it is known to have arrived
    const ordered = {
      inputs: inputs.slice(0, 1),
      ...(!act.completed && { outputs }),
      ...(press && { settings: { press } }),
    };
    const rest = isNews ? { id, until, ...result, ...(isOrdered(id) && ordered) } : known;
    this.#acts.set(id, rest);
    return rest;
  }

  /**
   * What pages may ask for much later stays. A shop's link can be opened again, and the list of drafts looks for an
   * article: whoever forgot them would pay and publish twice. The next form looks for a payment whose form had closed too
   * soon.
   */
  #forgetOldest(): void {
    const isNamed = ({ id = "" }: Partial<Action>) => /^(?:pay_|article-)/.test(id);
    this.#forget(MOST_REMEMBERED, (act) => !isNamed(act) && !act.settings?.press?.form);
    this.#forget(MOST_WITH_FORMS, (act) => !isNamed(act));
  }

  #forget(most: number, mayGo: (act: Partial<Action>) => boolean): void {
    if (this.#acts.size <= most) return;
    const timeOf = ({ until }: Partial<Action>) => new Date(until ?? 0).getTime();
    const over = [...this.#acts]
      .filter(([, act]) => act["completed"] === true && mayGo(act))
      .map(([id, act]) => ({ id, time: timeOf(act) }))
      .filter(({ time }) => time + REMEMBERED < this.#now())
      // A tab that runs an earlier version brings back the oldest, which then come last
      .toSorted((one, other) => one.time - other.time);
    for (const { id } of over.slice(0, this.#acts.size - most)) this.#acts.delete(id);
  }

  /** These transactions are in a block, so their acts are done, even refused ones. `tell` hears of each order. */
  complete(txids: readonly string[], tell: (txid: string, act: Remains) => void): void {
    for (const [id, act] of this.#acts) {
      const { transaction, refused = [], completed } = act as Partial<Action>;
      const txid = completed ? undefined : txids.find((made) => made === transaction || refused.includes(made));
      if (!txid) continue;
      const known = this.get(id);
      const { outputs: _, ...rest } = act;
      this.#acts.set(id, { ...rest, transaction: txid, completed: true, rejected: null });
      if (isOrdered(id)) tell(txid, known);
    }
  }

  export(): RecordOf[] {
    // Not with each act that comes: other tabs hand over all of theirs whenever one of them stores something
    this.#forgetOldest();
    return [...this.#acts.values()];
  }
}
