/**
 * The player of accidents: random histories in which people do things while all trouble comes at once, and what has to be true in the
 * end. Tests of whatever carries acts or coins give it their own steps and their own judgement.
 */
import { expect } from "vitest";
import { COIN, unitsOf } from "../base/amounts";
import { Miniapp } from "../payloads/apps";
import { Comment } from "../payloads/comment";
import type { Payload } from "../payloads/payload";
import { ContentBoost } from "../payloads/scores";
import { Share } from "../payloads/share";
import { Transaction } from "../payloads/transfer";
import { HOUR, MINUTE } from "./host";
import { ann, Device, garbled, late, lost, refused, SECOND, someone, takenBut, World, type Window } from "./testing";

const HISTORIES = Number(process.env["HISTORIES"] ?? 40);
const SEED = Number(process.env["SEED"] ?? 1);
const REFUSALS = [-25, -26, 16, 261, 26, 1, 28, 2, 29, 4, 17, 21];

export interface Wish {
  readonly payload: Payload;
  /** Whom it pays; an act that pays nobody is known by its text. */
  readonly receiver: string;
  readonly mark: string;
}

export type Step = (device: Device, window: Window) => void;

export abstract class History<Order extends Wish> {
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
      garbled,
      takenBut(2000),
      takenBut(-25),
      takenBut(-26),
      takenBut(world.draw([16, 261])),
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

  /** Somebody wants another thing done. */
  protected abstract place(window: Window): void;
  /** What has gone wrong with it in the end. `times` says how often it is in a block. */
  protected abstract judgeOrder(order: Order, times: number): string[];
  /** What people do beside that. */
  protected readonly steps: readonly Step[] = [];

  protected open(device: Device): Window {
    return device.open();
  }

  protected wish(window: Window): Wish {
    const place = this.orders.length + 1;
    const receiver = someone(place);
    const mark = `order${place}`.padEnd(64, "0");
    return { payload: window.run(() => this.#draw(receiver, mark)), receiver, mark };
  }

  readonly #happenings: readonly Step[] = [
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
    (_, window) => window.run(() => window.actions.wake()),
    (device) => (device.isFull = !device.isFull),
    (device) => (device.offset = device.offset ? 0 : this.world.draw([-90_000, -600, 600, 90_000, 4e7]) * SECOND),
    () => this.world.chain.mine(this.world.draw([1, 1, 2, 16])),
    () => this.world.chain.mine(this.world.draw([1, 1, 2, 16])),
    () => this.world.chain.undo(this.world.between(1, 3)),
    () => (this.world.online = this.world.now + this.world.between(5, 300) * SECOND),
  ];

  async play(): Promise<void> {
    const { world } = this;
    for (let count = world.happens(0.3) ? 2 : 1; count > 0; count--) {
      const device = new Device(world);
      device.spread = world.draw([0, 5]);
      this.open(device);
    }
    const someWindow = (device: Device) => world.draw(device.windows);
    this.place(someWindow(world.draw(world.devices)));
    for (let step = world.between(3, 25); step > 0; step--) {
      await world.run(world.happens(0.5) ? world.between(1, 5000) : world.between(1, 200) * SECOND);
      const device = world.draw(world.devices);
      const window = someWindow(device);
      if (window.wakes <= world.now) world.draw([...this.#happenings, ...this.steps])(device, window);
    }
    await this.#calm();
  }

  /** All trouble ends, and half a day passes: now everything has to come to its end. */
  async #calm(): Promise<void> {
    const { world } = this;
    world.troubles = { flaky: 0, slow: 0, lag: 0, bad: 0, fates: [] };
    world.online = 0;
    world.pace = 15 * SECOND;
    for (const device of world.devices) Object.assign(device, { isFull: false, offset: 0 });
    for (const window of world.windows) window.wakes = 0;
    await this.#live(35);
    await world.sleep(13 * HOUR);
    await this.#live(4);
    await this.awaitPlanned();
    for (const device of world.devices) this.open(device);
    await this.#live(2);
  }

  async #live(minutes: number): Promise<void> {
    for (let minute = 0; minute < minutes; minute++) {
      await this.world.run(MINUTE);
      this.world.chain.mine();
    }
  }

  /** A planned post comes when the clock by which it was sent shows its time, however wrong that clock was. */
  protected async awaitPlanned(): Promise<void> {
    const { world } = this;
    if (world.planned <= world.now) return;
    await world.sleep(world.planned - world.now);
    await this.#live(4);
  }

  /** What is wrong in the end. */
  async judge(): Promise<string[]> {
    const { world } = this;
    const found = this.orders.flatMap((order) => this.judgeOrder(order, this.transactionsOf(order).length));
    const truth = world.chain.unspent([ann.address]).reduce((sum, { amount }) => sum + Math.round(amount * COIN), 0);
    const loaded = world.windows.map((window) => window.run(() => window.account.updateUnspents(0)));
    await world.run(MINUTE);
    await Promise.all(loaded);
    const isWrong = world.windows.some(({ account }) => Math.round(account.actualBalance().total * COIN) !== truth);
    // That nothing is left is believed only when nodes have said so often
    return isWrong && truth > 0 ? [...found, "wrong balance"] : found;
  }

  /** Those in blocks. */
  protected transactionsOf({ payload, receiver, mark }: Order): string[] {
    const { chain } = this.world;
    const txids = payload.serialize
      ? [...(this.acts.get(mark) ?? [])]
      : chain.touching([receiver]).map(({ txid }) => txid);
    return txids.filter((txid) => isInBlock(this.world, txid));
  }

  #draw(receiver: string, mark: string): Payload {
    const { world } = this;
    const amount = world.draw([0.001, 0.29, 1, 2.5, 7, 12]);
    const transfer = new Transaction();
    transfer.source.set([ann.address]);
    transfer.reciever.set([{ address: receiver, amount }]);
    transfer.feemode.set(world.draw(["include", "exclude"]));
    const subscription = Transaction.to([{ address: receiver, amount: unitsOf(amount) }], [ann.address], {
      message: "a:subscription",
    });
    const comment = new Comment("ab".repeat(32));
    comment.message.set(mark);
    comment.donate.set([{ address: receiver, amount }]);
    const [post, planned] = [new Share("en"), new Share("en")];
    for (const share of [post, planned]) {
      share.message.set(mark);
      share.tags.set(["test"]);
    }
    planned.settings.t = Math.floor(Date.now() / SECOND) + world.between(60, 7200);
    const boost = new ContentBoost(mark);
    boost.amount.set(amount);
    const app = new Miniapp();
    Object.assign(app, {
      id: mark,
      address: ann.address,
      name: "App",
      scope: "app.example",
      description: "…",
      tags: ["a"],
    });
    return world.draw([transfer, subscription, comment, post, planned, boost, app]);
  }
}

function isInBlock({ chain }: World, txid: string): boolean {
  try {
    return chain.transaction(txid).height !== undefined;
  } catch {
    return false;
  }
}

/** Plays some histories, or as many as `HISTORIES` says, and expects nothing to be wrong in any. */
export async function playHistories(begin: (seed: number) => History<Wish>): Promise<void> {
  const wrong: unknown[] = [];
  for (let seed = SEED; seed < SEED + HISTORIES; seed++) {
    const history = begin(seed);
    await history.play();
    const found = await history.judge();
    if (found.length > 0) wrong.push({ seed, found });
  }
  expect(wrong).toEqual([]);
}
