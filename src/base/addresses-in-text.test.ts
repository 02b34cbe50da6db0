import { expect, test } from "vitest";
import { addressesIn } from "./addresses-in-text";

/** Each address stands between asterisks where it begins and ends. */
function marked(text: string): string {
  let shown = "";
  let end = 0;
  for (const { start, text: address } of addressesIn(text)) {
    shown += `${text.slice(end, start)}*${address}*`;
    end = start + address.length;
  }
  return shown + text.slice(end);
}

test.each([
  "Read *example.com*, *EXAMPLE.MUSEUM/path?a=1#b* or *www.example.co.uk*. Not example.notanending, v1.2 or e.g.this",
  "mail *ada@example.org*, *first.last+tag@mail.example.org* or *mailto:ada@example.technology*; a.@*example.org*, a@b",
  "*http://localhost:8080/x*, *localhost* and localhosts; *example.com:80*; *example.com*:80x; *example.com*:",
  "*http://a.b* *https://münchen.de*, *пример.рф*, пример.рфф, *пример.рф*👍, *例え.テスト.com*, *例え.みんな*, *a.भारत*, a.भारती, *भारत.com*, *❤️.com*",
  "*corvella://post?s=1* corvella:post *tessarine://i* corvellax://no *ftp://x.y* filex://a https:// httpss://*a.com*",
  "(see *sub-domain.example.travel*) *com.com1.com* *a--b.com* a-.com @*name.com* *x.com*_y #*tag.com*",
  "(*https://a.org/b_(c)*) *https://a.org/(b*, [*https://a.org/[c]*]. *https://a.org/100%25*%",
  "«*https://a.org/b*», “*https://a.org*”. ‘*https://a.org/’b*’ „*https://a.org/b*“ ‹*https://a.org*› *https://a.org/b*… *https://a.org/b*。",
  "看*https://a.org/b*，很好！*a.org/b*（官网）。信箱：*ada@example.org*、「*https://a.org*」和【*https://a.org/c*】谢谢",
  "*a.com/b@c.org* *a.com@c.org* *a/b@c.org* *a.com*・*b.com*",
])("%s", (expected) => {
  expect(marked(expected.replaceAll("*", ""))).toBe(expected);
});

test("what is found has a scheme", () => {
  expect(addressesIn("go x.org, a@b.org, HTTP://x.org").map(({ kind, href }) => [kind, href])).toEqual([
    ["url", "https://x.org"],
    ["email", "mailto:a@b.org"],
    ["url", "HTTP://x.org"],
  ]);
});

test("a tilde behind a row that begins with a dot ends it", () => {
  expect(marked(".example.com~ .a.org~b")).toBe(".*example.com*~ .*a.org*~b");
});

test("the longest text that the network takes is read once, not from each of its words", () => {
  for (const word of ["localhost.", "a.localhost.", "localhost@", "com."])
    expect(addressesIn(word.repeat(59_000 / word.length)).length).toBeGreaterThan(0);
});
