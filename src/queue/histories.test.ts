/**
 * Random histories of orders, with all trouble at once: none may be paid twice, told wrong, forgotten or left hanging.
 *
 *     HISTORIES=3000 SEED=1 npm test -- --project unit src/queue/histories     as long as you like
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { COIN } from "../base/amounts";
import { toBase58Check } from "../chain/address";
import { Comment } from "../payloads/comment";
import type { Payload } from "../payloads/payload";
import { ContentBoost } from "../payloads/scores";
import { Share } from "../payloads/share";
import { Transaction } from "../payloads/transfer";
import { HOUR, MINUTE } from "./host";
import { ann, Device, late, lost, refused, SECOND, takenBut, useOwnTime, World, type Window } from "./testing";

const HISTORIES = Number(process.env["HISTORIES"] ?? 40);
const SEED = Number(process.env["SEED"] ?? 1);
/** Refusals after which the queue tries again by itself. */
const PASSING: readonly unknown[] = [1, 261, 28, 37];
const REFUSALS = [-25, -26, 16, 261, 26, 1, 28, 2, 29, 4, 17, 21];

beforeEach(useOwnTime);
afterEach(() => {
  vi.restoreAllMocks();
});

interface Order {
  readonly payload: Payload;
  /** Whom it pays; an act that pays nobody is known by its text. */
  readonly receiver: string;
  readonly mark: string;
  readonly told: Set<string>;
  id: string;
  hasFailed: boolean;
}

class History {
  readonly world: World;
  readonly orders: Order[] = [];
  /** Transactions by the mark that they carry. */
  readonly acts = new Map<string, Set<string>>();

  constructor(seed: number) {
    const world = new World(seed, 1 + (seed % 8));
    this.world = world;
    const some = (most: number) => (world.happens(0.5) ? most * world.random() : 0);
    const fates = [
      lost,
      takenBut(2000),
      takenBut(-25),
      takenBut(-26),
      late(world.between(1, 110) * SECOND),
      ...Array.from({ length: 4 }, () => refused(world.draw(REFUSALS))),
    ];
    world.troubles = { flaky: some(0.4), slow: some(0.3), lag: some(1), bad: some(0.8), fates };
    world.chain.listeners.act.add(({ txid, record }) => {
      const text = JSON.stringify(record ?? "");
      for (const { mark } of this.orders)
        if (text.includes(mark)) this.acts.set(mark, (this.acts.get(mark) ?? new Set()).add(txid));
    });
  }

  open(device: Device): void {
    const window = device.open();
    window.actions.on("actionFiltered", ({ action, status }) => {
      const order = this.orders.find(({ id, payload }) => id === action.id || payload === action.object);
      if (!order) return;
      order.id = action.id;
      order.told.add(status === "rejected" && PASSING.includes(action.rejected) ? "waits" : status);
    });
  }

  place(window: Window): void {
    const place = this.orders.length + 1;
    const receiver = toBase58Check(new Uint8Array(20).fill(place), 0x37);
    const mark = `order${place}`.padEnd(64, "0");
    const payload = window.run(() => this.#draw(receiver, mark));
    const order: Order = { payload, receiver, mark, told: new Set(), id: "", hasFailed: false };
    this.orders.push(order);
    const settings = this.world.draw([{}, { rejectIfError: true }]);
    const placed = window.run(() => window.actions.addActionAndSendIfCan(payload, undefined, ann.address, settings));
    placed.catch(() => (order.hasFailed = true));
  }

  /** What the person and others do meanwhile. */
  readonly happenings: readonly ((device: Device, window: Window) => void)[] = [
    (_, window) => {
      if (this.orders.length < 4) this.place(window);
    },
    (device, window) => {
      window.close();
      this.open(device);
    },
    (device) => {
      if (device.windows.length < 3) this.open(device);
    },
    (_, window) => (window.wakes = this.world.now + this.world.between(10, 900) * SECOND),
    (device) => (device.isFull = !device.isFull),
    (device) => (device.offset = device.offset ? 0 : this.world.draw([-90_000, -600, 600, 90_000, 4e7]) * SECOND),
    () => this.world.chain.mine(this.world.draw([1, 1, 2, 16])),
    () => this.world.chain.mine(this.world.draw([1, 1, 2, 16])),
    (_, window) => {
      const order = this.world.draw(this.orders);
      const cancelled = window.run(() => window.actions.cancelAction(ann.address, order.id));
      cancelled.then(
        () => (order.hasFailed = true),
        () => {},
      );
    },
  ];

  async play(): Promise<void> {
    const { world } = this;
    for (let device = 0; device < (world.happens(0.3) ? 2 : 1); device++) this.open(new Device(world));
    const someWindow = (device: Device) => world.draw(device.windows);
    this.place(someWindow(world.draw(world.devices)));
    for (let step = world.between(3, 25); step > 0; step--) {
      await world.run(world.happens(0.5) ? world.between(1, 5000) : world.between(1, 200) * SECOND);
      const device = world.draw(world.devices);
      const window = someWindow(device);
      if (window.wakes <= world.now) world.draw(this.happenings)(device, window);
    }
    await this.calm();
  }

  /** All trouble ends, and half a day passes: now everything has to come to its end. */
  async calm(): Promise<void> {
    const { world } = this;
    world.troubles = { flaky: 0, slow: 0, lag: 0, bad: 0, fates: [] };
    world.pace = 15 * SECOND;
    for (const device of world.devices) Object.assign(device, { isFull: false, offset: 0 });
    for (const window of world.windows) window.wakes = 0;
    const live = async (minutes: number) => {
      for (let minute = 0; minute < minutes; minute++) {
        await world.run(MINUTE);
        world.chain.mine();
      }
    };
    await live(35);
    await world.sleep(13 * HOUR);
    await live(4);
    for (const device of world.devices) this.open(device);
    await live(2);
  }

  /** What is wrong in the end. */
  async judge(): Promise<string[]> {
    const { world } = this;
    const found = this.orders.flatMap((order) => this.#judge(order));
    const truth = world.chain.unspent([ann.address]).reduce((sum, { amount }) => sum + Math.round(amount * COIN), 0);
    const loaded = world.windows.map((window) => window.run(() => window.account.updateUnspents(0)));
    await world.run(MINUTE);
    await Promise.all(loaded);
    const isWrong = world.windows.some(({ account }) => Math.round(account.actualBalance().total * COIN) !== truth);
    return isWrong ? [...found, "wrong balance"] : found;
  }

  #judge({ payload, receiver, mark, told, hasFailed, id }: Order): string[] {
    const { chain } = this.world;
    const txids = payload.serialize
      ? [...(this.acts.get(mark) ?? [])]
      : chain.touching([receiver]).map(({ txid }) => txid);
    const times = txids.filter((txid) => isInBlock(this.world, txid)).length;
    const shown = new Set(this.world.windows.map(({ actions }) => actions.getActionById(id)?.status));
    const wrongs: readonly (readonly [string, boolean])[] = [
      ["paid twice", times > 1],
      ["called done, but not paid", times === 0 && (told.has("completed") || shown.has("completed"))],
      ["called refused, but paid", times > 0 && (hasFailed || told.has("rejected") || shown.has("rejected"))],
      ["left hanging", shown.has("relay") || shown.has("sent")],
      ["forgotten", !["completed", "rejected", "waits"].some((status) => told.has(status))],
    ];
    return wrongs.filter(([, isSo]) => isSo).map(([wrong]) => `${payload.type} ${wrong}`);
  }

  #draw(receiver: string, mark: string): Payload {
    const { world } = this;
    const amount = world.draw([0.001, 0.29, 1, 2.5, 7, 12]);
    const transfer = new Transaction();
    transfer.source.set([ann.address]);
    transfer.reciever.set([{ address: receiver, amount }]);
    transfer.feemode.set(world.draw(["include", "exclude"]));
    const comment = new Comment("ab".repeat(32));
    comment.message.set(mark);
    comment.donate.set([{ address: receiver, amount }]);
    const post = new Share("en");
    post.message.set(mark);
    post.tags.set(["test"]);
    const boost = new ContentBoost(mark);
    boost.amount.set(amount);
    return world.draw([transfer, transfer, comment, post, boost]);
  }
}

function isInBlock({ chain }: World, txid: string): boolean {
  try {
    return chain.transaction(txid).height !== undefined;
  } catch {
    return false;
  }
}

test("whatever happens, every order is paid once, or refused and not paid", async () => {
  const wrong: unknown[] = [];
  for (let seed = SEED; seed < SEED + HISTORIES; seed++) {
    const history = new History(seed);
    await history.play();
    const found = await history.judge();
    if (found.length > 0) wrong.push({ seed, found });
  }
  expect(wrong).toEqual([]);
}, 3_600_000);
