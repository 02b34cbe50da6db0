import { beforeEach, expect, test, vi } from "vitest";
import { NodeCalls } from "../../../localnet/proxy/node-methods";
import { Nodes } from "../../../localnet/proxy/nodes";
import { startWorld } from "../../../localnet/world";
import type { Application } from "../../frame/application";
import { Shares } from "../../platform/feeds/shares";
import { zSDK } from "../../records/record-store";
import { memoryCache } from "../../records/testing";
import type { PostEntry } from "./entries";
import type { FeedMode, FeedOptions } from "./options";
import { Paging } from "./paging";

const world = startWorld();
const calls = new NodeCalls(world, new Nodes([]));
const nora = world.people.find(({ name }) => name === "Nora Vance")?.address ?? "";
const marta = world.people.find(({ name }) => name === "Marta Lindqvist")?.address ?? "";

let me: string;
let asked: [string, readonly unknown[]][];
let fails: boolean;
let tags: string[];
let seen: ReturnType<typeof vi.fn>;
let app: Application;

beforeEach(() => {
  me = "";
  asked = [];
  fails = false;
  tags = [];
  seen = vi.fn();
  const rpc = async (method: string, parameters: readonly unknown[] = []): Promise<unknown> => {
    asked.push([method, parameters]);
    if (fails) throw new Error("The line is dead");
    return structuredClone(calls.answerMore(method, structuredClone(parameters)));
  };
  const queue = { getCurrentAccount: () => undefined };
  const parts = {
    api: { rpc },
    meta: { hiddenPosts: [] },
    localization: { key: "en" },
    platform: { currentBlock: 5000 },
    user: {
      isState: async () => (me ? 1 : 0),
      address: {
        get value() {
          return me;
        },
      },
    },
    zsdk: new zSDK({ api: { rpc } as never, queue, cache: memoryCache(), address: () => me, isReal: () => false }),
    sdk: {
      node: {} as { shares?: Shares },
      lentaMethod: { get: () => "hierarchical" },
      categories: { gettags: () => tags, gettagsexcluded: () => [] },
      sharesObserver: { hasnewkeys: () => true, seen: () => undefined },
      newmaterials: { see: seen },
      recommendations: { getshares: async () => [] },
      localshares: { getShareIds: () => [], getShare: () => undefined },
      paidsubscription: { checkvisibilityCache: () => undefined },
      videos: { infoshares: async () => {} },
      jury: { getjuryassigned: async () => [] },
      user: { myaccauntdeleted: () => undefined, isjury: () => false },
    },
  };
  app = parts as unknown as Application;
  parts.sdk.node.shares = new Shares(app);
});

const feed = (options: FeedOptions = {}, mode: FeedMode = false): Paging => new Paging(app, options, { mode });
const idsOf = (entries: readonly { readonly kind: string; readonly id: string }[] = []) =>
  entries
    .flatMap((entry) => (entry.kind === "group" ? (entry as unknown as { posts: PostEntry[] }).posts : entry))
    .map(({ id }) => id);
const FEEDS = /feed|strip|hotposts/;
const requests = () => asked.filter(([method]) => FEEDS.test(method));

test.each<[string, FeedOptions, FeedMode, string, readonly unknown[]]>([
  ["all posts", {}, false, "gethierarchicalstrip", [0, "", 20, "en", [], [], [], [], []]],
  ["videos", { video: true }, false, "gethierarchicalstrip", [0, "", 20, "en", [], ["video"], [], [], []]],
  ["articles", { read: true, count: 5 }, false, "gethierarchicalstrip", [0, "", 5, "en", [], ["article"], [], [], []]],
  [
    "tags",
    { searchTags: ["Slow Food"] },
    false,
    "gethierarchicalstrip",
    [0, "", 20, "en", ["slow%20food"], [], [], [], []],
  ],
  ["followed people", {}, "sub", "getsubscribesfeed", [0, "", 20, "", [], [], [], [], [], "", nora]],
  [
    "an author",
    { author: marta },
    false,
    "getprofilefeed",
    [0, "", 20, "", [], [], [], [], [], "", marta, "", "", "desc"],
  ],
  ["most discussed", {}, "recommended", "getmostcommentedfeed", [0, "", "20", "en", [], [], [], [], [], "", 1440]],
  ["top posts", {}, "best", "gethotposts", ["20", 1440, "0", "en"]],
])("%s: what the node is asked", async (_, options, mode, method, parameters) => {
  me = nora;
  const paging = feed(options, mode);
  await paging.next();
  expect(requests()[0]).toEqual([method, parameters]);
  const { after } = paging.state;
  await paging.next();
  // The second page goes on after the last post of the node's answer, or a day further back
  const [, second = []] = requests()[1] ?? [];
  const periods: Readonly<Record<string, readonly unknown[]>> = {
    best: [second[2], 1440],
    recommended: [second[0], 5000 - 1440],
  };
  const [found, expected] = periods[String(mode)] ?? [second.slice(0, 2), [world.chain.height, after]];
  expect(found).toEqual(expected);
});

test("pages follow each other without gap or repeat, until the feed says that it has ended", async () => {
  const paging = feed({ author: marta });
  const found: string[] = [];
  let sign: string | undefined;
  for (let page = 0; page < 40 && !paging.state.ended; page += 1) {
    const delivered = await paging.next();
    found.push(...idsOf(delivered?.entries));
    sign = delivered?.sign;
  }
  const all = calls.answer("getprofilefeed", [0, "", 9999, "", [], [], [], [], [], "", marta, "", "", "desc"]) as {
    contents: { txid: string; deleted?: boolean }[];
  };
  expect(found).toEqual(all.contents.filter(({ deleted }) => !deleted).map(({ txid }) => txid));
  expect([found.length > 40, paging.state.ended, sign]).toEqual([true, true, "end"]);
  expect(await paging.next()).toBeUndefined();
});

test.each<[string, FeedOptions, FeedMode]>([
  ["top posts", {}, "best"],
  ["most discussed", {}, "recommended"],
  ["a tag", { searchTags: ["funny"] }, false],
])("%s: the end is told once, when nothing more will be asked for", async (_, options, mode) => {
  const paging = feed(options, mode);
  const signs: (string | undefined)[] = [];
  while (!paging.state.ended) {
    const delivered = await paging.next();
    signs.push(delivered?.sign);
    const times = (delivered?.posts ?? []).map(({ time }) => Number(time));
    expect(times).toEqual(mode === "best" ? times : times.toSorted((one, other) => other - one));
  }
  expect(signs.length).toBeGreaterThan(1);
  expect(signs.map((sign) => sign ?? "")).toEqual([...signs.slice(1).map(() => ""), "end"]);
});

test("new posts of followed people come first; then the common feed begins at its newest post", async () => {
  me = nora;
  const paging = feed({ includesub: true, observe: "index" });
  for (let page = 0; page < 4; page += 1) await paging.next();
  expect(requests().map(([method, [, after]]) => `${method} ${after === "" ? "newest" : "on"}`)).toEqual([
    "getsubscribesfeed newest",
    "getsubscribesfeed on",
    "gethierarchicalstrip newest",
    "gethierarchicalstrip on",
  ]);
  expect(seen).toHaveBeenCalledWith("sub");
  // Whoever has chosen topics wants those
  asked = [];
  tags = ["bicycles"];
  await feed({ includesub: true }).next();
  expect(requests()[0]?.[0]).toBe("gethierarchicalstrip");
});

test("two feeds at once keep their own places", async () => {
  const [one, other] = [feed(), feed({ searchTags: ["bicycles"] })];
  const [first] = await Promise.all([one.next(), other.next()]);
  const [second] = await Promise.all([one.next(), other.next()]);
  const alone = feed();
  expect([await alone.next(), await alone.next()].map((page) => idsOf(page?.entries))).toEqual(
    [first, second].map((page) => idsOf(page?.entries)),
  );
});

test("a failed page changes nothing, and answers to an older beginning are dropped", async () => {
  const paging = feed({ searchTags: ["funny"] });
  fails = true;
  await expect(paging.next()).rejects.toThrow("dead");
  expect([paging.loading, paging.state.delivered]).toEqual([false, 0]);
  fails = false;
  const late = paging.next();
  paging.reset();
  const fresh = await paging.next();
  expect([await late, fresh?.posts.length]).toEqual([undefined, 20]);
  expect(paging.state.page).toBe(1);
});

test("what isn't for the reader is left out, and a post that the address names comes first", async () => {
  const everything = calls.answer("gethierarchicalstrip", [0, "", 400, "en", [], [], [], [], []]) as {
    contents: { txid: string; s: { f?: string } }[];
  };
  const closed = new Set(everything.contents.filter(({ s }) => Number(s.f) > 0).map(({ txid }) => txid));
  const named = everything.contents[30]?.txid ?? "";
  const paging = new Paging(app, {}, { mode: false, begin: named });
  const found: string[] = [];
  while (found.length < 300) found.push(...idsOf((await paging.next())?.entries));
  expect(closed.size).toBeGreaterThan(0);
  expect(found.filter((id) => closed.has(id))).toEqual([]);
  expect(found.indexOf(named)).toBe(0);
});
