import { chromium, type Page } from "playwright-core";
import { expect, inject, onTestFinished, test } from "vitest";
import { findChromium } from "../scripts/setup.mjs";
import type { TakingTurnsPage } from "./pages/taking-turns";

/** Takes turns with others for some seconds; answers how many. */
const count = (page: Page) =>
  page.evaluate(async () => {
    const { exclusively } = window as unknown as TakingTurnsPage;
    const next = () => localStorage.setItem("count", String(Number(localStorage.getItem("count")) + 1));
    let turns = 0;
    for (const end = Date.now() + 3000; Date.now() < end; turns++) await exclusively("count", next);
    return turns;
  });

test("two windows that take turns find what the other one has stored", async () => {
  // The small browser of other tests has one process for both windows, which hides the fault
  const browser = await chromium.launch({ executablePath: findChromium() });
  onTestFinished(() => browser.close());
  const context = await browser.newContext();
  const open = async () => {
    const page = await context.newPage();
    await page.goto(`${inject("pages")}taking-turns.html`);
    await page.waitForFunction(() => "exclusively" in window);
    return page;
  };
  const pages = [await open(), await open()] as const;
  const turns = await Promise.all(pages.map(count));
  expect(Math.min(...turns)).toBeGreaterThan(1);
  const counted = () => pages[0].evaluate(() => Number(localStorage.getItem("count")));
  await expect.poll(counted).toBe(turns.reduce((sum, one) => sum + one, 0));
});
