/** What a form says of a payment is true of what stands in the form, not of what stood there before. */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { COIN, units } from "../../base/amounts";
import { bytesToHex } from "../../base/hex-bytes";
import { Scope } from "../../base/scope";
import { payments } from "../../chain/payments";
import { LockedTransfer } from "../../payloads/locked-transfer";
import { ContentBoost } from "../../payloads/scores";
import { Transaction } from "../../payloads/transfer";
import { ACTS, MINUTE } from "../../queue/host";
import type { ActionSettings } from "../../queue/action";
import {
  ann,
  bob,
  Device,
  late,
  lost,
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
import { OnePayment } from "./one-payment";
import OrdersService from "./orders.service";
import { payerIn } from "./testing";

beforeEach(() => {
  useOwnTime();
  vi.stubGlobal("reportError", vi.fn());
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

async function open() {
  const world = new World();
  const device = new Device(world);
  let window = device.open();
  const run = <Result>(work: () => Result) => window.run(work);
  const reload = async () => {
    window.close();
    // Draws other coins than before
    vi.spyOn(world, "random").mockReturnValue(0.99);
    window = device.open();
    await world.run(MINUTE);
  };
  await world.run(MINUTE);
  void run(() => window.actions.proofs.ahead(window.account.getActualUnspents("ready")));
  await world.run(MINUTE);
  const user = { address: { value: ann.address } };
  const signIn = (person: typeof ann) => {
    user.address.value = person.address;
    window.signIn(person);
  };
  const form = (place = window, host: Partial<ConstructorParameters<typeof OnePayment>[1]> = {}) =>
    new OnePayment(payerIn(place, user), { scope: new Scope(), changed: () => {}, ...host });
  const payload = (receivers: readonly string[], coins: number, feemode: "include" | "exclude" = "exclude") => {
    const paid = receivers.map((address) => ({ address, amount: units(coins * COIN) }));
    return Transaction.to(paid, [user.address.value], { feemode });
  };
  const pay = (payment: OnePayment, receivers: readonly string[], coins = 1, feemode?: "include" | "exclude") =>
    run(async () => {
      await payment.plan(payload(receivers, coins, feemode));
      await payment.pay("refuse");
    });
  /** What can't go out at once waits for what passes by itself. */
  const payOrWait = (payment: OnePayment, receivers: readonly string[], coins = 1) =>
    run(async () => {
      await payment.plan(payload(receivers, coins));
      await payment.pay();
    });
  /** What the form says after a press, and how often each receiver has been paid. */
  const press = async (payment: OnePayment, receivers: readonly string[], place = 0) => {
    const pressed = pay(payment, receivers.slice(place, place + 1));
    await world.run(MINUTE);
    await pressed;
    const times = receivers.map((address) => world.chain.touching([address]).length);
    return { status: payment.outcome?.status, problem: payment.problem, times };
  };
  const seeCoins = () => run(() => window.account.updateUnspents(0));
  return { world, device, run, form, payload, pay, payOrWait, press, reload, seeCoins, signIn };
}

test("a refused payment that has arrived after all isn't taken for the one that was written since", async () => {
  const { world, form, press } = await open();
  const payment = form();
  const receivers = [1, 2].map(someone);

  // Other nodes hear of it late
  world.lag = 40 * SECOND;
  world.fates.push(takenBut(29));
  expect(await press(payment, receivers, 0)).toEqual({ status: undefined, problem: "CodedError: 29", times: [1, 0] });
  expect(await press(payment, receivers, 1)).toEqual({ status: undefined, problem: "walletEarlier", times: [1, 0] });
  world.chain.mine(2);
  expect(await press(payment, receivers, 1)).toEqual({ status: "sent", problem: "", times: [1, 1] });
});

test.each([
  ["has arrived after all", takenBut(29), { status: undefined, problem: "walletEarlier", times: [1] }],
  ["may still arrive", refusedAndLate(), { status: "sent", problem: "", times: [1] }],
])("who loads the page after a refusal doesn't pay twice when the payment %s", async (_, fate, second) => {
  const { world, form, press, reload } = await open();
  const bread = [someone(3)];
  world.lag = 40 * SECOND;
  world.fates.push(fate);
  expect(await press(form(), bread)).toMatchObject({ status: undefined, problem: "CodedError: 29" });
  await reload();
  expect(await press(form(), bread)).toEqual(second);
  await world.run(10 * MINUTE);
  expect(world.chain.touching(bread)).toHaveLength(1);
  // Now it is known what has become of it: who pays once more wants to
  world.chain.mine(2);
  expect(await press(form(), bread)).toEqual({ status: "sent", problem: "", times: [2] });
});

test("a locked transfer that got lost on its way is made again after a reload, with its lock", async () => {
  const { world, form, run, reload } = await open();
  const htlc = { secret: "open sesame", lock: 965_504, reciever: someone(4), sender: ann.address };
  const script = bytesToHex(payments.htlc({ htlc }).output ?? new Uint8Array());
  const transfer = new LockedTransfer();
  transfer.import({ source: [ann.address], reciever: htlc.reciever, amount: 1, feemode: "exclude", script });
  const paid = () =>
    world.chain.touching([htlc.reciever]).map(({ vout }) => [vout[0]?.scriptPubKey.hex, vout[0]?.value]);
  const payment = form();
  world.fates.push(lost);
  void run(() => payment.plan(transfer).then(() => payment.pay("refuse")));
  await world.run(10 * SECOND);
  expect([payment.isPaying, paid()]).toEqual([true, []]);
  await reload();
  await world.run(10 * MINUTE);
  expect(paid()).toEqual([[script, 1]]);
});

test("a payment is found again until the page has shown for a moment that it went, though its form closes at once", async () => {
  const { world, run, payload } = await open();
  vi.stubGlobal("document", { hidden: true });
  const untold = new Set<string>();
  const scope = new Scope();
  const remove = (order: string) => {
    for (const known of untold) if (known.startsWith(order)) untold.delete(known);
  };
  const payment = run(
    () =>
      new OnePayment(payerIn(world.windows[0] as Window, { address: { value: ann.address } }), {
        scope,
        changed: () => {},
        untold: { add: (order) => untold.add(order), remove },
        settled: () => scope.close(),
      }),
  );
  void run(() => payment.plan(payload([someone(3)], 1)).then(() => payment.pay("refuse")));
  await world.run(MINUTE);
  expect([payment.outcome?.status, untold.size]).toEqual(["sent", 1]);
  vi.stubGlobal("document", { hidden: false });
  await world.run(SECOND);
  expect(untold.size).toBe(1);
  await world.run(2 * SECOND);
  expect(untold.size).toBe(0);
});

test("a form that opened before the coins were known says what it costs as soon as they are", async () => {
  const { world, run, form, payload, signIn } = await open();
  world.chain.give(bob.address, 10 * COIN);
  world.chain.mine();
  world.online = world.now + 15 * SECOND;
  signIn(bob);
  const payment = form();
  void run(() => payment.plan(payload([someone(3)], 1)));
  await world.run(10 * SECOND);
  expect([payment.fee, payment.problem]).toEqual([undefined, "actions_inputs_not_updated"]);
  await world.run(MINUTE);
  expect([payment.isWorkedOut, payment.problem]).toEqual([true, ""]);
});

test("who opens the window again while a second press is being carried out finds the payment there", async () => {
  const { world, run, form } = await open();
  const payment = form();
  const payload = Transaction.to([{ address: someone(1), amount: units(COIN) }], [ann.address]);
  void run(() => payment.plan(payload));
  await world.run(MINUTE);
  world.fates.push(refused(29));
  void run(() => payment.pay("refuse"));
  await world.run(MINUTE);
  expect(payment.outcome).toBeUndefined();

  // Whether the first attempt has arrived after all is asked before the second one
  void run(() => payment.pay("refuse"));
  await new Promise(setImmediate);
  await world.run(60);
  const again = form();
  const isFound = run(() => again.resume(payment.order));
  await world.run(MINUTE);
  expect([await isFound, again.outcome?.status]).toEqual([true, "sent"]);
});

test.each([
  ["whoever has paid hears", ann, 1],
  ["somebody else hears nothing", bob, 0],
])("%s when a payment goes out after its form has closed", async (_, person, times) => {
  const { world, device, form, payOrWait, signIn } = await open();
  const [scope, settled] = [new Scope(), vi.fn()];
  const payment = form(undefined, { scope, settled, outlasts: true });
  world.fates.push(refused(28));
  const paying = payOrWait(payment, [someone(1)]);
  await world.run(MINUTE);
  await paying;
  expect(payment.outcome?.status).toBe("waiting");
  scope.close();
  signIn(person);
  // Whoever may come back keeps their key: what waits still goes out
  device.windows[0]?.actions.addAccount(ann.address).setKeys(ann.keyPair);
  await world.run(10 * MINUTE);
  expect([world.chain.touching([someone(1)]).length, settled.mock.calls.length]).toEqual([1, times]);
});

test("who opens another form hears once that a refused payment is in a block", async () => {
  const { world, form, press, seeCoins } = await open();
  const bread = [someone(3)];
  world.lag = 40 * SECOND;
  world.fates.push(takenBut(29));
  await press(form(), bread);
  world.chain.mine(2);
  void seeCoins();
  await world.run(MINUTE);
  expect(await press(form(), bread)).toEqual({ status: undefined, problem: "walletEarlier", times: [1] });
  expect(await press(form(), bread)).toEqual({ status: "sent", problem: "", times: [2] });
});

test("a payment that was refused before isn't forgotten while the device is full", async () => {
  const { world, device, form, press, reload, seeCoins } = await open();
  const bread = [someone(3)];
  world.fates.push(refusedAndLate(29, 6 * MINUTE));
  await press(form(), bread);
  await reload();
  device.isFull = true;
  // What the queue notes no longer fits
  world.chain.give(ann.address, COIN);
  world.chain.mine(2);
  void seeCoins();
  await world.run(MINUTE);
  const payment = form();
  expect(await press(payment, bread)).toMatchObject({ status: undefined, times: [0] });
  await world.run(5 * MINUTE);
  device.isFull = false;
  await world.run(MINUTE);
  expect(await press(payment, bread)).toEqual({ status: undefined, problem: "walletEarlier", times: [1] });
});

test("a payment that may have arrived isn't called refused when the device gets full before anybody answers", async () => {
  const { world, device, form, pay, press, seeCoins } = await open();
  const bread = [someone(3)];
  world.fates.push(refused(26), lost);
  await press(form(), bread);
  const payment = form();
  void pay(payment, bread, 2);
  await world.run(10 * SECOND);
  device.isFull = true;
  // What the queue notes no longer fits
  world.chain.give(ann.address, COIN);
  world.chain.mine(2);
  void seeCoins();
  await world.run(2 * MINUTE);
  expect(payment).toMatchObject({ outcome: { status: "unclear" }, problem: "" });
});

test("a double press on what tells of an earlier payment doesn't pay another one", async () => {
  const { world, run, form, pay, press, seeCoins } = await open();
  const bread = [someone(3)];
  world.lag = 40 * SECOND;
  world.fates.push(takenBut(29));
  await press(form(), bread);
  world.chain.mine(2);
  void seeCoins();
  await world.run(MINUTE);
  const payment = form();
  void pay(payment, bread).then(() => run(() => payment.pay("refuse")));
  await world.run(MINUTE);
  expect(payment.problem).toBe("walletEarlier");
  expect(world.chain.touching(bread)).toHaveLength(1);
  void run(() => payment.pay("refuse"));
  await world.run(MINUTE);
  expect(world.chain.touching(bread)).toHaveLength(2);
});

test("who hears of a refusal after loading the page again hears, too, that the payment has arrived", async () => {
  const { world, run, form, payOrWait, press, reload, seeCoins } = await open();
  const bread = [someone(3)];
  // The first attempt has to wait
  world.fates.push(refused(28), refusedAndLate(29, 5 * MINUTE));
  const payment = form();
  void payOrWait(payment, bread);
  await world.run(5 * SECOND);
  await reload();
  const found = form();
  void run(() => found.resume(payment.order));
  await world.run(3 * MINUTE);
  expect(found.problem).toBe("29");
  await reload();
  await world.run(5 * MINUTE);
  world.chain.mine();
  void seeCoins();
  await world.run(MINUTE);
  expect(await press(form(), bread)).toEqual({ status: undefined, problem: "walletEarlier", times: [1] });
});

test("whoever was refused doesn't pay twice in another window whose queue isn't sure of that refusal yet", async () => {
  const { world, run, form, press, reload } = await open();
  const bread = [someone(3)];
  world.fates.push(refused(28), refusedAndLate(29, 5 * MINUTE));
  const payment = form();
  expect(await press(payment, bread)).toMatchObject({ status: "waiting" });
  await reload();
  const found = form();
  void run(() => found.resume(payment.order));
  await world.run(3 * MINUTE);
  expect(found.problem).toBe("29");
  const { find } = OrdersService.prototype;
  vi.spyOn(OrdersService.prototype, "find").mockImplementation(async function (this: OrdersService, id) {
    const outcome = await find.call(this, id);
    return outcome?.status === "refused" ? { status: "unclear", actionId: outcome.actionId ?? "" } : outcome;
  });
  await press(form(), bread);
  await world.run(10 * MINUTE);
  expect(world.chain.touching(bread)).toHaveLength(1);
});

test("who signs in while somebody else's payment is refused doesn't hear of that one", async () => {
  const { world, form, pay, press, seeCoins, signIn } = await open();
  const bread = [someone(3)];
  world.fates.push(async (take, window) => {
    await window.wait(2 * MINUTE);
    return refusedAndLate(29, MINUTE)(take, window);
  });
  void pay(form(), bread);
  await world.run(MINUTE);
  world.chain.give(bob.address, 10 * COIN);
  signIn(bob);
  await world.run(4 * MINUTE);
  world.chain.mine(2);
  void seeCoins();
  await world.run(MINUTE);
  expect(await press(form(), bread)).toEqual({ status: "sent", problem: "", times: [2] });
});

test.each([
  ["the same people in another order are", [1, 2], [2, 1]],
  ["whoever stands in a changed list, too, is", [1, 2], [3, 2, 4]],
])("%s paid once when a refused payment arrives late", async (_, before, after) => {
  const { world, form, pay, reload } = await open();
  world.fates.push(refusedAndLate());
  void pay(form(), before.map(someone));
  await world.run(MINUTE);
  await reload();
  void pay(form(), after.map(someone));
  await world.run(10 * MINUTE);
  expect(world.chain.touching([someone(2)])).toHaveLength(1);
});

test("people are paid once, too, when a form that was refused somebody else turns to them", async () => {
  const { world, form, pay, reload } = await open();
  const bread = [someone(3)];
  world.fates.push(refusedAndLate(29, 5 * MINUTE), refused(29));
  void pay(form(), bread);
  await world.run(MINUTE);
  await reload();
  const payment = form();
  void pay(payment, [someone(4)]);
  await world.run(MINUTE);
  void pay(payment, bread);
  await world.run(10 * MINUTE);
  expect(world.chain.touching(bread)).toHaveLength(1);
});

test("who pays the people of two refused payments hears first that one of them has arrived", async () => {
  const { world, form, pay } = await open();
  const people = [1, 2].map(someone);
  world.fates.push(refused(29), refusedAndLate());
  void pay(form(), people.slice(0, 1));
  void pay(form(), people);
  await world.run(10 * MINUTE);
  const payment = form();
  void pay(payment, people);
  await world.run(MINUTE);
  expect(payment.problem).toBe("walletEarlier");
  expect(world.chain.touching(people)).toHaveLength(1);
});

test.each([
  ["change", 1, "exclude"],
  ["nothing", 10, "include"],
] as const)(
  "nobody is paid twice when the refused payment arrives while nobody answers the second press, and %s tells of it",
  async (_, coins, feemode) => {
    const { world, form, pay } = await open();
    const bread = [someone(3)];
    world.fates.push(refusedAndLate(), lost);
    void pay(form(), bread, coins, feemode);
    await world.run(2 * MINUTE);
    const second = form();
    void pay(second, bread, 2);
    for (let round = 0; round < 10; round++) {
      await world.run(3 * MINUTE);
      world.chain.mine();
    }
    expect(second.outcome).toBeUndefined();
    expect(world.chain.touching(bread)).toHaveLength(1);
  },
);

test("two forms that go on after the same refusal don't take the other's payment for their own", async () => {
  const { world, form, pay, press } = await open();
  const bread = [someone(3)];
  const forms = [form(), form()] as const;
  world.fates.push(refused(29));
  await press(forms[0], bread);
  void pay(forms[1], bread, 2);
  void pay(forms[0], bread, 1);
  await world.run(2 * MINUTE);
  const sent = forms.filter(({ outcome }) => outcome?.status === "sent");
  expect(sent).not.toHaveLength(0);
  expect(world.chain.touching(bread)).toHaveLength(sent.length);
});

test("somebody else is paid while another form goes on with the refused payment", async () => {
  const { world, form, pay, press } = await open();
  const people = [3, 4].map(someone);
  const forms = [form(), form()] as const;
  world.fates.push(refused(29), late(100 * SECOND));
  await press(forms[0], people);
  void pay(forms[1], people.slice(0, 1));
  await world.run(10 * SECOND);
  expect(await press(forms[0], people, 1)).toEqual({ status: "sent", problem: "", times: [0, 1] });
});

test("a form left open hears of a refused payment that another form has been told of", async () => {
  const { world, form, press } = await open();
  const bread = [someone(3)];
  const forms = [form(), form()] as const;
  world.lag = 40 * SECOND;
  world.fates.push(takenBut(29));
  await press(forms[0], bread);
  expect(await press(forms[1], bread)).toMatchObject({ problem: "walletEarlier", times: [1] });
  expect(await press(forms[0], bread)).toEqual({ status: "sent", problem: "", times: [1] });
});

test("a form doesn't lose its own payment when it was pressed while another window asked about the refused one", async () => {
  const { world, device, run, form, press } = await open();
  const bread = [someone(3)];
  const forms = [form(), form(device.open())] as const;
  world.lag = 40 * SECOND;
  world.fates.push(takenBut(29));
  await press(forms[0], bread);
  const write = (payment: OnePayment, coins: number) =>
    run(() => payment.plan(Transaction.to([{ address: bread[0] ?? "", amount: units(coins * COIN) }], [ann.address])));
  void write(forms[0], 2);
  void write(forms[1], 2);
  await world.run(MINUTE);
  void run(() => forms[1].pay("refuse"));
  await new Promise(setImmediate);
  await world.run(60);
  void run(() => forms[0].pay("refuse"));
  await world.run(MINUTE);
  expect(forms.map(({ problem }) => problem)).toEqual(["CodedError: actions_alreadySending", "walletEarlier"]);
  void run(() => forms[0].pay("refuse"));
  await world.run(MINUTE);
  expect(forms[0].problem).toBe("walletEarlier");
  expect(world.chain.touching(bread)).toHaveLength(1);
});

test("a form left open doesn't take for its own what another form has paid with its order since", async () => {
  const { world, form, pay, press } = await open();
  const bread = [someone(3)];
  const forms = [form(), form()] as const;
  world.fates.push(refused(29), refusedAndLate(29, SECOND));
  await press(forms[0], bread);
  for (let time = 0; time < 2; time++) {
    void pay(forms[1], bread, 2);
    await world.run(10 * SECOND);
  }
  expect(forms[1].outcome).toMatchObject({ status: "sent" });
  expect(await press(forms[0], bread)).toEqual({ status: undefined, problem: "walletEarlier", times: [1] });
  expect(await press(forms[0], bread)).toEqual({ status: "sent", problem: "", times: [2] });
});

test.each([
  [2, { status: undefined, isFound: false }],
  [1, { status: "sent", isFound: true }],
])(
  "a press for %i that a new page finds isn't taken for the refused one for 1 that has arrived instead",
  async (coins, found) => {
    const { world, run, form, pay, reload, seeCoins } = await open();
    const bread = [someone(3)];
    world.fates.push(refusedAndLate());
    void pay(form(), bread, 1);
    await world.run(MINUTE);
    const second = form();
    const payload = Transaction.to([{ address: bread[0] ?? "", amount: units(coins * COIN) }], [ann.address]);
    void run(() => second.plan(payload));
    await world.run(MINUTE);
    void run(() => second.pay("refuse"));
    // The page goes while the network is asked about the first
    await new Promise(setImmediate);
    await world.run(60);
    const { order } = second;
    await reload();
    await world.run(5 * MINUTE);
    world.chain.mine();
    void seeCoins();
    await world.run(MINUTE);
    expect(world.chain.touching(bread)).toHaveLength(1);
    const again = form();
    const isFound = run(() => again.resume(order, payload));
    await world.run(MINUTE);
    expect({ status: again.outcome?.status, isFound: await isFound }).toEqual(found);
  },
);

test("a press isn't taken for the refused one that has arrived instead when another form has been told of that before", async () => {
  const { world, run, form, pay, press, reload, seeCoins } = await open();
  const bread = [someone(3)];
  world.fates.push(refusedAndLate());
  const payment = form();
  void pay(payment, bread, 1);
  await world.run(MINUTE);
  void pay(payment, bread, 2);
  await new Promise(setImmediate);
  await world.run(60);
  const { order } = payment;
  await reload();
  await world.run(5 * MINUTE);
  world.chain.mine();
  void seeCoins();
  await world.run(MINUTE);
  expect((await press(form(), bread)).problem).toBe("walletEarlier");
  const again = form();
  void run(() => again.resume(order));
  await world.run(MINUTE);
  expect([again.outcome, again.problem]).toEqual([undefined, "walletEarlier"]);
});

test.each([
  ["has paid", [], "walletEarlier"],
  ["pays", [refused(28)], ""],
])(
  "a press that nobody heard the end of isn't taken for what another form %s with its order",
  async (_, fates, problem) => {
    const { world, run, form, payOrWait, reload } = await open();
    const bread = [someone(3)];
    // The first attempt has to wait
    world.fates.push(refused(28), refused(29), ...fates);
    const payment = form();
    void payOrWait(payment, bread);
    await world.run(5 * SECOND);
    await reload();
    await world.run(3 * MINUTE);
    const other = form();
    void payOrWait(other, bread, 2);
    await world.run(5 * SECOND);
    const again = form();
    const isFound = run(() => again.resume(payment.order));
    await world.run(SECOND);
    expect([other.outcome?.status, await isFound, again.outcome, again.problem]).toEqual([
      problem ? "sent" : "waiting",
      false,
      undefined,
      problem,
    ]);
  },
);

test("a press that nobody heard the end of is told as paid when it has arrived, though another form was refused since", async () => {
  const { world, run, form, pay, payOrWait, press, reload, seeCoins } = await open();
  const bread = [someone(3)];
  world.fates.push(refused(28), refusedAndLate(29, 4 * MINUTE), refused(29));
  const payment = form();
  void payOrWait(payment, bread);
  await world.run(5 * SECOND);
  await reload();
  await world.run(2 * MINUTE);
  const other = form();
  void pay(other, bread, 2);
  await world.run(5 * MINUTE);
  expect(other.problem).toBe("CodedError: 29");
  world.chain.mine();
  void seeCoins();
  await world.run(MINUTE);
  const again = form();
  const isFound = run(() => again.resume(payment.order));
  await world.run(SECOND);
  expect([await isFound, again.outcome?.status]).toEqual([true, "sent"]);
  expect(await press(other, bread)).toEqual({ status: undefined, problem: "walletEarlier", times: [1] });
});

test("of two forms that were refused at the same moment neither payment counts beside that of a third", async () => {
  const { world, device, form, pay, press } = await open();
  const bread = [someone(3)];
  world.fates.push(refusedAndLate(), refusedAndLate());
  const forms = [form(), form(device.open())];
  for (const payment of forms) void pay(payment, bread);
  await world.run(30 * SECOND);
  expect(forms.map(({ problem }) => problem)).toEqual(["CodedError: 29", "CodedError: 29"]);
  expect(await press(form(), bread)).toMatchObject({ status: "sent" });
  await world.run(10 * MINUTE);
  expect(world.chain.touching(bread)).toHaveLength(1);
  // Who pays once more wants to
  world.chain.mine(2);
  expect(await press(form(), bread)).toEqual({ status: "sent", problem: "", times: [2] });
});

/** Two forms of one device have paid the same person at the same moment, with a coin each. */
async function refuseTwo(...fates: readonly Fate[]) {
  const opened = await open();
  const { world, device, form, pay } = opened;
  const bread = [someone(3)];
  const draw = (window: number, value: number) =>
    Object.assign(device.windows[window]?.actions.host ?? {}, { random: () => value });
  const forms = [form(), form(device.open())];
  draw(0, 0.3);
  draw(1, 0);
  world.fates.push(...fates);
  for (const payment of forms) void pay(payment, bread);
  await world.run(30 * SECOND);
  expect(forms.map(({ problem }) => problem)).toEqual(["CodedError: 29", "CodedError: 29"]);
  draw(0, 0);
  return { ...opened, bread };
}

test("a payment in place of two refused ones that has to wait is sent though the same person was paid once more since", async () => {
  const { world, form, payOrWait, press, bread } = await refuseTwo(refused(29), refused(29));
  const waiting = form();
  world.fates.push(refused(28));
  void payOrWait(waiting, bread, 2);
  await world.run(20 * SECOND);
  expect(waiting.outcome?.status).toBe("waiting");
  expect(await press(form(), bread)).toMatchObject({ status: "sent" });
  await world.run(10 * MINUTE);
  expect([waiting.outcome?.status, world.chain.touching(bread).length]).toEqual(["sent", 2]);
});

test("while nobody knows what has become of a refused payment's coin, nothing is paid in its place", async () => {
  const { world, form, payOrWait, press, bread } = await refuseTwo(refused(29), refusedAndLate(29, 100 * SECOND));
  const other = form();
  world.fates.push(lost);
  void payOrWait(other, [someone(9)]);
  await world.run(10 * SECOND);
  expect(await press(form(), bread)).toMatchObject({ problem: "CodedError: actions_inputs_not_updated", times: [0] });
  await world.run(20 * MINUTE);
  expect(world.chain.touching(bread)).toHaveLength(1);
});

test.each([
  ["may still arrive", "a second form", refusedAndLate(), ["sent", ""]],
  ["has arrived", "the same form", refusedAndLate(29, 10 * SECOND), [undefined, "walletEarlier"]],
])("a boost that was refused and %s is paid once when another sum is pressed in %s", async (_, place, fate, told) => {
  const { world, device, run, form, reload } = await open();
  // The next page draws another coin
  Object.assign(device.windows[0]?.actions.host ?? {}, { random: () => 0 });
  const boosts: string[] = [];
  world.chain.listeners.act.add(({ txid }, height) => height !== undefined && boosts.push(txid));
  const press = async (payment: OnePayment, coins: number) => {
    const boost = new ContentBoost("ab".repeat(32));
    boost.amount.set(coins);
    void run(async () => {
      await payment.plan(boost);
      await payment.pay("refuse");
    });
    await world.run(MINUTE);
    return [payment.outcome?.status, payment.problem];
  };
  world.fates.push(fate);
  const first = form();
  expect(await press(first, 1)).toEqual([undefined, "CodedError: 29"]);
  const isSame = place === "the same form";
  if (!isSame) await reload();
  expect(await press(isSame ? first : form(), 2)).toEqual(told);
  await world.run(10 * MINUTE);
  world.chain.mine();
  expect(boosts).toHaveLength(1);
});

/** Form and content stood at the end of the act's id. */
function asBefore(acts: string): string {
  return JSON.stringify(
    JSON.parse(acts, (_, value: { readonly id: string; readonly settings?: ActionSettings } | null) => {
      const { press, ...settings } = value?.settings ?? {};
      return press ? { ...value, id: value?.id + press.form + press.content, settings } : value;
    }),
  );
}

test.each([
  ["is noted", (acts: string) => acts],
  ["was noted by an earlier version", asBefore],
])("a payment that %s is told as sent to whoever has closed the page, also when it is long done", async (_, noted) => {
  const { world, device, form, pay, run, reload } = await open();
  const payment = form();
  void pay(payment, [someone(3)]);
  await world.run(300);
  const [window] = device.windows;
  const storage = window && device.storage(window);
  storage?.setItem(ACTS, noted(storage.getItem(ACTS) ?? ""));
  for (let time = 0; time < 3; time++) {
    await reload();
    world.chain.mine();
    await world.run(2 * MINUTE);
  }
  expect(device.windows[0]?.account.getActions()).toEqual([]);
  const again = form();
  const isFound = run(() => again.resume(payment.order));
  await world.run(SECOND);
  expect([await isFound, again.outcome?.status]).toEqual([true, "sent"]);
});
