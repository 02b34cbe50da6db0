/** All proxies end while somebody reads, writes and pays; the nodes themselves answer until one comes back. */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { needNodes } from "../localnet/nodes/testing";
import { PaymentLink } from "../src/base/request-links";
import { takeProblems } from "./browser";
import { openNetwork, personCalled, postsOf } from "./network";
import { openAs } from "./signed-in";

const current = (page: Page) => page.evaluate(() => window.app.api.get.currentstring() ?? "");

test("without proxies the feed goes on, a comment and a payment arrive once, and the application returns when one is back", async (context) => {
  needNodes(context);
  const network = await openNetwork("samples", { openNodes: true });
  const { records, chain } = network.world;
  const page = await openAs("Nora Vance", network);
  const posts = page.locator(".feed .share_common");
  await posts.first().waitFor();
  // Nodes are looked at once the first posts stand
  await expect.poll(() => page.evaluate(() => window.app.api.get.direct()?.successping)).toBe(true);
  await network.proxy.close();

  const seen = new Set<string | null>();
  await expect
    .poll(async () => {
      await page.mouse.move(600, 500);
      await page.mouse.wheel(0, 2000);
      for (const id of await posts.evaluateAll((all) => all.map((one) => one.textContent))) seen.add(id);
      return seen.size;
    })
    .toBeGreaterThan(40);
  expect(await current(page)).toBe("localnodes:0:0");
  expect([...seen].filter((text) => text?.includes("Exists on no other node"))).toEqual([]);

  const [post] = postsOf("Marta Lindqvist", network);
  await page.goto(`${network.address}post?s=${post?.txid}`);
  await page.getByRole("textbox", { name: "Your comment" }).fill("Written without any proxy");
  await page.getByRole("button", { name: "Send", exact: true }).click();
  const said = () => {
    const { data } = records.answer("getcomments", [post?.txid, "", ""]) ?? {};
    return (data as { msg: string }[]).filter(({ msg }) => msg.includes("without any proxy")).length;
  };
  await expect.poll(said).toBe(1);

  const nora = personCalled("Nora Vance", network).address;
  const marta = personCalled("Marta Lindqvist", network).address;
  const payment = { address: marta, value: 5, payload: { order: "77" } };
  // A node takes the payment, and its answer is lost
  for (const { faults } of network.nodes) faults?.next("sendrawtransaction", { accept: true, lose: true });
  await page.goto(`${network.address}page404?ext=${new PaymentLink({}, { payment }).makeURLHash()}`);
  await page
    .getByRole("dialog")
    .getByRole("button", { name: /^Pay( \d|$)/ })
    .click();
  await page.getByText("Payment has been made").first().waitFor();
  chain.mine();
  expect([said(), chain.transfers(nora, marta, 0).length]).toEqual([1, 1]);

  await network.proxy.listen();
  await expect.poll(() => current(page)).toBe(`localhost:${network.proxy.port}:${network.proxy.port}`);
  const feed = await page.evaluate(() =>
    window.app.api.rpc("gethierarchicalstrip", [0, "", 3, "en", [], [], [], [], []]),
  );
  expect(feed.contents).toHaveLength(3);
  // The browser complains of each line that ends
  await page.close();
  expect(takeProblems(page).filter((problem) => !problem.startsWith("WebSocket connection"))).toEqual([]);
  await network.close();
});
