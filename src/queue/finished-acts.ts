/** What is done or refused and has left an account's list: a window that slept meanwhile must not begin it again. */
import type { RecordOf } from "../payloads/payload";
import type { Action } from "./action";
import { HOUR } from "./host";
import { isOrdered, type Remains } from "./orders";

const REMEMBERED = 24 * HOUR;
/** Who keeps an order's id may give it again much later. */
const PAID_REMEMBERED = 366 * 24 * HOUR;
/** So many are remembered however old they look: the clock may have jumped. */
const ALWAYS_REMEMBERED = 20;
/** Orders of a whole year, comments among them, would leave no room on the device for anything else: of more the oldest go after a day. */
const MOST_REMEMBERED = 500;
/** What has become of it. */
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
    // A window of an earlier version leaves it out
    const press = settings?.press ?? (known as Partial<Action> | undefined)?.settings?.press;
    // Another window may not have heard yet that it is done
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

  #forgetOldest(): void {
    const isLongOver = ({ completed, until }: Partial<Action>) =>
      completed === true && new Date(until ?? 0).getTime() + REMEMBERED < this.#now();
    for (const [id, act] of this.#acts) if (isLongOver(act)) return void this.#acts.delete(id);
  }

  /** The chain shows these transactions, even if one was refused and nobody expected it any more. Tells which orders that settles. */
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
