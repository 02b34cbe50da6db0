import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { needNodes } from "../../../localnet/nodes/testing";
import { CodedError, codeOf } from "../../base/coded-error";
import { waitPromise } from "../../base/wait";
import { isOutcomeUnknown } from "../failures";
import { LocalNodeCache } from "./cache";
import { callNode } from "./calls";
import type { NodePool, PoolNode } from "./contract";
import { LocalNodeProxy } from "./gateway";
import { makeHost, startApi, startProxy } from "../testing";
import { returnToServers } from "./gateway-return";
import { makePool, openNodes } from "./node-testing";
import { LocalNodePeertube } from "./video-servers";

type Answer = (method: string, parameters: readonly unknown[]) => unknown;

class Node implements PoolNode {
  readonly host: string;
  readonly asked: (readonly [method: string, parameters: readonly unknown[]])[] = [];
  isUsable = true;
  answer: Answer = (method) => ({ method, from: this.key });

  constructor(
    readonly key: string,
    readonly rating: number,
  ) {
    this.host = key.split(":", 1)[0] ?? "";
  }

  export() {
    return { key: this.key, host: this.host, height: 7 };
  }

  async call(method: string, parameters: readonly unknown[]): Promise<unknown> {
    this.asked.push([method, parameters]);
    return this.answer(method, parameters);
  }
}

class Pool implements NodePool {
  readonly nodes = [new Node("a:1", 3), new Node("b:1", 2), new Node("c:1", 1)] as const;
  common = { height: 100, hash: "h100", time: 5000 };
  hear: (height: number) => void = () => {};
  readonly fix = vi.fn();
  readonly destroy = vi.fn();
  readonly init = vi.fn(async () => {});
  readonly getnodes = () => ({});
  readonly info = () => ({ countuse: this.several(9).length });

  async learnTime(): Promise<void> {}

  async best(): Promise<PoolNode> {
    const [first] = this.several(1);
    if (!first) throw new CodedError(-1, { cause: { code: -1, message: "node" } });
    return first;
  }

  several(most: number): readonly PoolNode[] {
    return this.nodes.filter(({ isUsable }) => isUsable).slice(0, most);
  }

  find(key: string): PoolNode | undefined {
    return this.nodes.find((node) => node.key === key);
  }

  onBlock(hear: (height: number) => void): () => void {
    this.hear = hear;
    return () => (this.hear = () => {});
  }

  get works(): boolean {
    return this.several(1).length > 0;
  }
}

let now: number;
let pool: Pool;
let fixed: string | undefined;
/** What video servers and their list answer, by address. */
let served: Record<string, unknown>;
let fetched: string[];
let gateway: LocalNodeProxy;
let servers: LocalNodePeertube;

beforeEach(() => {
  now = 1_000_000;
  fixed = undefined;
  pool = new Pool();
  served = {};
  fetched = [];
  const stored = new Map<string, string>();
  servers = new LocalNodePeertube({
    list: "https://list.example/servers.json",
    test: false,
    storage: { getItem: (key) => stored.get(key) ?? null, setItem: (key, text) => (stored.set(key, text), true) },
    async get(address) {
      fetched.push(address);
      if (!(address in served)) throw new CodedError(404);
      return served[address];
    },
    now: () => now,
    random: () => 0,
  });
  gateway = new LocalNodeProxy({ pool, servers, test: false, fixed: () => fixed, now: () => now });
});

test("while a proxy serves, nodes are left alone until somebody asks for them", async () => {
  vi.useFakeTimers();
  let isCurrent = true;
  gateway = new LocalNodeProxy({
    pool,
    servers,
    test: false,
    fixed: () => fixed,
    isCurrent: () => isCurrent,
    now: Date.now,
  });
  await gateway.fetch("firebase/set", {}).catch(() => {});
  expect(pool.init).not.toHaveBeenCalled();
  await gateway.rpc("getuserstate");
  await vi.advanceTimersByTimeAsync(900_000);
  expect(pool.destroy).not.toHaveBeenCalled();
  isCurrent = false;
  await vi.advanceTimersByTimeAsync(60_000);
  expect(pool.destroy).toHaveBeenCalledTimes(1);
  await gateway.rpc("getuserstate");
  expect(pool.init).toHaveBeenCalledTimes(2);
  vi.useRealTimers();
});

test("a wanted node is asked while it is well or the person's own choice; what may not go to strangers goes nowhere", async () => {
  const [first, second] = pool.nodes;
  const from = async (node?: string) =>
    ((await gateway.rpc("getuserstate", [], node ? { node } : {})) as { from: string }).from;
  expect(await from("b:1")).toBe("b:1");
  second.isUsable = false;
  expect([await from("b:1"), await from("unknown:1"), await from()]).toEqual(["a:1", "a:1", "a:1"]);
  fixed = "b:1";
  expect(await from("b:1")).toBe("b:1");
  const before = first.asked.length;
  for (const method of ["signrawtransactionwithkey", "getbalance", "estimateSmartFee", "toString", ""])
    expect(await gateway.rpc(method).catch(codeOf)).toBe(-32601);
  expect(first.asked).toHaveLength(before);
});

test("height and time are what most nodes say, also from the cache; who asks for news gets it", async () => {
  const [first] = pool.nodes;
  first.answer = () => ({ version: "1", time: 99, lastblock: { height: 999_999, hash: "false" } });
  const told = { version: "1", time: 5000, lastblock: { height: 100, hash: "h100" } };
  expect(await gateway.rpc("getnodeinfo")).toEqual(told);
  pool.common = { height: 101, hash: "h101", time: 5060 };
  expect(await gateway.rpc("getnodeinfo")).toMatchObject({ time: 5060, lastblock: { height: 101 } });
  expect(first.asked).toHaveLength(1);
  await gateway.rpc("getnodeinfo", [], { updateRPCCache: true });
  expect(first.asked).toHaveLength(2);
  expect(await gateway.fetch("ping", {})).toMatchObject({ session: "localnodes", height: 101, canuse: 3, node: "a:1" });
});

test("a new block clears what it may have changed, and whoever listens hears of it", async () => {
  const heard: unknown[] = [];
  gateway.wssdummy.listen((text) => heard.push(JSON.parse(text)));
  const [first] = pool.nodes;
  await gateway.rpc("getcomments", ["post"]);
  await gateway.rpc("getcomments", ["post"]);
  await gateway.rpc("search", ["bread"]);
  // The first one was false
  for (const height of [999, 101]) {
    first.asked.length = 0;
    pool.hear(height);
    await gateway.rpc("getcomments", ["post"]);
    await gateway.rpc("search", ["bread"]);
    expect(first.asked.map(([method]) => method)).toEqual(["getcomments"]);
    expect(heard.at(-1)).toEqual({ msg: "new block", height });
  }
  gateway.wssdummy.close();
  pool.hear(102);
  expect(heard).toHaveLength(2);
});

test.each([
  ["ping", {}, -1],
  ["nodes/select", { fixed: "" }, "cantselect"],
  ["nodes/canchange", { node: "" }, "none"],
  ["firebase/set", { token: "secret" }, "notimplemented"],
  ["info?x=1", {}, "notimplemented"],
  ["peertube", {}, "notimplemented"],
  ["peertube/restart", {}, "notimplemented"],
  ["constructor", {}, "notimplemented"],
])("without nodes %s fails as callers know it", async (path, data, code) => {
  for (const node of pool.nodes) node.isUsable = false;
  expect(await gateway.fetch(path, data).catch(codeOf)).toBe(code);
});

test("a ping waits until nodes have answered, also when the person has fixed one", async () => {
  const usable = vi.spyOn(pool, "several").mockReturnValue([]);
  vi.spyOn(pool, "best").mockResolvedValue(new Node("d:1", 0));
  pool.init.mockImplementation(async () => {
    await waitPromise(10);
    usable.mockRestore();
  });
  expect(await gateway.fetch("ping", {})).toMatchObject({ node: "d:1", canuse: 3 });
});

test("another node takes the place of one that fails", async () => {
  const change = async (node: string) =>
    ((await gateway.fetch("nodes/canchange", { node })) as { node?: PoolNode }).node?.key;
  expect([await change("a:1"), await change("b:1")]).toEqual(["b:1", "a:1"]);
  pool.nodes[1].isUsable = false;
  pool.nodes[2].isUsable = false;
  expect([await change("a:1"), await change("gone:1")]).toEqual([undefined, "a:1"]);
});

test("when a gate stands there in the place of the node in use, another one answers", async (context) => {
  needNodes(context);
  const { nodes } = await openNodes(["well", "well", "well"]);
  gateway = new LocalNodeProxy({ pool: makePool(nodes), servers, test: false, fixed: () => fixed, now: Date.now });
  const api = await startApi(makeHost({ localNodeProxy: () => gateway }));
  const proxy = await api.set.currentwithnode(api.get.direct()?.id ?? "");
  const used = nodes.find(({ key }) => key === proxy.current?.key);
  used?.faults?.next("getcomments", { status: 502 }, Infinity);
  expect(await api.rpc("getcomments", ["post", "", ""])).toEqual([]);
  expect(proxy.current?.key).not.toBe(used?.key);
});

test("a node that leaves the line open and says nothing holds nobody up, but where it alone is meant", async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const [silent] = pool.nodes;
  silent.answer = () => new Promise(() => {});
  const ask = (method: string, options = {}) => {
    const heard = vi.fn();
    void gateway.rpc(method, [], { node: "a:1", ...options }).then(heard);
    return heard;
  };
  const sent = ask("sendrawtransaction");
  const forced = ask("getuserstate", { fnode: "a:1" });
  const asked = ask("getuserstate");
  await vi.advanceTimersByTimeAsync(4000);
  expect(asked).toHaveBeenCalledWith({ method: "getuserstate", from: "b:1" });
  const next = ask("getuserstate");
  await vi.advanceTimersByTimeAsync(0);
  expect(next).toHaveBeenCalled();
  fixed = "a:1";
  const own = ask("getuserstate");
  await vi.advanceTimersByTimeAsync(20_000);
  for (const heard of [sent, forced, own]) expect(heard).not.toHaveBeenCalled();
});

test("a feed comes with who has commented last and with the videos of trusted servers, and waits for none of them", async () => {
  const link = (host: string) => encodeURIComponent(`peertube://${host}/video`);
  const post = (txid: string, address: string, commentator: string, host: string) => ({
    txid,
    address,
    type: "video",
    u: link(host),
    lastComment: { address: commentator },
  });
  const contents = [
    post("1", "anna", "ben", "films.example"),
    post("2", "cleo", "anna", "thief.example/films.example"),
    post("3", "cleo", "ben", "films.example.thief.example"),
    { address: "nobody" },
  ];
  pool.nodes[0].answer = (method) => (method === "getuserprofile" ? [{ address: "ben" }] : { height: 9, contents });
  served["https://list.example/servers.json"] = {
    swarms: { one: { list: [{ host: "films.example", online: true }] } },
  };
  served["https://films.example/api/v1/videos/video"] = { uuid: "v", name: "Film" };
  expect(await gateway.rpc("gethotposts", [], { ex: true })).not.toHaveProperty("users");
  await servers.videos({ urls: ["peertube://films.example/video"] });
  fetched = [];
  const page = await gateway.rpc("gethierarchicalstrip", [0], { ex: true });
  expect(page).toEqual({
    height: 9,
    contents: contents.slice(0, 3),
    users: [{ address: "ben" }],
    videos: { "peertube://films.example/video": { uuid: "v", name: "Film", from: "films.example" } },
  });
  expect(pool.nodes[0].asked.at(-1)).toEqual(["getuserprofile", [["ben"], "1"]]);
  expect(fetched).toEqual([]);
});

const ID = "f".repeat(64);

test.each<[string, number, unknown, unknown]>([
  ["has taken it", 200, { result: ID }, ID],
  ["says no", 200, { error: { code: 26, message: "spent" } }, 26],
  ["says no with another status", 500, { error: { code: -26, message: "spent" } }, -26],
  ["is hidden behind a gate that fails", 502, { error: "Bad gateway" }, "unknown"],
  ["answers with a page", 200, undefined, "unknown"],
  ["says something that is no answer", 200, { error: "?" }, "unknown"],
  ["answers with an empty body", 200, {}, "unknown"],
])("a payment whose node %s", async (_, status, body, expected) => {
  const transport = { send: async () => ({ status, body }) };
  const call = callNode(transport, { host: "a", port: 1 }, { method: "sendrawtransaction", parameters: ["00"] });
  const outcome = await call.catch((error: unknown) =>
    isOutcomeUnknown("sendrawtransaction", error) ? "unknown" : codeOf(error),
  );
  expect(outcome).toBe(expected);
});

test("what is over isn't sent", async () => {
  const send = vi.fn();
  const call = { method: "sendrawtransaction", until: Date.now() - 1 };
  const error: unknown = await callNode({ send }, { host: "a", port: 1 }, call).catch((failure: unknown) => failure);
  expect([send.mock.calls, isOutcomeUnknown("sendrawtransaction", error)]).toEqual([[], false]);
});

test("equal questions share one answer, failures aren't kept, and the answer written longest ago goes first", async () => {
  const cache = new LocalNodeCache({ now: () => now, maxEntries: 2 });
  const ask = vi.fn(async (): Promise<unknown> => ask.mock.calls.length);
  const read = (key: string) => cache.wrap("getcomments", key, ask);
  ask.mockRejectedValueOnce(new CodedError(408));
  expect(await Promise.allSettled([read("a"), read("a")])).toMatchObject([
    { status: "rejected" },
    { status: "rejected" },
  ]);
  expect(await Promise.all([read("a"), read("a")])).toEqual([2, 2]);
  now += 359_999;
  expect(await read("a")).toBe(2);
  now += 1;
  expect(await read("a")).toBe(3);
  await read("b");
  await read("a");
  await read("c");
  expect([await read("b"), await read("a")]).toEqual([4, 6]);
});

test("an answer that was on its way when a block came is given, but not kept", async () => {
  const cache = new LocalNodeCache({ now: () => now });
  let answer: (comments: string) => void = () => {};
  const old = cache.wrap("getcomments", "", () => new Promise((resolve) => (answer = resolve)));
  cache.block(5);
  const fresh = cache.wrap("getcomments", "", async () => "with the new one");
  answer("without it");
  expect([await old, await fresh]).toEqual(["without it", "with the new one"]);
  expect(await cache.wrap("getcomments", "", async () => "asked again")).toBe("with the new one");
});

test("who came to the gateway because no proxy answered returns when one does more than answer pings, who has chosen it stays", async () => {
  const proxy = await startProxy({ ping: "lost" });
  const host = makeHost({ proxies: [proxy], localNodeProxy: () => gateway });
  const api = await startApi(host);
  const isSeen = vi.fn(() => false);
  const look = () => returnToServers({ list: api, storage: host.storage, isSeen })();
  const direct = api.get.direct()?.id ?? "";
  await api.rpc("getuserstate", [["anna"]]);
  expect(api.get.currentstring()).toBe(direct);
  proxy.close();
  const back = await startProxy({ "rpc/getnodeinfo": { data: { version: "1" } } });
  const half = await startProxy({ "rpc/getnodeinfo": "lost" });
  for (const one of [half, back]) api.addproxy(one);
  const ping = vi.spyOn(api.get.byidwithadd(back.id).api, "ping");
  look();
  await api.set.current(direct, false, true);
  isSeen.mockReturnValue(true);
  look();
  expect(ping).not.toHaveBeenCalled();
  await api.set.current(back.id);
  await api.set.current(direct);
  look();
  await expect.poll(() => api.get.currentstring()).toBe(back.id);
  expect(host.reconnect).toHaveBeenCalled();
});
