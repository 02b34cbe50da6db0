import { expect, test } from "vitest";
import type { Translate } from "../../localization/texts";
import { linkToShare } from "./link";
import { SERVICES, wordsFor } from "./services";

test.each([
  ["https://a.example/index?v=7&mpost=true&video=1", "Ann", "https://a.example/index?v=7&video=1&ref=Ann"],
  ["https://a.example/author?address=PkR&ref=Bob", "Ann", "https://a.example/author?address=PkR&ref=Ann"],
  ["https://a.example/post?s=7&ref=Bob", false, "https://a.example/post?s=7"],
  ["https://a.example/post?s=7&ref=Bob&msocialshare2=true", undefined, "https://a.example/post?s=7&ref=Bob"],
  ["https://b.example/a?q=1%262%3D#place", "Ann", "https://b.example/a?q=1%262%3D&ref=Ann#place"],
  ["https://a.example/ann", "Ann", "https://a.example/ann?ref=Ann"],
] as const)("%s, sent by %s", (link, ref, sent) => {
  expect(linkToShare(link, ref)).toBe(sent);
});

const sender = { e: ((key: string) => key) as unknown as Translate, name: "Ann" };
const sharing = { title: "Salt & smoke", text: { body: "Salt & smoke\nfor a week", preview: "Salt & smoke" } };
const link = "https://a.example/post?s=7&ref=Ann";

test("a letter has one subject and one body, whatever stands in them", () => {
  const text = wordsFor("email", sharing, link, sender);
  const address = SERVICES[0]?.page?.({ title: sharing.title, text, image: "", link }) ?? "";
  expect(Object.fromEntries(new URL(address).searchParams)).toEqual({
    subject: "Salt & smoke",
    body: `e13172\r\n\r\n\r\nSalt & smoke\nfor a week\r\n\r\ngoOnAt\r\n${link}\r\n\r\nbestwishes\r\nAnn`,
  });
});

test("every page of another service gets the link, and what has no words says nothing", () => {
  const sent = { title: "Salt", text: wordsFor("vk", undefined, link, sender), image: "", link };
  expect(sent.text).toBe("");
  const pages = SERVICES.filter(({ group, page }) => group !== "email" && page);
  for (const { page } of pages) expect([...new URL(page?.(sent) ?? "").searchParams.values()]).toContain(link);
});
