import { expect, test } from "vitest";
import { OwnLinks, type Site } from "./own-links";

const site: Site = {
  protocol: "corvella",
  host: "site.example",
  publicPath: "/tessarine/",
  page: { protocol: "http:", host: "localhost:5173" },
  shell: false,
};
const web = new OwnLinks(site);
const phone = new OwnLinks({ ...site, page: { protocol: "file:", host: "" }, shell: true });
const ID = "post?s=AbC";

test.each([
  [`https://site.example/${ID}`, true],
  [`http://WWW.Site.Example/${ID}`, true],
  [`Corvella://${ID}`, true],
  [`http://localhost:5173/tessarine/${ID}`, true],
  [`http://localhost:5173/${ID}`, false],
  [`https://localhost:5173/tessarine/${ID}`, false],
  ["https://site.example/Docs/start", false],
  ["https://site.example/embedVideo.php?x", false],
  ["corvella://blockexplorer/1", false],
  ["corvella://docsmith", true],
  ["https://site.example/post?s=/docs", true],
  // Addresses that only carry an own one
  [`https://site.example.net/${ID}`, false],
  [`https://site.example@other.example/${ID}`, false],
  [`https://other.example/?to=corvella://${ID}`, false],
  [`https://other.example\\@site.example/${ID}`, false],
  [ID, false],
  [undefined, false],
])("%s is an own link: %s", (link, own) => {
  expect(web.thislink(link)).toBe(own);
  expect(web.inApp(link ?? "")).toBe(own ? link?.slice(link.search(/post|docsmith/)) : undefined);
});

test.each([
  // link, stored, read by people, clicked in a web build on another host
  [`corvella://${ID}`, `corvella://${ID}`, `https://site.example/${ID}`, `http://localhost:5173/tessarine/${ID}`],
  [`https://Site.example/${ID}`, `corvella://${ID}`, `https://Site.example/${ID}`, `https://Site.example/${ID}`],
  [
    `https://site.example/tessarine/${ID}`,
    `corvella://${ID}`,
    `https://site.example/tessarine/${ID}`,
    `http://localhost:5173/tessarine/${ID}`,
  ],
  ["https://site.example/", "https://site.example/", "https://site.example/", "https://site.example/"],
  ["https://Other.example/A", "https://Other.example/A", "https://Other.example/A", "https://Other.example/A"],
])("%s is rewritten with its case kept", (link, stored, shown, clicked) => {
  expect(web.formatInternalLinkReverse(link)).toBe(stored);
  expect(web.formatInternalLink(link)).toBe(shown);
  expect(web.formatInternalLinkHref(link)).toBe(clicked);
  expect(phone.formatInternalLinkReverse(link)).toBe(stored);
  expect(phone.formatInternalLinkHref(link)).toBe(link);
});

test("a deployment without a site of its own", () => {
  const local = new OwnLinks({ ...site, host: "" });
  expect([local.thislink("https:///x"), local.thislink("https://www./x")]).toEqual([false, false]);
  expect(local.formatInternalLink(`corvella://${ID}`)).toBe(`corvella://${ID}`);
  expect([web, phone].map((links) => links.getcommonlinkProtocol())).toEqual(["http:", "https:"]);
});
