/** What a form says of a payment is true of what stands in the form, not of what stood there before. */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { COIN, units } from "../../base/amounts";
import { Scope } from "../../base/scope";
import { toBase58Check } from "../../chain/address";
import { Transaction } from "../../payloads/transfer";
import { MINUTE } from "../../queue/host";
import { ann, Device, refused, SECOND, takenBut, useOwnTime, World } from "../../queue/testing";
import { OnePayment } from "./one-payment";
import OrdersService from "./orders.service";

beforeEach(() => {
  useOwnTime();
  vi.stubGlobal("reportError", vi.fn());
});
afterEach(() => {
  vi.restoreAllMocks();
});

async function open() {
  const world = new World();
  const window = new Device(world).open();
  await world.run(MINUTE);
  const user = { address: { value: ann.address } };
  const orders = new OrdersService({ Actions: { orders: () => Promise.resolve(window.actions.orders) }, user });
  const services = { localization: { e: String }, platform: { errorHandlerSimple: String }, user, sdk: { orders } };
  const form = () => new OnePayment(services as never, { scope: new Scope(), changed: () => {} });
  return { world, window, form };
}

const someone = (seed: number) => toBase58Check(new Uint8Array(20).fill(seed), 0x37);

test("a refused payment that has arrived after all isn't taken for the one that was written since", async () => {
  const { world, window, form } = await open();
  const payment = form();
  const receivers = [1, 2].map(someone);
  const times = () => receivers.map((address) => world.chain.touching([address]).length);
  const press = async (place: number) => {
    const payload = Transaction.to([{ address: receivers[place] ?? "", amount: units(COIN) }], [ann.address]);
    const pressed = window.run(async () => {
      await payment.plan(payload);
      await payment.pay("refuse");
    });
    await world.run(MINUTE);
    await pressed;
    return { status: payment.outcome?.status, problem: payment.problem, times: times() };
  };

  // Other nodes hear of it late
  world.lag = 40 * SECOND;
  world.fates.push(takenBut(29));
  expect(await press(0)).toEqual({ status: undefined, problem: "CodedError: 29", times: [1, 0] });
  expect(await press(1)).toEqual({ status: undefined, problem: "walletEarlier", times: [1, 0] });
  await press(1);
  world.chain.mine(2);
  await world.run(30 * MINUTE);
  expect([payment.outcome?.status, times()]).toEqual(["sent", [1, 1]]);
});

test("who opens the window again while a second press is being carried out finds the payment there", async () => {
  const { world, window, form } = await open();
  const payment = form();
  const payload = Transaction.to([{ address: someone(1), amount: units(COIN) }], [ann.address]);
  void window.run(() => payment.plan(payload));
  await world.run(MINUTE);
  world.fates.push(refused(29));
  void window.run(() => payment.pay("refuse"));
  await world.run(MINUTE);
  expect(payment.outcome).toBeUndefined();

  // Whether the first attempt has arrived after all is asked before the second one
  void window.run(() => payment.pay("refuse"));
  await world.run(60);
  const again = form();
  const isFound = window.run(() => again.resume(payment.order));
  await world.run(MINUTE);
  expect([await isFound, again.outcome?.status]).toEqual([true, "sent"]);
});
