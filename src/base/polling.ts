/** Waiting until something holds, and working through lists: one after another or side by side. */
import { waitPromise } from "./wait";

/**
 * Settles when the test holds, or after `total` milliseconds; whoever gives a total tests again to learn which it was. Without
 * one the wait ends only with the test. An error of the test ends it too.
 */
export async function retry(test: () => unknown, interval = 20, total = 0): Promise<void> {
  const pause = interval || 20;
  if (test()) return;
  for (let elapsed = 0; ; elapsed += pause) {
    await waitPromise(pause);
    if (test() || (total > 0 && total <= elapsed)) return;
  }
}

export const pretry = retry;

/** Settles when a test holds that takes its time: the next try starts when the last has answered. */
export async function retryLazy(test: () => unknown, interval = 200): Promise<void> {
  while (!(await test())) await waitPromise(interval);
}

export type Timer = ReturnType<typeof setTimeout>;

/** Puts work off for as long as calls keep coming: `timer = slowMade(save, timer, 300)`. */
export function slowMade(fn: () => void, timer: Timer | undefined, delay = 20): Timer {
  clearTimeout(timer);
  return setTimeout(fn, delay);
}

/** Strictly one after another. The first failure ends it, and what comes after is not begun. */
export async function processArray<Item, Value>(
  list: readonly Item[],
  fn: (item: Item, index: number) => Promise<Value> | Value,
): Promise<Value[]> {
  const results: Value[] = [];
  for (const [index, item] of list.entries()) results.push(await fn(item, index));
  return results;
}

export interface LazyEach<Item, Value> {
  /** One after another instead of side by side. */
  readonly sync?: boolean;
  /** After every item, however it went, with the number of finished ones. */
  readonly each?: (outcome: PromiseSettledResult<Value>, item: Item, progress: number) => void;
}

/** Works through the whole list, whatever fails on the way; answers how each item went. */
export function lazyEach<Item, Value>(
  array: readonly Item[],
  action: (item: Item, index: number) => Promise<Value> | Value,
  { sync = false, each }: LazyEach<Item, Value> = {},
): Promise<PromiseSettledResult<Value>[]> {
  let progress = 0;
  const work = async (item: Item, index: number) => {
    const [outcome] = await Promise.allSettled([(async () => action(item, index))()]);
    progress++;
    each?.(outcome, item, progress);
    return outcome;
  };
  return sync ? processArray(array, work) : Promise.all(array.map(work));
}

/** Starts all at once and settles when all have settled, also when one throws. */
export function lazyActions<Value>(
  actions: readonly (() => Promise<Value> | Value)[],
): Promise<PromiseSettledResult<Value>[]> {
  return lazyEach(actions, (action) => action());
}
