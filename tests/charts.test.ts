/** Charts as people meet them: by mouse, finger, keys and ear, in all colours; names from outside stay words. */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { expectAccessible } from "./accessible";
import { openPage, type PageOptions } from "./browser";

async function open(options?: PageOptions): Promise<Page> {
  const page = await openPage("charts", options);
  await page.waitForFunction(() => "chartTools" in window);
  await page.evaluate(() => window.chartTools.ready);
  return page;
}

const reader = (page: Page) => page.getByRole("slider", { name: "Requests" });

test("each place can be read by keys and by ear, and new figures come while somebody reads", async () => {
  const page = await open();
  const said = () => reader(page).getAttribute("aria-valuetext");
  await reader(page).focus();
  await page.keyboard.press("Home");
  await expect.poll(said).toMatch(/^2024 MAR 15, 14:30: Count of requests \d+\.\d\d, Success Count/);
  await page.keyboard.press("ArrowRight");
  await expect.poll(said).toMatch(/^2024 MAR 15, 14:50/);
  await page.evaluate(() => window.chartTools.update("Requests", 7));
  await expect.poll(said).toContain("Success Count 7.00, <img src=x onerror=alert(1)> 7.00");
  expect(await page.locator("img").count()).toBe(0);
});

test.each([{}, { touch: true }])("the pointer shows what is below it: %o", async (look) => {
  const page = await open(look);
  const plot = page.locator(".graph").first().locator(".u-over");
  const tip = page.locator(".graph-tip");
  await (look.touch ? plot.tap() : plot.hover());
  await expect.poll(() => tip.textContent()).toMatch(/2024 MAR \d+, \d\d:\d\d - Date\s*● Count of requests : /);
});

test("a chart can be printed, and leaves nothing behind", async () => {
  const page = await open({ theme: "black" });
  const printed = await page.evaluate(() => window.chartTools.print("Requests"));
  expect(printed).toMatchObject({
    ratio: 700 / 260,
    caption: "Requests",
    img: expect.stringMatching(/^data:image\/jpeg/),
  });
  await page.evaluate(() => window.chartTools.scope.close());
  expect(await page.locator(".graph, .graph-print").count()).toBe(0);
});

test.each<PageOptions>([
  { theme: "" },
  { theme: "gray" },
  { theme: "black", touch: true },
  { theme: "", touch: true, viewport: { width: 320, height: 640 } },
])("charts shut nobody out and fit: %o", async (look) => {
  await expectAccessible(await open({ ...look, reducedMotion: "reduce" }));
});
