/** Windows, dialogs, menus and notes, as eyes, fingers, keyboards and screen readers meet them. */
import type { Page } from "playwright-core";
import { describe, expect, test } from "vitest";
import { expectAccessible } from "./accessible";
import { openPage, type PageOptions } from "./browser";
import { Finger } from "./finger";

const log = (page: Page) => page.evaluate(() => window.widgetTools.log.splice(0));
const hasFocus = (page: Page, id: string) => page.evaluate((name) => document.activeElement?.id === name, id);
const locked = (page: Page) => page.evaluate(() => document.documentElement.style.overflow === "hidden");

const LOOKS: readonly PageOptions[] = [
  { theme: "" },
  { theme: "black", touch: true },
  { theme: "gray", touch: true, viewport: { width: 320, height: 640 } },
];

describe.each(LOOKS)("$theme $touch $viewport", (look) => {
  test.each(["window", "sheet", "upload", "small", "dialog", "poll", "menu", "toast", "popover"])(
    "%s shuts nobody out and fits",
    async (id) => {
      const page = await openPage("widgets", look);
      await page.locator(`#${id}`).click();
      await page.waitForTimeout(400);
      await expectAccessible(page);
      const beyond = await page.evaluate(() => {
        const pieces = document.querySelectorAll(".wndinner, .dialog-panel, .menu, .popover, .toast");
        return [...pieces].filter((piece) => {
          const { left, right } = piece.getBoundingClientRect();
          return left < 0 || right > innerWidth || piece.scrollWidth > piece.clientWidth;
        }).length;
      });
      expect(beyond).toBe(0);
    },
  );
});

test("a window takes the keyboard and gives it back; each callback runs once", async () => {
  const page = await openPage("widgets");
  await page.locator("#window").press("Enter");
  const dialog = page.getByRole("dialog", { name: "Send ZELT" });
  await dialog.waitFor();
  expect(await page.evaluate(() => document.querySelector("#application")?.matches("[inert]"))).toBe(true);
  for (let tab = 0; tab < 8; tab++) await page.keyboard.press("Tab");
  expect(
    await dialog.evaluate((el) => el.contains(document.activeElement) || document.activeElement === document.body),
  ).toBe(true);
  expect(await locked(page)).toBe(true);
  await dialog.getByRole("button", { name: "Send" }).click();
  expect(await log(page)).toEqual(["ready", "send"]);
  await page.keyboard.press("Escape");
  await page.evaluate(() => window.widgetTools.latest()?.close?.());
  await dialog.waitFor({ state: "detached" });
  expect(await log(page)).toEqual(["cross", "close", "onclose"]);
  expect(await hasFocus(page, "window")).toBe(true);
  await expect.poll(() => locked(page)).toBe(false);
});

test("a sheet pulled 120 px closes, 90 px returns; scrolled content scrolls first", async () => {
  const page = await openPage("widgets", { touch: true });
  await page.locator("#sheet").click();
  const sheet = page.getByRole("dialog", { name: "126 ratings" });
  await page.waitForTimeout(300);
  const finger = new Finger(page);
  const pull = async (distance: number) => {
    await finger.press(".wndheader");
    await finger.move(0, distance, 12);
    await finger.lift();
    await page.waitForTimeout(400);
  };
  const top = () => page.locator(".wndinner").evaluate((el) => Math.round(el.getBoundingClientRect().top));
  const before = await top();
  await pull(90);
  expect(await top()).toBe(before);
  await page.locator(".wndcontent").evaluate((el) => (el.scrollTop = 600));
  await page.waitForTimeout(100);
  await finger.press(".wndcontent");
  await finger.move(0, 200, 12);
  await finger.lift();
  await page.waitForTimeout(400);
  expect(await top()).toBe(before);
  await page.locator(".wndcontent").evaluate((el) => (el.scrollTop = 0));
  await page.waitForTimeout(100);
  await pull(130);
  await sheet.waitFor({ state: "detached" });
});

test("a minimized window frees the page and stays behind the next one", async () => {
  const page = await openPage("widgets");
  await page.locator("#upload").click();
  await page.getByRole("button", { name: "Minimize" }).click();
  expect(await page.evaluate(() => document.querySelectorAll("[inert]").length)).toBe(0);
  await expect.poll(() => locked(page)).toBe(false);
  await page.locator("#window").click();
  await page.getByRole("dialog", { name: "Send ZELT" }).waitFor();
  const order = () => page.locator(".wnd").evaluateAll((all) => all.map((el) => el.classList.contains("hiddenState")));
  expect(await order()).toEqual([false, true]);
  await page.evaluate(() => document.querySelector<HTMLElement>(".hiddenState .closeButton")?.click());
  expect(await locked(page)).toBe(true);
  await page.keyboard.press("Escape");
  await expect.poll(() => locked(page)).toBe(false);
});

test("dialogs answer once, remember what was declined, and a press beside them is no answer", async () => {
  const page = await openPage("widgets");
  await page.locator("#dialog").click();
  await page.getByRole("checkbox").uncheck();
  await page.getByRole("button", { name: "Accept and continue" }).click();
  expect(await log(page)).toEqual(["yes false"]);

  await page.locator("#dialog").click();
  await page.mouse.click(5, 5);
  await page.waitForTimeout(550);
  expect(await page.getByRole("alertdialog").count()).toBe(1);
  await page.mouse.click(5, 5);
  await page.getByRole("alertdialog").waitFor({ state: "detached" });
  expect(await log(page)).toEqual([]);

  await page.locator("#remembered").click();
  await page.getByRole("button", { name: "Fine" }).click();
  await page.locator("#remembered").click();
  await page.getByRole("button", { name: "Never" }).click();
  await page.locator("#remembered").click();
  expect(await page.getByRole("alertdialog").count()).toBe(0);

  await page.locator("#ask").click();
  await page.keyboard.press("Escape");
  await expect.poll(() => log(page)).toEqual(["asked false"]);
});

test("menus move with the keyboard and close by themselves", async () => {
  const page = await openPage("widgets");
  await page.locator("#menu").press("Enter");
  const focused = () => page.evaluate(() => document.activeElement?.textContent?.trim());
  expect(await focused()).toBe("Share");
  await page.keyboard.press("End");
  expect(await focused()).toBe("Report");
  await page.keyboard.press("ArrowDown");
  expect(await focused()).toBe("Share");
  await page.keyboard.type("sav");
  expect(await focused()).toBe("Save for later");
  await page.keyboard.press("Home");
  await page.keyboard.press("Enter");
  await page.getByRole("menu").waitFor({ state: "detached" });
  expect(await log(page)).toEqual(["share"]);
  expect(await hasFocus(page, "menu")).toBe(true);
});

test("a note strips markup, offers its action and goes; held by the pointer it stays", async () => {
  const page = await openPage("widgets");
  await page.clock.install();
  await page.locator("#toast").click();
  await page.clock.runFor(100);
  const toast = page.locator(".toast");
  expect(await toast.textContent()).toMatch(/Post saved\. You find it under Saved\.\s*Undo/);
  await toast.hover();
  await page.clock.runFor(10_000);
  expect(await toast.count()).toBe(1);
  await page.mouse.move(0, 0);
  await page.clock.runFor(6000);
  expect(await toast.count()).toBe(0);
  await page.locator("#toast").click();
  await page.clock.runFor(100);
  await page.getByRole("button", { name: "Undo" }).click();
  await page.clock.runFor(400);
  expect(await log(page)).toEqual(["gone", "undo", "gone"]);
});

test("the spinner over the page goes by itself, seven seconds after the last wish", async () => {
  const page = await openPage("widgets");
  await page.clock.install();
  const shown = () => page.locator("#globalpreloader").isVisible();
  const ask = () => page.evaluate(() => window.widgetTools.widgets.globalpreloader(true));
  await ask();
  await page.clock.runFor(3000);
  await ask();
  await page.clock.runFor(6500);
  expect(await shown()).toBe(true);
  await page.clock.runFor(700);
  expect(await shown()).toBe(false);
});

test("everything opened and closed a hundred times leaves nothing behind", async () => {
  const page = await openPage("widgets", { reducedMotion: "reduce" });
  const left = await page.evaluate(async () => {
    const { actions, log: words } = window.widgetTools;
    const { body } = document;
    const escape = () => document.dispatchEvent(new KeyboardEvent("keydown", { key: "Escape", bubbles: true }));
    const pause = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));
    const round = async () => {
      for (const open of [actions.window, actions.dialog, actions.menu, actions.ask]) {
        void open();
        await new Promise(requestAnimationFrame);
        escape();
      }
    };
    const count = () => ({
      elements: body.getElementsByTagName("*").length,
      inert: document.querySelectorAll("[inert]").length,
      overflow: document.documentElement.style.overflow,
    });
    const before = count();
    for (let time = 0; time < 100; time++) await round();
    await pause(600);
    words.splice(0);
    return { before, after: count() };
  });
  expect(left.after).toEqual(left.before);
});
