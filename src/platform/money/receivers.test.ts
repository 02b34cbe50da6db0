import { expect, test } from "vitest";
import { readReceivers } from "./receivers";

test("a sum whose thousands stand apart is left out, or one coin would be paid for a thousand", () => {
  const address = "PR7srzZt4EfcNb3s27grgmiG8aB9vYNV82";
  const { receivers, skipped } = readReceivers(`${address} 1 000\n${address} 5 ZELT`);
  expect([receivers.map(({ amount }) => amount), skipped]).toEqual([[500_000_000], [0]]);
});
