/** Desks of authors and advertisers: long years, slow answers, and pages that fail. */
import type { Page } from "playwright-core";
import { afterEach, beforeEach, expect, onTestFinished, test } from "vitest";
import type { Network } from "../localnet/network";
import { atRest, takeProblems } from "./browser";
import { openNetwork } from "./network";
import { openAs } from "./signed-in";

let network: Network;
let page: Page;

beforeEach(async () => {
  network = await openNetwork("samples");
});
afterEach(async () => {
  await network.close();
});

test("a year of 10,000 posts has the rows that can be seen, and only their posts are asked for", async () => {
  const { faults } = network.hosts.monetization;
  const path = "api/monetization/contentperformance";
  faults.next(path, { late: 2000 });
  const year = new Date().getUTCFullYear();
  page = await openAs("Nora Vance", network);
  const begin = String(Date.UTC(year, 0, 1) / 1000);
  const late = page.waitForResponse((answer) => answer.request().postData()?.includes(`"StartDate":${begin}`) === true);
  await page.goto(`${network.address}userpage?id=earnings`);
  const earlier = page.getByRole("button", { name: String(year - 1) });
  const table = page.getByRole("table");
  // Nobody is shown the figures of a year that they have left
  await earlier.waitFor();
  network.hosts.monetization.extra = 10_000;
  onTestFinished(() => void (network.hosts.monetization.extra = 0));
  await earlier.click();
  // On a slow machine the table of the year before the press may stand already
  await page.getByRole("table", { name: String(year - 1) }).waitFor();
  await (await late).finished();
  expect(await atRest(() => table.getAttribute("aria-label"))).toContain(String(year - 1));

  await table.getByRole("button", { name: "March" }).click();
  const week = table.locator("[data-level='1'] .open-row").nth(1);
  await week.click();
  await table.locator(".figure-post").first().waitFor();
  expect(Number(await table.getAttribute("aria-rowcount"))).toBeGreaterThan(200);
  expect(await table.getByRole("row").count()).toBeLessThan(120);
  // The button that was pressed has the keyboard still, and closes what it has opened
  await page.keyboard.press("Enter");
  await expect.poll(() => table.locator(".figure-post").count()).toBe(0);

  faults.next(path, { status: 261 });
  await page.getByRole("button", { name: String(year - 2) }).click();
  await page.getByRole("alert").getByRole("button", { name: "Try again" }).click();
  await expect.poll(() => table.getAttribute("aria-label")).toContain(String(year - 2));
});

test("whoever presses twice leaves the program once, and joins it again once", async () => {
  page = await openAs("Nora Vance", network, "userpage?id=earnings");
  let changes = 0;
  network.world.chain.listeners.act.add(({ tag }, height) => void (changes += Number(tag === "accSet" && !height)));
  await page.getByRole("button", { name: "Disable the program" }).dblclick();
  // A second question would be one button too many
  await page.getByRole("button", { name: "Yes" }).click();
  await page.getByText("within twenty minutes").waitFor();
  await page.getByRole("button", { name: "OK" }).click();
  await page.getByRole("button", { name: "Enable monetization" }).dblclick();
  await page.getByRole("button", { name: "Disable the program" }).waitFor();
  expect(changes).toBe(2);
});

test("boosts that stand stay when the next page fails, and the list goes on", async () => {
  page = await openAs("Nora Vance", network, "userpage?id=boosts");
  const rows = page.locator(".boosts-rows [role=row]");
  await rows.first().waitFor();
  network.proxy.faults.next("getboostsbyaddress", { refuse: -5 }, 9);
  await rows.last().scrollIntoViewIfNeeded();
  await page.mouse.wheel(0, 5000);
  await page.getByText("Boost history is unavailable").waitFor();
  expect(await rows.count()).toBeGreaterThan(5);
  while (network.proxy.faults.take("getboostsbyaddress"));
  const table = page.getByRole("table");
  await page.getByRole("button", { name: "Load more" }).click();
  await expect
    .poll(async () => {
      await page.mouse.wheel(0, 5000);
      return Number(await table.getAttribute("aria-rowcount"));
    })
    .toBeGreaterThan(60);
  // On the smallest phones, too, each boost leads to its post
  await page.setViewportSize({ width: 320, height: 700 });
  await rows.first().getByRole("link", { name: "Show" }).click({ trial: true });
  takeProblems(page);
});
