import { expect, test } from "vitest";
import { flb, strToNumHash } from "./letters";
import { boolnum, dround, toFixed } from "./numbers";

test("halves are rounded away from zero, or upwards", () => {
  expect([toFixed(-2.5, 0), toFixed(0.1 + 0.2, 8), toFixed(1.005, 2)]).toEqual([-3, 0.3, 1]);
  expect([dround(-2.5, 0), dround(2.345, 1)]).toEqual([-2, 2.3]);
});

test("what reads as zero is false", () => {
  expect([0, "0", "00", " ", "", null, Number.NaN].map(boolnum)).not.toContain(true);
  expect([1, "1", "word", -1].map(boolnum)).not.toContain(false);
});

test("texts give capitals and places in a list", () => {
  expect([flb("ärger"), flb(""), flb(null)]).toEqual(["Ärger", "", ""]);
  expect([strToNumHash("abc", 10), strToNumHash("abc"), strToNumHash("abc", 0)]).toEqual([4, 0, 0]);
});
