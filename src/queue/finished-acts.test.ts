import { expect, test } from "vitest";
import { FinishedActs } from "./finished-acts";
import { HOUR } from "./host";

test("who writes much for a year keeps room on the device; what was done lately, and what pages ask for later, is remembered", () => {
  const now = Date.UTC(2026, 0, 1);
  const acts = new FinishedActs(() => now);
  const askedFor = ["pay_bill.1-a", "article-1-a.1-a", "form.1-a"];
  for (let age = 8700; age >= 0; age -= 1) {
    const until = new Date(now - age * HOUR).toISOString();
    const id = askedFor[8700 - age] ?? `comment ${age}.1-a`;
    const settings = id === "form.1-a" ? { press: { form: "a", content: "b" } } : {};
    acts.add({ id, until, settings, transaction: "tx", completed: true, rejected: null });
  }
  expect(acts.export()).toHaveLength(500);
  const kept = [...askedFor, "comment 496.1-a", "comment 497.1-a"].filter((id) => acts.has(id));
  expect(kept).toEqual([...askedFor, "comment 496.1-a"]);
});

test("who pays dozens of times a day keeps room, too, and shops' bills stay paid", () => {
  const now = Date.UTC(2026, 0, 1);
  const acts = new FinishedActs(() => now);
  const settings = { press: { form: "a", content: "b" } };
  const payments = Array.from({ length: 8701 }, (_, index) => {
    const age = 8700 - index;
    const until = new Date(now - age * HOUR).toISOString();
    const id = age === 8700 ? "pay_bill.1-a" : `form ${age}.1-a`;
    return { id, until, settings, transaction: "tx", completed: true, rejected: null };
  });
  // The second time a tab that runs an earlier version hands over all that it still knows
  for (const _ of ["paid", "handed over"]) {
    for (const payment of payments) acts.add(payment);
    expect(acts.export()).toHaveLength(2000);
    expect(["pay_bill.1-a", "form 1998.1-a", "form 1999.1-a"].map((id) => acts.has(id))).toEqual([true, true, false]);
  }
});
