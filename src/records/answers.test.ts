import { afterEach, expect, test, vi } from "vitest";
import { CodedError } from "../base/coded-error";
import { NetworkFailure } from "../net/failures";
import { Answers } from "./answers";
import type { RecordCache } from "./expiring-cache";
import { memoryCache } from "./testing";

afterEach(() => {
  vi.useRealTimers();
});

test("a database that hangs neither delays an answer nor makes it last longer", async () => {
  vi.useFakeTimers();
  const hanging = { get: () => Promise.reject(new Error("none")), set: () => new Promise(() => {}) };
  const answers = new Answers(hanging as unknown as RecordCache, "store", 60);
  const fetch = vi.fn(async () => "answer");
  await answers.request(fetch, "key");
  expect([await answers.request(fetch, "key"), fetch.mock.calls.length]).toEqual(["answer", 1]);
  vi.advanceTimersByTime(61_000);
  await answers.request(fetch, "key");
  expect(fetch).toHaveBeenCalledTimes(2);
});

test("where the database hangs, too, people hear that there is no connection", async () => {
  vi.useFakeTimers();
  const answers = new Answers({ get: () => new Promise(() => {}) } as unknown as RecordCache, "store", 60);
  const told = vi.fn();
  void answers.request(() => Promise.reject(new NetworkFailure()), "key").catch(told);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(told).toHaveBeenCalledOnce();
});

test.each<[string, Error, unknown]>([
  ["no proxy answers", new NetworkFailure(), "stored posts"],
  ["the page's own nodes don't", new CodedError(-1), "stored posts"],
  ["the code for those can't come", new CodedError("localnodeproxy"), "stored posts"],
  ["a node says no", new CodedError(-8), new CodedError(-8)],
])("what people get of an old answer when %s", async (_, failure, expected) => {
  vi.useFakeTimers();
  const answers = new Answers(memoryCache(), "store", 60);
  await answers.request(async () => "stored posts", "key");
  await vi.advanceTimersByTimeAsync(61_000);
  expect(await answers.request(() => Promise.reject(failure), "key").catch((error: unknown) => error)).toEqual(
    expected,
  );
});

test("what went out of date is asked for again after a reload", async () => {
  vi.useFakeTimers();
  const cache = memoryCache();
  const visit = () => new Answers(cache, "store", 60);
  const before = visit();
  await before.request(async () => "without my comment", "key");
  vi.advanceTimersByTime(2000);
  before.outdate();
  expect(await visit().request(async () => "with my comment", "key")).toBe("with my comment");
});
