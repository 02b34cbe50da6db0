import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { expectAccessible } from "./accessible";
import { openPage, type PageOptions } from "./browser";

const line = (page: Page) => page.getByRole("searchbox", { name: "Search on Corvella" });
const log = (page: Page) => page.evaluate(() => window.searchTools.log.splice(0));
const answer = (page: Page, ...words: [string, ...string[]]) =>
  page.evaluate((given) => window.searchTools.answer(...given), words);
const found = (page: Page) => page.locator(".search-panel a").allTextContents();

test("results follow the last letter; late ones and those of other words never show", async () => {
  const page = await openPage("search-box");
  await line(page).click();
  await expect.poll(() => found(page)).toEqual(["low tide", "Amara Diallo"]);
  await line(page).pressSequentially("mar");
  await expect.poll(() => log(page)).toEqual(["fast mar"]);
  await line(page).pressSequentially("t");
  await expect.poll(() => log(page)).toEqual(["fast mart"]);
  await answer(page, "mart", "Marta Lindqvist");
  await answer(page, "mar", "Marina");
  await expect.poll(() => found(page)).toEqual(["Marta Lindqvist"]);

  await line(page).pressSequentially("a");
  await expect.poll(() => log(page)).toEqual(["fast marta"]);
  await page.keyboard.press("Enter");
  expect(await log(page)).toEqual(["search marta"]);
  await answer(page, "marta", "Marta Lindqvist");
  await answer(page, "search marta");
  await expect.poll(() => page.locator(".spinner").count()).toBe(0);
  expect(await found(page)).toEqual([]);

  await line(page).fill("");
  expect(await found(page)).toEqual(["low tide", "Amara Diallo"]);
  await page.getByRole("button", { name: "Search", exact: true }).click();
  expect(await log(page)).toEqual(["clear by hand", "blank"]);
  await line(page).fill("x");
  await expect.poll(() => log(page)).toEqual(["fast x"]);
  await answer(page, "x");
  await page.getByText("We couldn't search just now").waitFor();
  await page.getByRole("button", { name: "Clear" }).click();
  expect(await log(page)).toEqual(["clear x"]);
});

test("keys lead through the results and back, and a press elsewhere closes them", async () => {
  const page = await openPage("search-box");
  await page.keyboard.press("Tab");
  await page.keyboard.press("Tab");
  await page.keyboard.press("ArrowDown");
  await page.keyboard.press("ArrowDown");
  expect(await page.evaluate(() => document.activeElement?.textContent)).toBe("Amara Diallo");
  await page.keyboard.press("Escape");
  expect(await found(page)).toEqual([]);
  expect(await line(page).evaluate((el) => el === document.activeElement)).toBe(true);
  await page.getByText("What follows").click();
  await line(page).click();
  expect(await found(page)).toHaveLength(2);
  await page.mouse.click(5, 800);
  expect(await found(page)).toEqual([]);
  await page.getByRole("button", { name: "Search on Corvella" }).click();
  expect(await log(page)).toEqual(["window"]);
});

const LOOKS: readonly PageOptions[] = [{ theme: "" }, { theme: "gray" }, { theme: "black", touch: true }];

test.each(LOOKS)("open and closed it shuts nobody out: %o", async (look) => {
  const page = await openPage("search-box", { ...look, reducedMotion: "reduce" });
  await expectAccessible(page);
  await line(page).click();
  await line(page).fill("low");
  await line(page).fill("");
  await expectAccessible(page);
});
