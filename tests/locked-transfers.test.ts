/** Nothing here gets locked coins out again: only the code opens their form, and what it shows is sent once. */
import type { Page } from "playwright-core";
import { expect, onTestFinished, test } from "vitest";
import { load } from "./looks";
import { openNetwork, personCalled, postsOf } from "./network";
import { openAs } from "./signed-in";

async function open() {
  const network = await openNetwork("samples");
  onTestFinished(() => network.close());
  const post = postsOf("Marta Lindqvist", network)[0]?.txid ?? "";
  const page = await openAs("Nora Vance", network, `post?s=${post}`);
  await page.getByRole("button", { name: "Profile: Nora Vance" }).waitFor();
  const locked = () =>
    network.world.chain
      .touching([personCalled("Marta Lindqvist", network).address])
      .flatMap(({ vout }) => vout.filter(({ scriptPubKey }) => scriptPubKey.type === "htlc"))
      .map(({ scriptPubKey, value }) => [scriptPubKey.hex.length / 2, value]);
  const amount = page.getByRole("textbox", { name: "Amount" });
  const send = page.getByRole("dialog").getByRole("button", { name: "Send", exact: true });
  return { network, page, post, locked, amount, send };
}

const openStep = (page: Page, htls: string) =>
  load(page, { id: "wallet", inWnd: true, essenseData: { api: true, action: "htls", htls } });

test("a locked transfer goes once, for a double press and over a reload; too few coins send nothing", async () => {
  const { network, page, post, locked, amount, send } = await open();
  await openStep(page, post);
  await amount.fill("99999");
  await page.locator("label", { hasText: "To be paid by Sender" }).click();
  await page.getByText("You have less money in your account").waitFor();
  expect(await send.count()).toBe(0);

  await amount.fill("5");
  await page.getByText("5.00 ZELT", { exact: true }).waitFor();
  network.proxy.faults.next("sendrawtransaction", { late: 1500 });
  await send.dblclick();
  await page.getByText("Transaction sent successfully").first().waitFor();
  expect(locked()).toEqual([[93, 5]]);

  const isUntold = () => Object.keys(localStorage).some((key) => key.startsWith("untold htls"));
  await expect.poll(() => page.evaluate(isUntold), { timeout: 30_000 }).toBe(false);
  network.world.chain.mine();
  await page.reload();
  await page.getByRole("button", { name: "Profile: Nora Vance" }).waitFor();
  // Who pays the fee is remembered
  await openStep(page, post);
  await amount.fill("2");
  network.proxy.faults.next("sendrawtransaction", { accept: true, late: 20_000 });
  await send.click();
  await expect.poll(() => locked().length, { timeout: 30_000 }).toBe(2);
  await page.reload();
  await page.getByRole("button", { name: "Profile: Nora Vance" }).waitFor();
  await openStep(page, post);
  await page.getByText(/sent successfully|may have arrived/).waitFor();
  expect([await amount.count(), locked()]).toEqual([
    0,
    [
      [93, 2],
      [93, 5],
    ],
  ]);
});

test("a transfer that was refused and has arrived all the same is known again after a block", async () => {
  const { network, page, post, locked, amount, send } = await open();
  await openStep(page, post);
  await amount.fill("5");
  network.proxy.faults.next("sendrawtransaction", { refuse: 2 });
  const before = await page.evaluate(() => window.app.platform.currentBlock);
  const [request] = await Promise.all([page.waitForRequest(/sendrawtransaction/), send.click()]);
  await page.getByRole("dialog").getByRole("alert").waitFor();
  network.world.chain.mine();
  await expect.poll(() => page.evaluate(() => window.app.platform.currentBlock)).toBeGreaterThan(before);
  network.world.chain.send((request.postDataJSON() as { parameters: [string] }).parameters[0]);
  await send.click();
  await amount.waitFor({ state: "detached" });
  expect(locked()).toHaveLength(1);
});

test("no address leads to it, the post's menu only on the test network, and an unknown post has no form", async () => {
  const { network, page, post, amount } = await open();
  const menu = page.getByRole("button", { name: "More" }).first();
  const item = page.getByRole("menuitem", { name: "Locked transfer" });
  await menu.click();
  await page.getByRole("menuitem", { name: "Donate" }).waitFor();
  expect(await item.count()).toBe(0);
  await page.keyboard.press("Escape");
  await page.evaluate(() => void Object.defineProperty(window.app, "test", { value: true }));
  await menu.click();
  await item.click();
  await page.getByText("can neither claim these coins nor take them back").waitFor();

  for (const href of ["wallet?", "userpage?id=wallet&", "send?"]) {
    await page.goto(`${network.address}${href}action=htls&htls=${post}&api=true`);
    await page.locator(".balance-sum").waitFor();
    expect(await page.locator(".wallet-task").count()).toBe(0);
  }

  await openStep(page, "f".repeat(64));
  await page.getByText("We can't find this post").waitFor();
  expect(await amount.count()).toBe(0);
});
