/**
 * Payments while the road to the network changes: proxies end and return, nodes fall silent or out of step, answers get lost. All is real but the clock.
 *
 *     HISTORIES=300 SEED=1 npm test -- --project unit src/queue/roads     as long as you like
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { startNetwork, type Network } from "../../localnet/network";
import { needNodes } from "../../localnet/nodes/testing";
import { Chance } from "../../localnet/people/chance";
import type { Fault } from "../../localnet/proxy/faults";
import { CodedError } from "../base/coded-error";
import { ECPair } from "../chain/ecpair";
import type { Api } from "../net/api";
import { LocalNodeProxy } from "../net/localnode/gateway";
import { returnToServers } from "../net/localnode/gateway-return";
import { makePool, phoneHttp } from "../net/localnode/node-testing";
import { LocalNodeTransport } from "../net/localnode/transport";
import { LocalNodePeertube } from "../net/localnode/video-servers";
import { makeHost, startApi } from "../net/testing";
import { Transaction } from "../payloads/transfer";
import { Actions } from "./actions";
import { queueNetwork } from "./network";

const HISTORIES = Number(process.env["HISTORIES"] ?? 12);
const SEED = Number(process.env["SEED"] ?? 1);
/** In base units. */
const AMOUNT = 0.01;

let network: Network;
let now: number;

beforeEach(async (context) => {
  needNodes(context);
  now = Math.floor(Date.now() / 1000);
  vi.useFakeTimers({ toFake: ["Date"], now: now * 1000 });
  network = await startNetwork({ proxies: 2, nodes: 6, openNodes: true, clock: () => now });
});
afterEach(async () => {
  await network.close();
  vi.useRealTimers();
});

const SENDING = ["sendrawtransaction", "getrawtransaction"] as const;
const FAULTS: readonly Fault[] = [
  { lose: true },
  { accept: true, lose: true },
  { accept: true, status: 502 },
  { accept: true, garbage: true },
  { accept: true, refuse: -25 },
  { accept: true, refuse: -28 },
  { refuse: -28 },
  { refuse: -5 },
  { refuse: 7 },
];

interface Line {
  step: () => Promise<void>;
  /** Makes the gateway look at its nodes anew. In a page its timers do that, but here the clock runs ahead of them. */
  lookAtNodes: () => void;
}

class History {
  readonly #chance: Chance;
  readonly #api: Api;
  readonly #queue: Actions;
  readonly #look: () => void;
  readonly #line: Line;
  readonly #down = new Set<Network["proxy"]>();
  readonly #told = new Set<string>();
  #isCalm = true;
  /** One thing happens after the other: a proxy that ends while it returns would be neither there nor gone. */
  #happening = Promise.resolve();

  private constructor(seed: number, api: Api, storage: Map<string, string>, line: Line) {
    line.step = () => this.#step();
    this.#line = line;
    this.#chance = new Chance(`roads ${seed}`);
    this.#api = api;
    const list = { list: api, storage: { getItem: (key: string) => storage.get(key) ?? null }, isSeen: () => true };
    this.#look = () => returnToServers(list)();
    this.#queue = openQueue(api);
    this.#queue.on("actionFiltered", ({ status }) => this.#told.add(status));
  }

  static async open(seed: number): Promise<History> {
    for (const { faults } of [...network.proxies, ...network.nodes]) faults?.forget();
    reviveNodes();
    const line: Line = { step: async () => {}, lookAtNodes: () => {} };
    const over =
      <Asked extends readonly unknown[], Answer>(ask: (...asked: Asked) => Promise<Answer>) =>
      async (...asked: Asked): Promise<Answer> => {
        await line.step();
        const answer = await ask(...asked);
        await line.step();
        return answer;
      };
    const transport = new LocalNodeTransport({ fetch, http: { send: over(phoneHttp.send) } });
    const gateway = () =>
      new LocalNodeProxy({
        pool: makePool(network.nodes, {
          now: Date.now,
          transport,
          onReturn: (look) => {
            line.lookAtNodes = look;
            return () => {};
          },
        }),
        servers: new LocalNodePeertube({
          list: undefined,
          test: false,
          storage: { getItem: () => null, setItem: () => false },
          get: () => Promise.reject(new CodedError(404)),
          now: Date.now,
          random: Math.random,
        }),
        test: false,
        fixed: () => undefined,
        now: Date.now,
      });
    const proxies = network.proxies.map((proxy) => proxy.record());
    // Connections that the history before has left may be dead, and nobody has noticed yet
    for (const { port } of proxies)
      await vi.waitFor(() => fetch(`http://localhost:${port}/ping`, { method: "POST" }), { interval: 1 });
    const host = makeHost({ proxies, localNodeProxy: gateway, fetch: over(fetch) });
    const api = await startApi(host);
    return new History(seed, api, host.stored, line);
  }

  /** What is wrong in the end. */
  async play(receiver: string): Promise<readonly string[]> {
    const paid = () => network.payments.get(receiver) ?? 0;
    const before = paid();
    const account = this.#queue.addAccount(personCalled("Nora Vance").address);
    account.setStatus(true);
    await account.updateUnspents(0);
    // Whoever gets the payment may answer wrongly
    for (const { faults } of [...network.proxies, ...network.nodes])
      if (this.#chance.number() < 0.3)
        faults?.next("sendrawtransaction", this.#chance.pick(FAULTS), this.#chance.between(1, 3));
    const transfer = new Transaction();
    transfer.source.set(account.address);
    transfer.reciever.set({ address: receiver, amount: AMOUNT });
    this.#isCalm = false;
    await this.#queue.addActionAndSendIfCan(transfer).catch(() => undefined);
    for (let step = this.#chance.between(1, 8); step > 0; step--) {
      await this.#happen();
      await this.#pass();
    }
    this.#isCalm = true;
    await this.#happening;
    // Half of the histories end without any proxy
    if (this.#chance.number() < 0.5) await this.#return();
    reviveNodes();
    const [action] = account.getActions();
    for (let round = 0; round < 60 && !["completed", "rejected"].includes(action?.status ?? ""); round++)
      await this.#pass();
    const times = paid() - before;
    await this.#return();
    this.#queue.destroy();
    this.#api.destroy();
    const status = action?.status ?? "never placed";
    const wrongs: readonly (readonly [string, boolean])[] = [
      ["paid twice", times > 1],
      ["called refused, but paid", times > 0 && (status === "rejected" || this.#told.has("rejected"))],
      ["called done, but not paid", times === 0 && status === "completed"],
      [`left hanging: ${status}`, !["completed", "rejected"].includes(status)],
    ];
    return wrongs.filter(([, isSo]) => isSo).map(([wrong]) => wrong);
  }

  /** Before a question arrives, and before its answer does. */
  async #step(): Promise<void> {
    if (this.#isCalm) return;
    const luck = this.#chance.number();
    if (luck < 0.2) await this.#happen();
    else if (luck < 0.35) throw new TypeError("Failed to fetch");
  }

  #happen(): Promise<void> {
    const chance = this.#chance;
    const happenings: readonly (() => void | Promise<void>)[] = [
      () => this.#end(),
      () => this.#end(),
      () => this.#return(),
      () => this.#return(),
      () => chance.pick(network.proxies).faults.next(chance.pick(SENDING), chance.pick(FAULTS), chance.between(1, 3)),
      () => chance.pick(network.nodes).faults?.next(chance.pick(SENDING), chance.pick(FAULTS), chance.between(1, 3)),
      () => chance.pick(network.nodes).faults?.next(chance.pick(SENDING), chance.pick(FAULTS), chance.between(1, 3)),
      () => void (chance.pick(network.nodes).isDead = true),
      reviveNodes,
    ];
    return (this.#happening = this.#happening.then(chance.pick(happenings)));
  }

  async #end(): Promise<void> {
    for (const proxy of network.proxies) {
      if (this.#down.has(proxy)) continue;
      this.#down.add(proxy);
      await proxy.close();
    }
  }

  async #return(): Promise<void> {
    for (const proxy of this.#down) await proxy.listen();
    this.#down.clear();
    this.#look();
  }

  async #pass(): Promise<void> {
    now += 130;
    vi.setSystemTime(now * 1000);
    network.world.chain.mine();
    this.#line.lookAtNodes();
    await Promise.all([...this.#queue.getAccounts().values()].map((account) => account.processing()));
  }
}

function reviveNodes(): void {
  for (const node of network.nodes) node.isDead = false;
}

function personCalled(name: string) {
  const person = network.world.people.find((one) => one.name === name);
  if (!person) throw new Error(`Nobody here is called ${name}`);
  return person;
}

function openQueue(api: Api): Actions {
  const { address, privateKey } = personCalled("Nora Vance");
  const keyPair = ECPair.fromPrivateKey(privateKey);
  const stored = new Map<string, string>();
  return new Actions({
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
    now: Date.now,
    timeDifference: () => 0,
    random: () => 0.5,
    signedIn: () => ({ address, keyPair }),
    walletAddresses: () => [],
    videoReady: () => Promise.resolve(true),
    log: () => {},
  });
}

test("however the road changes, a payment arrives once or not at all, and none is called refused that has arrived", async () => {
  const wrong: unknown[] = [];
  for (let seed = SEED; seed < SEED + HISTORIES; seed++) {
    const history = await History.open(seed);
    const found = await history.play(network.world.people[20 + (seed % 100)]?.address ?? "");
    if (found.length > 0) wrong.push({ seed, found });
  }
  expect(wrong).toEqual([]);
}, 3_600_000);
