/**
 * Random histories of people who buy a month: from several windows at once, pressed again, loaded again in the middle,
 * refused and arrived all the same. It is paid once or not at all, and nobody is told that it is paid while it isn't.
 *
 *     HISTORIES=3000 SEED=1 npm test -- --project unit src/components/getpaidsubscription     as long as you like
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { COIN } from "../../base/amounts";
import { Scope } from "../../base/scope";
import { Transaction } from "../../payloads/transfer";
import { statusOf } from "../../platform/money/paid-subscriptions";
import type { PaidStatus } from "../../platform/money/paid-statuses";
import { payerIn } from "../../platform/money/testing";
import { History, playHistories, type Step, type Wish } from "../../queue/histories-testing";
import { MINUTE } from "../../queue/host";
import { ann, presentWindow, refusedAndLate, SECOND, useOwnTime, Device, type Window } from "../../queue/testing";
import { Transfers } from "../../records/payments";
import { Purchase } from "./purchase";

await vi.hoisted(async () => (await import("../../queue/testing")).useLocalStorages());
vi.mock("../../page/taking-turns", () => ({
  exclusively: (name: string, work: () => unknown) => {
    const window = presentWindow();
    return window?.device.storage(window).exclusively(name, work);
  },
}));

beforeEach(() => {
  useOwnTime();
  vi.stubGlobal("reportError", vi.fn());
});
afterEach(() => {
  vi.restoreAllMocks();
});

const PRICE = 2;

interface Month extends Wish {
  readonly device: Device;
  readonly forms: { readonly window: Window; readonly purchase: Purchase }[];
}

class Months extends History<Month> {
  /** What the windows of a device keep of the network's records. */
  readonly #kept = new Map<Device, Map<string, { readonly data: unknown; readonly date: number }>>();

  protected place(window: Window): void {
    const month = { ...this.wish(window), payload: new Transaction(), device: window.device, forms: [] };
    this.orders.push(month);
    void this.buy(month, window);
  }

  readonly #records = new WeakMap<Window, Transfers>();

  /** Every page hears what has become of payments. */
  protected override open(device: Device): Window {
    const window = super.open(device);
    const { account } = window;
    const kept = this.#kept.get(device) ?? new Map<string, { readonly data: unknown; readonly date: number }>();
    this.#kept.set(device, kept);
    const cache = {
      get: async (_: string, id: string) => kept.get(id) ?? Promise.reject(new Error("nothing")),
      set: async (_: string, __: number, id: string, data: unknown) => kept.set(id, { data, date: 0 }),
    };
    const queue = { getCurrentAccount: () => account };
    const transfers = new Transfers({ cache, queue } as never, {} as never);
    window.actions.on("actionFiltered", ({ action, status }) => {
      const act = action.get();
      if (status === "completed" && act.type === "transaction") void window.run(() => transfers.settle(act));
    });
    window.actions.on("arrived", (news) => void window.run(() => transfers.arrive(news)));
    this.#records.set(window, transfers);
    return window;
  }

  /** As somebody does who opens the window, chooses a month and presses until it says that nothing is missing. */
  protected async buy(month: Month, window: Window): Promise<void> {
    const { world } = this;
    const records = this.#records.get(window);
    const payer = payerIn(window);
    const look = async (): Promise<PaidStatus> => {
      await window.wait(world.between(20, 3000));
      if (world.now < world.online || world.happens(world.troubles.flaky)) return { error: "network" };
      // Some nodes are a block behind
      const behind = world.happens(world.troubles.lag) ? 1 : 0;
      const paid = world.chain.transfers(ann.address, month.receiver, 0);
      const listed = paid.filter(({ height }) => height <= world.chain.height - behind);
      const { height } = world.chain;
      const transfers = (await records?.tempAdd(listed, ann.address, month.receiver, height)) ?? [];
      return statusOf(PRICE, transfers, { now: world.now / SECOND, height });
    };
    const app = {
      ...payer,
      platform: Object.assign(payer.platform, { currentTime: () => world.now / SECOND }),
      sdk: { ...payer.sdk, paidsubscription: { checkvisibilityStrong: look } },
      widgets: { sitemessage: () => {} },
    };
    await window.run(async () => {
      const purchase = new Purchase(app as never, month.receiver, {
        scope: new Scope(),
        changed: () => {},
        paid: () => {},
      });
      month.forms.push({ window, purchase });
      await purchase.load();
      purchase.choose("1m");
      await this.#press(purchase, window);
    });
  }

  async #press(purchase: Purchase, window: Window): Promise<void> {
    for (let wait = 0; wait < 20 && purchase.offer && purchase.fee === undefined; wait++) await window.wait(SECOND);
    const { offer } = purchase;
    if (offer && purchase.fee !== undefined && !purchase.earlier) await purchase.pay(offer);
  }

  protected override readonly steps: readonly Step[] = [
    (device, window) => {
      this.world.fates.push(refusedAndLate(29, this.world.between(1, 600) * SECOND));
      this.#again(device, window);
    },
    (device, window) => this.#again(device, window),
    (device) => {
      const forms = this.orders.flatMap((month) => (month.device === device ? month.forms : []));
      const form = this.world.draw(forms.filter(({ window }) => !window.isClosed));
      if (form) void form.window.run(() => this.#press(form.purchase, form.window));
    },
    // Loaded again in the middle of a press
    (device, window) => {
      this.#again(device, window);
      this.world.at(this.world.now + this.world.between(50, 5000), () => {
        window.close();
        this.#again(device, this.open(device));
      });
    },
  ];

  #again(device: Device, window: Window): void {
    const month = this.world.draw(this.orders.filter((one) => one.device === device));
    if (month) void this.buy(month, window);
  }

  /** In the end everybody who hasn't got their month buys it. */
  override async play(): Promise<void> {
    await super.play();
    for (const month of this.orders)
      for (let visit = 0; visit < 6; visit++) {
        void this.buy(month, this.open(month.device));
        await this.world.run(3 * MINUTE);
        this.world.chain.mine(16);
        await this.world.run(MINUTE);
      }
  }

  protected judgeOrder({ receiver }: Month): string[] {
    const paid = this.world.chain.transfers(ann.address, receiver, 0).map(({ amount }) => amount / COIN);
    return paid.length === 1 && paid[0] === PRICE ? [] : [`${receiver} got ${paid.join(" and ") || "nothing"}`];
  }
}

/** The node says no, and has the payment all the same. Until the next block no list names it. */
class LateArrival extends Months {
  override async play(): Promise<void> {
    const { world } = this;
    const device = new Device(world);
    world.troubles = { flaky: 0, slow: 0, lag: 0, bad: 0, fates: [] };
    world.fates.push(refusedAndLate(29, 10 * SECOND));
    this.place(this.open(device));
    for (let visit = 0; visit < 4; visit++) {
      await world.run(MINUTE);
      for (const month of this.orders) void this.buy(month, this.open(device));
    }
    await world.run(MINUTE);
    world.chain.mine();
  }
}

test("who was refused a month that arrives after all isn't sold another one before its block", async () => {
  const history = new LateArrival(1);
  await history.play();
  expect(await history.judge()).toEqual([]);
});

test(
  "a month is paid once, whatever happens to presses, windows and answers",
  () => playHistories((seed) => new Months(seed)),
  3_600_000,
);
