/**
 * Answers of the network by what was asked: who asks the same again soon gets the same answer, and who has no connection gets the
 * last one.
 */
import { Shared } from "../base/async";
import { waitPromise } from "../base/wait";
import { isUnanswered } from "../net/failures";
import { now, type RecordCache } from "./expiring-cache";

export interface AskOptions {
  /** Asks the network in any case. */
  readonly update?: boolean | undefined;
  /** Seconds for which the answer may be given again, if not as long as others of its kind. */
  readonly seconds?: number | undefined;
}

const PATIENCE = 500;
/** The entry of each store that says when the answers beside it went out of date. It lasts longer than any of them. */
const OUTDATED = { id: "outdated", seconds: 24 * 60 * 60 };

/** Tells questions apart: the method with its parameters, or any text. */
export type Key = string | object;

export class Answers {
  readonly #cache: Pick<RecordCache, "get" | "set">;
  readonly #store: string;
  readonly #seconds: number;
  readonly #running = new Shared<unknown>();
  #since = 0;
  /** The last answer while the database hasn't taken it yet: the first screen doesn't wait for that. */
  #latest: { readonly id: string; readonly answer: unknown; readonly until: number } | undefined;

  constructor(cache: Pick<RecordCache, "get" | "set">, store: string, seconds: number) {
    this.#cache = cache;
    this.#store = store;
    this.#seconds = seconds;
  }

  request<Answer>(fetch: () => Promise<Answer>, key: Key, options: AskOptions = {}): Promise<Answer> {
    const id = textOf(key);
    return this.#running.run(`${options.update ? "update " : ""}${id}`, () =>
      this.#request(fetch, id, options),
    ) as Promise<Answer>;
  }

  /** The last answer from this visit or an earlier one, however old. */
  async last<Answer>(key: Key): Promise<Answer | undefined> {
    const reading = this.#cache.get(this.#store, textOf(key), true);
    // Without a connection there is nothing else, so a slow device has more time
    const kept = await Promise.race([reading, waitPromise(4 * PATIENCE)]).catch(() => undefined);
    return kept ? (kept.data as Answer) : undefined;
  }

  /** From now on the network is asked again, also after a reload. */
  outdate(): void {
    this.#since = now();
    this.#latest = undefined;
    this.#cache.set(this.#store, OUTDATED.seconds, OUTDATED.id, this.#since).catch(() => {});
  }

  async #kept(id: string): Promise<{ readonly data: unknown } | undefined> {
    const [kept, outdated] = await Promise.all([
      this.#cache.get(this.#store, id),
      // Another tab may have said that they are out of date
      this.#cache.get(this.#store, OUTDATED.id).catch(() => undefined),
    ]);
    return kept.date > Math.max(this.#since, Number(outdated?.data ?? 0)) ? kept : undefined;
  }

  async #request<Answer>(fetch: () => Promise<Answer>, id: string, { update, seconds }: AskOptions): Promise<Answer> {
    if (!update) {
      if (this.#latest?.id === id && now() < this.#latest.until) return this.#latest.answer as Answer;
      // Browsers' databases hang now and then; nobody shall wait for one
      const kept = await Promise.race([this.#kept(id), waitPromise(PATIENCE)]).catch(() => undefined);
      if (kept) return kept.data as Answer;
    }
    try {
      const answer = await fetch();
      const lifetime = seconds ?? this.#seconds;
      const latest = { id, answer, until: now() + lifetime };
      this.#latest = latest;
      const forget = () => {
        if (this.#latest === latest) this.#latest = undefined;
      };
      void this.#cache.set(this.#store, lifetime, id, answer).then(forget, forget);
      return answer;
    } catch (error) {
      const last = isUnanswered(error) && !update ? await this.last<Answer>(id) : undefined;
      if (last === undefined) throw error;
      return last;
    }
  }
}

function textOf(key: Key): string {
  return typeof key === "string" ? key : JSON.stringify(key);
}
