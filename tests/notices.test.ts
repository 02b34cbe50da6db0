/** The bell in a real browser: windows that agree, and ways that lead to the very place. */
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import { newPage, started } from "./browser";
import { openNetwork, personCalled, postsOf, signIn } from "./network";
import { openAs } from "./signed-in";

let network: Network;
beforeAll(async () => {
  network = await openNetwork("samples");
});
afterAll(() => network.close());

const hear = (page: Page, notice: object) =>
  page.evaluate(async (json) => {
    await window.app.notifications?.messageHandler(JSON.parse(json));
  }, JSON.stringify(notice));
const bell = (page: Page) => page.getByRole("button", { name: "Notifications" });

/** The latest comment on a post of somebody: its words, and what they are told of it. */
function noticeFor(name: string) {
  const { address: addr } = personCalled(name, network);
  const posttxid = postsOf(name, network).find(({ comments }) => comments > 1)?.txid ?? "";
  const thread = network.world.records.answer("getcomments", [posttxid, "", addr])?.data;
  const comment = (thread as readonly { readonly id: string; readonly address: string; readonly msg: string }[]).at(-1);
  const { message } = JSON.parse(comment?.msg ?? "{}") as { readonly message: string };
  const notice = { msg: "comment", reason: "post", addr, addrFrom: comment?.address, posttxid, txid: comment?.id };
  return { message, notice };
}

test("a notice leads to its comment; what one window has seen is seen in the other", async () => {
  const { page, problems } = await newPage();
  const open = async (shown: Page) => {
    await shown.addInitScript(() => (window.hasRealScreens = true));
    await shown.goto(network.address);
    await started(shown);
  };
  await open(page);
  await signIn(page, "Nora Vance", network, true);
  const other = await page.context().newPage();
  await open(other);
  for (const shown of [page, other]) await shown.waitForFunction(() => window.app.platform.notices.list);

  const { message, notice } = noticeFor("Nora Vance");
  await hear(page, { ...notice, time: Date.now() / 1000 });
  // It goes by itself, but not from under the pointer
  await page.locator(".pop-up").hover();
  await expect.poll(() => bell(other).textContent()).toContain("1");

  await page.locator(".pop-up").getByRole("link", { name: "commented on your post" }).click();
  await page.getByRole("dialog").getByText(message).first().waitFor();
  await expect.poll(() => page.getByRole("dialog").getByText(message).first().isVisible()).toBe(true);
  await page.locator(".pop-up").waitFor({ state: "detached" });

  await bell(other).click();
  await other.getByRole("listitem").filter({ hasText: "commented on your post" }).waitFor();
  for (const shown of [other, page]) await expect.poll(() => bell(shown).textContent()).not.toContain("1");
  expect(problems).toEqual([]);
  await page.context().close();
});

test("notices come again after their styles couldn't", async () => {
  const { page } = await newPage();
  await page.addInitScript(() => (window.hasRealScreens = true));
  await page.goto(network.address);
  await started(page);
  await signIn(page, "Nora Vance", network);
  await page.waitForFunction(() => window.app.platform.notices.list);
  const { notice } = noticeFor("Nora Vance");
  const styles = /presenter-[^/]*\.css/;
  await page.route(styles, (route) => route.abort());
  const lost = page.waitForEvent("requestfailed", (request) => styles.test(request.url()));
  await hear(page, { ...notice, time: Date.now() / 1000 });
  await lost;
  await page.unroute(styles);
  await expect
    .poll(async () => {
      await hear(page, { ...notice, time: Date.now() / 1000 });
      return bell(page).textContent();
    })
    .toContain("1");
  await page.context().close();
});

test("a page that only stands open stores nothing: browsers would delay what people write and pay", async () => {
  const { page } = await newPage();
  await page.addInitScript(() => (window.hasRealScreens = true));
  await page.clock.install();
  await page.goto(network.address);
  await started(page);
  await signIn(page, "Nora Vance", network);
  await page.waitForFunction(() => window.app.platform.notices.list);
  const { chain } = network.world;
  const mine = async () => {
    // While its line is down a page hears of no block. Its clock runs too fast then for a slow machine to open another one
    await expect.poll(() => network.proxy.subscribers.size).toBe(1);
    chain.mine();
    const wait = async () => {
      await page.clock.runFor(10_000);
      return page.evaluate(() => window.app.platform.currentBlock);
    };
    await expect.poll(wait).toBe(chain.height);
  };
  await mine();
  // What signing in has left to do
  await page.clock.runFor(60_000);
  const stored = await page.evaluateHandle(() => {
    const keys: string[] = [];
    const { setItem } = Storage.prototype;
    Storage.prototype.setItem = function (key, value) {
      if (this === localStorage) keys.push(key);
      setItem.call(this, key, value);
    };
    return keys;
  });
  for (let block = 0; block < 5; block++) await mine();
  expect(await stored.jsonValue()).toEqual([]);
  await page.context().close();
});

test("after a reload a post stands above the notices that led to it, however late they come", async () => {
  const page = await openAs("Nora Vance", network, "", { touch: true });
  await started(page);
  await page.evaluate(
    async (href) => {
      const { load } = window.app.nav.api;
      await load({ id: "notifications", inWnd: true, history: true });
      await load({ id: "post", href, inWnd: true, history: true });
    },
    `post?s=${postsOf("Nora Vance", network)[0]?.txid}`,
  );
  await page.route(/notifications-.*\.js/, async (route) => {
    await page.waitForTimeout(1000);
    await route.continue();
  });
  await page.reload();
  const arePosts = () =>
    page.locator("[role=dialog]").evaluateAll((all) => all.map((one) => one.matches(".postwindow")));
  await expect.poll(arePosts).toEqual([false, true]);
});
