import { expect, test } from "vitest";
import { makeid, makesystemid, rand } from "./ids";

test("ids have their forms", () => {
  expect(makeid()).toMatch(/^[\da-f]{8}(?:-[\da-f]{4}){3}-[\da-f]{12}$/);
  expect(makeid(true)).toMatch(/^[A-Za-z]{32}$/);
  expect(makesystemid()).toMatch(/^afafafaf[\da-f]{24}$/);
  expect(makesystemid(true)).toMatch(/^afafafaf[A-Za-z]{24}$/);
  expect(makeid()).not.toBe(makeid());
});

test("both bounds are drawn", () => {
  expect(new Set(Array.from({ length: 200 }, () => rand("-1px", 1.9)))).toEqual(new Set([-1, 0, 1]));
});
