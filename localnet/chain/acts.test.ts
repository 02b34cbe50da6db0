import { createHash } from "node:crypto";
import { expect, test } from "vitest";
import { checkRecord } from "./acts";

const COIN = 100_000_000;
const AUTHOR = "PCVtHZ4j8vHF5UCmcEL3CGTCTBKs4rjbbM";
const id = "ab".repeat(32);
const edited = "cd".repeat(32);

const digest = (text: string) => {
  const once = createHash("sha256").update(text).digest();
  return createHash("sha256").update(once).digest();
};
/** The first output of an act: its kind, the digest of this text, and a score if it gives one. */
const announce = (tag: string, text: string, score = "") => {
  const pushes = [Buffer.from(tag), digest(text), Buffer.from(score)].filter(({ length }) => length > 0);
  return {
    value: 0,
    script: Buffer.concat([Uint8Array.of(0x6a), ...pushes.flatMap((push) => [Uint8Array.of(push.length), push])]),
  };
};

const relation = [{ address: AUTHOR }, AUTHOR] as const;
const message = '{"message":"hi","url":"","images":[],"info":""}';
const comment = [
  { postid: id, msg: message, parentid: "p", answerid: "a", id: edited, donate: [] },
  `${id}${message}pa`,
] as const;
const text = { u: "u", c: "c", m: "m", t: ["a", "b"], i: ["x", "y"], l: "en", s: { f: "0" }, p: {} };

test.each<[tag: string, record: unknown, text: string, score?: string]>([
  ["subscribe", ...relation],
  ["subscribePrivate", ...relation],
  ["unsubscribe", { type: "unsubscribe", address: AUTHOR }, AUTHOR],
  ["blocking", ...relation],
  ["unblocking", ...relation],
  ["upvoteShare", { share: id, value: 5 }, `${id}5`, `${AUTHOR} 5`],
  ["upvoteShare", { share: id, value: "4" }, `${id}4`, " 4"],
  ["cScore", { commentid: id, value: "-1" }, `${id}-1`, `${AUTHOR} -1`],
  ["complainShare", { share: id, reason: 3 }, `${id}_3`],
  ["modFlag", { s2: id, s3: AUTHOR, i1: 6 }, `${id}${AUTHOR}6`],
  ["modVote", { s2: id, i1: 0 }, `${id}0`],
  ["contentBoost", { content: id }, id],
  ["comment", ...comment],
  ["commentEdit", ...comment],
  ["commentDelete", { postid: id, parentid: "p", answerid: "a", id: edited, delete: true }, `${id}pa`],
  ["share", { ...text, txidEdit: "", txidRepost: "" }, "ucma,bx,y"],
  ["video", { ...text, txidEdit: edited }, `ucma,bx,y${edited}`],
  ["audio", { ...text, txidEdit: edited, txidRepost: id }, `ucma,bx,y${edited}${id}`],
  ["article", { ...text, m: { blocks: [], version: 2 } }, 'uc{"blocks":[],"version":2}a,bx,y'],
  ["collection", { txidEdit: edited, contentIds: [id, "e"], l: "en", c: "c", i: "i", s: "s" }, `${edited}${id},eencis`],
  ["userInfo", { n: "n", s: "s", l: "l", a: "a", i: "i", b: "[]", r: "r", k: "k,k" }, "nslai[]rk,k"],
  ["accDel", {}, ""],
  ["contentDelete", { txidEdit: edited }, edited],
  ["accSet", { d: '{"pin":""}' }, '{"pin":""}'],
  ["miniapp", { s1: AUTHOR, s2: id, p: { s1: "{}", s2: "app" } }, `${AUTHOR}${id}{}app`],
  ["vdxaccount", { s1: AUTHOR, p: { s4: "{}" } }, `${AUTHOR}{}`],
  [
    "vdxoffer",
    { s1: AUTHOR, p: { s1: "1", s2: "2", s3: "3", s4: "4", s5: "5", s6: "6", s7: "7", i1: 0.5 } },
    `${AUTHOR}12345670.5`,
  ],
])("the record of %s %o is hashed as %s", (tag, record, hashed, score) => {
  expect(checkRecord(announce(tag, hashed, score), record, tag, 1)).toBe(tag);
  const forged = announce(tag, `${hashed} `, score);
  expect(() => checkRecord(forged, record, tag, 1)).toThrow(expect.objectContaining({ code: 41 }));
});

const follow = { address: AUTHOR };
const followed = announce("subscribe", AUTHOR);
const vote = { share: id, value: 5 };
const app = { s1: AUTHOR, p: { s1: "{}", s2: "app" } };
test.each<[string, ReturnType<typeof announce>, unknown, string | undefined, code?: number, burnt?: number]>([
  ["without its record", followed, undefined, undefined],
  ["with a record that is none", followed, null, "subscribe"],
  ["under another name", followed, follow, "unsubscribe"],
  ["with coins in its data", { ...followed, value: 1 }, follow, "subscribe"],
  ["of a kind that nobody knows", announce("toString", AUTHOR), follow, "toString"],
  ["with a digest cut short", { value: 0, script: followed.script.subarray(0, -1) }, follow, "subscribe"],
  ["without its score", announce("upvoteShare", `${id}5`), vote, "upvoteShare", 41],
  ["with another score", announce("upvoteShare", `${id}5`, `${AUTHOR} 15`), vote, "upvoteShare", 41],
  ["with a score of nobody's work", announce("upvoteShare", `${id}5`, `${id} 5`), vote, "upvoteShare", 41],
  [
    "that registers a mini-app for less than 50 coins",
    announce("miniapp", `${AUTHOR}{}app`),
    app,
    "miniapp",
    21,
    50 * COIN - 1,
  ],
])("an act %s is refused", (_, output, record, kind, code = 21, burnt = 1) => {
  expect(() => checkRecord(output, record, kind, burnt)).toThrow(expect.objectContaining({ code }));
});

test("a new mini-app costs 50 coins; a payment may carry any message", () => {
  expect(checkRecord(announce("miniapp", `${AUTHOR}{}app`), app, "miniapp", 50 * COIN)).toBe("miniapp");
  expect(checkRecord(announce("a:donate", "a:donate"), undefined, undefined, 1)).toBe("");
});
