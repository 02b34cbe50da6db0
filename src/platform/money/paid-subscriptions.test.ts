// @vitest-environment happy-dom
/** Who has paid to read an author, and for how long: reckoned from payments alone. */
import { expect, test, vi } from "vitest";
import { COIN, units } from "../../base/amounts";
import { Comment } from "../../payloads/comment";
import { Transaction } from "../../payloads/transfer";
import { testApplication } from "../../app/testing";
import { makeid } from "../../base/ids";
import { closingOf, statusOf } from "./paid-subscriptions";

const NOW = 1_800_000_000;
const DAY = 86_400;
const MONTH = 2_635_200;
/** Coins, and how many seconds ago. */
const paid = (...payments: readonly (readonly [coins: number, ago: number])[]) =>
  payments.map(([coins, ago], n) => ({ txid: `${n}`, time: NOW - ago, amount: coins * COIN, height: 1 }));
const none = { "1m": -10, "6m": -55, "1y": -100 };

test.each([
  ["a month and more", 10, paid([20, 10 * DAY]), { "1m": 10, "6m": -35, "1y": -80 }, 21],
  ["exactly a month", 10, paid([10, 0]), { "1m": 0, "6m": -45, "1y": -90 }, 31],
  ["too little", 10, paid([3, DAY], [4, 2 * DAY]), { "1m": -3, "6m": -48, "1y": -93 }, undefined],
  ["as long ago as a month", 10, paid([10, MONTH]), { ...none, "6m": -45, "1y": -90 }, undefined],
  ["no price any more", -1, [], { "1m": 1, "6m": 5.5, "1y": 10 }, Infinity],
])("%s", (_, price, transfers, balance, days) => {
  const until = days === undefined || days === Infinity ? 0 : new Date((NOW + days * DAY) * 1000);
  const result = days === undefined ? "paid" : "paid_success";
  expect(statusOf(price, transfers, { now: NOW, height: 9 })).toMatchObject({ result, balance, until });
});

test.each([
  ["a month", paid([10, 0]), 30.5],
  ["a month in two halves", paid([5, 20 * DAY], [5, DAY]), 10.5],
  ["half a year, and more for the next month", paid([45, 100 * DAY], [10, 2 * DAY]), 83],
])("who has paid for %s reads until the moment whose date they are told", (_, transfers, days) => {
  const end = Number(closingOf(10, transfers, NOW)) / 1000;
  const resultAt = (now: number) => statusOf(10, transfers, { now, height: 9 }).result;
  expect([(end - NOW) / DAY, resultAt(end - 1), resultAt(end)]).toEqual([days, "paid_success", "paid"]);
});

test("a payment opens an author's posts at once, for who has paid and nobody else", async () => {
  const { app, network, person } = await testApplication({ as: "Nora Vance" });
  const { paidsubscription, orders, node } = app.sdk;
  const marta = person("Marta Lindqvist").address;
  await node.get.refresh();
  expect(paidsubscription.checkvisibilityCache(marta)).toBeUndefined();
  const told: unknown[] = [];
  paidsubscription.updatepaiddata.set("test", (author, { result }) => told.push([author, result]));
  await paidsubscription.checkvisibilityStrong(marta);
  const { balance } = (await paidsubscription.checkvisibilityStrong(marta)) as { balance: object };
  expect(balance).toMatchObject({ "1m": -20 });

  const payload = Transaction.to([{ address: marta, amount: units(20 * COIN) }], [person("Nora Vance").address]);
  const result = () => paidsubscription.checkvisibilityCache(marta)?.result;
  // A check that has begun before the payment doesn't know it
  network.proxy.faults.next("getfromtotransactions", { late: 500 });
  const early = paidsubscription.checkvisibilityStrong(marta, { update: true });
  await orders.pay({ id: makeid(), payload });
  await early;
  await expect.poll(result).toBe("paid_success");
  expect(new Set(told.map(String))).toEqual(new Set([`${marta},paid`, `${marta},paid_success`]));

  // The queue lets go of it with its block, and the node has it from then on
  network.world.chain.mine();
  const account = app.Actions.getCurrentAccount();
  // Whoever has just looked for it looks again half a minute later
  await expect
    .poll(
      async () => {
        await account?.processing();
        return account?.getActions("transaction", ({ isLive }) => isLive).length;
      },
      { timeout: 90_000 },
    )
    .toBe(0);
  await paidsubscription.checkvisibilityStrong(marta, { lightupdate: true });
  expect(result()).toBe("paid_success");
  // Another one may be some blocks behind
  network.proxy.faults.next("getfromtotransactions", { data: [] });
  await paidsubscription.checkvisibilityStrong(marta, { update: true });
  expect(result()).toBe("paid_success");
  // Whoever sets the device's clock two months ahead hasn't read for two months
  const info = vi.spyOn(node.get, "info").mockResolvedValue(await node.get.info());
  vi.useFakeTimers({ toFake: ["Date"], now: Date.now() + 2 * MONTH * 1000 });
  // Until the network has said what time it is, the month seems to be over
  expect(result()).toBeUndefined();
  await paidsubscription.checkvisibilityStrong(marta, { update: true });
  expect(result()).toBe("paid_success");
  info.mockRejectedValue(new Error("nobody answers"));
  vi.setSystemTime(Date.now() + 2 * MONTH * 1000);
  expect(await paidsubscription.checkvisibilityStrong(marta, { update: true })).toEqual({ error: "network" });
  vi.useRealTimers();
  info.mockRestore();

  await app.user.signin(Buffer.from(person("Priya Raman").privateKey).toString("hex"));
  expect(paidsubscription.checkvisibilityCache(marta)).toBeUndefined();
});

test("what another device has paid counts before it is in a block, and nothing is sold while nobody says whether there is such a payment", async () => {
  const first = await testApplication({ as: "Nora Vance" });
  const { network, person } = first;
  const marta = person("Marta Lindqvist").address;
  const payload = Transaction.to([{ address: marta, amount: units(20 * COIN) }], [person("Nora Vance").address]);
  await first.app.sdk.orders.pay({ id: makeid(), payload });
  first.close();
  localStorage.clear();

  const { app } = await testApplication({ as: "Nora Vance" });
  const look = () => app.sdk.paidsubscription.checkvisibilityStrong(marta, { update: true });
  network.proxy.faults.next("getaddresstransactions", { refuse: 1 });
  expect(await look()).toEqual({ error: "network" });
  expect(await look()).toMatchObject({ result: "paid_success", balance: { "1m": 0 } });
  network.world.chain.mine();
  expect(await look()).toMatchObject({ result: "paid_success", balance: { "1m": 0 } });
});

test("coins that went with a comment count at once, and open the author's posts", async () => {
  const { app, person } = await testApplication({ as: "Nora Vance" });
  const { paidsubscription, orders, node } = app.sdk;
  const marta = person("Marta Lindqvist").address;
  await node.get.refresh();
  const [post] = (await node.shares.getprofilefeed({ author: marta })).posts;
  await paidsubscription.checkvisibilityStrong(marta);
  const comment = new Comment(post?.txid ?? "");
  comment.message.set("For the bread");
  comment.donate.set([{ address: marta, amount: 20 }]);
  await orders.pay({ id: makeid(), payload: comment });
  await expect.poll(() => paidsubscription.checkvisibilityCache(marta)?.result).toBe("paid_success");
});
