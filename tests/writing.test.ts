/** Fields for words as people meet them: nothing typed is lost, whatever is drawn, offered or answered meanwhile. */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { expectAccessible } from "./accessible";
import { openPage, stopClock, type PageOptions } from "./browser";

const log = (page: Page) => page.evaluate(() => window.writingTools.log.splice(0));
const field = (page: Page, name: string) => page.getByRole("textbox", { name, exact: true });
const people = (page: Page) => page.getByRole("listbox", { name: "People to mention" }).getByRole("option");

test("people are offered after @, chosen by keyboard, and undone like typed words", async () => {
  const page = await openPage("writing");
  const post = field(page, "Post");
  await post.waitFor();
  // No pause between two letters, however slow the machine is
  await stopClock(page);
  await post.pressSequentially("שלום nora@ama @ama");
  await page.clock.resume();
  await expect
    .poll(() =>
      people(page)
        .allTextContents()
        .then((all) => all.map((words) => words.trim())),
    )
    .toEqual(["@amara_d", "@amaru"]);
  // One question for all letters, and none for the address of a letter
  expect(await log(page)).toEqual(["people ama"]);
  await page.keyboard.press("ArrowDown");
  const marked = await post.getAttribute("aria-activedescendant");
  expect(await page.locator(`#${marked}`).textContent()).toContain("@amaru");
  await page.keyboard.press("Enter");
  expect(await post.inputValue()).toBe("שלום nora@ama @amaru ");
  expect(await page.evaluate(() => window.writingTools.form.values.post)).toBe("שלום nora@ama @amaru ");
  expect(await people(page).count()).toBe(0);
  await page.keyboard.press("ControlOrMeta+z");
  expect(await post.inputValue()).toBe("שלום nora@ama @ama");
  // Who isn't meant stays unmentioned
  await page.keyboard.type("r");
  await people(page).first().waitFor();
  await page.keyboard.press("Escape");
  await page.keyboard.press("Enter");
  expect(await post.inputValue()).toBe("שלום nora@ama @amar\n");
});

test("a picked emoji stands where the caret was, between whole emoji, and nobody else hears of it", async () => {
  const page = await openPage("writing");
  const requests: string[] = [];
  page.on("request", (request) => requests.push(new URL(request.url()).origin));
  const comment = field(page, "Comment");
  await comment.fill("👩‍🚀👨‍👩‍👧");
  await comment.evaluate((el: HTMLTextAreaElement) => el.setSelectionRange(5, 5));
  await page.getByRole("button", { name: "Add an emoji" }).last().click();
  await page.getByRole("menuitem", { name: /, grinning face$/ }).waitFor();
  await expectAccessible(page);
  expect(await page.getByRole("menuitem").count()).toBe(292);
  await page.keyboard.press("ArrowRight");
  await page.keyboard.press("Enter");
  await expect.poll(() => comment.inputValue()).toBe("👩‍🚀😃👨‍👩‍👧");
  expect(await comment.evaluate((el) => el === document.activeElement)).toBe(true);
  expect([...new Set(requests)]).toEqual([new URL(page.url()).origin]);
});

test("words that a keyboard still composes are left alone", async () => {
  const page = await openPage("writing");
  const keyboard = await page.context().newCDPSession(page);
  const compose = (text: string) =>
    keyboard.send("Input.imeSetComposition", { text, selectionStart: text.length, selectionEnd: text.length });
  for (const control of [field(page, "Post"), page.getByRole("searchbox").first()]) {
    await control.focus();
    await compose("に");
    await page.evaluate(() => window.writingTools.draw());
    await compose("にほ");
    await keyboard.send("Input.insertText", { text: "日本" });
    expect(await control.inputValue()).toBe("日本");
  }
});

test("Enter searches while a phone's keyboard composes the word, but not when it only chooses one", async () => {
  const page = await openPage("writing", { touch: true });
  const keyboard = await page.context().newCDPSession(page);
  const enter = (code: number) =>
    keyboard.send("Input.dispatchKeyEvent", { type: "rawKeyDown", key: "Enter", windowsVirtualKeyCode: code });
  await page.getByRole("searchbox", { name: "Search apps" }).focus();
  await keyboard.send("Input.imeSetComposition", { text: "chess", selectionStart: 5, selectionEnd: 5 });
  await enter(229);
  expect(await log(page)).toEqual([]);
  await enter(13);
  await keyboard.send("Input.insertText", { text: "chess" });
  expect(await log(page)).toEqual(["search chess"]);
  expect(await page.getByRole("searchbox", { name: "Search apps" }).locator("..").getAttribute("aria-busy")).toBe(
    "false",
  );
});

test("a person chosen while a phone's keyboard composes the name stands whole, and the next word behind it", async () => {
  const page = await openPage("writing", { touch: true });
  const keyboard = await page.context().newCDPSession(page);
  const compose = (text: string) =>
    keyboard.send("Input.imeSetComposition", { text, selectionStart: text.length, selectionEnd: text.length });
  const post = field(page, "Post");
  await post.fill("for @ too");
  await post.evaluate((el: HTMLTextAreaElement) => el.setSelectionRange(5, 5));
  await compose("am");
  await people(page).last().tap();
  await compose("an");
  await keyboard.send("Input.insertText", { text: "and " });
  expect(await post.inputValue()).toBe("for @amaru and too");
});

test("nobody is offered for words that the writer has left or sent meanwhile", async () => {
  const page = await openPage("writing");
  const post = field(page, "Post");
  await post.waitFor();
  await stopClock(page);
  const goes = {
    back: () => page.keyboard.press("Home"),
    sent: () => page.evaluate(() => window.writingTools.form.clear()),
  };
  for (const [how, go] of Object.entries(goes)) {
    await post.fill("");
    await page.keyboard.type("@ama");
    await go();
    await page.clock.runFor(1000);
    expect([how, await log(page), await people(page).count()]).toEqual([how, ["people ama"], 0]);
  }
});

test("a search drops late answers, and its list is walked through with the arrows", async () => {
  const page = await openPage("writing");
  const box = page.getByRole("searchbox", { name: "Search apps" });
  const offers = page.locator(".search-panel button");
  const answer = (words: string) => page.evaluate((asked) => window.writingTools.answer(asked), words);
  await box.focus();
  await expect.poll(() => offers.allInnerTexts()).toEqual(["earlier"]);
  await box.pressSequentially("ch");
  await answer("ch");
  await answer("c");
  await expect.poll(() => offers.allInnerTexts()).toEqual(["ch one", "ch two"]);
  await page.keyboard.press("ArrowDown");
  await page.keyboard.press("ArrowDown");
  await page.keyboard.press("Enter");
  expect([await box.inputValue(), await offers.count()]).toEqual(["", 0]);
  expect(await log(page)).toEqual(["chose ch two"]);

  await page.keyboard.type("chess");
  await page.keyboard.press("Enter");
  await answer("chess");
  expect(await log(page)).toEqual(["search chess"]);
  expect([await box.inputValue(), await offers.count()]).toEqual(["chess", 0]);
  await page.getByRole("button", { name: "Clear the field" }).click();
  expect([await box.inputValue(), await log(page)]).toEqual(["", ["cleared chess"]]);
});

test("a run of letters asks once, and no list follows who has searched or gone on", async () => {
  const page = await openPage("writing");
  const box = page.getByRole("searchbox", { name: "Search posts" });
  await box.waitFor();
  await stopClock(page);
  await box.pressSequentially("bread");
  await page.clock.runFor(1000);
  expect(await log(page)).toEqual(["find bread"]);
  for (const go of [() => box.press("Enter"), () => field(page, "About").focus()]) {
    await box.pressSequentially("s");
    await go();
    await page.clock.runFor(1000);
    expect([await log(page), await page.locator(".search-panel").count()]).toEqual([[], 0]);
  }
  expect(await box.inputValue()).toBe("breadss");
});

test("on a phone a search has a window of its own, which ends with the choice", async () => {
  const page = await openPage("writing", { touch: true });
  await page.getByRole("button", { name: "Search in a window" }).tap();
  const window = page.getByRole("dialog", { name: "Search apps" });
  await window.getByRole("searchbox").fill("ch");
  await page.evaluate(() => globalThis.window.writingTools.answer("ch"));
  await window.getByRole("button", { name: "ch one" }).waitFor();
  await expectAccessible(page);
  await window.getByRole("button", { name: "ch one" }).tap();
  await window.waitFor({ state: "detached" });
  expect(await log(page)).toEqual(["chose ch one"]);
});

const LOOKS: readonly PageOptions[] = [
  { theme: "" },
  { theme: "gray" },
  { theme: "black", touch: true },
  { theme: "", touch: true, viewport: { width: 320, height: 640 } },
];

test.each(LOOKS)("fields for words shut nobody out and fit: $theme $touch $viewport", async (look) => {
  const page = await openPage("writing", { ...look, reducedMotion: "reduce" });
  await page.getByRole("searchbox", { name: "Search apps" }).focus();
  await page.locator(".search-panel").waitFor();
  await expectAccessible(page);
  await field(page, "Comment").fill("x".repeat(101));
  await field(page, "Post").fill(`${"Words ".repeat(60)}@`);
  await people(page).first().waitFor();
  await expectAccessible(page);
});
