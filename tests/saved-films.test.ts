/** What people save on their desktop, from the menu to the disk and back. */
import { expect, test } from "vitest";
import type { FeedRecord } from "../src/net/wire/records";
import { ownComputer } from "./desktop";
import { filmsIn, openNetwork } from "./network";

test("a saved film stops, goes on after a reload, and plays at the next start without its server", async () => {
  const network = await openNetwork("product");
  const { pictures } = network.hosts;
  const asked = [0, "", 400, "en", [], [], [], [], [], ""];
  const feed = network.world.records.answer("gethistoricalstrip", asked)?.data as FeedRecord | undefined;
  const film = feed?.contents.find(
    ({ type, u }) => type === "video" && decodeURIComponent(u).startsWith("peertube://localhost"),
  );
  const start = await ownComputer(network);
  const first = await start();
  const { page } = first;
  await page.goto(`${first.address}post?s=${film?.txid}`);
  pictures.delay = 1000;
  await page.getByRole("button", { name: "More", exact: true }).first().click();
  await page.getByRole("menuitem", { name: "Download", exact: true }).click();
  await page.getByRole("menuitem", { name: "180p" }).click();
  const bar = page.getByRole("button", { name: "Downloading", exact: true });
  await bar.waitFor();
  const requests = () => [...pictures.requests].filter(([path]) => path.startsWith("hls/"));
  // Before the first piece there is nothing that could go on
  await expect.poll(() => requests().some(([path]) => path.endsWith(".mp4")), { timeout: 20_000 }).toBe(true);
  // However long the page takes to go, the next piece isn't here before. It has to come within 20 seconds: then a silent
  // server is given up
  pictures.delay = 15_000;
  await page.reload({ waitUntil: "commit" });
  pictures.delay = 0;
  const other = await page.context().newPage();
  await other.goto(`${first.address}index?r=saved`);
  await other.getByText("There are no posts here yet").waitFor();
  // It has stopped with its page, and goes on with a press
  await bar.click();
  await page.getByText("Saved on this device").waitFor();
  await other.locator("[data-film]").waitFor();
  await first.close();
  await network.close();
  const before = requests();

  const next = await start();
  // Also where somebody comes by its address
  await next.page.goto(`${next.address}post?s=${film?.txid}`);
  await next.page.locator('.post-whole img[src^="data:image"]').waitFor();
  await next.page.goto(`${next.address}index?r=saved`);
  const card = next.page.locator("[data-film]");
  await card.locator('img[src^="data:image"]').waitFor();
  await card.getByRole("button", { name: "Play the video" }).click();
  await expect
    .poll(() => card.locator("video").evaluate((video: HTMLVideoElement) => video.currentTime))
    .toBeGreaterThan(0.5);
  expect(requests()).toEqual(before);
});

test("a download has its bar in feeds, too: it stops there, and goes on in another one", async () => {
  const network = await openNetwork("product");
  const { pictures } = network.hosts;
  const [film] = filmsIn(network);
  const desktop = await (await ownComputer(network))();
  const { page } = desktop;
  await page.goto(`${desktop.address}index?s=${film?.txid}`);
  const card = page.locator(`.home-feed [id="${film?.txid}"]`);
  await card.getByRole("button", { name: "More", exact: true }).click();
  await page.getByRole("menuitem", { name: "Download", exact: true }).click();
  const quality = page.getByRole("menuitem", { name: "180p" });
  await quality.waitFor();
  pictures.delay = 2000;
  await quality.click();
  const bar = card.getByRole("button", { name: "Downloading", exact: true });
  await expect.poll(() => bar.evaluate(({ style }) => Number(style.getPropertyValue("--percent")))).toBeGreaterThan(0);
  await bar.click();
  await card.locator('.post-saving use[href$="play"]').waitFor();
  pictures.delay = 0;

  await page.goto(`${desktop.address}index?video=1`);
  await bar.click();
  await page.getByText("Saved on this device").waitFor();
  await bar.waitFor({ state: "detached" });
  await desktop.close();
  await network.close();
});
