import { afterEach, expect, test, vi } from "vitest";
import type { RecordOf } from "./payload";
import { pSettings } from "./shown-account";
import { pMiniapp } from "./shown-app";
import { shownFrom } from "./shown-kinds";
import { pCollection } from "./shown-collection";
import { pComment } from "./shown-comment";
import { pShare } from "./shown-post";
import { pUserInfo } from "./shown-profile";

afterEach(() => {
  vi.useRealTimers();
});

const id = "ab".repeat(32);
const card = { name: () => "Ann", e: (key: string, author: string) => `${key} ${author}`, sharesNatively: false };

test.each<[RecordOf, Partial<pShare>]>([
  [
    { t: "news", i: "https://evil.example/a.jpg", c: "" },
    { tags: ["news"], images: [], language: "en" },
  ],
  [
    { c: "short", caption: "long", message: "Text" },
    { caption: "short", message: "Text" },
  ],
  [{ lastComment: { id: "x" } }, { lastComment: "x" }],
  [
    { lastComment: "x", txidEdit: id },
    { lastComment: "x", edit: true, txidEdit: id },
  ],
  [
    { settings: 7, tags: { length: 3 }, p: null },
    { settings: {}, tags: [], poll: {} },
  ],
])("a post reads %j", (record, fields) => {
  expect(pShare.from(record)).toMatchObject(fields);
});

test.each([
  [{ f: "3" }, "paid"],
  [{ f: 7 }, "any"],
  [{ f: 0 }, null],
  [{ f: "constructor" }, "any"],
  [{}, null],
])("with the settings %j a post is for %s", (settings, readers) => {
  expect(pShare.from({ settings }).visibility()).toBe(readers);
});

test("a short message stands as the caption; an article's words come out of its blocks", () => {
  const long = "x".repeat(100);
  const texts = (record: RecordOf) => {
    const { caption, message, text } = pShare.from(record).renders;
    return [caption(), message(), text()];
  };
  expect(texts({ m: " Hello <b>you</b>\n" })).toEqual(["Hello <b>you</b>", "", "Hello you"]);
  expect(texts({ m: long })).toEqual(["", long, long]);
  expect(texts({ m: "2 < 3 and 5 > 4", c: "Sums" })).toEqual(["Sums", "2 < 3 and 5 > 4", "Sums"]);
  const blocks = [
    { data: { text: "%D0%94%D0%B0%3Cbr%3E100%25" } },
    { data: { items: ["1 &amp;lt; 2&nbsp;", { content: "two", items: [] }] } },
    null,
  ];
  const article = { blocks, version: "2" };
  expect(texts({ m: article })[0]).toBe("Да 100%\n1 &lt; 2\ntwo");
  expect(texts({ m: JSON.stringify(article) })[0]).toBe("Да 100%\n1 &lt; 2\ntwo");
});

test("only a post on its way is delayed, and only until its time", () => {
  vi.useFakeTimers({ now: 1_000_000 });
  const post = pShare.from({ settings: { t: 1001 } });
  expect(post.delayed()).toBeNull();
  post.relay = true;
  expect(post.delayed()).toEqual(new Date(1_001_000));
  vi.setSystemTime(1_001_000);
  expect(post.delayed()).toBeNull();
});

test("a post that is edited and given back unchanged is the same; changing the payload leaves the post alone", async () => {
  const post = pShare.from({
    txid: id,
    m: "Text",
    c: "C",
    u: "https://a.example",
    t: ["a"],
    s: { image: "r", f: "1" },
  });
  const payload = await post.alias();
  expect([payload.aliasid, payload.settings.image, payload.shash()]).toEqual([id, "r", (await post.alias()).shash()]);
  payload.settings.f = "0";
  expect(post.visibility()).toBe("sub");
  post.myVal = 4;
  expect([await post.upvote(5), (await post.clone().upvote(5))?.export()]).toEqual([null, { share: id, value: 5 }]);
});

test("a post's card quotes the beginning of its words", () => {
  const { title, text, html, image } = pShare
    .from({
      m: "word ".repeat(40),
      u: "https://youtu.be/abc",
    })
    .social(card);
  expect([title, text.preview.length, html.preview.length]).toEqual(["postBy Ann", 133, 163]);
  expect(image).toContain("/abc/");
});

test.each<[RecordOf, Partial<pComment>]>([
  [{ address: "me", addressCommentAnswer: "me", addressCommentParent: "other" }, { commentTo: "other" }],
  [{ address: "me", addressCommentAnswer: "me", addressContent: "author" }, { commentTo: "author" }],
  [{ donate: [{ amount: 0.5 }, { amount: 1 }], amount: 3 }, { amount: 150_000_000 }],
  [
    { blck_cnt_cmt: "1", blck_cmt_cnt: 2 },
    { blck_cnt_cmt: 1, blck_cmt_cnt: 0 },
  ],
  [
    { txid: "t", time: 5 },
    { id: "t", time: new Date(5000) },
  ],
])("a comment reads %j", (record, fields) => {
  expect(pComment.from(record)).toMatchObject(fields);
});

test("a comment's preview is markup with line breaks and nothing of a stranger's", async () => {
  const comment = pComment.from({ id, postid: "p", msgparsed: { message: "<img src=x onerror=alert(1)>a & b\nc" } });
  expect(comment.renders.text()).toBe("a & b\nc");
  expect(String(comment.renders.previewEmojidis())).toBe("a &amp; b<br/>c");
  expect((await comment.delete()).export()).toEqual({ postid: "p", answerid: "", parentid: "", delete: true, id });
  // The record store shows the thumb, as long as it isn't refused
  expect([(await comment.upvote(-1)).export(), comment.myScore]).toEqual([{ commentid: id, value: "-1" }, 0]);
});

test.each([
  [JSON.stringify([JSON.stringify([{ address: "1" }, { address: "2" }])]), 2],
  [[{ address: "1" }], 1],
  ["no json", 0],
  ['["no json", {"address": "1"}]', 0],
  ["", 0],
])("a profile's other addresses in %j are %i", (b, count) => {
  expect(pUserInfo.from({ b }).addresses).toHaveLength(count);
});

test("a profile loads each list once, for its copies, too; a failed one can be tried again", async () => {
  const profile = pUserInfo.from({ address: "me", k: "a,,b,", trial: false, subscribers_count: 0 });
  expect([profile.keys, profile.trial]).toEqual([["a", "b"], false]);
  const loader = vi
    .fn()
    .mockRejectedValueOnce(new Error("network"))
    .mockResolvedValue([{ adddress: "you", private: "1" }]);
  expect(await profile.loadRelation("subscribes", loader)).toBeNull();
  const copy = profile.clone();
  const told = vi.fn();
  profile.relclbks.set("test", told);
  await Promise.all([copy.loadRelation("subscribes", loader), copy.loadRelation("subscribes", loader)]);
  expect([loader.mock.calls.length, told.mock.calls.length]).toEqual([2, 1]);
  expect(profile.relation("you")).toEqual({ adddress: "you", private: "1" });
  expect(await profile.loadRelation("subscribes", loader)).toBeUndefined();

  profile.removeRelation("x", "subscribers");
  profile.addRelation("x", "blocking");
  profile.addRelation("x", "blocking");
  expect([profile.subscribers_count, profile.blocking]).toEqual([0, ["x"]]);
});

test("what notices keep is made again by its type; other types are none", () => {
  const post = pShare.from({ txid: id, c: "Caption" });
  expect(shownFrom(post.type, post.export())).toEqual(pShare.from(post.export()));
  expect(shownFrom("constructor", {})).toBeUndefined();
});

test("collections, mini-apps and settings keep only what fits", () => {
  const collection = pCollection.from({
    c: `<b>${"c".repeat(150)}`,
    l: "much too long",
    contentIds: [id, "no id"],
    s: { m: "d".repeat(200) },
  });
  expect(collection).toMatchObject({ caption: "c".repeat(100), language: "en", contentIds: [id] });
  expect(collection.social(card).text.preview).toBe(`${"c".repeat(100)} — ${"d".repeat(130)}...`);
  expect(pMiniapp.from({ s1: "author", s2: id, p: { s1: '{"n":"App"}', s2: "app.example" } })).toMatchObject({
    address: "author",
    hash: id,
    name: "App",
    id: "app.example",
    scope: "",
    tags: [],
  });
  expect(pSettings.from({ d: '{"monetization":"true","pin":"p"}' })).toMatchObject({ monetization: "", pin: "p" });
});
