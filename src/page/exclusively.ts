/** Lets windows take turns with what they keep together on the device. The queue chooses coins this way. */
import { waitPromise } from "../base/wait";

/**
 * Browsers give windows processes of their own, and a lock gets from one to the other faster than what was stored under it: a
 * quarter of those who waited for their turn read old values. After this many milliseconds nobody does.
 */
const SPREADING = 50;

/** Runs work that no other window may do at the same time, and that finds what others have stored in theirs. */
export async function exclusively<Result>(name: string, work: () => Result): Promise<Result> {
  if (!("locks" in navigator)) return work();
  return (await navigator.locks.request(name, async () => {
    const result = work();
    await waitPromise(SPREADING);
    return result;
  })) as Result;
}
