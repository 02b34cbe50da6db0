/** Posts, accounts and feeds that are drawn into any element by their id. */
import type { Page } from "playwright-core";
import { beforeEach, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import { expectAccessible } from "./accessible";
import { openPage, type PageOptions } from "./browser";
import { openNetwork } from "./network";

let network: Network;

beforeEach(async () => {
  network = await openNetwork("samples");
  return () => network.close();
});

async function open(options?: PageOptions): Promise<Page> {
  const page = await openPage("about:blank", options);
  await page.addInitScript(() => (window.hasRealScreens = true));
  await page.goto(network.address);
  await page.locator(".feed article").first().waitFor();
  return page;
}

test.each<PageOptions>([{}, { touch: true, theme: "black" }])(
  "a strip of posts is moved by its arrows and ends with its place: %o",
  async (look) => {
    const page = await open(look);
    await page.evaluate(async () => {
      const place = document.createElement("div");
      place.id = "place";
      place.className = "card";
      document.querySelector(".column-main")?.prepend(place);
      await window.app.platform.papi.horizontalLenta(place, { caption: "More <b>posts</b>", count: 8 });
    });
    const strip = page.locator("#place");
    await strip.getByRole("heading", { name: "More <b>posts</b>" }).waitFor();
    await expectAccessible(page);
    const row = strip.locator(".strip-window");
    await strip.getByRole("button", { name: "Next" }).click();
    await expect.poll(() => row.evaluate((el) => Math.abs(el.scrollLeft - 0.9 * el.clientWidth) < 2)).toBe(true);
    await strip.getByRole("button", { name: "Back" }).click();
    await expect.poll(() => row.evaluate((el) => el.scrollLeft)).toBe(0);
  },
);

test("exactly the posts that were asked for are shown, and go when they are closed", async () => {
  const page = await open();
  const [first = "", second = ""] = await page.locator(".feed article").evaluateAll((all) => all.map(({ id }) => id));
  const shown = await page.evaluate(
    async (ids) => {
      const place = document.createElement("div");
      document.querySelector(".column-main")?.prepend(place);
      const opened = await window.app.platform.papi.lenta(ids, place);
      const found = [...place.querySelectorAll("article")].map(({ id }) => id);
      opened.close();
      return [found, place.childElementCount];
    },
    [second, first],
  );
  expect(shown).toEqual([[second, first], 0]);
});

test("posts bring their conversations where they are wanted, and the first video fills the screen", async () => {
  const page = await open();
  const show = (comments: "all" | "last" | "no") =>
    page.evaluate(async (wanted) => {
      const { platform, sdk } = window.app;
      const { posts } = await sdk.node.shares.best({ type: "video", count: 1, period: 100_000 });
      const talked = document.querySelector(".feed article")?.id ?? "";
      const place = document.querySelector<HTMLElement>("#place") ?? document.createElement("div");
      place.id = "place";
      document.querySelector(".column-main")?.prepend(place);
      const ids = [talked, ...posts.map(({ txid }) => txid)];
      // Feeds of our own draw the last comment without a conversation
      const options = { comments: wanted, fullscreenvideo: true, openapi: wanted === "last" };
      await platform.papi.lenta(ids, place, options);
    }, comments);
  const threads = page.locator("#place").getByRole("group", { name: "Comments" });
  await show("all");
  await threads.first().getByText("23 comments").waitFor();
  await expectAccessible(page, "#place");
  await show("last");
  await threads.first().getByRole("button", { name: "Show all comments" }).click();
  await threads.first().getByText("23 comments").waitFor();
  await show("no");
  expect(await threads.count()).toBe(0);
  await page.locator("#place .video-play").click();
  await page.waitForFunction(() => document.fullscreenElement?.matches(".player"));
});

test("an account that is known by its name only can be asked for again once there is a network", async () => {
  const page = await open();
  await page.evaluate(() => window.app.nav.api.load({ id: "channel", open: false }));
  const { port } = network.proxy.record();
  const isProxy = (url: URL) => url.port === String(port);
  await page.route(isProxy, (route) => route.abort());
  await page.evaluate(async () => {
    const place = document.createElement("div");
    document.querySelector(".column-main")?.prepend(place);
    await window.app.platform.papi.channel("nora_vance", place);
  });
  const again = page.getByRole("button", { name: "Try again" });
  await again.waitFor();
  await page.unroute(isProxy);
  await again.click();
  await page.getByRole("article", { name: "Nora Vance" }).waitFor();
});
