import { expect, test } from "vitest";
import { deepInsert, equalhash, getMethods, isVal, toDeepKey } from "./records";

test("dotted keys reach into a record, and never further", () => {
  const record = { a: 0, text: "words" };
  deepInsert(record, "a.b.c", 1);
  deepInsert(record, "", 2);
  deepInsert(record, "text.length", 3);
  for (const key of ["__proto__.bad", "constructor.prototype.bad", "a.__proto__.bad", "constructor"])
    deepInsert(record, key, 4);
  expect(record).toEqual({ a: { b: { c: 1 } }, text: "words" });
  expect(record.constructor).toBe(Object);
  expect("bad" in {}).toBe(false);
});

test("keys and comparisons of whole records", () => {
  expect(toDeepKey({ b: 2, a: 10 })).toBe("10.2");
  expect(equalhash({ a: 1, b: [2] }, { a: 1, b: [2] })).toBe(true);
  expect(equalhash({ a: 1, b: 2 }, { b: 2, a: 1 })).toBe(false);
  const parent = { greet: () => "hello", name: "Marta" };
  expect(Object.keys(getMethods(Object.create(parent, { own: { value: () => 1, enumerable: true } })))).toEqual([
    "own",
    "greet",
  ]);
});

test.each([
  [5, true],
  [null, true],
  [{ v: 0 }, true],
  [{ c: "text" }, true],
  [{ v: { v: 1 } }, false],
  [{}, false],
])("%j is a value: %s", (value, expected) => {
  expect(isVal(value)).toBe(expected);
});
