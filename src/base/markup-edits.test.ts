import { expect, test } from "vitest";
import { nl2br, trimHtml } from "./markup-edits";
import { changeWords, donottrustLink } from "./markup-words";
import { assumeSafe, markup } from "./safe-html";

test.each([
  // text, characters, lines, result
  ["<b>one <i>two three</i></b>", 7, 0, "<b>one <i>two...</i></b>"],
  ["<b>one</b>", 4, 0, "<b>one</b>"],
  ["a<br><img src='x'>bc", 2, 0, "a<br><img src='x'>b..."],
  ["<b><i><b>a</b>bcd</i></b>", 2, 0, "<b><i><b>a</b>b...</i></b>"],
  ["1\n2\n3\n4", 100, 2, "1\n2\n..."],
  ["1\n2", 100, 2, "1\n2"],
  // Never inside a tag, a reference or what people see as one character
  ['ab<a title="1 > 0\n" href="x">cd</a>e', 3, 0, 'ab<a title="1 > 0\n" href="x">c...</a>'],
  ['ab<a title="\n">cd</a>', 9, 1, 'ab<a title="\n">...</a>'],
  ["ab&amp;cd", 4, 0, "ab..."],
  ["ab&amp;cd", 7, 0, "ab&amp;..."],
  ["R&D is fine", 3, 0, "R&D..."],
  ["ab👍cd", 3, 0, "ab..."],
  ["ab👍cd", 4, 0, "ab👍..."],
  ["<b>👩‍💻</b>!", 3, 0, "<b>...</b>"],
  ["e\u0301tude", 1, 0, "..."],
])("%j after %i characters and %i lines", (text, characters, lines, result) => {
  expect(trimHtml(assumeSafe(text), characters, lines).toString()).toBe(result);
});

test("line ends become line breaks, but not inside tags", () => {
  expect(nl2br(assumeSafe('a\n<b title="x\ny">\n</b>')).toString()).toBe('a<br/><b title="x\ny"><br/></b>');
});

test("all links are marked", () => {
  const html = assumeSafe('<a href="x">1</a><abbr title="<a b">2</abbr><A href="y">3</A>');
  expect(donottrustLink(html).toString()).toBe(
    '<a cordovalink="_system" donottrust="donottrust" href="x">1</a><abbr title="<a b">2</abbr><a cordovalink="_system" donottrust="donottrust" href="y">3</A>',
  );
});

test("words are changed as plain text and written as markup", () => {
  const seen: unknown[] = [];
  const html = markup`<i title="a">${"Tom & Jerry's"}</i> &lt;b&gt; &mdash; <a href="x">link</a> end`;
  const changed = changeWords(html, (words, inLink) => {
    if (words.trim()) seen.push([words, inLink]);
    return words.startsWith("Tom") ? ["<", markup`<b>${words}</b>`] : undefined;
  });
  expect(seen).toEqual([
    ["Tom & Jerry's", false],
    ["b", false],
    ["link", true],
    [" end", false],
  ]);
  expect(changed.toString()).toBe(
    '<i title="a">&lt;<b>Tom &amp; Jerry&#39;s</b></i> &lt;b&gt; &mdash; <a href="x">link</a> end',
  );
});
