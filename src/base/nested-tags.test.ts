import { expect, test } from "vitest";
import { nestedTags } from "./nested-tags";

test.each([
  [
    "as editors write",
    '<B>a<br/><a href="x?a<b" target=_blank>b</a></B> &lt;',
    '<B>a<br/><a href="x?a<b" target=_blank>b</a></b> &lt;',
  ],
  ["formats that paragraphs would open again", "<p><b x=1><b x=2><p>a<p>b", "<b x=1><b x=2>a<br>b"],
  ["blocks", "<div><H2>a</H2> <ul><li>b<br></li><li><i>c</i></li></ul></div> ", "a <br>b<br>c "],
  ["pictures, which have no end", "<b><img src=a><p><img src=b></b>", "<b><img src=a><br><img src=b></b>"],
  ["ends in the wrong order", "<span><b>a</span>b</b>", "<span><b>a</b></span>b"],
  ["a link in a link", "<a><b>a<a>b", "<a><b>a</b></a><a>b"],
  ["tags that are left when others go", "<<u>p>a < b", "&lt;p>a &lt; b"],
  ["a tag that a browser would end elsewhere", '<b x=a"b y="c>a</b>', "a"],
  ["a heap", `${"<b>".repeat(500)}a`, `${"<b>".repeat(20)}a`],
])("%s", (_, written, nested) => {
  expect(nestedTags(written, ["a", "b", "br", "img", "span"])).toBe(nested);
});
