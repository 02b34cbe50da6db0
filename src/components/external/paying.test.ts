/**
 * Random histories of payments that shops ask for by links: opened again, in several windows, too late, with a shop
 * that fails or doesn't answer. Each order is paid once or not at all, not after its end, and the shop hears the truth.
 *
 *     HISTORIES=3000 SEED=1 npm test -- --project unit src/components/external/paying     as long as you like
 */
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { idOf, readTransaction } from "../../../localnet/chain/transaction";
import { COIN, unitsOf } from "../../base/amounts";
import { hexForm } from "../../base/request-links";
import { Scope } from "../../base/scope";
import type { Screen } from "../../frame/screen";
import { openDeviceStorage, type DeviceStorage } from "../../page/device-storage";
import { Transaction } from "../../payloads/transfer";
import OrdersService from "../../platform/money/orders.service";
import { readRequest, type PaymentRequest } from "../../platform/money/outside-requests";
import PaymentsService from "../../platform/money/payments.service";
import { History, playHistories, type Step, type Wish } from "../../queue/histories-testing";
import { MINUTE } from "../../queue/host";
import {
  ann,
  bob,
  Device,
  presentWindow,
  purse,
  refusedAndLate,
  SECOND,
  useOwnTime,
  World,
  type Window,
} from "../../queue/testing";
import { Paying } from "./paying";

vi.mock("../../page/taking-turns", () => ({
  exclusively: (name: string, work: () => unknown) => {
    const window = presentWindow();
    return window?.device.storage(window).exclusively(name, work);
  },
}));

beforeEach(useOwnTime);
afterEach(() => {
  vi.restoreAllMocks();
});

interface Sale {
  readonly tx: string;
  readonly order: string;
  readonly account: string;
  /** The page has heard that the shop knows. */
  readonly isAnswered: boolean;
}

interface Asked extends Wish {
  readonly device: Device;
  readonly request: PaymentRequest;
  /** Payments after which the person has knowingly wanted another one for the same. */
  readonly known: Set<string>;
  /** By how much its device's clock was wrong at first. One that is set meanwhile may let it leave too late. */
  readonly offset: number;
  isClockSteady: boolean;
  /** Nobody has looked at it in the end. */
  isLeft?: true;
}

/** What windows of a device share. */
const storages = new WeakMap<Device, { readonly storage: DeviceStorage; wasFull: boolean }>();

function storageOf(device: Device) {
  const known = storages.get(device);
  if (known) return known;
  const stored: Record<string, string> = {};
  const hide = (name: string, value: unknown) => Object.defineProperty(stored, name, { value });
  hide("getItem", (key: string) => stored[key] ?? null);
  hide("removeItem", (key: string) => Reflect.deleteProperty(stored, key));
  hide("setItem", (key: string, text: string) => {
    if (device.isFull) {
      entry.wasFull = true;
      throw new Error("QuotaExceededError");
    }
    stored[key] = text;
  });
  const entry = { storage: openDeviceStorage(() => stored as unknown as Storage), wasFull: false };
  storages.set(device, entry);
  return entry;
}

/** Its timers go by the time of its window. */
class WindowScope extends Scope {
  readonly #window: Window;

  constructor(window: Window) {
    super();
    this.#window = window;
  }

  override timeout(action: () => void, milliseconds: number): () => void {
    const run = () => {
      if (!this.closed) this.#window.run(action);
    };
    this.#window.world.at(this.#window.world.now + milliseconds, run, this.#window);
    return () => {};
  }
}

function screenOf(window: Window): Screen<"external"> {
  const { actions, device, person } = window;
  const user = {
    address: { value: person.address },
    wallet: person === ann ? [purse] : [],
    isItMe: (address: string) => address === person.address,
  };
  const nothing = () => Promise.resolve();
  const screen = {
    e: (key: string) => key,
    localization: { key: "en" },
    platform: {
      errorHandlerSimple: String,
      get timeDifference() {
        return actions.host.timeDifference();
      },
    },
    widgets: { successCheck: () => {} },
    user,
    Actions: actions,
    sdk: {
      addresses: { prove: nothing },
      node: { get: { isKnown: nothing } },
      users: { get: nothing },
      orders: new OrdersService({ Actions: { orders: () => Promise.resolve(actions.orders) }, user }),
      payments: new PaymentsService({
        deviceStorage: storageOf(device).storage,
        meta: {},
        user,
        Actions: actions,
        get sdk() {
          return screen.sdk;
        },
      } as never),
    },
  };
  return screen as never;
}

class Links extends History<Asked> {
  readonly sales: Sale[] = [];
  readonly #views: {
    readonly window: Window;
    readonly order: Asked;
    readonly paying: Paying;
    readonly scope: Scope;
  }[] = [];
  /**
   * When a window last gave a transaction away. From then on nobody can call it back, however long it is on its way.
   */
  readonly #left = new Map<string, number>();
  #isShopBad = true;

  constructor(seed: number) {
    super(seed);
    for (let coin = 0; coin < 2; coin++) this.world.chain.give(purse.address, 10 * COIN);
    this.world.chain.mine(2);
    vi.spyOn(globalThis, "fetch").mockImplementation((_, { body } = {}) =>
      this.#answer(JSON.parse(body as string) as Sale),
    );
  }

  protected override open(device: Device): Window {
    const window = super.open(device);
    const { network } = window.actions.host;
    const send = network.send.bind(network);
    network.send = (hex, ...about) => {
      this.#left.set(idOf(readTransaction(hex)), this.world.now);
      for (const order of this.orders) order.isClockSteady &&= order.device.offset === order.offset;
      return send(hex, ...about);
    };
    const { payments } = screenOf(window).sdk;
    const settle = () => void window.run(() => payments.settle());
    window.actions.on("action", ({ action }) => action.transaction && settle());
    window.actions.on("actionFiltered", ({ action }) => action.transaction && settle());
    this.world.at(this.world.now + SECOND, settle, window);
    return window;
  }

  async #answer(sale: Sale): Promise<Response> {
    const { world } = this;
    const fate = this.#isShopBad ? world.draw(["good", "gone", "failing", "lost", "page", "slow"] as const) : "good";
    await presentWindow()?.wait(fate === "slow" ? 25 * SECOND : 50);
    if (fate === "gone") throw new TypeError("Failed to fetch");
    if (fate === "failing") return new Response("", { status: 500 });
    // In maintenance, and nobody there has heard anything
    if (fate === "page") return new Response("<html>");
    this.sales.push({ ...sale, isAnswered: fate !== "lost" });
    if (fate === "lost") throw new TypeError("Failed to fetch");
    return world.happens(0.5) ? new Response("") : Response.json(true);
  }

  protected place(window: Window): void {
    const { world } = this;
    const { receiver, mark } = this.wish(window);
    const coins = world.draw([0.29, 1, 2.5, 7]);
    const ends = world.happens(0.6) && { d: world.now, ex: world.between(1, 60) * 60 };
    const asked = { ad: receiver, v: coins, pl: { order: mark }, c: "https://shop.example/paid", ...ends };
    const request = readRequest(hexForm(asked)) as PaymentRequest;
    const payload = Transaction.to([{ address: receiver, amount: unitsOf(coins) }], [ann.address]);
    const { device } = window;
    const clock = { offset: device.offset, isClockSteady: true };
    this.orders.push({ payload, receiver, mark, device, request, known: new Set(), ...clock });
    this.#visit(window, this.orders.at(-1) as Asked);
    // Most people pay as soon as they have read it, and some leave at once
    const pressed = world.now + world.between(1, 30) * SECOND;
    world.at(pressed, () => this.#press(window), window);
    if (world.happens(0.3))
      world.at(pressed + world.between(1, 1500), () => {
        window.close();
        this.open(window.device);
      });
  }

  #visit(window: Window, order: Asked): void {
    window.run(() => {
      const scope = new WindowScope(window);
      const paying = new Paying(screenOf(window), order.request, { scope, draw: () => {}, claimed: "" });
      this.#views.push({ window, order, paying, scope });
      void paying.start();
    });
  }

  #press(window: Window): void {
    const views = this.#views.filter((view) => view.window === window && !view.scope.closed);
    if (views.length === 0) return;
    const { order, paying } = this.world.draw(views);
    order.isClockSteady &&= order.device.offset === order.offset;
    for (let press = 0; press < 2; press++) void window.run(() => paying.pay());
  }

  /** The same once more, in several windows of the device, and with two presses. */
  #again(window: Window): void {
    const ready = this.#views.filter(
      (view) => !view.scope.closed && view.order.device.windows.includes(view.window) && view.paying.canPayAgain,
    );
    const found = ready.findLast((view) => view.window === window);
    for (const { order, paying, window: place } of ready) {
      if (order !== found?.order) continue;
      order.known.add(paying.entry.txid ?? "");
      for (let press = 0; press < 2; press++) void place.run(() => paying.again());
      this.world.at(this.world.now + 20 * SECOND, () => void place.run(() => paying.pay()), place);
    }
  }

  /** Whom a payment was refused may try it with other coins. */
  #payWithOthers(window: Window): void {
    const { world } = this;
    const view = this.#views.findLast((one) => one.window === window && !one.scope.closed);
    if (!view) return;
    if (world.troubles.bad > 0) world.fates.push(refusedAndLate(29, world.between(1, 600) * SECOND));
    const sources = world.draw([
      ["user", "wallet"],
      ["wallet", "user"],
      ["all", "user"],
    ] as const);
    for (const [place, source] of sources.entries()) {
      const time = world.now + place * 30 * SECOND;
      world.at(time, () => window.run(() => view.paying.choose(source)), window);
      world.at(time + 10 * SECOND, () => void window.run(() => view.paying.pay()), window);
    }
  }

  protected override readonly steps: readonly Step[] = [
    (device, window) => {
      const known = this.orders.filter((order) => order.device === device);
      if (known.length > 0) this.#visit(window, this.world.draw(known));
    },
    ...Array.from({ length: 5 }, (): Step => (_, window) => this.#press(window)),
    (_, window) => this.#again(window),
    (_, window) => this.#payWithOthers(window),
    (_, window) => {
      const view = this.#views.findLast((one) => one.window === window);
      if (view && this.world.happens(0.5)) view.scope.close();
    },
  ];

  /** In the end the shop is well again, and the person comes once more. Only some of the orders they look at. */
  override async play(): Promise<void> {
    await super.play();
    this.#isShopBad = false;
    for (const order of this.orders) {
      const window = this.open(order.device);
      if (this.world.happens(0.5)) this.#visit(window, order);
      else order.isLeft = true;
    }
    await this.world.run(5 * MINUTE);
  }

  protected judgeOrder(order: Asked, times: number): string[] {
    const { device, isLeft, known, mark, receiver, request } = order;
    const { wasFull } = storageOf(device);
    const told = this.sales.filter((sale) => sale.order === mark);
    const paying = this.#views.findLast((view) => view.order === order)?.paying;
    const left = this.transactionsOf(order).map((txid) => this.#left.get(txid) ?? 0);
    const { ends = Infinity } = request;
    const answered = told.filter(({ isAnswered }) => isAnswered).map(({ tx }) => tx);
    // A node had it, but another device of the person has spent the same coin at that moment, and the chain took that
    const isOvertaken = told.every(({ tx }) => this.world.overtaken.has(tx));
    const isInvented = ({ account, tx }: Sale) => !this.world.accepted.has(tx) || account !== ann.address;
    const wrongs: readonly (readonly [string, boolean])[] = [
      ["paid twice", times > 1 + known.size],
      ["paid after its end", order.isClockSteady && left.some((time) => time >= ends)],
      ["the shop was told of a payment that nobody made", told.some(isInvented) || (times === 0 && !isOvertaken)],
      ["the shop was told again", answered.length > new Set(answered).size && !wasFull],
      ["paid, but the shop doesn't know", times > new Set(told.map(({ tx }) => tx)).size && !wasFull],
      [
        `shown as ${paying?.isPaid ? "paid" : "unpaid"}, but paid ${times} times`,
        !isLeft && paying?.isPaid !== times > 0,
      ],
    ];
    return wrongs.filter(([, isSo]) => isSo).map(([wrong]) => `${receiver} ${wrong}`);
  }
}

test("whatever happens, a shop's order is paid once or not at all, in time, and the shop hears the truth", async () => {
  await playHistories((seed) => new Links(seed));
}, 3_600_000);

describe("a code on a counter", () => {
  let world: World;
  let device: Device;
  const request = readRequest(hexForm({ ad: bob.address, v: 1, de: "Coffee" })) as PaymentRequest;
  const paid = () => world.chain.touching([bob.address]).length;

  /** `time`: which of its payments. */
  async function open(time?: number) {
    const window = device.open();
    const scope = new WindowScope(window);
    const paying = new Paying(screenOf(window), request, { scope, draw: () => {}, claimed: "", time });
    const press = async (name: "start" | "pay" | "findLatest" | "again") => {
      void window.run(() => paying[name]());
      await world.run(MINUTE);
    };
    await press("start");
    return { paying, press };
  }

  beforeEach(async () => {
    world = new World();
    device = new Device(world);
    device.open();
    await world.run(MINUTE);
  });

  test("isn't called paid once the nodes have lost the payment", async () => {
    const { paying, press } = await open();
    await press("pay");
    expect(paying.isPaid).toBe(true);
    world.chain.forget(paying.txid ?? "");
    await world.run(60 * MINUTE);
    for (const view of [paying, (await open()).paying]) expect(view).toMatchObject({ isPaid: false, canPay: true });
    await press("pay");
    expect(paying.isPaid).toBe(true);
    expect(paid()).toBe(1);
  });

  test("stays paid when it was paid once more and the nodes have lost that", async () => {
    const first = await open();
    await first.press("pay");
    const { txid } = first.paying;
    world.chain.mine();
    await first.press("again");
    await first.press("pay");
    world.chain.forget(first.paying.txid ?? "");
    await world.run(60 * MINUTE);
    expect(first.paying.isPaid).toBe(false);
    const { paying, press } = await open();
    expect(paying).toMatchObject({ isPaid: true, txid });
    await press("again");
    await press("pay");
    expect(paid()).toBe(2);
  });

  test("isn't offered for payment again when a refused one has arrived after all", async () => {
    const { paying, press } = await open();
    world.fates.push(refusedAndLate(29, SECOND));
    await press("pay");
    expect(paying.isPaid).toBe(false);
    expect((await open()).paying).toMatchObject({ isPaid: true, canPay: false });
  });

  test("leads to a new bill, also from an older payment", async () => {
    const first = await open();
    await first.press("pay");
    const old = await open();
    await first.press("again");
    await first.press("pay");
    expect(paid()).toBe(2);
    for (const { paying, press } of [old, await open(1)]) {
      expect(paying.txid).not.toBe(first.paying.txid);
      await press("findLatest");
      expect(paying.txid).toBe(first.paying.txid);
      await press("again");
      expect(paying).toMatchObject({ isPaid: false, canPay: true });
    }
  });
});
