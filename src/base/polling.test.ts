import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { lazyActions, lazyEach, processArray, retry, retryLazy, slowMade } from "./polling";

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

/** A wait that tells whether it is over. */
function watch(wait: Promise<void>): { over: boolean } {
  const watched = { over: false };
  void wait.finally(() => (watched.over = true));
  return watched;
}

test("a wait ends when the test holds, and at once if it does already", async () => {
  await retry(() => true);
  let ready = false;
  const wait = watch(retry(() => ready, 50));
  await vi.advanceTimersByTimeAsync(5000);
  expect(wait.over).toBe(false);
  ready = true;
  await vi.advanceTimersByTimeAsync(50);
  expect(wait.over).toBe(true);
});

test("a total ends the wait at the sixth look", async () => {
  const look = vi.fn<() => boolean>(() => false);
  const wait = watch(retry(look, 20, 100));
  await vi.advanceTimersByTimeAsync(119);
  expect(wait.over).toBe(false);
  await vi.advanceTimersByTimeAsync(1);
  expect(wait.over).toBe(true);
  expect(look).toHaveBeenCalledTimes(7);
});

test("slow tests are asked again after their answer", async () => {
  const answers = [false, false, true];
  const wait = retryLazy(async () => answers.shift());
  await vi.advanceTimersByTimeAsync(400);
  await wait;
  expect(answers).toEqual([]);
});

test("work is put off while calls keep coming", () => {
  const save = vi.fn<() => void>();
  const timer = slowMade(save, undefined, 30);
  vi.advanceTimersByTime(29);
  slowMade(save, timer, 30);
  vi.advanceTimersByTime(29);
  expect(save).not.toHaveBeenCalled();
  vi.advanceTimersByTime(100);
  expect(save).toHaveBeenCalledOnce();
});

/** Work that tells when it begins and ends; "bad" fails. */
function recorder() {
  const log: string[] = [];
  const work = async (name: string) => {
    log.push(`${name} begins`);
    await Promise.resolve();
    log.push(`${name} ends`);
    if (name === "bad") throw new Error(name);
    return name.toUpperCase();
  };
  return { log, work };
}

test("in turn, until one fails", async () => {
  const { log, work } = recorder();
  await expect(processArray(["a", "b"], work)).resolves.toEqual(["A", "B"]);
  await expect(processArray(["c", "bad", "d"], work)).rejects.toThrow("bad");
  expect(log).toEqual(["a", "b", "c", "bad"].flatMap((name) => [`${name} begins`, `${name} ends`]));
});

test("the whole list is worked through, whatever fails", async () => {
  for (const sync of [false, true]) {
    const { log, work } = recorder();
    const progress: unknown[] = [];
    const outcomes = await lazyEach(["bad", "", "b"], work, {
      sync,
      each: ({ status }, item, done) => progress.push([item, status, done]),
    });
    expect(outcomes.map(({ status }) => status)).toEqual(["rejected", "fulfilled", "fulfilled"]);
    expect(progress).toEqual([
      ["bad", "rejected", 1],
      ["", "fulfilled", 2],
      ["b", "fulfilled", 3],
    ]);
    expect(log[1]).toBe(sync ? "bad ends" : " begins");
  }
});

const fails = () => {
  throw new Error("broken");
};

test("actions that throw at once do not keep the others from starting", async () => {
  const other = vi.fn<() => void>();
  const outcomes = await lazyActions([fails, other]);
  expect(other).toHaveBeenCalledOnce();
  expect(outcomes.map(({ status }) => status)).toEqual(["rejected", "fulfilled"]);
});
