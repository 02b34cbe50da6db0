/** What people do with posts, from the feed: stars, the menu, and what becomes of it when the chain says no. */
import type { Page } from "playwright-core";
import { beforeEach, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import { expectAccessible } from "./accessible";
import { holdRequests, openPage, type PageOptions } from "./browser";
import { openNetwork, signInByForm } from "./network";

let network: Network;

beforeEach(async () => {
  network = await openNetwork("product");
  return () => network.close();
});

async function openAs(name: string, options?: PageOptions): Promise<Page> {
  const page = await openPage("about:blank", options);
  await signInByForm(page, name, network);
  await page.locator(".feed article").first().waitFor();
  return page;
}

/** The first post of the feed that somebody else has written and the reader hasn't rated. */
const unrated = (page: Page) =>
  page
    .locator(".feed article")
    .filter({ has: page.locator(".star") })
    .first();

test.each([{}, { touch: true, theme: "black" }] as const)("five stars show at once and stay: %o", async (look) => {
  const page = await openAs("Nora Vance", look);
  const post = page.locator(`[id="${await unrated(page).getAttribute("id")}"]`);
  await post.getByRole("button", { name: "5 stars" }).click();
  await post.getByRole("img", { name: /Your rating: 5/ }).waitFor();
  const figures = (await post.getByRole("button", { name: /ratings/ }).getAttribute("aria-label")) ?? "";
  await page.goto(`${network.address}config.js`);
  // A feed that is asked for anew counts them already
  await page.evaluate(() => indexedDB.deleteDatabase("records"));
  await page.goto(network.address);
  await post.getByRole("img", { name: /Your rating: 5/ }).waitFor();
  await post.getByRole("button", { name: figures }).waitFor();
});

test("who reads on after a reload still sees the stars that they gave long ago", async () => {
  const page = await openAs("Wren Okafor");
  const mine = page.getByRole("img", { name: /Your rating/ });
  const post = page.locator(".feed article").filter({ has: mine }).nth(1);
  const id = await post.getAttribute("id");
  await post.scrollIntoViewIfNeeded();
  await page.reload();
  await page
    .locator(`[id="${id}"]`)
    .getByRole("img", { name: /Your rating/ })
    .waitFor();
});

test.each([false, true])("stars go back when the chain refuses them; they wait for coins: %s", async (isLate) => {
  const page = await openPage("about:blank");
  const release = isLate ? await holdRequests(page, /txunspent/) : () => {};
  await signInByForm(page, "Nora Vance", network);
  network.proxy.faults.next("sendrawtransactionwithmessage", { refuse: 3 });
  const post = page.locator(`[id="${await unrated(page).getAttribute("id")}"]`);
  await post.getByRole("button", { name: "4 stars" }).click();
  if (isLate) await post.getByRole("img", { name: /Your rating: 4/ }).waitFor();
  release();
  await page.getByText(/limit/i).first().waitFor();
  await expect.poll(() => post.locator(".star").count()).toBe(5);
});

test("a report goes to the makers, and waits on the device until they have it", async () => {
  const { metrics } = network.hosts;
  metrics.received.length = 0;
  metrics.faults.next("front/action/v2", { status: 503 });
  const page = await openAs("Wren Okafor");
  await unrated(page).getByRole("button", { name: "More" }).click();
  await page.getByRole("menuitem", { name: "Report post" }).click();
  await page.getByLabel("Spam").check();
  await page.getByRole("button", { name: "Next" }).click();
  await page.getByText("successfully submitted").waitFor();
  await expect.poll(() => metrics.requests.get("front/action/v2")).toBeGreaterThan(0);
  // It tries again twice a minute
  await page.clock.install();
  await page.reload();
  const received = async () => {
    await page.clock.fastForward(10_000);
    return metrics.received.join();
  };
  await expect.poll(received, { interval: 500 }).toMatch(/'POST_COMPLAIN','\w{64}','Spam'/);
});

test("the menu offers what works, by keyboard and for the author alone", async () => {
  const page = await openAs("Nora Vance");
  const post = unrated(page);
  await post.getByRole("button", { name: "More" }).focus();
  await page.keyboard.press("Enter");
  const menu = page.getByRole("menu");
  await menu.getByRole("menuitem", { name: "Report post" }).waitFor();
  await expectAccessible(page);
  expect(await menu.getByRole("menuitem").allTextContents()).not.toContain("Delete post");
  await page.keyboard.press("Escape");
  await menu.waitFor({ state: "detached" });
});

test("who likes a post can follow its writer there; then none of their posts offers it", async () => {
  const page = await openAs("Tilda Brimm");
  const follow = page.getByRole("button", { name: "Follow: Marta Lindqvist" });
  await follow.first().click();
  await page.getByRole("menuitem", { name: "Follow without notifications" }).click();
  await expect.poll(() => follow.count()).toBe(0);
});
