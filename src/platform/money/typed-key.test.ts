/**
 * Whoever types a key once more doesn't pay twice, though nothing of the key has stayed on the device. In random histories people press,
 * close the form, load the page again, type the key anew or sign in with it, until somebody tells them that it is paid.
 *
 *     HISTORIES=3000 SEED=1 npm test -- --project unit src/platform/money/typed-key     as long as you like
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { COIN, units } from "../../base/amounts";
import { codeOf } from "../../base/coded-error";
import { Scope } from "../../base/scope";
import { openDeviceStorage } from "../../page/device-storage";
import { Transaction } from "../../payloads/transfer";
import { History, playHistories, type Step, type Wish } from "../../queue/histories-testing";
import { HOUR, MINUTE } from "../../queue/host";
import {
  ann,
  bob,
  Device,
  late,
  purse,
  refused,
  refusedAndLate,
  SECOND,
  someone,
  takenBut,
  useOwnTime,
  World,
  type Fate,
  type Window,
} from "../../queue/testing";
import { ManyOutputsSender, type ManyOutputsPayment } from "./many-outputs";
import { OnePayment } from "./one-payment";
import { payerIn } from "./testing";

await vi.hoisted(async () => (await import("../../queue/testing")).useLocalStorages());

beforeEach(() => {
  useOwnTime();
  vi.stubGlobal("reportError", vi.fn());
});
afterEach(() => {
  vi.restoreAllMocks();
});

/** Bob's. Others are signed in. */
const KEY = "08".repeat(32);
const OPEN: readonly unknown[] = ["waiting", "unclear"];
const deviceStorage = openDeviceStorage(() => localStorage);

const senderOf = (window: Window) =>
  new ManyOutputsSender({ ...payerIn(window), deviceStorage } as never, window.actions.host);

/** Somebody types the key into a form of this window, and reads what it would cost. */
function type(
  window: Window,
  receiver: string,
  coins: number,
  scope: Scope,
  changed = () => {},
  sender = senderOf(window),
  secret = KEY,
): Promise<ManyOutputsPayment> {
  const wish = { secret, receiver, amount: units(coins * COIN), outputs: 2, message: "" };
  return window.run(() => sender.sendmanyoutputs(wish, { scope, changed }));
}

async function open(most = 4) {
  const world = new World();
  for (let coin = 0; coin < most; coin++) world.chain.give(bob.address, 10 * COIN);
  world.chain.mine(2);
  const device = new Device(world);
  const first = device.open();
  await world.run(MINUTE);
  // The first payment draws the first coin, later ones the last
  const random = vi.spyOn(world, "random").mockReturnValue(0);
  const press = async (window: Window, receiver: string, coins = 1) => {
    const scope = new Scope();
    const typed = type(window, receiver, coins, scope);
    await world.run(10 * SECOND);
    const { earlier, payment } = await typed;
    void window.run(() => payment.pay("refuse"));
    await world.run(20 * SECOND);
    random.mockReturnValue(0.99);
    /** Once more, while the network takes long to tell what has become of the refused one. */
    const again = async () => {
      const { troubles } = world;
      world.troubles = { ...troubles, slow: 1 };
      void window.run(() => payment.pay("refuse"));
      await new Promise(setImmediate);
      await world.run(3 * SECOND);
      world.troubles = troubles;
    };
    return {
      again,
      get told() {
        return { status: payment.outcome?.status, problem: payment.problem, earlier: earlier?.amount };
      },
      close: () => window.run(() => scope.close()),
    };
  };
  const noted = () => device.storage(first).getItem("typed_keys") ?? "";
  return { world, device, first, press, noted };
}

const sameWindow = (_: Device, window: Window) => window;
const otherWindow = (device: Device) => device.open();
const reloaded = (device: Device, window: Window) => {
  window.close();
  return device.open();
};
const otherAccount = (_: Device, window: Window) => Object.assign(window, { person: purse });

test.each<[string, string, Fate, (device: Device, window: Window) => Window, number]>([
  ["refused", "the same window", refusedAndLate(), sameWindow, 1],
  ["refused", "a page loaded again", refusedAndLate(), reloaded, 1],
  ["refused", "another window, for more", refusedAndLate(), otherWindow, 2],
  ["refused", "another account", refusedAndLate(), otherAccount, 1],
  ["not answered", "the same window", late(110 * SECOND), sameWindow, 1],
  ["not answered", "a page loaded again, for more", late(110 * SECOND), reloaded, 2],
])("what was %s and arrives late is paid once when the key is typed again in %s", async (_, __, fate, next, coins) => {
  const { world, device, first, press, noted } = await open();
  const bread = someone(3);
  world.fates.push(fate);
  const before = await press(first, bread);
  expect(before.told.status).toBeUndefined();
  if (next !== otherWindow) before.close();
  // Of the key's coins only the one that it spends
  expect(world.chain.unspent([bob.address]).filter(({ txid }) => noted().includes(txid))).toHaveLength(1);
  const after = await press(next(device, first), bread, coins);
  await world.run(10 * MINUTE);
  expect(after.told.status).toBe("sent");
  expect(world.chain.touching([bread])).toHaveLength(1);
  before.close();
  after.close();
  // Whoever was told needs no notes any more
  expect(noted()).toBe("");
});

test.each([
  ["signs in with the key", ann, bob],
  ["signs out and types the key", bob, ann],
])("who %s doesn't pay twice what was refused before and arrives late", async (_, before, after) => {
  const { world, first, press } = await open();
  const bread = someone(3);
  first.signIn(before);
  await world.run(MINUTE);
  world.fates.push(refusedAndLate());
  const earlier = await press(first, bread);
  expect(earlier.told.problem).toContain("29");
  earlier.close();
  first.signIn(after);
  await world.run(MINUTE);
  expect((await press(first, bread)).told.status).toBe("sent");
  await world.run(10 * MINUTE);
  expect(world.chain.touching([bread])).toHaveLength(1);
});

test("who types the key again hears once that the refused payment has arrived", async () => {
  const { world, device, first, press } = await open();
  const bread = someone(3);
  world.fates.push(takenBut(29));
  world.lag = 20 * SECOND;
  (await press(first, bread)).close();
  const again = await press(reloaded(device, first), bread);
  expect(again.told).toEqual({ status: undefined, problem: "walletEarlier", earlier: undefined });
  again.close();
  expect((await press(device.open(), bread)).told.status).toBe("sent");
  expect(world.chain.touching([bread])).toHaveLength(2);
});

test.each([
  ["form is closed", sameWindow],
  ["page is loaded again", reloaded],
])(
  "a second press whose %s before it goes out pays no more, and who has heard of it hears nothing later",
  async (_, next) => {
    const { world, device, first, press } = await open();
    const bread = someone(3);
    world.fates.push(refused(29));
    const before = await press(first, bread);
    await before.again();
    if (next === sameWindow) before.close();
    const window = next(device, first);
    await world.run(20 * SECOND);
    let told: unknown;
    for (let time = 0; time < 12 && told !== "sent"; time++) {
      const after = await press(window, bread);
      told = after.told.status;
      after.close();
    }
    await world.run(4 * MINUTE);
    expect([told, world.chain.touching([bread]).length]).toEqual(["sent", 1]);
    expect((await press(window, someone(4))).told).toEqual({ status: "sent", problem: "", earlier: undefined });
  },
);

test("who has gone on from a payment that waits is told of it when they type the key again", async () => {
  const { world, first } = await open();
  const bread = someone(3);
  world.fates.push(refused(28));
  const [visit, sender] = [new Scope(), senderOf(first)];
  const write = async (receiver: string, scope: Scope) => {
    const typed = type(first, receiver, 1, scope, undefined, sender);
    await world.run(10 * SECOND);
    return typed;
  };
  const before = await write(bread, visit);
  void first.run(() => before.payment.pay("refuse"));
  await world.run(20 * SECOND);
  expect(before.payment.outcome?.status).toBe("waiting");
  first.run(() => before.leave());
  // In the same visit it holds up nothing
  expect((await write(someone(4), visit)).earlier).toBeUndefined();
  first.run(() => visit.close());
  const after = await write(bread, new Scope());
  expect(after.earlier).toMatchObject({ receiver: bread });
  void first.run(() => after.payment.pay("refuse"));
  await world.run(10 * MINUTE);
  expect(after.payment.outcome?.status).toBe("sent");
  expect(world.chain.touching([bread])).toHaveLength(1);
});

/** Whoever is signed in pays a coin from one of their addresses, after something else has happened to the planned payment. */
async function payFrom(
  window: Window,
  address: string,
  receiver: string,
  between: () => unknown = () => {},
): Promise<OnePayment> {
  const payment = new OnePayment(payerIn(window), { scope: new Scope(), changed: () => {} });
  void window.run(() => payment.plan(Transaction.to([{ address: receiver, amount: units(COIN) }], [address])));
  await window.world.run(10 * SECOND);
  await between();
  void window.run(() => payment.pay("wait"));
  await window.world.run(20 * SECOND);
  return payment;
}

test.each<[string, (window: Window) => unknown]>([
  ["was sent in vain", ({ world }) => world.fates.push(refused(28))],
  ["never left the device", (window) => payFrom(window, bob.address, someone(4))],
])("who signs out while a payment waits that %s doesn't pay twice by typing the key", async (_, between) => {
  const { world, first, press } = await open(1);
  const bread = someone(3);
  first.signIn(bob);
  await world.run(MINUTE);
  expect((await payFrom(first, bob.address, bread, () => between(first))).outcome?.status).toBe("waiting");
  first.signIn(ann);
  world.chain.mine(2);
  const typed = type(first, bread, 1, new Scope()).catch(codeOf);
  await world.run(10 * SECOND);
  expect(await typed).toBe("actions_needsAccount");
  world.chain.mine(2);
  expect((await press(first, someone(5))).told.status).toBe("sent");
  world.chain.mine(2);
  first.signIn(bob);
  await world.run(10 * MINUTE);
  expect(world.chain.touching([bread])).toHaveLength(1);
});

test("who was refused with the wallet's coins is asked to sign in, and can pay with the typed key after a day", async () => {
  const { world, first } = await open();
  const bread = someone(3);
  world.chain.give(purse.address, 10 * COIN);
  world.chain.mine(2);
  void first.run(() => first.account.updateUnspents(0));
  await world.run(MINUTE);
  world.fates.push(refused(29));
  expect((await payFrom(first, purse.address, bread)).problem).toContain("29");
  first.signIn(bob);
  const told: string[] = [];
  for (let hour = 0; hour < 26; hour++) {
    const scope = new Scope();
    const typed = type(first, bread, 1, scope, undefined, undefined, "07".repeat(32));
    await world.run(10 * SECOND);
    const { payment } = await typed;
    void first.run(() => payment.pay("refuse"));
    await world.run(MINUTE);
    told.push(payment.outcome?.status ?? payment.problem);
    first.run(() => scope.close());
    if (payment.outcome) break;
    await world.sleep(HOUR);
  }
  expect(new Set(told)).toEqual(new Set(["CodedError: actions_needsAccount", "sent"]));
  expect(world.chain.touching([bread])).toHaveLength(1);
});

test("who types the key again at once doesn't take back what they have just paid", async () => {
  const { world, first, press } = await open(1);
  world.lag = MINUTE;
  // Another node has it than the one that is asked next
  world.fates.push(async (take, window) => {
    await window.wait(100);
    return take();
  });
  const before = await press(first, someone(3));
  expect(before.told.status).toBe("sent");
  before.close();
  await press(first, someone(4));
  await world.run(3 * MINUTE);
  expect(world.chain.touching([someone(3)])).toHaveLength(1);
});

test("another person is paid beside one whose payment was refused", async () => {
  const { world, device, first, press } = await open();
  world.fates.push(refusedAndLate());
  (await press(first, someone(3))).close();
  expect((await press(reloaded(device, first), someone(4))).told.status).toBe("sent");
  await world.run(10 * MINUTE);
  expect([3, 4].map((seed) => world.chain.touching([someone(seed)]).length)).toEqual([1, 1]);
});

test("what can't be noted isn't paid, and who pays nothing leaves no note", async () => {
  const { world, device, first, press, noted } = await open();
  const scope = new Scope();
  void type(first, someone(3), 1, scope);
  await world.run(10 * SECOND);
  expect(noted()).toBe("");
  device.isFull = true;
  expect((await press(first, someone(3))).told.problem).toContain("actions_notsaved");
  expect(world.accepted.size).toBe(0);
});

interface Form {
  readonly window: Window;
  readonly scope: Scope;
  typed?: ManyOutputsPayment;
}

/** Somebody shall get coins once. */
interface Errand extends Wish {
  readonly device: Device;
  form?: Form | undefined;
  /** Somebody was told that it is paid. */
  isDone: boolean;
  txid?: string;
}

class TypedKeys extends History<Errand> {
  constructor(seed: number) {
    super(seed);
    for (let coin = 0; coin < 6; coin++) this.world.chain.give(bob.address, 10 * COIN);
    this.world.chain.mine(2);
  }

  protected place(window: Window): void {
    this.orders.push({ ...this.wish(window), payload: new Transaction(), device: window.device, isDone: false });
    this.#goOn(this.orders.at(-1) as Errand, window);
  }

  /** What somebody does next who wants it paid, and not twice. */
  #goOn(errand: Errand, window: Window): void {
    if (errand.isDone) return;
    const { form } = errand;
    if (!form || form.window.isClosed) return void this.#type(errand, window);
    const { payment, earlier } = form.typed ?? {};
    if (!payment || payment.isPaying) return;
    this.#read(errand);
    // Whoever reads that it waits may write another one before they go
    if (payment.outcome?.status === "sent" || (payment.outcome && this.world.happens(0.5)))
      form.window.run(() => form.typed?.leave());
    if (errand.isDone || earlier || OPEN.includes(payment.outcome?.status) || this.world.happens(0.3))
      this.#close(errand);
    else this.#press(errand, form);
  }

  /** Whatever stands in the form is seen at once. */
  #read(errand: Errand): void {
    const { earlier, payment } = errand.form?.typed ?? {};
    const outcome = payment?.outcome;
    if (outcome?.status !== "sent" && payment?.problem !== "walletEarlier") return;
    const told = earlier ? this.orders.find(({ receiver }) => receiver === earlier.receiver) : errand;
    if (told) Object.assign(told, { isDone: true, txid: outcome?.status === "sent" ? outcome.txid : "" });
  }

  async #type(errand: Errand, window: Window): Promise<void> {
    const form: Form = { window, scope: new Scope() };
    errand.form = form;
    const changed = () => {
      if (errand.form === form) this.#read(errand);
    };
    const typed = await type(window, errand.receiver, this.world.draw([1, 2]), form.scope, changed).catch(() => {});
    // Closed meanwhile
    if (!typed) return;
    form.typed = typed;
    changed();
    this.#press(errand, form);
  }

  /** Unless another form has told of it meanwhile. */
  #press({ form: present, isDone }: Errand, form: Form): void {
    if (present === form && !isDone) void form.window.run(() => form.typed?.payment.pay("refuse"));
  }

  #close(errand: Errand): void {
    const { form } = errand;
    errand.form = undefined;
    form?.window.run(() => form.scope.close());
  }

  protected override readonly steps: readonly Step[] = [
    // The key's own account pays, too
    (_, window) => {
      for (const errand of this.orders) if (errand.form?.window === window) this.#close(errand);
      window.signIn(this.world.draw([ann, bob]));
    },
    (device, window) => {
      this.world.fates.push(refusedAndLate(29, this.world.between(1, 600) * SECOND));
      this.#goOnWithSome(device, window);
    },
    ...Array.from({ length: 5 }, (): Step => (device, window) => this.#goOnWithSome(device, window)),
  ];

  #goOnWithSome(device: Device, window: Window): void {
    const errand = this.world.draw(this.orders.filter((known) => known.device === device));
    if (errand) this.#goOn(errand, window);
  }

  /** In the end everybody goes on until they are told. */
  override async play(): Promise<void> {
    await super.play();
    for (let round = 0; round < 60 && this.orders.some(({ isDone }) => !isDone); round++) {
      for (const errand of this.orders) this.#goOn(errand, errand.device.windows.at(-1) ?? errand.device.open());
      await this.world.run(MINUTE);
      this.world.chain.mine();
    }
  }

  protected judgeOrder({ isDone, receiver, txid = "" }: Errand, times: number): string[] {
    // One that was refused before may have had the same coin, and arrive in its place
    const isOvertaken = times === 0 && this.world.overtaken.has(txid);
    if (isDone && (times === 1 || isOvertaken)) return [];
    return [`${receiver} paid ${times} times, told ${isDone}`];
  }
}

test("whatever happens, who goes on until they are told has paid once", async () => {
  await playHistories((seed) => new TypedKeys(seed));
}, 3_600_000);
