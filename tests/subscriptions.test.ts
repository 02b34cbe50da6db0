/** Paid posts: whoever buys a month pays for one, in however many windows, and is told only what is so. */
import type { Page } from "playwright-core";
import { afterEach, beforeEach, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import type { LoadRecord } from "../src/frame/load-record";
import { started, takeProblems } from "./browser";
import { openNetwork, personCalled } from "./network";
import { COIN } from "../src/base/amounts";
import { openAs } from "./signed-in";

let network: Network;
let page: Page;
const person = (name: string) => personCalled(name, network);

const load = (record: LoadRecord, where = page) =>
  where.evaluate(async (json) => {
    await window.app.nav.api.load(JSON.parse(json));
  }, JSON.stringify(record));

const paid = () => {
  network.world.chain.mine();
  const sent = network.world.chain.transfers(person("Nora Vance").address, person("Marta Lindqvist").address, 0);
  return sent.map(({ amount }) => amount);
};

beforeEach(async () => {
  network = await openNetwork("samples");
  // What is paid stands in windows; posts below them would only take their time
  page = await openAs("Nora Vance", network, "page404");
  await started(page);
});
afterEach(() => network.close());

/** With a month chosen, and the button that buys it for so many coins. */
async function openShop(price: number, where = page) {
  const essenseData = { address: person("Marta Lindqvist").address };
  await load({ id: "getpaidsubscription", inWnd: true, essenseData }, where);
  const shop = where.getByRole("dialog", { name: "Become a privileged subscriber" });
  await shop.getByRole("radio", { name: /1 month/ }).check();
  const choose = async () => {
    await shop.getByRole("button", { name: new RegExp(`^Pay ${price}\\.0`) }).dblclick();
    await where.getByRole("alertdialog").getByText(`${price}.00 ZELT`).waitFor();
  };
  const accept = () => where.getByRole("button", { name: "Accept and continue" }).dblclick();
  const buy = () => choose().then(accept);
  return { shop, choose, accept, buy };
}

test.each([
  ["late", { late: 1500 }],
  ["lost", { accept: true, lose: true }],
] as const)("a month whose answer is %s is paid once, and its author is followed then", async (_, fault) => {
  const { shop, buy } = await openShop(20);
  const nextYear = new Date(Date.now() + 366 * 24 * 60 * 60 * 1000).getFullYear();
  await shop.getByRole("radio", { name: new RegExp(`1 year.* ${nextYear}`, "s") }).waitFor();
  network.proxy.faults.next("sendrawtransaction", fault);
  await buy();
  await page.getByText("Transaction sent successfully").waitFor();
  await shop.waitFor({ state: "detached" });
  expect(paid()).toEqual([20 * COIN]);
  const marta = person("Marta Lindqvist").address;
  expect(await page.evaluate((address) => window.app.platform.api.known(address).follows, marta)).toBe(true);
  takeProblems(page);
});

test("what was refused can be pressed again, and who loads the page anew meanwhile isn't asked to pay twice", async () => {
  const { shop, buy } = await openShop(20);
  network.proxy.faults.next("sendrawtransaction", { refuse: 17 });
  await buy();
  await shop.getByRole("alert").waitFor();
  await shop.locator("button:focus", { hasText: "Pay" }).waitFor();
  expect(paid()).toEqual([]);

  network.proxy.faults.next("sendrawtransaction", { accept: true, late: 20_000 });
  const arrived = new Promise((resolve) => network.world.chain.listeners.act.add(resolve));
  await buy();
  await arrived;
  takeProblems(page);
  await page.reload();
  await started(page);
  const essenseData = { address: person("Marta Lindqvist").address };
  await load({ id: "getpaidsubscription", inWnd: true, essenseData });
  await shop.getByText(/may have arrived|already been paid/).waitFor();
  expect(await shop.getByRole("radio").count()).toBe(0);
  expect(paid()).toEqual([20 * COIN]);
  await shop.getByText("remains is to subscribe").waitFor();
  takeProblems(page);
});

test("two windows buy the same month at once, and it is paid once", async () => {
  const other = await page.context().newPage();
  await other.goto(`${network.address}page404`);
  await started(other);
  const [here, there] = [await openShop(20), await openShop(20, other)];
  network.proxy.faults.next("sendrawtransaction", { late: 1000 });
  // Who is asked only after the other has paid has less to pay
  await Promise.all([here.choose(), there.choose()]);
  await Promise.all([here.accept(), there.accept()]);
  await Promise.any([page, other].map((window) => window.getByText("Nothing was paid this time").waitFor()));
  expect(paid()).toEqual([20 * COIN]);
});

test("whoever gives something while they look at the price pays only the rest", async () => {
  const { shop } = await openShop(20);
  const gift = { id: "donate", inWnd: true, essenseData: { receiver: person("Marta Lindqvist").address, send: true } };
  await load(gift as LoadRecord);
  await page.getByRole("dialog").getByLabel("Amount of your transaction").fill("3");
  await page.getByRole("dialog").getByText("2.99").waitFor();
  await page.getByRole("button", { name: "Send", exact: true }).click();
  await shop.getByText("Pay extra for a 1 month subscription").waitFor();
  const [given = 0] = paid();
  await shop.getByRole("button", { name: /^Pay 17\.0/ }).click();
  await page.getByRole("alertdialog").getByText("can be renewed later for less").waitFor();
  await page.getByRole("button", { name: "Accept and continue" }).click();
  await shop.waitFor({ state: "detached" });
  expect(paid().reduce((sum, amount) => sum + amount)).toBe(20 * COIN);
  expect(given).toBeLessThan(3 * COIN);
});
