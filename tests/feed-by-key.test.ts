/** Feeds and posts for who reads and answers with the keyboard alone. */
import type { Page } from "playwright-core";
import { beforeEach, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import { openNetwork, postsOf } from "./network";
import { openAs } from "./signed-in";

let network: Network;

beforeEach(async () => {
  network = await openNetwork("samples");
  return () => network.close();
});

/** What has the focus: the post that it stands in, and what it says. */
const focus = (page: Page) =>
  page.evaluate(() => {
    const { activeElement: el } = document;
    return { post: el?.closest(".post")?.id, isPost: el?.matches(".post"), says: el?.ariaLabel ?? el?.textContent };
  });

test("keys lead from post to post and out of the feed; a rating is said where it was given", async () => {
  const page = await openAs("Nora Vance", network);
  const posts = page.locator(".feed article.post");
  await posts.nth(3).waitFor();
  const ids = await posts.evaluateAll((all) => all.map(({ id }) => id));
  await posts.first().getByRole("link").nth(1).focus();
  const go = async (key: string) => {
    await page.keyboard.press(key);
    return ids.indexOf((await focus(page)).post ?? "");
  };
  // The keys are heard once their code has come
  await expect.poll(() => go("PageDown")).toBe(1);
  expect([await go("PageDown"), await go("PageUp")]).toEqual([2, 1]);
  expect(await focus(page)).toMatchObject({ isPost: true });

  const open = page.locator(".feed article.post", { has: page.locator(".star") }).first();
  const stars = page.locator(`[id="${await open.getAttribute("id")}"] .stars`);
  await stars.getByRole("button").first().focus();
  for (const key of ["ArrowRight", "ArrowRight", "ArrowRight", "ArrowRight", "ArrowRight"])
    await page.keyboard.press(key);
  expect((await focus(page)).says).toBe("5 stars");
  await page.keyboard.press("Shift+Tab");
  expect(await stars.evaluate((el) => el.contains(document.activeElement))).toBe(false);
  await page.keyboard.press("Tab");
  await page.keyboard.press("Enter");
  await expect.poll(async () => (await focus(page)).says).toMatch(/Your rating: 5/);

  await page.keyboard.press("Control+End");
  expect(await page.evaluate(() => document.activeElement?.closest(".feed, body")?.className)).not.toContain("feed");
});

test("the count of comments leads to them, also for the next press of Tab", async () => {
  const posts = postsOf("Marta Lindqvist", network);
  const { txid } = posts.find(({ comments }) => comments > 10 && comments < 30) ?? {};
  const page = await openAs("Nora Vance", network, `post?s=${txid}`);
  const heading = page.getByRole("heading", { name: /^\d+ comments$/ });
  await heading.waitFor();
  await page
    .locator(".post-actions")
    .getByRole("button", { name: /comments$/ })
    .press("Enter");
  await expect.poll(() => heading.evaluate((el) => el === document.activeElement)).toBe(true);
});
