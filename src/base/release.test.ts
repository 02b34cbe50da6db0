import { expect, test } from "vitest";
import { compareReleases, numfromreleasestring } from "./release";

test.each([
  ["0.9.144", 0.900144],
  ["1.2.3", 1.200003],
  ["0.8.10", 0.80001],
  ["0.9.144.2", 0.9001442],
  ["0.10.1", 0.1000001],
])("%s as a number", (release, number) => {
  expect(numfromreleasestring(release)).toBe(number);
});

test("releases are ordered part by part", () => {
  const ordered = ["0.9.9", "0.9.144", "0.10.1", "0.10.1.1", "1.0", "1.0.1", "10.0.0"];
  expect(ordered.toReversed().toSorted(compareReleases)).toEqual(ordered);
  expect(compareReleases("1.0", "1.0.0")).toBe(0);
});
