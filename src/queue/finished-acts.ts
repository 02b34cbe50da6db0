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
    if (this.#acts.size > MOST_REMEMBERED) this.#forgetOldest();
    return rest;
  }

  /**
   * What pages may ask for much later stays. A shop's link can be opened again. The next form looks for a payment whose
   * form had closed too soon, and the list of drafts for an article: whoever forgot them would pay and publish twice.
   */
  #forgetOldest(): void {
    const isAskedFor = ({ id = "", settings }: Partial<Action>) => /^(?:pay_|article-)/.test(id) || settings?.press;
    const isLongOver = (act: Partial<Action>) =>
      act.completed === true && !isAskedFor(act) && new Date(act.until ?? 0).getTime() + REMEMBERED < this.#now();
    for (const [id, act] of this.#acts) if (isLongOver(act)) return void this.#acts.delete(id);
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
    return [...this.#acts.values()];
  }
}
