/** The queue over the real client and real proxies, with everything that can go wrong on the line. */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { startNetwork, type Network } from "../../localnet/network";
import type { Fault } from "../../localnet/proxy/faults";
import { CodedError, codeOf } from "../base/coded-error";
import { ECPair } from "../chain/ecpair";
import { isUnanswered } from "../net/failures";
import { makeHost, quietBridge, startApi } from "../net/testing";
import type { NodeOptions } from "../net/wire/node";
import { Transaction } from "../payloads/transfer";
import type { Action } from "./action";
import { Actions } from "./actions";
import { queueNetwork } from "./network";
import { findAnywhere } from "./search";

let network: Network;
let queue: Actions;
let now: number;

beforeEach(async () => {
  now = Math.floor(Date.now() / 1000);
  network = await startNetwork({ proxies: 2, clock: () => now });
  const nora = network.world.people.find(({ name }) => name === "Nora Vance");
  if (!nora) throw new Error("Nora lives here");
  const keyPair = ECPair.fromPrivateKey(nora.privateKey);
  const api = await startApi(makeHost({ proxies: network.proxies.map((proxy) => proxy.record()) }));
  await api.wait.ready("use", 2000);
  const stored = new Map<string, string>();
  queue = new Actions({
    network: queueNetwork(api),
    storage: {
      getItem: (key) => stored.get(key) ?? null,
      setItem: (key, text) => (stored.set(key, text), true),
      removeItem: (key) => void stored.delete(key),
      listen: () => () => {},
      exclusively: (_, work) => Promise.resolve().then(work),
    },
    prompts: { captcha: () => Promise.reject(new CodedError("close")), support: () => {}, changeUserName: vi.fn() },
    test: false,
    now: () => now * 1000,
    timeDifference: () => 0,
    random: () => 0.5,
    signedIn: () => ({ address: nora.address, keyPair }),
    walletAddresses: () => [],
    videoReady: () => Promise.resolve(true),
    log: () => {},
  });
  const account = queue.addAccount(nora.address);
  account.setStatus(true);
  await account.updateUnspents(0);
});
afterEach(() => network.close());

const pass = async () => {
  now += 130;
  network.world.chain.mine();
  await Promise.all([...queue.getAccounts().values()].map((account) => account.processing()));
};

const order = (): Promise<Action | undefined> => {
  const transfer = new Transaction();
  const [source] = queue.getAccounts().keys();
  transfer.source.set(source);
  transfer.reciever.set({ address: network.world.people[5]?.address ?? "", amount: 1 });
  return queue.addActionAndSendIfCan(transfer).catch(() => undefined);
};

test.each<[string, Fault, number]>([
  ["the answer is lost after the node has taken it", { accept: true, lose: true }, 1],
  ["the answer is lost before", { lose: true }, 1],
  ["the proxy answers with a page", { accept: true, garbage: true }, 1],
  ["the node names the coins spent, though it took them", { accept: true, refuse: -25 }, 1],
  ["the answer names another transaction", { accept: true, data: "0".repeat(64) }, 1],
  ["the proxy says 408", { accept: true, status: 408 }, 1],
  ["the node refuses for good", { refuse: 7 }, 0],
])("when %s, the receiver gets the coins once at most", async (_, fault, paid) => {
  const receiver = network.world.people[5]?.address ?? "";
  const before = network.payments.get(receiver) ?? 0;
  for (const { faults } of network.proxies) faults.next("sendrawtransaction", fault);
  const action = await order();
  for (let round = 0; round < 4; round++) await pass();
  expect((network.payments.get(receiver) ?? 0) - before).toBe(paid);
  const status = (action ?? [...queue.getAccounts().values()][0]?.getActions()[0])?.status;
  expect(status).toBe(paid ? "completed" : "rejected");
});

test("empty answers don't make a payment that nobody has taken a sent one", async () => {
  for (const { faults } of network.proxies) faults.next("sendrawtransaction", { data: null }, 100);
  // What the coin is worth is known by then
  queue.on("action", ({ action }) => {
    if (action.ttxid) for (const { faults } of network.proxies) faults.next("getrawtransaction", { data: null }, 100);
  });
  await order();
  for (let round = 0; round < 4; round++) await pass();
  const [action] = [...queue.getAccounts().values()][0]?.getActions() ?? [];
  expect(action?.status).toBe("relay");
  await expect(findAnywhere(queue.host.network, [action?.ttxid ?? ""])).rejects.toThrow("actions_alreadySending");
});

test("when one proxy doesn't prove what coins are worth, another does", async () => {
  network.proxies[0]?.faults.next("getrawtransaction", { data: "00" }, 100);
  expect((await order())?.status).toBe("sent");
});

test("what one proxy doesn't know isn't lost as long as another knows it", async () => {
  const action = await order();
  network.proxies[0]?.faults.next("getrawtransaction", { refuse: -5 }, 100);
  for (let round = 0; round < 6; round++) await pass();
  expect([action?.status, action?.rejected]).toEqual(["sent", null]);
});

test("what no proxy knows isn't lost as long as its coin is gone", async () => {
  const action = await order();
  for (const { faults } of network.proxies) faults.next("getrawtransaction", { refuse: -5 }, 100);
  for (let round = 0; round < 6; round++) await pass();
  expect([action?.status, action?.rejected]).toEqual(["completed", null]);
});

test("a payment isn't called refused as long as its coin is gone", async () => {
  for (const { faults } of network.proxies) {
    faults.next("sendrawtransaction", { accept: true, refuse: 7 });
    // The first question is what the coin is worth
    faults.next("getrawtransaction", {});
    faults.next("getrawtransaction", { refuse: -5 });
  }
  const told: string[] = [];
  queue.on("actionFiltered", ({ status }) => told.push(status));
  await order();
  for (let round = 0; round < 4; round++) await pass();
  expect(told).toContain("completed");
  expect(told).not.toContain("rejected");
});

test.each<[string, Fault, boolean]>([
  ["nobody was heard", { lose: true }, true],
  ["one has said that it has none", { data: { info: {} } }, false],
])("whether there are first coins stays open only when %s", async (_, fault, isOpen) => {
  const [first, second] = network.proxies;
  first?.faults.next("info", { lose: true });
  second?.faults.next("info", fault);
  const failure = await queue.host.network.proxyWithCoins(true).catch((error: unknown) => error);
  expect([isUnanswered(failure), codeOf(failure)]).toEqual([isOpen, isOpen ? "network" : "noproxywithwallet"]);
});

test("behind the gateway each node is a voice of its own", async () => {
  const fail = (code: number) => Promise.reject(new CodedError(code, { cause: { code } }));
  const said = new Map<string | undefined, () => Promise<object>>([
    ["a:1", () => fail(-5)],
    ["b:1", () => fail(408)],
    ["c:1", async () => ({ txid: "0".repeat(64) })],
  ]);
  const { wssdummy } = quietBridge();
  const gateway = {
    init: vi.fn(),
    destroy: vi.fn(),
    fetch: () => fail(-1),
    rpc: vi.fn((_, __, { node }: NodeOptions) => said.get(node)?.() ?? fail(-5)),
    voices: () => ["a:1", "b:1", "c:1"],
    wssdummy,
  };
  const proxy = network.proxy.record();
  const api = await startApi(makeHost({ proxies: [proxy], localNodeProxy: () => gateway }));
  await api.get.direct()?.api.actualping();
  const answers = await queueNetwork(api).transactionWide("0".repeat(64));
  expect(answers.map((answer) => (answer instanceof CodedError ? answer.code : "known"))).toEqual([
    -5,
    -5,
    408,
    "known",
  ]);
});
