import { expect, test } from "vitest";
import { deep, group, isEqual } from "./members";

test.each([
  [{ a: { b: 0 } }, "a.b", 0],
  [{ a: { b: 0 } }, "a.b.c", undefined],
  [{ a: null }, "a", null],
  [{ a: null }, "a.b", undefined],
  [{ a: [{ b: "text" }] }, "a.0.b.length", 4],
  [{ "a.b": { c: 1 } }, "'a.b'.c", 1],
  [{ "a.b": { c: 1 } }, "'a.b'", { c: 1 }],
  [undefined, "a", undefined],
])("the member of %j at %s", (value, path, member) => {
  expect(deep(value, path)).toEqual(member);
});

test.each([
  // value, pattern, with any, with all
  [{ a: 1, b: 2 }, { a: 1 }, true, true],
  [{ a: 1 }, { a: 1, b: 2 }, true, false],
  [{ a: 1 }, {}, false, true],
  [{ t: [1, 2] }, { t: [1, 3] }, true, false],
  [{ a: null }, { a: {} }, false, false],
  [null, null, true, true],
  ["5", 5, false, false],
  [undefined, undefined, true, true],
  [{ a: 1 }, undefined, false, false],
  [7, (value: unknown) => value === 7, true, true],
])("%j against %j", (value, pattern, any, all) => {
  expect([isEqual(value, pattern), isEqual(value, pattern, false)]).toEqual([any, all]);
});

test("elements are grouped by any key", () => {
  const groups = group(["__proto__", "b", "", "b"], (word) => word);
  expect(Object.entries(groups)).toEqual([
    ["__proto__", ["__proto__"]],
    ["b", ["b", "b"]],
  ]);
});
