// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { testApplication } from "../../app/testing";
import { COIN, units } from "../../base/amounts";
import { makeid } from "../../base/ids";
import { Transaction } from "../../payloads/transfer";
import type { PostEntry } from "./entries";
import type { FeedMode, FeedOptions } from "./options";
import { Paging } from "./paging";

const FEEDS = /feed|strip|hotposts/;

async function open(as?: string) {
  const opened = await testApplication({ as });
  const { app } = opened;
  const rpc = vi.spyOn(app.api, "rpc");
  return {
    ...opened,
    feed: (options: FeedOptions = {}, mode: FeedMode = false) => new Paging(app, options, { mode }),
    /** What feeds have asked the node for. */
    requests: () =>
      rpc.mock.calls.flatMap(([method, asked = []]): [string, readonly unknown[]][] =>
        FEEDS.test(method) ? [[method, asked as readonly unknown[]]] : [],
      ),
  };
}

const idsOf = (entries: readonly { readonly kind: string; readonly id: string }[] = []) =>
  entries
    .flatMap((entry) => (entry.kind === "group" ? (entry as unknown as { posts: PostEntry[] }).posts : entry))
    .map(({ id }) => id);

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
  ["followed people", {}, "sub", "getsubscribesfeed", [0, "", 20, "", [], [], [], [], [], "", "Nora Vance"]],
  [
    "an author",
    { author: "Marta Lindqvist" },
    false,
    "getprofilefeed",
    [0, "", 20, "", [], [], [], [], [], "", "Marta Lindqvist", "", "", "desc"],
  ],
  ["most discussed", {}, "recommended", "getmostcommentedfeed", [0, "", "20", "en", [], [], [], [], [], "", 1440]],
  ["top posts", {}, "best", "gethotposts", ["20", 1440, "0", "en"]],
])("%s: what the node is asked", async (_, options, mode, method, parameters) => {
  const { app, network, feed, requests, person } = await open("Nora Vance");
  const { author } = options;
  const paging = feed({ ...options, ...(author && { author: person(author).address }) }, mode);
  await paging.next();
  const named = (value: unknown) => (/ /.test(String(value)) ? person(String(value)).address : value);
  expect(requests()[0]).toEqual([method, parameters.map(named)]);
  const { after } = paging.state;
  await paging.next();
  // The second page goes on after the last post of the node's answer, or a day further back
  const [, second = []] = requests()[1] ?? [];
  const periods: Readonly<Record<string, readonly unknown[]>> = {
    best: [second[2], 1440],
    recommended: [second[0], app.platform.currentBlock - 1440],
  };
  const [found, expected] = periods[String(mode)] ?? [second.slice(0, 2), [network.world.chain.height, after]];
  expect(found).toEqual(expected);
});

test("whoever looks for a tag finds it, also in a topic that they keep out of feeds", async () => {
  const { app, feed, requests } = await open();
  // Film/Animation and Travel/Architecture
  for (const id of ["c15", "c17"]) await app.sdk.categories.exclude(id);
  await feed({ searchTags: ["Travel"] }).next();
  const [, asked = []] = requests()[0] ?? [];
  expect([asked[4], asked[8]]).toEqual([["travel"], ["film", "animation"]]);
});

test("pages follow each other without gap or repeat, until the feed says that it has ended", async () => {
  const { app, feed, person } = await open();
  const author = person("Marta Lindqvist").address;
  const paging = feed({ author });
  const found: string[] = [];
  let sign: string | undefined;
  for (let page = 0; page < 40 && !paging.state.ended; page += 1) {
    const delivered = await paging.next();
    found.push(...idsOf(delivered?.entries));
    sign = delivered?.sign;
  }
  const all = await app.api.rpc("getprofilefeed", [0, "", 9999, "", [], [], [], [], [], "", author, "", "", "desc"]);
  expect(found).toEqual(all.contents.filter(({ deleted }) => !deleted).map(({ txid }) => txid));
  expect([found.length > 40, paging.state.ended, sign]).toEqual([true, true, "end"]);
  expect(await paging.next()).toBeUndefined();
});

test.each<[string, FeedOptions, FeedMode]>([
  ["top posts", {}, "best"],
  ["most discussed", {}, "recommended"],
  ["a tag", { searchTags: ["funny"] }, false],
])("%s: the end is told once, when nothing more will be asked for", async (_, options, mode) => {
  const { feed } = await open();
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
  const { app, feed, requests } = await open("Nora Vance");
  const see = vi.spyOn(app.sdk.newmaterials, "see");
  const paging = feed({ includesub: true, observe: "index" });
  for (let page = 0; page < 4; page += 1) await paging.next();
  expect(requests().map(([method, [, after]]) => `${method} ${after === "" ? "newest" : "on"}`)).toEqual([
    "getsubscribesfeed newest",
    "getsubscribesfeed on",
    "gethierarchicalstrip newest",
    "gethierarchicalstrip on",
  ]);
  expect(see).toHaveBeenCalledWith("sub");
  // Whoever has chosen topics wants those
  vi.spyOn(app.sdk.categories, "gettags").mockReturnValue(["bicycles"]);
  await feed({ includesub: true }).next();
  expect(requests().at(-1)?.[0]).toBe("gethierarchicalstrip");
});

test("two feeds at once keep their own places", async () => {
  const { feed } = await open();
  const [one, other] = [feed(), feed({ searchTags: ["bicycles"] })];
  const [first] = await Promise.all([one.next(), other.next()]);
  const [second] = await Promise.all([one.next(), other.next()]);
  const alone = feed();
  expect([await alone.next(), await alone.next()].map((page) => idsOf(page?.entries))).toEqual(
    [first, second].map((page) => idsOf(page?.entries)),
  );
});

test("a failed page changes nothing, and answers to an older beginning are dropped", async () => {
  const { network, feed } = await open();
  const paging = feed({ searchTags: ["funny"] });
  network.proxy.faults.next("gethierarchicalstrip", { refuse: 1 });
  await expect(paging.next()).rejects.toMatchObject({ code: 1 });
  expect([paging.loading, paging.state.delivered]).toEqual([false, 0]);
  const late = paging.next();
  paging.reset();
  const fresh = await paging.next();
  expect([await late, fresh?.posts.length]).toEqual([undefined, 20]);
  expect(paging.state.page).toBe(1);
});

test("what isn't for the reader is left out, and a post that the address names comes first", async () => {
  const { app } = await open();
  const everything = await app.api.rpc("gethierarchicalstrip", [0, "", 400, "en", [], [], [], [], []]);
  const closed = new Set(everything.contents.filter(({ s }) => Number(s.f) > 0).map(({ txid }) => txid));
  const named = everything.contents[30]?.txid ?? "";
  const paging = new Paging(app, {}, { mode: false, begin: named });
  const found: string[] = [];
  while (found.length < 300) found.push(...idsOf((await paging.next())?.entries));
  expect(closed.size).toBeGreaterThan(0);
  expect(found.filter((id) => closed.has(id))).toEqual([]);
  expect(found.indexOf(named)).toBe(0);
});

test("whoever pays an author finds their posts among those of followed people, and nobody else does", async () => {
  const { app, network, feed, person } = await open("Nora Vance");
  const nora = person("Nora Vance").address;
  const { contents } = await app.api.rpc("getsubscribesfeed", [0, "", 9999, "", [], [], [], [], [], "", nora]);
  /** Whether a feed that begins just before the author's latest post for payers has it. */
  const finds = async (name: string) => {
    const place = contents.findIndex(({ address, s }) => address === person(name).address && Number(s.f) === 3);
    const page = await feed({ from: contents[place - 1]?.txid ?? "" }, "sub").next();
    return idsOf(page?.entries).includes(contents[place]?.txid ?? "");
  };
  await app.sdk.node.get.refresh();
  const payload = Transaction.to([{ address: person("Piero Galletti").address, amount: units(5 * COIN) }], [nora]);
  await app.sdk.orders.pay({ id: makeid(), payload });
  // The question whether Nora pays him fails. The post is in the feed all the same: its card asks on
  network.proxy.faults.next("getfromtotransactions", { refuse: 1 });
  expect([
    await finds("Piero Galletti"),
    app.sdk.paidsubscription.checkvisibilityCache(person("Piero Galletti").address),
  ]).toEqual([true, { error: 1 }]);
  expect([await finds("Piero Galletti"), await finds("Hazel Whitcombe")]).toEqual([true, false]);
});

test("whoever comes back finds what followed people have written since", async () => {
  const { feed, requests } = await open("Nora Vance");
  const first = await feed({}, "sub").next();
  vi.setSystemTime(Date.now() + 60_000);
  const again = feed({}, "sub");
  await again.next();
  expect(requests()).toHaveLength(2);
  // The reader was below the top, and gets a bar for those
  expect(await again.newer((id) => id === idsOf(first?.entries)[2])).toBe(2);
  // The home feed begins with those posts, too. What comes after them for everybody isn't new
  const home = feed({ includesub: true });
  const begun = idsOf((await home.next())?.entries);
  expect(await home.newer((id) => begun.includes(id))).toBe(0);
  // Nor does a tag's page have such a bar: it is asked for anew
  const tag = () => feed({ searchTags: ["slowbread"] }).next();
  await tag();
  vi.setSystemTime(Date.now() + 60_000);
  const before = requests().length;
  await tag();
  expect(requests()).toHaveLength(before + 1);
});

test("saved posts come in small pages, the latest first, though one of them goes meanwhile", async () => {
  const { app, feed } = await open();
  const { posts } = await app.sdk.node.shares.historical({ count: 12 });
  for (const [minute, post] of posts.entries()) {
    vi.setSystemTime(Date.now() + 60_000 * minute);
    await app.sdk.localshares.saveShare(post, { hasMedia: false });
  }
  let paging = feed({}, "saved");
  const ids = posts.map(({ txid }) => txid).toReversed();
  const pages = [idsOf((await paging.next())?.entries)];
  expect(pages[0]).toEqual(ids.slice(0, 5));
  await app.sdk.localshares.deleteShare(ids[0] ?? "");
  // The reader has been somewhere else
  paging = new Paging(app, {}, { mode: "saved", state: paging.state });
  while (!paging.state.ended) pages.push(idsOf((await paging.next())?.entries));
  expect(pages.flat()).toEqual(ids);
});
