import { expect, test } from "vitest";
import { OwnLinks } from "../base/own-links";
import { assumeSafe, markup } from "../base/safe-html";
import { findAndReplaceLink, findAndReplaceLinkClear, findAndReplaceLinkClearReverse } from "./linked-text";

const links = new OwnLinks({
  protocol: "corvella",
  host: "example.org",
  publicPath: "/tessarine/",
  page: { protocol: "https:", host: "web.example" },
  shell: false,
});
const link = (href: string, text: string) => `<a href="${href}" cordovalink="_system">${text}</a>`;

test.each([
  [
    "see example.com, or a@b.org",
    `see ${link("https://example.com", "example.com")}, or ${link("mailto:a@b.org", "a@b.org")}`,
  ],
  [
    'corvella://post?s=AbC "https://x.org/?a=1&b=it\'s"',
    `${link("https://web.example/tessarine/post?s=AbC", "https://example.org/post?s=AbC")} ` +
      `&quot;${link("https://x.org/?a=1&amp;b=it&#39;s", "https://x.org/?a=1&amp;b=it&#39;s")}&quot;`,
  ],
  [
    `https://x.org/${"a".repeat(35)}👍b`,
    link(`https://x.org/${"a".repeat(35)}👍b`, `https://x.org/${"a".repeat(35)}…`),
  ],
  ["file:///etc/passwd and #tag", "file:///etc/passwd and #tag"],
])("%s", (text, html) => {
  expect(findAndReplaceLink(markup`${text}`, links).toString()).toBe(html);
});

test("the markup around links stays exactly as it was", () => {
  // Written once more without care, the first address would be a script
  const own =
    '<a href="java&amp;#115;cript:alert(1)">https://a.example</a> &amp;lt;b&amp;gt; <b title="https://b.example">';
  const html = findAndReplaceLink(assumeSafe(`${own}https://c.example</b>`), links, true);
  expect(html.toString()).toBe(
    `${own}<a href="https://c.example" cordovalink="_system" donottrust="true">https://c.example</a></b>`,
  );
});

test("plain texts are stored with short own links", () => {
  const text = "<b> & https://example.org/Author?address=PAb. readme.md example.org/post?s=1 mailto:a@b.org c@d.org";
  expect(findAndReplaceLinkClearReverse(text, links)).toBe(
    "<b> & corvella://Author?address=PAb. readme.md corvella://post?s=1 a@b.org c@d.org",
  );
  expect(findAndReplaceLinkClear("go x.org!", (address) => address.toUpperCase())).toBe("go HTTPS://X.ORG!");
});
