import { expect, test } from "vitest";
import { clearTagString } from "./tag-text";
import { clearScripts, cut, hideString, ltrim, ltrimrn, nl2space, rtrim, rtrimrn, trim, trimrn } from "./text";

test("ends are trimmed", () => {
  const text = "\u00a0\n a b\t\u3000";
  expect([trim(text), ltrim(text), rtrim(text)]).toEqual(["a b", "a b\t\u3000", "\u00a0\n a b"]);
  const lines = "\r\n\t \u00a0a\u00a0 \n";
  expect([trimrn(lines), ltrimrn(lines), rtrimrn(lines)]).toEqual([
    "\u00a0a\u00a0",
    "\u00a0a\u00a0 \n",
    "\r\n\t \u00a0a\u00a0",
  ]);
  expect([trim, ltrim, rtrim, trimrn, ltrimrn, rtrimrn].map((end) => end(undefined) + end(" \n"))).toEqual(
    Array.from({ length: 6 }, () => ""),
  );
});

test.each([
  ["  Hello, World! ", "hello_world"],
  ["e-mail", "email"],
  ["a_b|c  d\te", "a_b|c_d\te"],
  ["abcdefghijklmnopqrstuvwxyzabcd", "abcdefghijklmnopqrstuvwxy"],
  ["123456789012345678901234👍", "123456789012345678901234"],
  ["«Ёж»、日本。\u166d", "«ёж»日本"],
  // Punctuation since a later version of Unicode
  ["a\u2e41b", "a\u2e41b"],
])("the tag of %j is %j", (text, tag) => {
  expect(clearTagString(text)).toBe(tag);
});

test("texts are shortened and hidden by whole characters", () => {
  expect([cut("ab👍", 3), cut("ab👍", 4), cut("ab", -1)]).toEqual(["ab", "ab👍", ""]);
  expect(["0123456789", "abc", "👍👍👍"].map(hideString)).toEqual(["*******789", "**c", "**👍"]);
  expect(nl2space("a\n\nb")).toBe("a  b");
});

test("script elements go, also those that appear when another has gone", () => {
  expect(clearScripts('a<SCRIPT src="x"\n>\nalert(1)\n</script >b<scripts>')).toBe("ab<scripts>");
  expect(clearScripts("<scr<script></script>ipt>alert(1)</script>")).toBe("");
});
