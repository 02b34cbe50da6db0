// @vitest-environment happy-dom
/** One sum in many pieces, also with the coins of a key that somebody types in: those of the account stay where they are. */
import { expect, test, vi } from "vitest";
import { testApplication } from "../../app/testing";
import { COIN, units } from "../../base/amounts";
import { codeOf } from "../../base/coded-error";
import { Scope } from "../../base/scope";
import { HOUR, MINUTE } from "../../queue/host";
import { parted } from "./many-outputs";

test("what doesn't divide goes to the first piece", () => {
  expect(parted(units(100), 3)).toEqual([34, 33, 33]);
  expect(parted(units(7), 1)).toEqual([7]);
});

test.each([
  ["Nora Vance", "her account"],
  ["Nora Vance", "her own key"],
  ["Theo Baxter", "a typed key"],
])("coins of %s go once from %s, though the answer is lost", async (payer, source) => {
  const { app, network, person } = await testApplication({ as: "Nora Vance" });
  const scope = new Scope();
  const [from, receiver] = [person(payer).address, person("Marta Lindqvist").address];
  const secret = source === "her account" ? "" : Buffer.from(person(payer).privateKey).toString("hex");
  const wish = { secret, receiver, amount: units(COIN), outputs: 4, message: "" };
  const prepared = await app.sdk.wallet.sendmanyoutputs(wish, { scope, changed: () => {} });
  expect(prepared).toMatchObject({ from, payment: { code: undefined } });
  expect(prepared.payment.fee).toBeGreaterThan(0);

  network.proxy.faults.next("sendrawtransaction", { accept: true, lose: true });
  await Promise.all([prepared.payment.pay("refuse"), prepared.payment.pay("refuse")]);
  await prepared.payment.pay("refuse");
  expect(prepared.payment.outcome).toMatchObject({ status: "sent" });
  network.world.chain.mine();
  expect(network.world.chain.transfers(from, receiver, 0)).toMatchObject([{ amount: COIN }]);
  const stored = Array.from({ length: localStorage.length }, (_, n) => localStorage.getItem(localStorage.key(n) ?? ""));
  expect(stored.filter((text) => secret && text?.includes(secret))).toEqual([]);
  // Once somebody has had the time to read it nobody has to hear of it any more: if the page goes then, a later start tidies up
  const isUntold = () => Object.keys(localStorage).some((key) => key.startsWith(`untold split ${from}`));
  await expect.poll(isUntold, { timeout: 5000 }).toBe(false);
  vi.spyOn(Date, "now").mockReturnValue(Date.now() + 10 * MINUTE);
  await app.sdk.payments.prepare();
  vi.restoreAllMocks();
  expect(localStorage.getItem("typed_keys")).toBeNull();
  scope.close();
});

test("a payment that was written twice and waits leaves nothing of its key on the device", async () => {
  const { app, network, person } = await testApplication({ as: "Nora Vance" });
  const scope = new Scope();
  const secret = Buffer.from(person("Theo Baxter").privateKey).toString("hex");
  const wish = { secret, receiver: person("Marta Lindqvist").address, amount: units(COIN), outputs: 1, message: "" };
  const prepared = await app.sdk.wallet.sendmanyoutputs(wish, { scope, changed: () => {} });
  // As the form does it
  await prepared.plan(wish);
  network.proxy.faults.next("sendrawtransaction", { refuse: 28 });
  await prepared.payment.pay("refuse");
  expect(prepared.payment.outcome).toMatchObject({ status: "waiting" });
  const stored = Array.from({ length: localStorage.length }, (_, n) => localStorage.getItem(localStorage.key(n) ?? ""));
  expect(stored.filter((text) => text?.includes(wish.receiver))).not.toEqual([]);
  expect(stored.filter((text) => text?.includes(secret))).toEqual([]);
  // Whoever types the key again has to find it, also after a start with a clock that is a year ahead
  const { node, payments } = app.sdk;
  vi.spyOn(node.get, "info").mockResolvedValue(await node.get.info());
  vi.spyOn(Date, "now").mockReturnValue(Date.now() + 365 * 24 * HOUR);
  await payments.prepare();
  vi.restoreAllMocks();
  expect(localStorage.getItem("typed_keys")).toContain(wish.receiver);
  scope.close();
});

test("words that are no key are refused", async () => {
  const { app, person } = await testApplication({ as: "Nora Vance" });
  const receiver = person("Marta Lindqvist").address;
  const wish = { secret: "bread", receiver, amount: units(COIN), outputs: 1, message: "" };
  const prepared = app.sdk.wallet.sendmanyoutputs(wish, { scope: new Scope(), changed: () => {} });
  expect(await prepared.catch(codeOf)).toBe("privatekey");
});
