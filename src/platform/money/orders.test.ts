/**
 * Random histories of payments: pressed twice and in several windows, answers lost, windows closed, devices full. Each is paid once or not
 * at all, and what people are told is true. What shops ask for by links has histories of its own, in components/external/paying.test.ts.
 *
 *     HISTORIES=3000 SEED=1 npm test -- --project unit src/platform/money/orders     as long as you like
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { COIN, units, type Coins } from "../../base/amounts";
import { makeid } from "../../base/ids";
import { ContentBoost } from "../../payloads/scores";
import { Transaction } from "../../payloads/transfer";
import { Queue } from "../../queue/queue";
import { Scope } from "../../base/scope";
import { CodedError, codeOf } from "../../base/coded-error";
import { MINUTE } from "../../queue/host";
import { History, playHistories, type Step, type Wish } from "../../queue/histories-testing";
import {
  ann,
  bob,
  Device,
  late,
  lost,
  purse,
  refused,
  refusedAndLate,
  SECOND,
  someone,
  takenBut,
  useOwnTime,
  World,
  type Window,
} from "../../queue/testing";
import OrdersService, { type Order, type Outcome } from "./orders.service";

beforeEach(useOwnTime);
afterEach(() => {
  vi.restoreAllMocks();
});

interface Press {
  /** Who was signed in. */
  readonly address: string;
  outcome?: Outcome;
}

interface Payment extends Wish {
  readonly device: Device;
  readonly id: string;
  readonly presses: Press[];
  readonly ifNotNow: "wait" | "refuse" | undefined;
  /** Cancelled, and not pressed since. */
  isOff: boolean;
}

const services = new WeakMap<Window, OrdersService>();

function serviceOf(window: Window): OrdersService {
  const Actions = { orders: () => Promise.resolve(window.actions.orders) };
  const address = {
    get value() {
      return window.person.address;
    },
  };
  const service = services.get(window) ?? new OrdersService({ Actions, user: { address } });
  services.set(window, service);
  return service;
}

const pay = (window: Window, order: Order) => window.run(() => serviceOf(window).pay(order));

class Payments extends History<Payment> {
  constructor(seed: number) {
    super(seed);
    for (let coin = 0; coin < 4; coin++) this.world.chain.give(bob.address, 10 * COIN);
    this.world.chain.mine(2);
  }

  protected place(window: Window): void {
    const ifNotNow = this.world.draw(["wait", "refuse", undefined] as const);
    this.orders.push({
      ...this.wish(window),
      device: window.device,
      id: makeid(),
      presses: [],
      ifNotNow,
      isOff: false,
    });
    this.#press(this.orders.at(-1) as Payment, this.world.happens(0.5) ? [window] : window.device.windows);
  }

  /** In several windows at once, or twice in one. */
  #press(payment: Payment, windows: readonly Window[]): Press[] {
    const presses = windows.map((window) => {
      payment.isOff = false;
      const press: Press = { address: window.person.address };
      void pay(window, payment).then((outcome) => (press.outcome = outcome));
      return press;
    });
    payment.presses.push(...presses);
    return presses;
  }

  #pressAgain(device: Device, windows: readonly Window[]): void {
    const known = this.orders.filter((payment) => payment.device === device);
    if (known.length > 0) this.#press(this.world.draw(known), windows);
  }

  protected override readonly steps: readonly Step[] = [
    (device, window) => this.#pressAgain(device, [window]),
    (device, window) => this.#pressAgain(device, [window, window]),
    (device) => this.#pressAgain(device, device.windows),
    (device, window) => {
      const payment = this.world.draw(this.orders);
      if (payment.device !== device) return;
      const before = payment.presses.length;
      const cancelled = window.run(() => serviceOf(window).cancel(payment.id));
      cancelled.then(
        () => {
          // Whoever has pressed since wants it again
          payment.isOff = payment.presses.length === before;
          if (this.world.happens(0.3)) this.#press(payment, device.windows);
        },
        () => {},
      );
    },
    (_, window) => window.signIn(window.person === ann ? bob : ann),
  ];

  protected judgeOrder(payment: Payment, times: number): string[] {
    const { payload, device, id, presses, isOff } = payment;
    const told = presses.map(({ outcome }) => outcome?.status);
    const payers = this.transactionsOf(payment).map((txid) => this.world.chain.transaction(txid).vin[0]?.address);
    const isInvented = ({ outcome }: Press) => outcome?.status === "sent" && !this.world.accepted.has(outcome.txid);
    const found = device.windows.map(({ actions }) => actions.orders.find(id));
    const isTrue = (outcome: Outcome | undefined) =>
      outcome?.status === "sent"
        ? this.transactionsOf(payment).includes(outcome.txid)
        : times === 0 && (!outcome || outcome.status === "refused");
    const wrongs: readonly (readonly [string, boolean])[] = [
      ["paid twice", times > 1],
      ["called refused, but paid", times > 0 && told.every((status) => status === "refused")],
      ["cancelled, but paid", times > 0 && isOff],
      ["paid by somebody else", payers.some((payer) => !presses.some(({ address }) => address === payer))],
      ["called sent, but no node has it", presses.some(isInvented)],
      [`shown as ${JSON.stringify(found)}, but paid ${times} times`, !found.every(isTrue)],
    ];
    return wrongs.filter(([, isSo]) => isSo).map(([wrong]) => `${payload.type} ${wrong}`);
  }

  /** In the end everything is pressed once more, a day later and in a new window. */
  override async judge(): Promise<string[]> {
    const found = await super.judge();
    const { world } = this;
    const before = this.orders.map((payment) => this.transactionsOf(payment));
    const last = this.orders.flatMap((payment) => this.#press(payment, [payment.device.open()]));
    for (let minute = 0; minute < 5; minute++) {
      await world.run(MINUTE);
      world.chain.mine(16);
    }
    await this.awaitPlanned();
    const wrongs = this.orders.flatMap((payment, place) => {
      const txids = this.transactionsOf(payment);
      const told = last[place]?.outcome;
      const isPaidAnew = before[place]?.some((txid) => txids.length !== 1 || txid !== txids[0]);
      const isTrue =
        told?.status === "refused" ? txids.length === 0 : told?.status === "sent" ? txids.length === 1 : told;
      const { payload } = payment;
      return isPaidAnew || !isTrue
        ? `${payload.type} pressed again, told ${JSON.stringify(told)}, ${txids.length}`
        : [];
    });
    return [...found, ...wrongs];
  }
}

test("whatever happens, every payment is made once or not at all, and what is told is true", async () => {
  await playHistories((seed) => new Payments(seed));
}, 3_600_000);

const shop = someone(9);

function transfer(amount: Coins | string, address = shop): Transaction {
  const payload = Transaction.to([{ address, amount: COIN }], [ann.address]);
  payload.reciever.set([{ address, amount }]);
  return payload;
}

function boost(amount: Coins | string): ContentBoost {
  const payload = new ContentBoost("ab".repeat(32));
  payload.amount.set(amount);
  return payload;
}

test.each([
  ["more decimals than coins have", transfer(0.1 + 0.2), "tosmallamount"],
  ["less than nothing", transfer(-1), "tosmallamount"],
  ["a comma", boost("1,5"), "tosmallamount"],
  ["no amount", boost(""), "tosmallamount"],
  ["no address", transfer(1, "somebody"), "receiver"],
])("%s is refused before anything is queued", async (_, payload, code) => {
  const window = new Device(new World()).open();
  expect(await pay(window, { id: makeid(), payload })).toEqual({ status: "refused", code });
  expect(window.account.getActions()).toEqual([]);
});

test("an answer that is lost clears up, with the fee that was shown and whatever the form does meanwhile", async () => {
  const world = new World();
  const window = new Device(world).open();
  const service = serviceOf(window);
  await world.run(MINUTE);
  const payload = Transaction.to([{ address: shop, amount: units(29_000_000) }], [ann.address], {
    message: "a:donate",
  });
  const estimate = window.run(() => service.estimate(payload));
  await world.run(MINUTE);
  const { fee } = await estimate;
  expect(fee).toBeGreaterThan(0);

  world.fates.push(late(100 * SECOND));
  const order = { id: makeid(), payload, fee };
  const told: unknown[] = [];
  const answers = [pay(window, order), pay(window, order)];
  payload.reciever.set([{ address: shop, amount: 5 }]);
  await service.follow(order.id, (outcome) => told.push(outcome?.status), new Scope());
  await world.run(10 * MINUTE);
  const [transaction] = world.chain.touching([shop]);
  expect((await Promise.all(answers)).map(({ status }) => status)).toEqual(["unclear", "unclear"]);
  expect(told.at(-1)).toBe("sent");
  expect(await service.find(order.id)).toMatchObject({ status: "sent", txid: transaction?.txid });
  expect(transaction?.vout.find(({ scriptPubKey }) => scriptPubKey.addresses[0] === shop)?.value).toBe(0.29);
  expect(world.chain.touching([shop])).toHaveLength(1);
});

test.each([
  ["the account", [ann, purse]],
  ["the wallet", [purse, ann]],
] as const)("refused from %s and pressed again with other coins, it is paid once", async (_, sources) => {
  const world = new World();
  const window = new Device(world).open();
  for (let coin = 0; coin < 4; coin++) world.chain.give(purse.address, 10 * COIN);
  world.chain.mine(2);
  void window.run(() => window.account.loadUnspents());
  await world.run(MINUTE);
  world.fates.push(refusedAndLate());
  const id = makeid();
  const told: unknown[] = [];
  for (const { address } of sources) {
    const payload = Transaction.to([{ address: shop, amount: units(COIN) }], [address]);
    void pay(window, { id, payload, ifNotNow: "refuse" }).then(({ status }) => told.push(status));
    await world.run(MINUTE);
  }
  await world.run(10 * MINUTE);
  expect([told, world.chain.touching([shop]).length]).toEqual([["refused", "sent"], 1]);
  // Who writes posts needs coins there
  const left = world.chain.touching([shop])[0]?.vout.map(({ scriptPubKey }) => scriptPubKey.addresses[0]);
  expect(left).toContain(ann.address);
});

test("what a node has taken with a no isn't called refused because the next node is too busy to judge", async () => {
  const world = new World();
  const window = new Device(world).open();
  await world.run(MINUTE);
  world.fates.push(takenBut(16), refused(-28));
  world.lag = MINUTE;
  // For a while nobody who has it can be asked
  const look = world.look.bind(world);
  vi.spyOn(world, "look").mockImplementation((node, txid) => {
    if (world.lag > 0 && world.accepted.has(txid) && world.knows(node, txid)) throw new CodedError(2000);
    return look(node, txid);
  });
  const order = { id: makeid(), payload: transfer(1), ifNotNow: "refuse" } as const;
  const paid = pay(window, order);
  await world.run(10 * SECOND);
  world.lag = 0;
  await world.run(10 * MINUTE);
  expect((await paid).status).not.toBe("refused");
  expect([window.actions.orders.find(order.id)?.status, world.chain.touching([shop]).length]).toEqual(["sent", 1]);
});

test("a refused payment that has arrived is known as paid, though nobody looks for half a day", async () => {
  const world = new World();
  const device = new Device(world);
  const window = device.open();
  await world.run(MINUTE);
  world.fates.push(refusedAndLate());
  const order = { id: makeid(), payload: transfer(1), ifNotNow: "refuse" } as const;
  const paid = pay(window, order);
  await world.run(5 * MINUTE);
  expect([(await paid).status, world.accepted.size]).toEqual(["refused", 1]);
  window.close();
  await world.sleep(13 * 60 * MINUTE);
  const other = device.open();
  await world.run(MINUTE);
  expect(other.actions.orders.find(order.id)).toMatchObject({ status: "sent" });
});

test("refused, and pressed again while another payment has its coin, it is paid once", async () => {
  const world = new World(1, 1);
  const window = new Device(world).open();
  await world.run(MINUTE);
  world.fates.push(refusedAndLate(29, MINUTE), lost);
  const order = { id: makeid(), payload: transfer(1), ifNotNow: "refuse" } as const;
  const other = Transaction.to([{ address: bob.address, amount: units(COIN) }], [ann.address]);
  void pay(window, order);
  await world.run(10 * SECOND);
  void pay(window, { id: makeid(), payload: other });
  world.chain.give(ann.address, 10 * COIN);
  world.chain.mine(2);
  void window.run(() => window.account.loadUnspents());
  await world.run(10 * SECOND);
  void pay(window, order);
  for (let minute = 0; minute < 60; minute++) {
    await world.run(MINUTE);
    world.chain.mine();
  }
  const paid = [shop, bob.address].map((address) => world.chain.touching([address]).length);
  expect(paid).toEqual([1, 1]);
});

test("what was refused hasn't arrived as long as a block may take another payment of its coin", async () => {
  const world = new World(1, 1);
  const window = new Device(world).open();
  await world.run(MINUTE);
  const order = { id: makeid(), payload: transfer(1), ifNotNow: "refuse" } as const;
  const told: unknown[] = [];
  const press = async (payment: Order) => {
    void pay(window, payment).then(({ status }) => told.push(status));
    await world.run(10 * SECOND);
  };
  world.fates.push(refusedAndLate(29, 15 * SECOND));
  await press(order);
  world.lag = MINUTE;
  await press({ id: makeid(), payload: transfer(1, bob.address) });
  // One node has the refused one now, the others have the later one
  world.troubles = { ...world.troubles, lag: 1 };
  await press(order);
  expect([told, world.overtaken.size]).toEqual([["refused", "sent", "unclear"], 1]);
  world.chain.mine(2);
  void window.run(() => window.account.loadUnspents());
  await world.run(MINUTE);
  await press(order);
  expect([told.at(-1), world.chain.touching([shop]).length]).toEqual(["sent", 1]);
});

test("the coins of a refused payment that has arrived are no longer counted, nor offered for the next one", async () => {
  const world = new World();
  const window = new Device(world).open();
  await world.run(MINUTE);
  world.fates.push(refusedAndLate(29, SECOND));
  const order = { id: makeid(), payload: transfer(1), ifNotNow: "refuse" } as const;
  for (let press = 0; press < 2; press++) {
    void pay(window, order);
    await world.run(10 * SECOND);
  }
  const left = world.chain.unspent([ann.address]).reduce((sum, { amount }) => sum + amount, 0);
  expect(window.account.actualBalance().total).toBe(left);
});

test("what has an end isn't sent after it, though nobody looks any more", async () => {
  const world = new World();
  const device = new Device(world);
  const window = device.open();
  await world.run(MINUTE);
  const order = { id: makeid(), payload: transfer(1), until: world.now + MINUTE };
  world.fates.push(lost);
  void pay(window, order);
  await world.run(30 * SECOND);
  window.close();
  const other = device.open();
  await world.run(60 * MINUTE);
  expect(world.accepted.size).toBe(0);
  expect(other.actions.orders.find(order.id)).toMatchObject({ status: "refused", code: "actions_rejectedByTime" });
});

test("what has an end isn't sent after it by a device that falls asleep before it has sent it", async () => {
  const world = new World();
  const window = new Device(world).open();
  await world.run(MINUTE);
  const paid = pay(window, { id: makeid(), payload: transfer(1), until: world.now + MINUTE });
  // It has begun, and asks what the network takes
  await new Promise(setImmediate);
  window.wakes = world.now + 10 * MINUTE;
  await world.run(11 * MINUTE);
  expect([await paid, world.accepted.size]).toMatchObject([{ status: "refused", code: "actions_rejectedByTime" }, 0]);
});

test("whoever signs in while an order waits for its turn doesn't pay it", async () => {
  const world = new World();
  const window = new Device(world).open();
  await world.run(MINUTE);
  const boosted = pay(window, { id: makeid(), payload: boost(2) });
  world.chain.give(bob.address, 10 * COIN);
  world.chain.mine(2);
  window.signIn(bob);
  await world.run(MINUTE);
  expect(await boosted).toMatchObject({ status: "refused", code: "actions_address" });
  expect(world.accepted.size).toBe(0);
});

test.each([
  ["arrives late", refusedAndLate(29, 110 * SECOND)],
  ["never arrives", refused(29)],
])(
  "when another payment has taken its coin and may be out, one that was refused and %s is paid once",
  async (_, fate) => {
    const world = new World();
    vi.spyOn(world, "random").mockReturnValue(0);
    const window = new Device(world).open();
    await world.run(10 * SECOND);
    world.fates.push(fate, lost);
    const order = { id: makeid(), payload: transfer(1) };
    void pay(window, order);
    await world.run(5 * SECOND);
    void pay(window, { id: makeid(), payload: transfer(1, bob.address) });
    await world.run(80 * SECOND);
    void pay(window, order);
    await world.run(5 * MINUTE);
    world.chain.mine();
    await world.run(3 * MINUTE);
    expect([shop, bob.address].map((address) => world.chain.touching([address]).length)).toEqual([1, 1]);
  },
);

test("a refused order is paid once, though the window that pays it again hasn't heard of its coin", async () => {
  const world = new World(1, 2);
  const random = vi.spyOn(world, "random").mockReturnValue(0.99);
  const device = new Device(world);
  const [window, other] = [device.open(), device.open()];
  await world.run(10 * SECOND);
  void window.run(() => window.actions.proofs.ahead(window.account.getActualUnspents("ready")));
  await world.run(10 * SECOND);
  // Only one of them hears of the change
  other.wakes = world.now + 2 * MINUTE;
  void pay(window, { id: makeid(), payload: transfer(1, bob.address) });
  await world.run(10 * SECOND);
  world.chain.mine();
  await world.run(130 * SECOND);
  random.mockReturnValue(0);
  world.fates.push(refusedAndLate());
  const order = { id: makeid(), payload: transfer(1), ifNotNow: "refuse" } as const;
  void pay(window, order);
  await world.run(10 * SECOND);
  void pay(other, order);
  await world.run(10 * MINUTE);
  expect(world.chain.touching([shop])).toHaveLength(1);
});

test("what was refused to one account can be paid by another", async () => {
  const world = new World();
  const window = new Device(world).open();
  world.chain.give(bob.address, 10 * COIN);
  world.chain.mine(2);
  await world.run(MINUTE);
  const id = makeid();
  world.fates.push(refused(29));
  for (const [person, status] of [
    [ann, "refused"],
    [bob, "sent"],
  ] as const) {
    window.signIn(person);
    await world.run(MINUTE);
    const paid = pay(window, { id, payload: boost(2), ifNotNow: "refuse" });
    await world.run(MINUTE);
    expect(await paid).toMatchObject({ status });
  }
});

test("what another window sends at this moment can't be cancelled any more", async () => {
  const world = new World();
  const device = new Device(world);
  device.spread = 5;
  const [window, other] = [device.open(), device.open()];
  await world.run(10 * SECOND);
  const order = { id: makeid(), payload: transfer(1) };
  world.fates.push(refused(28));
  void pay(window, order);
  await world.run(MINUTE);
  const told: unknown[] = [];
  const cancel = (from: Window) => {
    const cancelled = from.run(() => serviceOf(from).cancel(order.id));
    cancelled.then(
      () => told.push("cancelled"),
      (error: unknown) => told.push(codeOf(error)),
    );
  };
  window.actions.on("action", ({ action }) => action.ttxid && cancel(other));
  other.actions.on("action", ({ action }) => action.ttxid && cancel(window));
  await world.run(5 * MINUTE);
  expect([world.accepted.size, new Set(told)]).toEqual([1, new Set(["actions_alreadySending"])]);
});

test("an order that two windows have begun without knowing of each other is paid once", async () => {
  const world = new World(1, 0);
  const device = new Device(world);
  device.spread = 5;
  const [window, other] = [device.open(), device.open()];
  await world.run(MINUTE);
  const order = { id: makeid(), payload: transfer(1) };
  void pay(window, order);
  void pay(other, { id: makeid(), payload: transfer(1, bob.address) });
  await world.run(300);
  // What it has stored is gone, and it sleeps before it can say so again
  window.wakes = world.now + MINUTE;
  void pay(other, order);
  await world.run(2 * MINUTE);
  for (let coin = 0; coin < 9; coin++) world.chain.give(ann.address, 10 * COIN);
  world.chain.mine(2);
  await world.run(20 * MINUTE);
  expect(world.chain.touching([shop])).toHaveLength(1);
});

test("an order that was refused first and sent then counts as sent, also while the storage is full", async () => {
  const world = new World();
  const device = new Device(world);
  const order = { id: makeid(), payload: boost(2) };
  const window = device.open();
  await world.run(10 * SECOND);
  world.fates.push(refused(29));
  for (const status of ["refused", "sent"]) {
    const paid = pay(window, order);
    await world.run(MINUTE);
    expect(await paid).toMatchObject({ status });
  }
  device.isFull = true;
  const other = device.open();
  await world.run(MINUTE);
  void pay(other, { id: makeid(), payload: transfer(1) });
  await world.run(MINUTE);
  expect(other.actions.orders.find(order.id)).toMatchObject({ status: "sent" });
});

test("nothing that carries coins gets into the queue beside it", async () => {
  const { actions } = new Device(new World()).open();
  const queue = new Queue(
    () => "",
    async () => actions,
  );
  for (const payload of [transfer(1), boost(2)])
    expect(await queue.addActionAndSendIfCan(payload).catch(codeOf)).toBe("actions_noorder");
});
