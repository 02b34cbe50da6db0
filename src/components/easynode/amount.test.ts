import { expect, test } from "vitest";
import { rewarded } from "../../platform/money/prices";
import { coinsIn } from "./amount";

test.each([
  ["1000", [1000, 1210.84, 1421.67]],
  ["1,000", [1000, 1210.84, 1421.67]],
  ["1.000", [1000, 1210.84, 1421.67], "de"],
  ["1.000", [0, 0, 0]],
  ["50", [50, 60.54, 71.08]],
  ["600000", [500_000, 605_418.44, 710_836.87]],
  ["49", [0, 0, 0]],
  ["-3", [0, 0, 0]],
  ["coins", [0, 0, 0]],
])("%s coins grow in a node", (words, grown, tag = "en") => {
  const worth = [0, 182.5, 365].map((days) => Number(rewarded(coinsIn(words, tag), days).toFixed(2)));
  expect(worth).toEqual(grown);
});
