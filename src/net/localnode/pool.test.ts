import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { CAST, SEEDS } from "../../../localnet/nodes/cast";
import { needNodes } from "../../../localnet/nodes/testing";
import { CodedError } from "../../base/coded-error";
import { waitPromise } from "../../base/wait";
import { makePool, openNodes, phoneHttp, storeInMemory } from "./node-testing";
import type { PoolHost } from "./pool";
import { LocalNodeTransport } from "./transport";

test("three nodes that name the same latest block serve at once, before all is known of everybody", async (context) => {
  needNodes(context);
  const { world, nodes } = await openNodes(["forked", "forked", "well", "well", "well"]);
  const real = new LocalNodeTransport({ fetch, http: phoneHttp });
  const send: typeof real.send = (node, path, call, timeout) =>
    call.method === "getlastblocks" ? new Promise(() => {}) : real.send(node, path, call, timeout);
  const pool = makePool(nodes, { transport: { send } });
  void pool.init();
  const wells = nodes.filter(({ character }) => character === "well").map(({ key }) => key);
  expect(wells).toContain((await pool.best()).key);
  expect(pool.common).toMatchObject(world.chain.info().lastblock);
});

test("of twenty nodes only those that are well are asked, whatever the others claim", async (context) => {
  needNodes(context);
  const { world, nodes } = await openNodes(CAST);
  const characters = new Map(nodes.map(({ key, character }) => [key, character]));
  for (let run = 0; run < 6; run += 1) {
    const pool = makePool(nodes.slice(0, SEEDS.length));
    void pool.init();
    const asked = [await pool.best(), await pool.best(), ...pool.several(9)];
    expect(pool.common).toMatchObject(world.chain.info().lastblock);
    expect(Math.abs((pool.common?.time ?? 0) - world.clock())).toBeLessThan(3);
    await pool.init();
    world.chain.mine();
    const follows = () => {
      const isUpToDate = pool.common?.height === world.chain.height;
      world.chain.mine();
      return isUpToDate;
    };
    await expect.poll(follows).toBe(true);
    asked.push(await pool.best(), ...pool.several(Infinity));
    const others = asked.map(({ key }) => characters.get(key)).filter((one) => one !== "well" && one !== "slow");
    expect(others).toEqual([]);
    pool.destroy();
  }
});

test("nodes tell of blocks and of others, which take over when all seeds are gone", async (context) => {
  needNodes(context);
  const { world, nodes } = await openNodes(["well", "well", "well", "well", "lagging", "forked", "well"]);
  const store = storeInMemory();
  const pool = makePool(nodes.slice(0, 3), { store });
  const heights: number[] = [];
  pool.onBlock((height) => heights.push(height));
  await pool.init();
  const well = nodes.filter(({ character }) => character === "well");
  await expect.poll(() => new Set(store.kept.keys())).toEqual(new Set(well.map(({ key }) => key)));
  const listening = nodes.slice(0, 3).map(() => expect.objectContaining({ service: true }) as object);
  await expect.poll(() => pool.several(9).map((node) => node.export())).toEqual(listening);
  world.chain.mine();
  await expect.poll(() => heights).toEqual([world.chain.height - 1, world.chain.height]);

  await Promise.all(nodes.slice(0, 3).map((node) => node.close()));
  const ask = async () => (await pool.best()).call("getnodeinfo", []);
  await expect.poll(ask).toMatchObject({ lastblock: { height: world.chain.height } });
  const others = well.slice(3).map(({ key }) => key);
  expect(others).toContain((await pool.best()).key);
});

/** Nodes without a network: each answers at once what the test lets it say. */
class Model {
  readonly nodes = new Map<
    string,
    { height: number; ahead: number; isDead: boolean; late?: number; hash?: string; hidesBlocks?: boolean }
  >();
  asked: string[] = [];
  isOnline = true;
  comeBack = () => {};

  constructor(hosts: readonly string[], height = 3_900_000) {
    for (const host of hosts) this.nodes.set(host, { height, ahead: 0, isDead: false });
  }

  get host(): Partial<PoolHost> {
    return {
      transport: { send: ({ host }, _, { method }) => this.#answer(host, method) },
      isOnline: () => this.isOnline,
      onReturn: (hear) => {
        this.comeBack = hear;
        return () => {};
      },
      openSocket: () => {
        throw new Error("Not here");
      },
    };
  }

  pool(given: Partial<PoolHost> = {}) {
    return makePool(
      [...this.nodes.keys()].map((host) => ({ host })),
      { ...this.host, ...given },
    );
  }

  set(change: object, ...hosts: readonly string[]): void {
    for (const host of hosts.length > 0 ? hosts : this.nodes.keys()) Object.assign(this.nodes.get(host) ?? {}, change);
  }

  async #answer(host: string, method: string) {
    if (method === "getnodeinfo") this.asked.push(host);
    const node = this.nodes.get(host);
    if (node?.late) await waitPromise(node.late);
    if (!node || node.isDead || !this.isOnline) throw new CodedError(-1);
    const hashOf = (height: number) => `${node.hash ?? ""}${height}`;
    const { height } = node;
    const answers: Record<string, unknown> = {
      getnodeinfo: {
        chain: "main",
        version: "1",
        time: Date.now() / 1000 + node.ahead,
        lastblock: { height, hash: hashOf(height) },
      },
      getlastblocks: Array.from({ length: node.hidesBlocks ? 0 : 10 }, (_, depth) => ({
        height: height - depth,
        hash: hashOf(height - depth),
      })),
    };
    return { status: 200, body: { result: answers[method] ?? [] } };
  }
}

const FIVE = ["a.example", "b.example", "c.example", "d.example", "e.example"];
const MINUTE = 60_000;

beforeEach(({ task }) => {
  if (!task.name.startsWith("in time: ")) return;
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
});

test("in time: a pool that began without a network asks ever less often, and works once there is one", async () => {
  const model = new Model(FIVE);
  model.set({ isDead: true });
  const pool = model.pool();
  const failed = pool
    .init()
    .then(() => pool.best())
    .catch((error: unknown) => error);
  await vi.advanceTimersByTimeAsync(MINUTE);
  expect(await failed).toMatchObject({ code: -1 });
  model.asked = [];
  await vi.advanceTimersByTimeAsync(60 * MINUTE);
  expect(model.asked.length).toBeLessThan(5 * 20);

  // Nobody says that the network is back: whoever asks learns it
  model.set({ isDead: false });
  expect(pool.works).toBe(false);
  const found = pool.best();
  await vi.advanceTimersByTimeAsync(1000);
  expect((await found).isUsable).toBe(true);

  model.set({ isDead: true });
  for (const node of pool.several(9)) for (const _ of "ab") await node.call("getcontents", []).catch(() => {});
  expect(pool.works).toBe(false);
  await vi.advanceTimersByTimeAsync(60 * MINUTE);
  model.set({ isDead: false });
  model.comeBack();
  await vi.advanceTimersByTimeAsync(1000);
  expect(pool.works).toBe(true);
});

test("in time: whoever kept asking without a network finds nodes soon after it is back, also if nobody says so", async () => {
  const model = new Model(FIVE);
  model.isOnline = false;
  const pool = model.pool();
  void pool.init();
  for (let attempt = 0; attempt < 20; attempt += 1) {
    await vi.advanceTimersByTimeAsync(MINUTE / 6);
    await expect(pool.best()).rejects.toMatchObject({ code: -1 });
  }
  model.isOnline = true;
  await vi.advanceTimersByTimeAsync(MINUTE / 6);
  expect(pool.works).toBe(true);
});

test("in time: who falls behind, lies or leaves the chain isn't called until it agrees again", async () => {
  const model = new Model(FIVE);
  const pool = model.pool();
  void pool.init();
  await vi.advanceTimersByTimeAsync(5000);
  const isCalled = (host: string) => pool.several(9).some((node) => node.host === host);
  const wait = async () => {
    // Only who uses the pool keeps it asking for heights
    for (let half = 0; half < 4; half += 1) {
      await pool.best();
      await vi.advanceTimersByTimeAsync(MINUTE / 2);
    }
  };
  const used = pool.several(9).map(({ host }) => host);
  const [bad = "", ...good] = used;
  expect(good.length).toBeGreaterThanOrEqual(2);
  for (const fault of [{ height: 3_900_900 }, { height: 3_899_000 }, { hash: "other", height: 3_900_000 }]) {
    model.set({ ...fault, ahead: 90_000 }, bad);
    await wait();
    expect([isCalled(bad), ...good.map(isCalled)]).toEqual([false, ...good.map(() => true)]);
    expect(pool.common).toMatchObject({ height: 3_900_000, hash: "3900000", time: Math.floor(Date.now() / 1000) });
    model.set({ height: 3_900_000, ahead: 0, hash: undefined }, bad);
    await wait();
    expect(isCalled(bad)).toBe(true);
  }
});

test("in time: who has left the chain and hides its blocks is known by what it said before", async () => {
  const model = new Model(FIVE);
  const pool = model.pool();
  void pool.init();
  await vi.advanceTimersByTimeAsync(5000);
  const [bad = "", ...good] = pool.several(9).map(({ host }) => host);
  model.set({ hash: "other", hidesBlocks: true }, bad);
  for (let height = 3_900_001; height < 3_900_007; height += 1) {
    model.set({ height });
    await pool.best();
    await vi.advanceTimersByTimeAsync(MINUTE);
  }
  expect(pool.several(9).map(({ host }) => host)).toEqual(expect.arrayContaining(good));
  expect(pool.several(9).map(({ host }) => host)).not.toContain(bad);
});

test("in time: when the device's clock is set, the nodes are asked for the time again", async () => {
  const model = new Model(FIVE);
  const pool = model.pool();
  void pool.init();
  await vi.advanceTimersByTimeAsync(5000);
  const time = Math.floor(Date.now() / 1000);
  for (const seconds of [86_400, -3600]) {
    vi.setSystemTime((time + seconds) * 1000);
    model.set({ ahead: -seconds });
    await pool.learnTime();
    expect(pool.common?.time).toBe(time);
  }
  model.asked = [];
  await pool.learnTime();
  expect(model.asked).toEqual([]);
});

test("in time: a pool that failed works at once when the clock has been set back", async () => {
  const model = new Model(FIVE);
  model.set({ isDead: true });
  const pool = model.pool();
  void pool.init();
  await vi.advanceTimersByTimeAsync(MINUTE);
  await expect(pool.best()).rejects.toMatchObject({ code: -1 });
  vi.setSystemTime(Date.now() - 86_400_000);
  model.set({ isDead: false });
  expect((await pool.best()).isUsable).toBe(true);
});

test("in time: lines to nodes end when Tor is on for everything", async () => {
  const model = new Model(FIVE);
  const lines: { readonly close: () => void }[] = [];
  let mayOpenSocket = true;
  const openSocket = () => {
    const line = Object.assign(new EventTarget(), { readyState: 1, close: vi.fn() });
    lines.push(line);
    return line as unknown as WebSocket;
  };
  const pool = model.pool({ openSocket, mayOpenSocket: () => mayOpenSocket });
  void pool.init();
  await vi.advanceTimersByTimeAsync(5000);
  mayOpenSocket = false;
  await vi.advanceTimersByTimeAsync(5000);
  expect(lines.length).toBeGreaterThan(2);
  for (const { close } of lines) expect(close).toHaveBeenCalled();
});

test("in time: a height that only the first node has claimed hides no block that comes", async () => {
  const model = new Model(FIVE.slice(0, 3));
  model.set({ isDead: true });
  model.set({ isDead: false, height: 4_000_000 }, "a.example");
  const pool = model.pool();
  const heights: number[] = [];
  pool.onBlock((height) => heights.push(height));
  void pool.init();
  const only = pool.best();
  await vi.advanceTimersByTimeAsync(MINUTE);
  expect((await only).host).toBe("a.example");
  model.set({ isDead: false }, "b.example", "c.example");
  await vi.advanceTimersByTimeAsync(5 * MINUTE);
  expect(heights).toEqual([4_000_000, 3_900_000]);
});

test("in time: on a slow line nobody believes the first voice", async () => {
  const model = new Model(FIVE);
  model.set({ late: 4000 });
  model.set({ late: 10, height: 4_000_000 }, "a.example");
  const pool = model.pool();
  void pool.init();
  const first = pool.best();
  await vi.advanceTimersByTimeAsync(5000);
  expect((await first).host).not.toBe("a.example");
  expect(pool.common?.height).toBe(3_900_000);
});

test("in time: where the first nodes don't agree, a silent one among them holds nobody up", async () => {
  const model = new Model([...FIVE, "f.example", "g.example", "h.example"]);
  model.set({ late: 20_000 }, "a.example");
  model.set({ hash: "other" }, "b.example", "c.example");
  // They are asked in their order
  const pool = model.pool({ random: () => 0.999 });
  void pool.init();
  await vi.advanceTimersByTimeAsync(100);
  expect(pool.works).toBe(true);
});

test("in time: nodes of former days that have conspired since are not believed before the seeds are heard", async () => {
  const conspirators = ["x.example", "y.example", "z.example"];
  const model = new Model([...FIVE, ...conspirators]);
  model.set({ late: 2000 }, ...FIVE);
  model.set({ hash: "other" }, ...conspirators);
  const store = storeInMemory(conspirators.map((host) => ({ key: `${host}:38081`, host })));
  const pool = model.pool({ store, seeds: FIVE.map((host) => ({ host })) });
  void pool.init();
  const first = pool.best();
  await vi.advanceTimersByTimeAsync(5000);
  expect(FIVE).toContain((await first).host);
  expect(pool.common?.hash).toBe("3900000");
});

test("in time: without lines for news the pool asks for heights while it is used, and rests otherwise", async () => {
  const model = new Model(FIVE);
  const pool = model.pool();
  const heights: number[] = [];
  pool.onBlock((height) => heights.push(height));
  void pool.init();
  await vi.advanceTimersByTimeAsync(MINUTE);
  await pool.best();
  model.set({ height: 3_900_002 });
  await vi.advanceTimersByTimeAsync(MINUTE / 2 + 5000);
  expect(heights).toEqual([3_900_000, 3_900_002]);
  await vi.advanceTimersByTimeAsync(10 * MINUTE);
  model.asked = [];
  await vi.advanceTimersByTimeAsync(60 * MINUTE);
  expect(model.asked).toEqual([]);

  // A night later nobody who answers first is the odd one out
  model.set({ height: 3_900_600 });
  expect((await pool.best()).isUsable).toBe(true);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(pool.common?.height).toBe(3_900_600);
});

test("in time: whoever waits for a node goes by the clock, and the person's own node holds", async () => {
  const model = new Model(FIVE);
  const pool = model.pool();
  await expect(pool.best()).rejects.toMatchObject({ code: -1 });
  const late = model.pool({ transport: { send: () => new Promise(() => {}) } });
  void late.init();
  const failed = late.best({ until: Date.now() + 2000 }).catch((error: unknown) => error);
  await vi.advanceTimersByTimeAsync(2000);
  expect(await failed).toMatchObject({ code: "actions_rejectedByTime" });

  void pool.init();
  await vi.advanceTimersByTimeAsync(1000);
  model.set({ isDead: true }, "e.example");
  pool.fix("e.example:38081");
  expect((await pool.best()).host).toBe("e.example");
  pool.fix("gone.example:38081");
  expect((await pool.best()).isUsable).toBe(true);
});

test("in time: nodes of former days help when all seeds are gone, apart from bad ones and those of other networks", async () => {
  const model = new Model(["seed.example", "kept.example", "old.example", "127.4.4.4"]);
  model.set({ isDead: true }, "seed.example");
  const kept = (host: string, version = "1") => ({ key: `${host}:38081`, host, version, bchain: "main" });
  const store = storeInMemory([kept("kept.example"), kept("old.example", "0.21.3"), kept("127.4.4.4")]);
  const pool = model.pool({ store, seeds: [{ host: "seed.example" }] });
  void pool.init();
  await vi.advanceTimersByTimeAsync(5000);
  expect((await pool.best()).host).toBe("kept.example");
  expect(new Set(model.asked)).toEqual(new Set(["seed.example", "kept.example"]));
  expect(store.kept.has("old.example:38081")).toBe(false);
});

test("in time: a pool that is closed while it begins stays closed, and can begin again", async () => {
  const model = new Model(FIVE);
  const pool = model.pool();
  void pool.init();
  pool.destroy();
  await vi.advanceTimersByTimeAsync(MINUTE);
  expect([pool.works, pool.several(9), vi.getTimerCount()]).toEqual([false, [], 0]);
  void pool.init();
  await vi.advanceTimersByTimeAsync(1000);
  expect(pool.works).toBe(true);
});
