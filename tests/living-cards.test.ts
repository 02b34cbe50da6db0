/** Cards of a feed live: what somebody types or watches in them goes on while the feed changes around them, and ends with the page. */
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import { atRest, openPage } from "./browser";
import { openNetwork } from "./network";
import { openAs } from "./signed-in";

let network: Network;

beforeAll(async () => {
  network = await openNetwork("samples");
});
afterAll(() => network.close());

/** How many embedded screens live. */
const live = (page: Page) => page.evaluate(() => Number(document.body.dataset["live"] ?? 0));

/** So far that nothing of the beginning is still needed: neither its elements nor its records. */
const scrollAway = (page: Page) =>
  page.evaluate(async () => {
    const seen = new Set<string>();
    while (seen.size < 150) {
      scrollBy(0, 900);
      await new Promise(requestAnimationFrame);
      for (const { id } of document.querySelectorAll(".feed article")) seen.add(id);
    }
  });

test("words and a film in cards outlive stars, new posts and a long way; leaving the page ends all", async () => {
  const page = await openPage("about:blank");
  const strip = page.waitForResponse(/gethierarchicalstrip/);
  await page.goto(`${network.address}channel`);
  const { data } = (await (await strip).json()) as { data: { contents: { txid: string; scoreCnt: string }[] } };
  const article = page.locator(".feed article").first();
  const block = page.locator(".feed-block");
  await block.getByLabel("Answer").waitFor();
  const id = (await article.getAttribute("id")) ?? "";

  // One between the posts, with a film; another inside a post's card, with words
  await page.evaluate(async (txid) => {
    const el = document.createElement("div");
    document.getElementById(txid)?.append(el);
    await window.app.nav.api.load({ id: "recommendations", el, eid: "answers", essenseData: { loaders: [] } });
  }, id);
  const card = page.locator(`[id="${id}"]`);
  const field = card.getByLabel("Answer");
  await field.fill("half a word");
  await block.getByRole("button", { name: "Play" }).click();
  const film = await block.locator("video").elementHandle();
  const plays = async () => {
    const time = () => film?.evaluate((video) => (video as HTMLVideoElement).currentTime) ?? 0;
    const before = await time();
    await expect.poll(time).toBeGreaterThan(before);
    expect(await film?.evaluate((video) => video.isConnected && !(video as HTMLVideoElement).paused)).toBe(true);
  };
  const goesOn = async () => {
    expect(await field.inputValue()).toBe("half a word");
    await plays();
    expect(await live(page)).toBe(2);
  };
  await goesOn();

  const record = data.contents.find(({ txid }) => txid === id);
  await page.evaluate(
    (changed) => {
      window.app.zsdk.share.insertFromResponseSmall([changed]);
    },
    { ...record, scoreCnt: "4321", scoreSum: "21605" },
  );
  await card.getByText("4321 ratings").waitFor();
  await goesOn();

  await scrollAway(page);
  await goesOn();

  await page.clock.setSystemTime(Date.now() + 60_000);
  await page.evaluate(() => window.app.sdk.newmaterials.count("common", 3));
  await page.getByRole("button", { name: "Show new posts (3)" }).click();
  await expect.poll(() => page.evaluate(() => scrollY)).toBe(0);
  await goesOn();
  expect(await page.locator(".feed article").first().getAttribute("id")).toBe(id);

  // Nothing holds them any more
  await field.fill("");
  await block.getByRole("button", { name: "Play" }).click();
  await block.getByRole("button", { name: "Play" }).blur();
  await scrollAway(page);
  await expect.poll(() => live(page)).toBe(0);
  for (const [to, count] of [
    [0, 1],
    [30_000, 0],
    [0, 1],
  ] as const) {
    await page.evaluate((top) => scrollTo(0, top), to);
    await expect.poll(() => live(page)).toBe(count);
  }
  await block.getByLabel("Answer").fill("more words");
  await page.evaluate(() => window.app.nav.api.load({ href: "help", history: true }));
  await page.getByRole("heading", { name: "Help" }).waitFor();
  expect(await live(page)).toBe(0);
});

test("a begun comment stands below its post again, and moves nothing that is read below it", async () => {
  const page = await openAs("Nora Vance", network);
  // As in Safari, which doesn't keep the reader's place itself
  await page.addInitScript(() => {
    Object.assign(CSS, { supports: (name: string) => name !== "overflow-anchor" });
    const sheet = new CSSStyleSheet();
    sheet.replaceSync("* { overflow-anchor: none !important }");
    document.adoptedStyleSheets.push(sheet);
  });
  await page.reload();
  const begun = page.locator(".home-feed article:has([data-comment])").first();
  const card = page.locator(`[id="${await begun.getAttribute("id")}"]`);
  await begun.locator("[data-comment]").click();
  await card.getByRole("textbox").fill("half a thought");
  await card.evaluate((el) => scrollBy(0, el.getBoundingClientRect().bottom + 200));
  const read = page.locator(`[id="${await card.locator("xpath=following::article").first().getAttribute("id")}"]`);
  const place = () => atRest(() => read.evaluate((el) => Math.round(el.getBoundingClientRect().top)));
  const before = await place();
  await page.reload();
  await expect.poll(() => card.getByRole("textbox").inputValue()).toBe("half a thought");
  expect(Math.abs((await place()) - before)).toBeLessThan(3);
});
