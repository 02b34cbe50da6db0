import { expect, test } from "vitest";
import { orderFor } from "./unsettled";

test.each([
  // own, isUnclear, isForOthers, earlier
  ["own", "fresh", false, false, undefined],
  ["earlier", "fresh", false, false, "refused"],
  ["busy", "fresh", false, false, "beginning"],
  ["own", "refused", false, false, "refused"],
  ["own", "refused", false, false, "beginning"],
  ["earlier", "refused", false, true, "refused"],
  ["own", "refused", false, true, undefined],
  ["new", "taken", false, false, undefined],
  ["earlier", "taken", false, false, "refused"],
  ["busy", "taken", false, false, "beginning"],
  ["busy", "taken", true, false, "refused"],
  ["new", "taken", true, true, undefined],
] as const)("a press belongs to: %s (its order %s, unclear %s, for others %s, an earlier one %s)", (...row) => {
  const [expected, own, isUnclear, isForOthers, earlier] = row;
  expect(orderFor({ own, isUnclear, isForOthers, earlier })).toBe(expected);
});
