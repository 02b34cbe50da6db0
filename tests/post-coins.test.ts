/** Coins for a post: given, burnt or asked for once, whatever happens to presses and answers. */
import type { Page } from "playwright-core";
import { afterEach, beforeEach, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import type { LoadRecord } from "../src/frame/load-record";
import { COIN } from "../src/base/amounts";
import { holdRequests, started, takeProblems } from "./browser";
import { openNetwork, personCalled, postsOf } from "./network";
import { openAs } from "./signed-in";

let network: Network;
let page: Page;

const load = (record: LoadRecord) =>
  page.evaluate(async (json) => {
    await window.app.nav.api.load(JSON.parse(json));
  }, JSON.stringify(record));

async function open(name: string) {
  page = await openAs(name, network, "page404");
  await started(page);
}

beforeEach(async () => {
  network = await openNetwork("samples");
});
afterEach(() => network.close());

test("a boost whose answer is lost lifts the post once, and says before what it may bring", async () => {
  await open("Nora Vance");
  const { txid: id = "" } = postsOf("Marta Lindqvist", network)[0] ?? {};
  const userinfo = { address: personCalled("Marta Lindqvist", network).address };
  await load({ id: "zelt", inWnd: true, essenseData: { id, userinfo, format: "liftUpThePost" } });
  const dialog = page.getByRole("dialog");
  const [coins, chance] = [dialog.getByLabel("Amount"), dialog.getByLabel("Probability")];
  await dialog.getByText("2.5 ZELT Minimum").waitFor();
  await coins.fill("1");
  await coins.blur();
  await dialog.getByRole("alert").filter({ hasText: "2.5 ZELT Minimum" }).waitFor();
  await chance.fill("100");
  await expect.poll(async () => Number(await coins.inputValue())).toBeGreaterThan(1);
  await coins.fill("5");
  const pay = dialog.getByRole("button", { name: "Pay 5.00 ZELT" });
  await pay.waitFor();
  network.proxy.faults.next("sendrawtransactionwithmessage", { accept: true, lose: true });
  await pay.dblclick();
  await dialog.waitFor({ state: "detached" });
  network.world.chain.mine();
  const asked = [personCalled("Nora Vance", network).address, 0, "sent", 20, 0];
  const answer = network.world.records.answer("getboostsbyaddress", asked);
  const { boosts = [] } = (answer?.data ?? {}) as { boosts?: { boostAmount: number; contentTxid: string }[] };
  expect(
    boosts.filter(({ contentTxid, boostAmount }) => contentTxid === id && Math.round(boostAmount) === 5),
  ).toHaveLength(1);
  takeProblems(page);
});

test("who closed the window before the network refused a boost hears it in the next one", async () => {
  await open("Nora Vance");
  const { txid: id = "" } = postsOf("Marta Lindqvist", network)[0] ?? {};
  const userinfo = { address: personCalled("Marta Lindqvist", network).address };
  const openBoost = () => load({ id: "zelt", inWnd: true, essenseData: { id, userinfo, format: "liftUpThePost" } });
  await openBoost();
  const dialog = page.getByRole("dialog");
  await dialog.getByLabel("Amount").fill("5");
  network.proxy.faults.next("sendrawtransactionwithmessage", { refuse: 17 });
  const release = await holdRequests(page, /sendrawtransactionwithmessage/);
  await dialog.getByRole("button", { name: "Pay 5.00 ZELT" }).click();
  await dialog.getByRole("button", { name: "Close" }).click();
  await dialog.waitFor({ state: "detached" });
  release();
  await expect
    .poll(() =>
      page.evaluate(async () => {
        const acts = window.app.Actions.getCurrentAccount()?.getActions("contentBoost") ?? [];
        return acts.some(({ rejected }) => rejected === 17);
      }),
    )
    .toBe(true);
  // It is said before the window stands, and not for long
  await Promise.all([page.getByText("Your post is too long").waitFor(), openBoost()]);
  takeProblems(page);
});

test("a comment brings its coins with it, once", async () => {
  await open("Nora Vance");
  const { txid: id = "" } = postsOf("Marta Lindqvist", network)[0] ?? {};
  const { address } = personCalled("Marta Lindqvist", network);
  await load({ id: "zelt", inWnd: true, essenseData: { id, userinfo: { address } } });
  const dialog = page.getByRole("dialog");
  await dialog.getByLabel("Amount").fill("3");
  await dialog.getByRole("button", { name: "ZELT comment" }).click();
  await dialog.getByLabel("Your comment").fill("Thank you for the bread");
  network.proxy.faults.next("sendrawtransactionwithmessage", { late: 1500 });
  await dialog.getByRole("button", { name: /^Pay 3\.0/ }).dblclick();
  await dialog.waitFor({ state: "detached" });
  network.world.chain.mine();
  const sent = network.world.chain.transfers(personCalled("Nora Vance", network).address, address, 0);
  expect(sent.map(({ amount }) => amount)).toEqual([3 * COIN]);
  takeProblems(page);
});

test("a price is set, taken back, and after a refusal the field keeps what was written", async () => {
  await open("Marta Lindqvist");
  const openPrice = () => load({ id: "managepaidsubscription", inWnd: true });
  const price = () =>
    page.evaluate(() => window.app.sdk.paidsubscription.getcondition(window.app.user.address.value, true));
  await openPrice();
  const field = page.getByLabel("Monthly Privileged Subscription Cost");
  await field.fill("25");
  await page.getByText("137.50").waitFor();
  network.proxy.faults.next("sendrawtransactionwithmessage", { refuse: 17 });
  const save = async () => {
    await page.getByRole("button", { name: "Update your privileged" }).dblclick();
    await page.getByRole("button", { name: "Yes" }).dblclick();
  };
  await save();
  await page.getByText("Your post is too long").waitFor();
  await page.locator("button:focus", { hasText: "Update your privileged" }).waitFor();
  expect([await field.inputValue(), await price()]).toEqual(["25", 20]);
  await save();
  const changed = page.getByText("have been changed");
  await changed.waitFor();
  await page.getByRole("button", { name: "OK" }).click();
  // Or the next one isn't waited for
  await changed.waitFor({ state: "detached" });
  network.world.chain.mine();
  expect(await price()).toBe(25);
  await openPrice();
  await page.getByRole("button", { name: "Disable privileged" }).click();
  await page.getByRole("button", { name: "Yes" }).click();
  await changed.waitFor();
  network.world.chain.mine();
  expect(await price()).toBe(-1);
  takeProblems(page);
});
