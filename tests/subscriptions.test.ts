/** Paid posts: whoever buys a month pays for one, in however many windows, and is told only what is so. */
import type { Page } from "playwright-core";
import { afterEach, beforeEach, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import type { LoadRecord } from "../src/frame/load-record";
import { started, takeProblems } from "./browser";
import { openNetwork, personCalled } from "./network";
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

const openShop = async (where = page) => {
  await load(
    { id: "getpaidsubscription", inWnd: true, essenseData: { address: person("Marta Lindqvist").address } },
    where,
  );
  const shop = where.getByRole("dialog", { name: "Become a privileged subscriber" });
  await shop.getByRole("radio", { name: /1 month/ }).check();
  const pay = shop.getByRole("button", { name: /^Pay 20/ });
  await pay.waitFor();
  return { shop, pay, accept: where.getByRole("alertdialog").getByRole("button", { name: "Accept" }) };
};

test("look", async () => {
  const { shop, pay, accept } = await openShop();
  await page.waitForTimeout(900);
  await page.screenshot({ path: "/tmp/e2-1.png" });
  await pay.click();
  await page.waitForTimeout(900);
  await page.screenshot({ path: "/tmp/e2-2.png" });
  await accept.click();
  await page.waitForTimeout(700);
  await page.screenshot({ path: "/tmp/e2-3.png" });
  await shop.waitFor({ state: "detached" });
  expect(paid()).toEqual([2_000_000_000]);
  takeProblems(page);
});
