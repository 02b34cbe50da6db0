/** Files acts by hand and asks as a client would. */
import { beforeEach, describe, expect, test } from "vitest";
import type { FeedParameters, NodeMethods } from "../../src/net/wire/node";
import type { FeedRecord } from "../../src/net/wire/records";
import type { Act } from "../contract";
import type { Answers } from "./answers";
import { NetworkRecords } from "./records";

const START = 1_700_000_000;
let now = START;
let height = 100;
let records = new NetworkRecords(() => now, { height: () => height, balance: () => 0 });
let acts = 0;

beforeEach(() => {
  now = START;
  height = 100;
  acts = 0;
  records = new NetworkRecords(() => now, { height: () => height, balance: () => 0 });
  for (const author of ["ann", "ben", "dan"]) register(author);
});

function act(author: string, tag: string, record: unknown, more: Partial<Act> = {}): Act {
  acts += 1;
  return { txid: `${tag}${acts}`, tag, record, author, time: now, burnt: 0, payments: new Map(), ...more };
}

function register(author: string): void {
  records.file(act(author, "userInfo", { n: "" }, { time: now - 90_000 }), height);
}

/** Files an act that waits for its block, and answers its id. */
function does(author: string, tag: string, record: unknown, more: Partial<Act> = {}): string {
  const waiting = act(author, tag, record, more);
  records.check(waiting);
  records.file(waiting);
  return waiting.txid;
}

function post(author: string, fields: Readonly<Record<string, unknown>> = {}, tag = "share"): string {
  return does(author, tag, {
    c: "",
    m: "words",
    u: "",
    t: ["bread"],
    i: [],
    s: {},
    l: "en",
    p: {},
    txidEdit: "",
    txidRepost: "",
    ...fields,
  });
}

function ask<Method extends keyof Answers>(
  method: Method,
  ...parameters: NodeMethods[Method]["parameters"]
): NodeMethods[Method]["answer"] {
  return records.answer(method, parameters)?.data as NodeMethods[Method]["answer"];
}

const ALL: FeedParameters = [0, "", 100, "", [], [], [], [], []];
const ids = ({ contents }: FeedRecord): readonly string[] => contents.map(({ txid }) => txid);
const feed = (...changes: readonly [place: number, value: unknown][]): FeedRecord => {
  const parameters: unknown[] = [...ALL];
  for (const [place, value] of changes) parameters[place] = value;
  return ask("gethierarchicalstrip", ...(parameters as unknown as FeedParameters));
};

describe("paging", () => {
  test("has no gaps and no repeats while posts arrive and blocks come", () => {
    records.hasLimits = false;
    const old = Array.from({ length: 25 }, () => post("ann")).toReversed();
    const first = feed([2, 10]);
    const seen = [...ids(first)];
    while (seen.length < 25) {
      const late = act("ben", "share", { m: "later", l: "en" });
      records.file(late);
      height += 1;
      records.file(late, height);
      const page = ids(feed([0, first.height], [1, seen.at(-1)], [2, 10]));
      expect(page).not.toHaveLength(0);
      seen.push(...page);
    }
    expect(seen).toEqual(old);
    expect(ids(feed([1, seen.at(-1)]))).toEqual([]);
  });

  test("goes towards newer posts with a negative count, nearest first", () => {
    const [one, two, three, four] = [post("ann"), post("ann"), post("ann"), post("ann")];
    expect(ids(feed([1, one], [2, -2]))).toEqual([two, three]);
    expect(ids(feed([1, three], [2, -2]))).toEqual([four]);
  });

  test("hides posts above a height", () => {
    const first = act("ann", "share", { m: "one", l: "en" });
    const second = act("ann", "share", { m: "two", l: "en" });
    records.file(first, 100);
    height = 101;
    records.file(second, 101);
    expect(ids(feed([0, 100]))).toEqual([first.txid]);
    expect(ids(feed([0, 101]))).toEqual([second.txid, first.txid]);
  });

  test("continues after a post that was deleted meanwhile", () => {
    const [one, two, three] = [post("ann"), post("ann"), post("ann")];
    does("ann", "contentDelete", { txidEdit: two });
    expect(ids(feed([1, two]))).toEqual([one]);
    expect(ids(feed())).toEqual([three, one]);
  });
});

test("filters by language, any tag, type and excluded tags, together", () => {
  const english = post("ann", { t: ["bread", "slow"] });
  const russian = post("ann", { l: "ru", t: ["хлеб"] });
  const video = post("ben", { t: ["slow"], c: "Film" }, "video");
  expect(ids(feed([3, "ru"]))).toEqual([russian]);
  expect(ids(feed([4, ["slow", encodeURIComponent("хлеб")]]))).toEqual([video, russian, english]);
  expect(ids(feed([5, ["video"]]))).toEqual([video]);
  expect(ids(feed([8, ["bread"]]))).toEqual([video, russian]);
  expect(ids(feed([3, "en"], [4, ["slow"]], [5, ["share"]], [8, [encodeURIComponent("хлеб")]]))).toEqual([english]);
});

test("gives texts back as they were typed, percent-encoded once", () => {
  const typed = { c: "100% %41 <b>", m: "a\nб \ud800", u: "https://bread.example/?a=1&b=%20" };
  post("ann", typed);
  const [record] = feed().contents;
  expect(decodeURIComponent(record?.c ?? "")).toBe(typed.c);
  expect(decodeURIComponent(record?.m ?? "")).toBe("a\nб \uFFFD");
  expect(decodeURIComponent(record?.u ?? "")).toBe(typed.u);
});

describe("the next answer shows", () => {
  const only = (): FeedRecord["contents"][number] | undefined => feed().contents[0];

  test("a post, and its edit in its place", () => {
    const id = post("ann");
    post("ben");
    post("ann", { m: "better", txidEdit: id });
    expect(feed().contents.at(-1)).toMatchObject({ txid: id, m: "better", edit: true });
    expect(feed().contents).toHaveLength(2);
  });

  test("a repost, counted on what it repeats", () => {
    const id = post("ann");
    post("ben", { txidRepost: id });
    expect(feed().contents).toMatchObject([{ r: id }, { txid: id, reposted: 1 }]);
  });

  test("a comment, its answer, its edit and its deletion", () => {
    const postid = post("ann");
    const first = does(
      "ben",
      "comment",
      { postid, parentid: "", answerid: "", msg: "1" },
      { payments: new Map([["ann", 5]]) },
    );
    const second = does("ann", "comment", { postid, parentid: first, answerid: first, msg: "2" });
    expect(only()).toMatchObject({ comments: 2, lastComment: { id: first, children: "1", amount: "5" } });
    expect(ask("getcomments", postid, first, "")).toMatchObject([{ id: second, addressCommentAnswer: "ben" }]);
    does("ben", "commentEdit", { id: first, postid, msg: "3" });
    expect(ask("getcomments", postid, "", "")).toMatchObject([{ id: first, msg: "3" }]);
    expect(ask("getlastcomments", "20", "", "en")).toHaveLength(2);
    does("ben", "commentDelete", { id: first, postid });
    expect(ask("getcomments", postid, "", "")).toMatchObject([{ id: first, msg: "", deleted: true }]);
    expect(only()).toMatchObject({ comments: 1 });
  });

  test("stars and thumbs, also to who gave them", () => {
    const postid = post("ann");
    const comment = does("ann", "comment", { postid, parentid: "", answerid: "", msg: "" });
    does("ben", "upvoteShare", { share: postid, value: 4 });
    does("ben", "cScore", { commentid: comment, value: "-1" });
    expect(only()).toMatchObject({ scoreSum: "4", scoreCnt: "1", lastComment: { scoreDown: "1" } });
    expect(ask("getpostscores", postid)).toEqual([{ address: "ben", posttxid: postid, value: "4" }]);
    expect(ask("getpagescores", [postid, comment], "ben")).toHaveLength(2);
    expect(ask("getrawtransactionwithmessagebyid", [postid], "ben")).toMatchObject([{ myVal: "4" }]);
  });

  test("a profile at once, and its registration with the block", () => {
    const profile = act("eve", "userInfo", { n: "Анна & Ко", l: "ru", a: "", s: "", i: "", b: "[]", r: "", k: "" });
    records.file(profile);
    expect(ask("getuserprofile", ["eve", "joe"])).toMatchObject([
      { address: "eve", name: encodeURIComponent("Анна & Ко") },
    ]);
    expect(ask("getuseraddress", "анна & ко")).toMatchObject([{ address: "eve" }]);
    expect(ask("getaddressregistration", ["eve"])).toEqual([{ address: "eve", date: 0 }]);
    records.file(profile, 101);
    expect(ask("getaddressregistration", ["eve"])).toEqual([{ address: "eve", date: START }]);
    expect(ask("getuserstate", ["eve"])).toMatchObject([{ post_unspent: 15, trial: true }]);
    expect(ask("searchusers", "анна", "users", 0, 0, 10)).toHaveLength(1);
  });

  test("follows and blocks, and their ends", () => {
    const followed = post("ben");
    post("dan");
    does("ann", "subscribePrivate", { address: "ben" });
    does("ann", "comment", { postid: followed, parentid: "", answerid: "", msg: "" });
    does("ben", "blocking", { address: "ann" });
    const following = (): FeedRecord => ask("getsubscribesfeed", ...ALL, "", "ann");
    expect(ids(following())).toEqual([followed]);
    expect(ask("getuserprofile", ["ann"])).toMatchObject([{ subscribes: [{ adddress: "ben", private: "true" }] }]);
    expect(ask("getuserblockings", "ben")).toEqual(["ann"]);
    expect(ask("getcomments", followed, "", "")).toMatchObject([{ blck_cnt_cmt: "1" }]);
    does("ann", "unsubscribe", { type: "unsubscribe", address: "ben" });
    does("ben", "unblocking", { address: "ann" });
    expect(ids(following())).toEqual([]);
    expect(ask("getuserblockings", "ben")).toEqual([]);
  });

  test("complaints, settings, collections, boosts and mini-apps", () => {
    const id = post("ann");
    records.file(act("ben", "modFlag", { s2: id, s3: "ann", i1: 3 }));
    records.file(act("ben", "complainShare", { share: id, reason: "3" }));
    expect(ask("getuserprofile", ["ann"])).toMatchObject([{ flags: { 3: 2 } }]);

    does("ann", "accSet", { d: '{"pin":"x"}' });
    expect(ask("getaccountsetting", "ann")).toBe('{"pin":"x"}');

    const collection = does("ann", "collection", { c: "Loaves", contentIds: [id], l: "en", i: "", s: "" });
    expect(ask("getprofilecollections", 0, "", 100, "", [], [], [], [], [], "", "ann").contents).toMatchObject([
      { txid: collection, c: "Loaves", contentIds: [id] },
    ]);

    does("ann", "contentBoost", { content: id }, { burnt: 7 });
    expect(ask("getboostfeed", 0, "", 1440, "en", [], [], [], [], []).boosts).toEqual([
      { txid: id, boost: 7, flags: { 3: 2 } },
    ]);

    const app = does("ann", "miniapp", { s1: "ann", p: { s1: '{"n":"Duck","t":["code"]}', s2: "duck" } });
    does("ann", "miniapp", { s1: "ann", s2: app, p: { s1: '{"n":"Goose","t":["code"]}', s2: "duck" } });
    expect(ask("getapps", { search: "goo", tags: ["code"] })).toMatchObject([{ s2: app, p: { s2: "duck" } }]);
  });

  test("a post for later only with its block", () => {
    const later = act("ann", "share", { m: "soon", l: "en", s: { t: START + 3600 } }, { time: START + 3600 });
    records.file(later);
    expect(ids(feed())).toEqual([]);
    records.file(later, 160);
    expect(ids(feed())).toEqual([later.txid]);
  });

  test("nothing of an act that the chain forgot, which can be done again", () => {
    const share = post("ann");
    const lost = does("ben", "upvoteShare", { share, value: 4 });
    records.forget(lost);
    expect(only()).toMatchObject({ txid: share, scoreCnt: "0" });
    does("ben", "upvoteShare", { share, value: 5 });
    expect(only()).toMatchObject({ scoreSum: "5", scoreCnt: "1" });
  });

  test("nothing more of somebody who left", () => {
    does("ann", "userInfo", { n: "Ann" });
    const id = post("ann");
    does("ann", "accDel", {});
    expect(ids(feed())).toEqual([]);
    expect(ask("getrawtransactionwithmessagebyid", [id])).toMatchObject([{ deleted: true, m: "" }]);
    expect(ask("getuserprofile", ["ann"])).toMatchObject([{ deleted: true, name: "" }]);
    expect(ask("getuseraddress", "Ann")).toEqual([]);
  });
});

type Step = readonly [author: string, tag: string, record?: Readonly<Record<string, unknown>>] | "a block" | "an hour";
const times = (count: number, step: Step): readonly Step[] => Array<Step>(count).fill(step);
const onPost = { postid: "post", msg: "{}" };
const edit: Step = ["ann", "share", { txidEdit: "post" }];
const rename: Step = ["ann", "userInfo", { n: "Ann" }];
const settings: Step = ["ann", "accSet", { d: "{}" }];
/** Ann has said and sold some things, two of which she took back; the others judge what people complain about. */
const past: readonly (readonly [txid: string, tag: string, record?: Readonly<Record<string, unknown>>])[] = [
  ["post", "share"],
  ["other", "share"],
  ["gone", "share"],
  ["", "contentDelete", { txidEdit: "gone" }],
  ["comment", "comment", onPost],
  ["other comment", "comment", onPost],
  ["unsaid", "comment", onPost],
  ["", "commentDelete", { id: "unsaid" }],
  ["app", "miniapp"],
  ["offer", "vdxoffer"],
  ["", "modFlag", { s2: "other" }],
  ["", "modFlag", { s2: "other" }],
  ["case", "modFlag", { s2: "other" }],
];

test.each<[code: number, ...steps: Step[]]>([
  [1, ["stranger", "share"]],
  [1, ["ann", "accDel"], ["ann", "share"]],
  [313, ["pest", "subscribe", { address: "pest" }]],

  [18, rename, ["dan", "userInfo", { n: "ANN" }]],
  // A deleted account's name is free, and stays with who took it when the account comes back
  [
    18,
    rename,
    ["ann", "accDel"],
    ["dan", "userInfo", { n: "Ann" }],
    "an hour",
    ["ann", "userInfo", { n: "Anna" }],
    ["ben", "userInfo", { n: "Ann" }],
  ],
  [19, ["ann", "userInfo", { n: "x".repeat(20) }], ["dan", "userInfo", { n: "x".repeat(21) }]],
  [20, ["ann", "userInfo", { n: "Ann", r: "ann" }]],
  [6, rename, "an hour", rename, rename],

  [9, ["ann", "subscribe", { address: "ann" }]],
  // Notices may be switched on and off
  [
    8,
    ["ann", "subscribe", { address: "dan" }],
    ["ann", "subscribePrivate", { address: "dan" }],
    ...times(2, ["ann", "subscribe", { address: "dan" }]),
  ],
  [7, ["ann", "unsubscribe", { address: "dan" }]],
  [24, ["ann", "blocking", { address: "ann" }]],
  [23, ...times(2, ["ann", "blocking", { address: "dan" }])],
  [22, ["ann", "unblocking", { address: "dan" }]],

  [27, ["dan", "share", { txidEdit: "post" }]],
  [27, ["ann", "share", { txidEdit: "comment" }]],
  [27, ["dan", "contentDelete", { txidEdit: "post" }]],
  [27, ["ann", "miniapp", { s2: "app" }], ["dan", "miniapp", { s2: "app" }]],
  [27, ["ann", "vdxoffer", { s2: "offer" }], ["dan", "vdxoffer", { s2: "offer" }]],
  [61, edit, "a block", edit, edit],
  [11, ["ann", "share", { txidEdit: "gone" }]],
  [47, ["ann", "contentDelete", { txidEdit: "gone" }]],
  [47, ...times(2, ["ann", "contentDelete", { txidEdit: "app" }])],
  [11, ["ann", "contentBoost", { content: "gone" }]],

  [32, ["ann", "blocking", { address: "dan" }], ["dan", "comment", onPost]],
  [35, ["dan", "comment", { postid: "offer", msg: "{}" }], ["dan", "comment", { postid: "gone", msg: "{}" }]],
  [34, ["dan", "comment", { ...onPost, parentid: "unsaid", answerid: "unsaid" }]],
  [42, ["ann", "commentEdit", { id: "unsaid", msg: "{}" }]],

  [11, ["dan", "upvoteShare", { share: "post", value: 6 }]],
  [11, ["dan", "upvoteShare", { share: "comment", value: 5 }]],
  [5, ["ann", "upvoteShare", { share: "post", value: 5 }]],
  [4, ...times(2, ["dan", "upvoteShare", { share: "app", value: "4" }])],
  [60, ["ben", "upvoteShare", { share: "post", value: 3 }], ["dan", "upvoteShare", { share: "post", value: 3 }]],
  [11, ["dan", "cScore", { commentid: "comment", value: "7" }]],
  [38, ["ann", "cScore", { commentid: "comment", value: "1" }]],
  [39, ["dan", "cScore", { commentid: "unsaid", value: "1" }]],
  [40, ...times(2, ["dan", "cScore", { commentid: "comment", value: "-1" }])],

  [64, ["ann", "modFlag", { s2: "post" }]],
  [62, ...times(2, ["ben", "modFlag", { s2: "post" }])],
  [66, ["dan", "modFlag", { s2: "post" }]],
  [11, ["dan", "modVote", { s2: "case", i1: 1 }]],
  [11, ...times(2, ["ben", "modVote", { s2: "case", i1: 1 }])],
  // Three of one mind delete the post
  [
    11,
    ...["ben", "eve", "joe"].map((juror): Step => [juror, "modVote", { s2: "case", i1: 1 }]),
    ["dan", "upvoteShare", { share: "other", value: 5 }],
  ],

  [49, ...times(11, settings)],
  [2, ...times(2, ["tired", "share"])],
  [3, ...["post", "other"].map((share): Step => ["tired", "upvoteShare", { share, value: 5 }])],
  [29, ...times(2, ["tired", "comment", onPost])],
  [31, ...["comment", "other comment"].map((commentid): Step => ["tired", "cScore", { commentid, value: "1" }])],
  // An edit uses up no post
  [
    26,
    ...times(15, ["ann", "share"]),
    ...times(6, edit)
      .flatMap((step): Step[] => [step, "a block"])
      .slice(0, -1),
  ],
])("refuses with %i the last of %j", (code, ...steps) => {
  for (const author of ["ben", "eve", "joe", "pest", "tired"]) register(author);
  const praise = (author: string, value: number) => {
    records.file(act(author, "share", {}, { txid: `by ${author}` }));
    records.file(act("fan", "upvoteShare", { share: `by ${author}`, value }));
  };
  for (const judge of ["ben", "eve", "joe"]) praise(judge, 2000);
  praise("pest", -60);
  records.file(act("tired", "tired", {}));
  for (const [txid, tag, record = {}] of past)
    records.file(act("ann", tag, record, { time: now - 90_000, ...(txid && { txid }) }));
  const take = (step: Step): void => {
    if (step === "a block") height += 1;
    else if (step === "an hour") now += 3601;
    else does(step[0], step[1], step[2] ?? {});
  };
  for (const step of steps.slice(0, -1)) take(step);
  expect(() => steps.slice(-1).forEach(take)).toThrow(expect.objectContaining({ code }));
});

test("refuses too long a text; an article may be twice as long", () => {
  const m = "x".repeat(60_000);
  const id = post("ann", { m }, "article");
  expect(() => post("ann", { m })).toThrow(expect.objectContaining({ code: 17 }));
  const msg = JSON.stringify({ message: "x".repeat(1001) });
  expect(() => does("ben", "comment", { postid: id, msg })).toThrow(expect.objectContaining({ code: 33 }));
});

test("ranks by stars and by comments within a number of blocks", () => {
  const [plain, starred, discussed] = ["1", "2", "3"].map((m) => {
    const one = act("ann", "share", { m, l: "en", t: ["bread"] });
    records.file(one, height);
    return one.txid;
  });
  does("ben", "upvoteShare", { share: starred, value: 5 });
  does("ben", "comment", { postid: discussed, parentid: "", answerid: "", msg: "" });
  expect(ids(ask("gettopfeed", ...ALL, "", 10))).toEqual([starred, discussed, plain]);
  expect(ids(ask("getmostcommentedfeed", ...ALL, "", 10))).toEqual([discussed, starred, plain]);
  expect(ids(ask("gethotposts", "1", "10", "0", "en"))).toEqual([starred]);
  expect(ids(ask("getprofilefeed", ...ALL, "", "ann", "", "score", "asc"))).toEqual([plain, discussed, starred]);
  height += 20;
  expect(ids(ask("gettopfeed", ...ALL, "", 10))).toEqual([]);
  expect(ask("gettags", "", "100", "0", "en")).toEqual([{ tag: "bread", count: 3 }]);
});

test("finds posts by words in any order, by tags and by links, and tells what people made of them", () => {
  const u = "peertube://films.example/1";
  const film = post("ann", { m: "slow bread", t: "baking", u }, "video");
  const found = (words: string) => ask("search", words, "posts", null, 0, 10)["posts"]?.data.map(({ txid }) => txid);
  expect([found("bread slow"), found("#baking"), found("bread fast")]).toEqual([[film], [film], []]);
  expect(ask("searchlinks", [u, "https://other.example"], ["video"], 0, 2)).toMatchObject([
    { txid: film, t: "baking" },
  ]);
  does("ben", "upvoteShare", { share: film, value: 5 });
  expect(ask("getcontentstatistic", ["ann"], "video")).toEqual([
    { address: "ann", scoreSum: 5, scoreCnt: 1, countLikers: 1 },
  ]);
  const boosts = [1, 2].map((coins) => does("ben", "contentBoost", { content: film }, { burnt: coins * 100_000_000 }));
  expect(ask("getboostsbyaddress", "ann", 0, "both", 1, 0)).toMatchObject({
    totals: { received: 2, receivedAmount: 3 },
    boosts: [{ direction: "received", boostAmount: 2, txid: boosts[1] }],
  });
  expect(ask("getboostsbyaddress", "ben", 0, "received", 20, 0)).toMatchObject({ totals: { sent: 2 }, boosts: [] });
});

test("knows no methods of other parts", () => {
  expect(records.answer("txunspent", [])).toBeUndefined();
  expect(records.answer("toString", [])).toBeUndefined();
});
