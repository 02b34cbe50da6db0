// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { PendingRating, RatingPrompt, statsOf } from "./reviews-figures";

const given = (...values: readonly (string | number)[]) =>
  values.map((value, index) => ({ address: `P${index}`, value: String(value) }));

test.each([
  [[], 0, 0, [0, 0, 0, 0, 0]],
  [[5, 4, 4], 4.3, 3, [33, 67, 0, 0, 0]],
  // Counts, but is no number of stars
  [[7, 1], 4, 2, [0, 0, 0, 0, 50]],
  [["x", 3], 1.5, 2, [0, 0, 50, 0, 0]],
])("ratings %j have the average %d", (values, averageRating, totalRatings, percentages) => {
  const stats = statsOf(given(...values));
  expect(stats).toMatchObject({ averageRating, totalRatings });
  expect(stats.distribution.map(({ percentage }) => percentage)).toEqual(percentages);
});

const storage = () => {
  localStorage.clear();
  return Object.assign(localStorage, { isUsed: true }) as never;
};

test("a rating that never arrives is forgotten after a day", () => {
  vi.useFakeTimers();
  const pending = new PendingRating(storage(), "app.a", "PNora");
  pending.put(3);
  expect(JSON.parse(localStorage.getItem("pendingRating_app.a_PNora") ?? "")).toEqual({
    rating: 3,
    timestamp: Date.now(),
  });
  vi.advanceTimersByTime(86_400_000);
  expect(pending.value).toBe(3);
  vi.advanceTimersByTime(1);
  expect(pending.value).toBeUndefined();
  expect(localStorage.getItem("pendingRating_app.a_PNora")).toBeNull();
  vi.useRealTimers();
});

test("the prompt comes with the second opening, after a refusal with every fourth, and never once it was accepted", () => {
  const prompt = new RatingPrompt(storage(), "app.a");
  const due: number[] = [];
  for (let opened = 1; opened <= 20; opened++) {
    if (!prompt.isDue()) continue;
    due.push(opened);
    if (opened < 14) prompt.refuse();
    else prompt.accept();
  }
  expect(due).toEqual([2, 6, 10, 14]);
});
