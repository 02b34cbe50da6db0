// @vitest-environment happy-dom
/** Locked coins open with the secret alone, and until then nobody takes them for a payment. */
import { createHash } from "node:crypto";
import { expect, test, vi } from "vitest";
import { postsOf } from "../../../tests/network";
import { testApplication } from "../../app/testing";
import { COIN, units, unitsOf } from "../../base/amounts";
import { makeid } from "../../base/ids";
import { Transaction } from "../../payloads/transfer";
import { create, plcreate, withdrawal, type LockedWish } from "./htls";
import { Unsettled } from "./unsettled";

async function open(feemode: LockedWish["feemode"] = "exclude") {
  const page = await testApplication({ as: "Nora Vance" });
  const { app, network, person } = page;
  const [nora, marta] = [person("Nora Vance"), person("Marta Lindqvist")];
  const txid = postsOf("Marta Lindqvist", network)[0]?.txid ?? "";
  await vi.waitFor(() => expect(app.Actions.getCurrentAccount()?.checkAccountReadySend()).toBe(true), 30_000);
  await vi.waitFor(() => expect(app.platform.currentBlock).toBe(network.world.chain.info().lastblock.height), 30_000);
  const wish = { txid, amount: units(5 * COIN), source: [nora.address], feemode };
  const send = async () => {
    const { transfer, htlc } = await plcreate(app, wish);
    const { fee } = await app.sdk.orders.estimate(transfer);
    const outcome = await app.sdk.orders.pay({ id: makeid(), payload: transfer, fee });
    if (outcome.status !== "sent") throw new Error(JSON.stringify(outcome));
    return { sent: outcome.txid, fee, htlc };
  };
  return { ...page, chain: network.world.chain, nora, marta, wish, send };
}

function hashed(text: string, times: number): string {
  let bytes: Uint8Array = Buffer.from(text);
  for (let time = 0; time < times; time++) bytes = createHash("sha256").update(bytes).digest();
  return Buffer.from(bytes).toString("hex");
}

test.each(["exclude", "include"] as const)("fee %s: the author opens it with the secret, and only so", async (mode) => {
  const { app, chain, close, marta, nora, send, wish } = await open(mode);
  const height = app.platform.currentBlock;
  const { sent, fee } = await send();
  const secret = hashed(`${hashed(Buffer.from(nora.privateKey).toString("hex"), 100)}_${wish.txid}`, 10);
  const [locked, change] = chain.transaction(sent).vout;
  if (!locked) throw new Error("No output");
  const script = Buffer.from(locked.scriptPubKey.hex, "hex");
  expect([script.length, script.toString("hex", 4, 36)]).toEqual([93, hashed(secret, 1)]);
  expect(script.readIntLE(62, 3)).toBe(height + 200);
  expect(unitsOf(locked.value)).toBe(5 * COIN - (mode === "include" ? fee : 0));
  expect(change?.scriptPubKey.addresses).toEqual([nora.address]);
  const stored = JSON.stringify([Object.values(localStorage), Object.values(sessionStorage)]);
  expect([stored.includes(locked.scriptPubKey.hex), stored.includes(secret)]).toEqual([true, false]);
  close();

  // The author hears of it, and has no more to spend than before
  const { app: hers } = await testApplication({ as: "Marta Lindqvist" });
  const account = await hers.Actions.addAccount(marta.address);
  await account.loadUnspents();
  const before = account.balanceOf();
  await account.ws.transaction({ txid: sent });
  expect(account.balanceOf()).toBe(before);
  chain.mine();

  const told = vi.spyOn(hers.platform, "errorHandler").mockImplementation(() => "");
  const take = (words: string) =>
    withdrawal(hers, [{ ...locked, txid: sent }], marta.address, units(100_000), { secret: words });
  expect(await take(hashed(secret, 1))).toBeUndefined();
  expect(told).toHaveBeenCalledOnce();
  expect(await take(secret)).toBeDefined();
  chain.mine();
  await account.loadUnspents();
  expect(account.balanceOf()).toBe(before + unitsOf(locked.value) - 100_000);
});

test("it buys nothing from the author, on its way or in a block, and the history calls it what it is", async () => {
  const { app, chain, marta, nora, send } = await open();
  const paid = async () => (await app.sdk.transactions.getall(nora.address, marta.address)).list;
  const history = () =>
    app.zsdk.transaction.loadPayments({ addresses: [nora.address], block: 0, page: 0, pagesize: 1 });
  const before = await paid();
  const { sent } = await send();
  expect(await paid()).toEqual(before);
  // As one that was refused and has arrived all the same
  const [act] = app.Actions.getCurrentAccount()?.getActions("htls") ?? [];
  if (!act) throw new Error("No act");
  await app.zsdk.getfromtotransactions.arrive({ txid: sent, act });
  chain.mine();
  await vi.waitFor(() => expect(act.completed).toBe(true), 30_000);
  expect(await paid()).toEqual(before);
  expect(await history()).toMatchObject([{ txid: sent, act: "htls", amount: 5 * COIN, people: [marta.address] }]);
});

test("after a refusal another locked transfer goes on with its order, and no plain payment does", async () => {
  const { app, marta, wish } = await open();
  const unsettled = new Unsettled(app);
  unsettled.add("refused", (await plcreate(app, wish)).transfer, { form: "", isPress: false, refused: [] });
  const { transfer } = await plcreate(app, { ...wish, amount: units(COIN) });
  const plain = Transaction.to([{ address: marta.address, amount: wish.amount }], wish.source);
  expect([unsettled.ordersFor(transfer), unsettled.ordersFor(plain)]).toEqual([["refused"], []]);
});

test("none is made for what is no post, from no address, or at a height that nobody has told", async () => {
  const { app, marta, wish } = await open();
  for (const txid of ["f".repeat(64), `${wish.txid}0`, ""])
    await expect(plcreate(app, { ...wish, txid })).rejects.toMatchObject({ code: "item" });
  await expect(plcreate(app, { ...wish, source: [] })).rejects.toMatchObject({ code: "actions_noinputs_wallet" });
  // The node is asked before, as the form may open sooner than its first answer comes
  app.sdk.node.get.currentBlock = 0;
  expect((await plcreate(app, wish)).transfer.validation()).toBeUndefined();
  vi.spyOn(app.platform, "currentBlock", "get").mockReturnValue(0);
  expect(() => create(app, wish, marta.address)).toThrow("network");
});
