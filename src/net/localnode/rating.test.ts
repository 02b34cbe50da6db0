import { expect, test } from "vitest";
import { Rating } from "./rating";

const HEIGHT = 4_000_000;

function rated(calls: readonly (readonly [code: number, time: number])[], hasSocket = false): number {
  const rating = new Rating(() => 0);
  for (const [code, time] of calls) rating.add(code, time);
  return rating.value(HEIGHT, hasSocket) / (HEIGHT / 1000);
}

test.each([
  ["nothing known", [], Math.sqrt(0.001)],
  ["one quick answer", [[200, 150]], Math.sqrt(25 * 5)],
  ["answers at once", [[200, 0]], Math.sqrt(25 * 5)],
  ["slow", [[200, 2500]], Math.sqrt((10_000 / (2 * 3100 * 2)) ** 1.5)],
  ["only failures", [[500, 10]], 0],
  ["no answer", [[408, 30_000]], 0],
] as const)("%s", (_, calls, expected) => {
  expect(rated(calls)).toBeCloseTo(expected, 6);
});

test("a node that tells of blocks rates a little better", () => {
  expect(rated([[200, 150]], true)).toBeCloseTo(Math.sqrt(28 * Math.sqrt(28)), 6);
});

test("penalties take their part of the rating, one at a time, and end", () => {
  let now = 0;
  const rating = new Rating(() => now);
  rating.add(429, 10);
  rating.add(521, 10);
  expect(rating.penalty).toEqual({ k: 0.3, reason: "429", time: 60_000, started: 0 });
  now = 60_000;
  expect(rating.penalty).toBeUndefined();
  rating.add(521, 10);
  expect(rating.penalty).toMatchObject({ k: 0.8, started: 60_000 });
  now += 219_999;
  expect(rating.penalty).toBeDefined();
  now += 1;
  expect(rating.penalty).toBeUndefined();
});

test("what a node did long ago is forgotten lately, and after many penalties for good", () => {
  let now = 0;
  const rating = new Rating(() => now);
  const call = (code: number) => {
    now += 300_000;
    rating.add(code, 100);
    return rating.summaries;
  };
  for (let failed = 0; failed < 9; failed += 1) call(408);
  for (let good = 0; good < 60; good += 1) call(200);
  expect(rating.summaries).toMatchObject({ allTime: { success: 60, failed: 9 }, recent: { failed: 0, percent: 100 } });
  call(408);
  const { allTime } = call(408);
  expect(allTime.count).toBeLessThan(40);
});
