import { expect, test } from "vitest";
import { easeOutQuint } from "./easing";

test("the curve starts steep", () => {
  expect([0, 0.1, 1].map((x) => Number(easeOutQuint(x).toFixed(3)))).toEqual([0, 0.651, 1]);
});
