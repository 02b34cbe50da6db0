/** What people copy to show it to others has to open there, too. */
import type { Page } from "playwright-core";
import { beforeEach, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import { openPage } from "./browser";
import { confirmSent, openNetwork, personCalled, signInByForm } from "./network";

let network: Network;
let page: Page;

beforeEach(async () => {
  network = await openNetwork("product");
  page = await openPage("about:blank");
  await signInByForm(page, "Nora Vance", network);
  return () => network.close();
});

const link = () => page.getByRole("textbox", { name: "Share the link" }).inputValue();

test("somebody else opens a request for coins, and a transaction", async () => {
  await page.goto(`${network.address}wallet?action=recieve`);
  await page.getByText("or create a payment link").click();
  await page.getByRole("textbox", { name: "Amount" }).fill("3");
  await page.getByRole("textbox", { name: "Message" }).fill("Two loaves");
  await page.getByRole("button", { name: "Get link" }).click();
  const request = await link();
  const { chain } = network.world;
  const txid = chain.give(personCalled("Nora Vance", network).address, 700_000_000);
  chain.mine();
  await page.goto(`${network.address}transactionview?stx=${txid}`);
  await page.getByRole("button", { name: "Share", exact: true }).click();
  const transaction = await link();

  const other = await openPage(transaction);
  await other.getByText(txid).first().waitFor();
  await signInByForm(other, "Tilda Brimm", network);
  await other.goto(request);
  await other.getByRole("dialog").getByText("Two loaves").waitFor();
});

test("a post can be shown to others as soon as the chain has it", async () => {
  await page.getByRole("button", { name: "What's new?" }).click();
  await page.getByRole("textbox", { name: "What's new?" }).fill("The ferryman waits for nobody but the fog #river ");
  await page.getByRole("button", { name: "Post", exact: true }).click();
  const post = page.locator(".feed article").filter({ hasText: "The ferryman waits" });
  const share = post.getByRole("button", { name: "Share", exact: true });
  await post.waitFor();
  expect(await share.count()).toBe(0);
  await confirmSent(network);
  await share.click();
  const other = await openPage(await link());
  await other.getByText("The ferryman waits").first().waitFor();
});
