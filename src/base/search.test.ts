import { expect, test } from "vitest";
import { localSearch, stringEqTrig } from "./search";

test.each([
  ["abc", "abd", 0.4],
  ["photo", "photos", 0.625],
  ["Ёж, 1", "ж1", 1],
  ["", undefined, 1],
  ["김치", "정치", 0],
])("%j and %j are alike by %d", (first, second, likeness) => {
  expect(stringEqTrig(first, second)).toBe(likeness);
});

test.each([
  ["a long text about cats", "T ABOUT", undefined, 1],
  ["holiday photo.", "photos", undefined, 0.625],
  ["holiday photo.", "photos", 0.7, 0],
  ["", "a", undefined, 0],
  ["a", "", undefined, 1],
])("in %j the search for %j at level %s scores %d", (text, sought, level, score) => {
  expect(localSearch(text, sought, level)).toBe(score);
});
