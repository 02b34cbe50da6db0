import { WebSocket, WebSocketServer } from "ws";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { AddressSignature } from "../net/wire/proxy";
import type { TransactionRecord } from "../net/wire/records";
import type { SocketMessage } from "../net/wire/socket";
import { messageTable, type MessageHost } from "./messages";
import { WSn, type SocketHost, type SocketProxy } from "./socket-client";

const signature: AddressSignature = { nonce: "n", signature: "s", pubkey: "p", address: "PAnna", v: 1 };
const paid: TransactionRecord = {
  txid: "t1",
  confirmations: 0,
  nTime: 1,
  coinstake: false,
  vin: [{ txid: "t0", vout: 0, address: "PBert", scriptSig: { asm: "" } }],
  vout: [0.03, 0.03].map((value, n) => ({
    n,
    value,
    scriptPubKey: { hex: "", asm: "", type: "pubkeyhash", addresses: ["PAnna"] },
  })),
};

/** A proxy whose socket acknowledges subscriptions. */
class Server {
  readonly sockets = new WebSocketServer({ port: 0 });
  readonly requests: unknown[] = [];
  readonly proxy: SocketProxy & { settings: unknown[] } = {
    socket: () => `ws://127.0.0.1:${(this.sockets.address() as { port: number }).port}`,
    node: "node1",
    changed: new Map(),
    settings: [],
    applySettings: (settings) => {
      this.proxy.settings.push(settings);
      for (const listener of this.proxy.changed.values()) listener(settings);
    },
    tick: () => {},
  };
  constructor() {
    this.sockets.on("connection", (socket) =>
      socket.on("message", (data) => {
        const request = JSON.parse((data as Buffer).toString()) as { address: string };
        this.requests.push(request);
        socket.send(JSON.stringify({ msg: "registered", addr: request.address }));
      }),
    );
  }
  tell(message: unknown): void {
    for (const socket of this.sockets.clients)
      socket.send(typeof message === "string" ? message : JSON.stringify(message));
  }
}

let servers: Server[];
let current: Server;
let person: { address: string } | undefined;
let missed: boolean[];
let client: WSn;
let host: MessageHost & { blocks: unknown[]; coins: string[] };
let newest: number;
let now: number;
let presented: unknown[];

beforeEach(() => {
  vi.stubGlobal("WebSocket", WebSocket);
  servers = [new Server(), new Server()];
  current = servers[0] as Server;
  person = { address: "PAnna" };
  missed = [];
  presented = [];
  newest = 10;
  now = 1;
  host = {
    blocks: [],
    coins: [],
    address: () => "PAnna",
    transaction: async () => paid,
    origin: async () => ({}),
    queue: { transaction: ({ txid }) => void host.coins.push(txid), block: (block) => void host.blocks.push(block) },
    chain: { height: () => newest, heard: (block) => (newest = Math.max(newest, block)) },
    wsBlock: () => {},
    newBlock: () => {},
  };
  const socketHost: SocketHost = {
    proxy: () => current.proxy,
    person: async () => person && { ...person, signature: async () => signature },
    device: "d",
    block: () => newest,
    now: () => now,
    messages: messageTable(host),
    known: (key) => key.includes("old"),
    present: (message) => void presented.push(message),
    getMissed: async (initial) => void missed.push(initial),
    line: () => {},
    follow: () => {},
  };
  client = new WSn(socketHost);
});
afterEach(() => {
  client.destroy();
  for (const { sockets } of servers) {
    for (const socket of sockets.clients) socket.terminate();
    sockets.close();
  }
});

const subscription = { signature, address: "PAnna", device: "d", block: 10, node: "node1" };

test("the signed-in person is subscribed, again after a dropped line, and to a changed proxy", async () => {
  client.init();
  await expect.poll(() => missed).toEqual([true, false]);
  expect(current.requests).toEqual([subscription]);
  for (const socket of current.sockets.clients) socket.terminate();
  await expect.poll(() => current.requests).toEqual([subscription, subscription]);

  const [first, second] = servers as [Server, Server];
  current = second;
  first.tell({ type: "proxy-settings-changed", data: { host: "elsewhere" } });
  await expect.poll(() => second.requests).toEqual([subscription]);
  expect(first.proxy.settings).toEqual([{ host: "elsewhere" }]);
  await expect.poll(() => first.sockets.clients.size).toBe(0);
  expect(first.proxy.changed.size).toBe(0);
});

test("the first summary of missed blocks is told, though their height is known; the next one only if it has news", async () => {
  const told: unknown[] = [];
  const { newblocks } = messageTable({ ...host, newBlock: ({ msg, height }) => void told.push([msg, height]) });
  for (const height of [newest, newest, newest + 1])
    await newblocks.loadMore?.({ msg: "newblocks", height, contentsLang: {} });
  expect(told).toEqual([
    ["newblocks", 10],
    ["newblocks", 11],
  ]);
});

test("each message reaches its listeners once; strangers', known and broken ones none", async () => {
  client.init();
  await expect.poll(() => missed).toHaveLength(2);
  const heard: unknown[] = [];
  client.messages.transaction.clbks.set("t", (_, loaded) => heard.push(loaded?.amountall));
  client.messages["new block"].clbks.set("t", ({ height }) => heard.push(height));
  const coins = { msg: "transaction", addr: "PAnna", txid: "t1", nout: "0", time: 1, amount: "3" };
  for (const message of [
    "no JSON",
    "null",
    { msg: "new block", height: 12 },
    { msg: "new block", height: 11 },
    coins,
    coins,
    { ...coins, txid: "old" },
    { ...coins, txid: "t2", addr: "PBert" },
    { ...coins, txid: "t3", donation: true },
    { ...paid, txid: "t4" },
    { msg: "new block", height: 15 },
  ])
    current.tell(message);
  await expect.poll(() => heard).toContain(15);
  expect(new Set(heard)).toEqual(new Set([0.06, 12, 15]));
  expect(heard).toHaveLength(4);
  expect(host.blocks).toEqual([
    { height: 12, difference: 2 },
    { height: 15, difference: 3 },
  ]);
  expect(presented).toHaveLength(4);
  // The balance follows also where a comment tells of the coins
  expect(host.coins.toSorted()).toEqual(["t1", "t3", "t4"]);
});

test("a block's height may stand in two places; without one nothing changes, and the first tells no difference", async () => {
  newest = 0;
  client.init();
  await expect.poll(() => missed).toHaveLength(2);
  for (const message of [{ msg: "new block" }, { msg: "newblocks", block: 120 }, { msg: "newblocks" }])
    await client.messageHandler(message as SocketMessage);
  await client.messageHandler({ msg: "newblocks", height: 122 });
  expect([newest, host.blocks]).toEqual([122, [{ height: 120 }, { height: 122, difference: 2 }]]);
  expect(presented).toHaveLength(2);
});

test("what was in blocks is told once, also where only their heights were heard before", async () => {
  client.init();
  await expect.poll(() => missed).toHaveLength(2);
  const news: unknown[] = [];
  host.newBlock = ({ contentsLang }) => {
    if (contentsLang) news.push(contentsLang);
  };
  const posts = (count: number) => ({ sharesLang: { en: count }, contentsLang: { share: { en: count } } });
  for (const message of [
    { msg: "new block", height: 11, ...posts(1) },
    // The line was down for a moment
    { msg: "newblocks", block: 11, ...posts(1) },
    // A node's line
    { msg: "new block", height: 12 },
    { msg: "newblocks", block: 12, ...posts(2) },
    // After a night
    { msg: "new block", height: 500, ...posts(0) },
    { msg: "newblocks", block: 500, ...posts(3) },
  ])
    await client.messageHandler(message as SocketMessage);
  expect(news).toEqual([1, 2, 0, 3].map((count) => posts(count).contentsLang));
});

test("a message goes to who cares for its finer kind, and all transactions the same way", async () => {
  client.init();
  await expect.poll(() => missed).toHaveLength(2);
  const heard: unknown[] = [];
  const listen = (name: string) => ({ clbks: new Map([["t", (message: object) => heard.push([name, message])]]) });
  Object.assign(client.messages, { cScore: listen("cScore"), event: listen("event") });
  client.messages.transaction.clbks.set("t", (message) => heard.push(["transaction", message]));
  const told: readonly (readonly [string, object])[] = [
    ["cScore", { msg: "event", mesType: "cScore", txid: "e1" }],
    ["cScore", { mesType: "cScore", txid: "e2" }],
    ["event", { msg: "event", mesType: "constructor", txid: "e3" }],
    ["transaction", { msg: "transaction", mesType: "userInfo", txid: "t5" }],
  ];
  for (const [, message] of told) await client.messageHandler(message as SocketMessage);
  expect(heard).toEqual(
    told.map(([name, { txid }]: readonly [string, { txid?: string }]) => [name, expect.objectContaining({ txid })]),
  );
  expect(heard.at(-1)).toEqual(["transaction", { msg: "transaction", type: "userInfo", txid: "t5" }]);
});

test("each private message is told, and whoever comes with their first coins is looked up afresh", async () => {
  client.init();
  await expect.poll(() => missed).toHaveLength(2);
  for (now of [1, 2]) await client.messageHandler({ msg: "message", address: "PBert" });
  expect(presented).toHaveLength(2);

  const origin = vi.spyOn(host, "origin");
  const coins = { msg: "transaction", addr: "PAnna", nout: "0", time: 1, amount: "3" } as const;
  await client.messageHandler({ ...coins, txid: "t6" });
  await client.messageHandler({ ...coins, txid: "t7", mesType: "userInfo" });
  expect(origin.mock.calls.map(([, isNew]) => isNew)).toEqual([false, true]);
});

test("after sign-out nothing arrives, not even what was on its way", async () => {
  client.init();
  await expect.poll(() => missed).toHaveLength(2);
  let answer = (_: TransactionRecord) => {};
  host.transaction = () => new Promise((resolve) => (answer = resolve));
  const heard = vi.fn();
  client.messages.transaction.clbks.set("t", heard);
  const handled = client.messageHandler({
    msg: "transaction",
    addr: "PAnna",
    txid: "t1",
    nout: "0",
    time: 1,
    amount: "3",
  });
  await expect.poll(() => answer.length).toBe(1);
  await new Promise((resolve) => setTimeout(resolve));
  client.destroy();
  answer(paid);
  await handled;
  expect(heard).not.toHaveBeenCalled();
  await expect.poll(() => current.sockets.clients.size).toBe(0);
});
