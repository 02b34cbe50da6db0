import { expect, test } from "vitest";
import { FinishedActs } from "./finished-acts";
import { HOUR } from "./host";

test("who writes much for a year keeps room on the device, and what was done lately is remembered, as are bills", () => {
  const now = Date.UTC(2026, 0, 1);
  const acts = new FinishedActs(() => now);
  for (let age = 8700; age >= 0; age -= 1) {
    const until = new Date(now - age * HOUR).toISOString();
    const id = age === 8700 ? "pay_bill.1-a" : `comment ${age}.1-a`;
    acts.add({ id, until, transaction: "tx", completed: true, rejected: null });
  }
  expect(acts.ids).toHaveLength(500);
  expect(["pay_bill.1-a", "comment 498.1-a", "comment 499.1-a"].map((id) => acts.has(id))).toEqual([true, true, false]);
});
