// @vitest-environment happy-dom
import { expect, test } from "vitest";
import { decodeEntities, truncateString } from "./html-preview";

test("markup as plain text", () => {
  expect(decodeEntities("  <b>Tom</b> &amp; Jerry&#39;s &lt;i&gt; &hellip;")).toBe("  Tom & Jerry's <i> …");
  expect(decodeEntities("1 > 0")).toBe("1 > 0");
});

test.each([
  ["short", 5, undefined, "short"],
  ["one two, three", 11, undefined, "one two..."],
  ["one two, three", 6, false, "one t..."],
  ["onetwothree", 6, undefined, "..."],
  ["a &amp; b c", 9, undefined, "a &..."],
  ["abc👍def", 5, false, "abc..."],
])("%j cut to %i", (text, length, whole, result) => {
  expect(truncateString(text, length, whole)).toBe(result);
});
