/** Work that only one window may do at a time, together with what it stores. The queue takes coins and orders that way. */
import { waitPromise } from "../base/wait";

/**
 * Milliseconds until other windows surely see what was stored. A lock arrives there sooner: given up at once, one in eight of its next
 * holders still reads what was there before, and pays again. After 20 all have seen it.
 */
const SEEN = 100;

/**
 * Answers as soon as the work is done; whoever is next waits a little longer. Only pages without a certificate have no locks, and can't
 * encrypt either: there everybody works at once, and no key is ever stored.
 */
export function exclusively<Result>(name: string, work: () => Result | Promise<Result>): Promise<Result> {
  const { locks } = navigator as Partial<Navigator>;
  if (!locks) return Promise.resolve().then(work);
  return new Promise((resolve, reject) => {
    const takeTurn = async () => {
      const result = Promise.resolve().then(work);
      result.then(resolve, reject);
      await result.catch(() => {});
      await waitPromise(SEEN);
    };
    locks.request(name, takeTurn).catch(reject);
  });
}
