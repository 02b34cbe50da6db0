// @vitest-environment happy-dom
import { expect, test } from "vitest";
import { decodeEntities, syntaxHighlight, truncateString } from "./html-preview";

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

const span = (kind: string, text: string) => `<span class="${kind}">${text}</span>`;

test("JSON gets colours, and nothing in it becomes markup", () => {
  expect(syntaxHighlight({ a: true, b: ['<i>\\ "', null, -1.5e-7] }).toString()).toBe(
    `{\n  ${span("key", "&quot;a&quot;:")} ${span("boolean", "true")},\n` +
      `  ${span("key", "&quot;b&quot;:")} [\n    ${span("string", "&quot;&lt;i&gt;\\\\ \\&quot;&quot;")},\n` +
      `    ${span("null", "null")},\n    ${span("number", "-1.5e-7")}\n  ]\n}`,
  );
  expect(syntaxHighlight("<img>").toString()).toBe("&lt;img&gt;");
});
