/** Drops late answers. Beside the helpers of `async.ts`, which the start needs. */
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
