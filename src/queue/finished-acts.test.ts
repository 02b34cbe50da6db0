import { expect, test } from "vitest";
import { FinishedActs } from "./finished-acts";
import { HOUR } from "./host";

test("who writes much for a year keeps room on the device, and what was done lately is remembered", () => {
  const now = Date.UTC(2026, 0, 1);
  const acts = new FinishedActs(() => now);
  for (let age = 8700; age >= 0; age -= 1) {
    const until = new Date(now - age * HOUR).toISOString();
    acts.add({ id: `comment ${age}.1-a`, until, transaction: "tx", completed: true, rejected: null });
  }
  expect(acts.ids).toHaveLength(500);
  expect([acts.has("comment 499.1-a"), acts.has("comment 500.1-a")]).toEqual([true, false]);
});
