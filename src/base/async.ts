/**
 * Small helpers against races, used instead of flags: `latestOnly` drops late answers, `Shared` lets equal requests share one.
 * `wishes.ts` has `lastWish`, which sends only the last state of an on/off button.
 */
import type { Scope } from "./scope";

/**
 * Runs work whose answer is only wanted while nothing newer was asked and the scope is open. Earlier work is aborted; its answer, and also its
 * failure, go nowhere.
 *
 *     const search = latestOnly<Person[]>(scope);
 *     await search((signal) => people.find(text, signal), (found) => this.#show(found));
 */
export function latestOnly<Value>(scope?: Scope): LatestOnly<Value> {
  let current: AbortController | undefined;
  const cancel = () => {
    current?.abort();
    current = undefined;
  };
  scope?.own(cancel);
  const run = async (work: (signal: AbortSignal) => Promise<Value>, use: (value: Value) => void): Promise<void> => {
    if (scope?.closed) return;
    current?.abort();
    const mine = new AbortController();
    current = mine;
    try {
      const value = await work(mine.signal);
      if (current === mine) use(value);
    } catch (error) {
      if (current === mine) throw error;
    } finally {
      if (current === mine) current = undefined;
    }
  };
  return Object.assign(run, { cancel });
}

export interface LatestOnly<Value> {
  (work: (signal: AbortSignal) => Promise<Value>, use: (value: Value) => void): Promise<void>;
  /** Drops the answer that is under way. */
  cancel(): void;
}

/** Requests that ask the same at the same time: the first one asks, the others get its answer or its failure. */
export class Shared<Value> {
  readonly #running = new Map<string, Promise<Value>>();

  run(key: string, work: () => Promise<Value>): Promise<Value> {
    const running = this.#running.get(key);
    if (running) return running;
    const started = work().finally(() => this.#running.delete(key));
    this.#running.set(key, started);
    return started;
  }

  has(key: string): boolean {
    return this.#running.has(key);
  }
}
