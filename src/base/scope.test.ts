import { expect, test, vi } from "vitest";
import { Shared } from "./async";
import { latestOnly } from "./latest";
import { lastWish } from "./wishes";
import { CodedError } from "./coded-error";
import { Scope } from "./scope";

test("closing gives everything back once, the latest first, whatever fails", () => {
  const scope = new Scope();
  const order: string[] = [];
  scope.own(() => order.push("first"));
  scope.own(() => {
    throw new Error("broken");
  });
  const early = scope.own(() => order.push("early"));
  scope.child().own(() => order.push("child"));
  early();
  early();
  expect(() => scope.close()).toThrow(AggregateError);
  expect(order).toEqual(["early", "child", "first"]);
  scope.close();
  scope.own(() => order.push("late"));
  expect(order).toEqual(["early", "child", "first", "late"]);
  expect(scope.size).toBe(0);
});

test("children, timers and answers that ended by themselves are not held", async () => {
  vi.useFakeTimers();
  const scope = new Scope();
  scope.child().close();
  scope.timeout(() => {}, 10);
  vi.advanceTimersByTime(10);
  await scope.wait(Promise.resolve(1));
  expect(scope.size).toBe(0);
  const never = scope.wait(new Promise(() => {}));
  scope.close();
  await expect(never).rejects.toEqual(new CodedError("closed"));
  vi.useRealTimers();
});

test("two listeners of one map do not take each other's place", () => {
  const scope = new Scope();
  const map = new Map<string, () => void>();
  scope.hear(map, () => {});
  scope.hear(map, () => {});
  scope.register(map, "menu", () => {});
  const newer = () => {};
  map.set("menu", newer);
  expect(map.size).toBe(3);
  scope.close();
  expect([...map]).toEqual([["menu", newer]]);
});

test("late answers are dropped, late failures too", async () => {
  const newest = latestOnly<string>();
  const used: string[] = [];
  let failFirst = (_: Error) => {};
  let answerSecond = (_: string) => {};
  const first = new Promise<string>((_, reject) => (failFirst = reject));
  const second = new Promise<string>((resolve) => (answerSecond = resolve));
  let aborted = false;
  const runs = [
    newest(
      (signal) => {
        signal.addEventListener("abort", () => (aborted = true));
        return first;
      },
      (value) => used.push(value),
    ),
    newest(
      () => second,
      (value) => used.push(value),
    ),
  ];
  answerSecond("second");
  failFirst(new Error("late"));
  await Promise.all(runs);
  expect({ used, aborted }).toEqual({ used: ["second"], aborted: true });
});

test("equal requests share one answer, and ask again after it", async () => {
  const shared = new Shared<number>();
  const work = vi.fn(() => Promise.resolve(work.mock.calls.length));
  expect(await Promise.all([shared.run("a", work), shared.run("a", work), shared.run("b", work)])).toEqual([1, 1, 2]);
  expect(await shared.run("a", work)).toBe(3);
});

test("of many presses only the last state is sent", async () => {
  const sent: boolean[] = [];
  const follow = lastWish(async (wish: boolean) => void sent.push(wish));
  await Promise.all([follow(true), follow(false), follow(true), follow(false)]);
  expect(sent).toEqual([true, false]);
  await follow(true);
  expect(sent).toEqual([true, false, true]);
});

test("a wish that fails at once doesn't spoil the next", async () => {
  const send = vi.fn(() => Promise.resolve());
  const follow = lastWish<boolean>(send);
  send.mockImplementationOnce(() => {
    throw new Error("signed out");
  });
  await expect(follow(true)).rejects.toThrow("signed out");
  await follow(true);
  expect(send).toHaveBeenCalledTimes(2);
});
