/** Windows, dialogs, menus and notes, as eyes, fingers, keyboards and screen readers meet them. */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { openPage, stopClock, takeProblems } from "./browser";
import { Finger } from "./finger";

/** What happened since the last question. */
const log = (page: Page) => page.evaluate(() => window.widgetTools.log.splice(0));
const focused = (page: Page) =>
  page.evaluate(() => document.activeElement?.id || document.activeElement?.textContent?.trim());
const locked = (page: Page) => page.evaluate(() => document.documentElement.style.overflow === "hidden");
const resting = (page: Page) => page.locator("[inert]").count();
const open = (page: Page, id: string) => page.locator(`#${id}`).press("Enter");
/** By the page's own clock: whatever it had planned for this time has happened. */
const pass = (page: Page, milliseconds: number) =>
  page.evaluate((time) => new Promise((resolve) => setTimeout(resolve, time)), milliseconds);
/** Waits until what moves has come to its place. */
const stand = async (page: Page, selector: string) => {
  // An element follows a finger every 50 ms, and begins a motion with the next frame
  await pass(page, 60);
  await page.locator(selector).evaluate(async (el) => {
    await new Promise(requestAnimationFrame);
    await Promise.allSettled(el.getAnimations().map((animation) => animation.finished));
  });
};

test("a window takes the keyboard and gives it back; each callback runs once", async () => {
  const page = await openPage("widgets");
  await open(page, "window");
  const dialog = page.getByRole("dialog", { name: "Send ZELT" });
  await dialog.waitFor();
  expect(await page.locator("#application[inert]").count()).toBe(1);
  for (let tab = 0; tab < 8; tab++) await page.keyboard.press("Tab");
  expect(
    await dialog.evaluate((el) => el.contains(document.activeElement) || document.activeElement === document.body),
  ).toBe(true);
  expect(await locked(page)).toBe(true);
  // It stands only after it has moved in, and can be pressed before
  await expect.poll(() => log(page)).toEqual(["ready"]);
  await dialog.getByRole("button", { name: "Send" }).click();
  expect(await log(page)).toEqual(["send"]);
  await page.keyboard.press("Escape");
  await page.evaluate(() => window.widgetTools.latest()?.close?.());
  await dialog.waitFor({ state: "detached" });
  expect(await log(page)).toEqual(["cross", "close", "onclose"]);
  expect(await focused(page)).toBe("window");
  await expect.poll(() => locked(page)).toBe(false);
});

test("what opened last is on top and closes first, and the focus finds its way back", async () => {
  const page = await openPage("widgets");
  await open(page, "menu");
  await page.keyboard.press("End");
  await page.keyboard.press("Enter");
  const question = page.getByRole("alertdialog", { name: "Report this post?" });
  // Real clicks, which a menu above the question would catch
  await question.getByRole("button", { name: "Cancel" }).click();
  await page.getByRole("menu").waitFor({ state: "detached" });
  expect(await focused(page)).toBe("menu");

  await open(page, "card");
  await page.evaluate(() => window.widgetTools.actions.window());
  const wnd = page.getByRole("dialog", { name: "Send ZELT" });
  await wnd.waitFor();
  await page.evaluate(() => window.widgetTools.actions.delete());
  expect(await focused(page)).toBe("Cancel");
  await page.keyboard.press("Escape");
  await wnd.getByRole("textbox").fill("Samuel");
  await page.keyboard.press("Escape");
  await wnd.waitFor({ state: "detached" });
  expect(await page.locator(".popover").count()).toBe(1);
  await page.keyboard.press("Escape");
  await page.locator(".popover").waitFor({ state: "detached" });
  expect(await focused(page)).toBe("card");
  await expect.poll(() => resting(page)).toBe(0);
});

test("what has opened a window and has gone meanwhile leaves the focus to the card around it", async () => {
  const page = await openPage("widgets");
  await page.evaluate(() => {
    const card = document.createElement("article");
    card.id = "around";
    card.tabIndex = -1;
    const button = document.querySelector("#window");
    button?.replaceWith(card);
    if (button) card.append(button);
  });
  await open(page, "window");
  await page.getByRole("dialog", { name: "Send ZELT" }).waitFor();
  await page.evaluate(() => document.querySelector("#window")?.remove());
  await page.keyboard.press("Escape");
  await page.evaluate(() => window.widgetTools.latest()?.close?.());
  await expect.poll(() => focused(page)).toBe("around");
});

test("phones close the topmost with their way back, and keys scroll a text at once", async () => {
  const page = await openPage("widgets");
  await open(page, "sheet");
  await page.getByRole("dialog").waitFor();
  const scrolled = () => page.locator(".wndcontent").evaluate((el) => el.scrollTop);
  // With it people hush their screen reader
  await page.keyboard.press("Control");
  expect(await page.getByRole("dialog").evaluate((el) => el === document.activeElement)).toBe(true);
  await page.keyboard.press("PageDown");
  await expect.poll(scrolled).toBeGreaterThan(100);
  await page.evaluate(() => window.widgetTools.actions.ask());
  // A wish to close that comes from the system and not as a key
  await page.evaluate(() => window.addEventListener("keydown", (event) => event.stopPropagation(), { capture: true }));
  await page.keyboard.press("Escape");
  await page.getByRole("alertdialog").waitFor({ state: "detached" });
  expect(await page.locator(".wnd").count()).toBe(1);
  await page.keyboard.press("Escape");
  await page.locator(".wnd").waitFor({ state: "detached" });
  expect(await focused(page)).toBe("sheet");
});

test("Tab leads into a window at the chosen one of its radio buttons", async () => {
  const page = await openPage("widgets");
  await open(page, "sheet");
  await page.getByRole("dialog").waitFor();
  await page.locator(".wndcontent").evaluate((area) => {
    const radio = (id: string) => Object.assign(document.createElement("input"), { type: "radio", name: "way", id });
    const [comment, gift] = [radio("comment"), radio("gift")];
    area.prepend(comment, gift);
    gift.checked = true;
  });
  await page.keyboard.press("Tab");
  await expect.poll(() => focused(page)).toBe("gift");
});

test.each(["menu", "languages", "delete"])("a double click opens %s and presses nothing in it", async (id) => {
  const page = await openPage("widgets");
  // The second click falls beside the menu, on a language, on "Delete"
  const button = page.locator(`#${id}`);
  await button.evaluate((el) => (el.style.cssText = "position: fixed; inset: 410px 0 auto; height: 200px"));
  const place = { x: 720, y: 485, button: "left" } as const;
  const mouse = await page.context().newCDPSession(page);
  const begin = Date.now() / 1000;
  // The hand is as quick as ever, however slow the machine
  for (const clickCount of [1, 2]) {
    const timestamp = begin + clickCount * 0.15;
    await mouse.send("Input.dispatchMouseEvent", { type: "mousePressed", ...place, clickCount, timestamp });
    await mouse.send("Input.dispatchMouseEvent", { type: "mouseReleased", ...place, clickCount, timestamp });
  }
  expect(await page.locator(":is(.menu-ground, .dialog):not(.leaving)").count()).toBe(1);
  expect(await log(page)).toEqual([]);
  // The keyboard goes on there
  expect(await page.locator(":focus").count()).toBe(1);
});

test("the phone's keyboard leaves the field and the buttons in sight", async () => {
  const page = await openPage("widgets", { touch: true });
  const KEYBOARD = 420;
  const isSeen = (selector: string) =>
    page.locator(selector).evaluate((el, keyboard) => {
      const { left, top, width, height } = el.getBoundingClientRect();
      const middle = document.elementFromPoint(left + width / 2, top + height / 2);
      return top + height <= innerHeight - keyboard && el.contains(middle);
    }, KEYBOARD);
  const raise = (height: number) =>
    page.evaluate((px) => document.documentElement.style.setProperty("--keyboardheight", `${px}px`), height);
  for (const [id, field, button] of [
    ["window", ".wndcontent input", ".wndbuttons .button-strong"],
    ["poll", "#poll-item-5 input", ".btn1"],
  ] as const) {
    await raise(0);
    await page.locator(`#${id}`).tap();
    await page.locator(field).tap();
    await raise(KEYBOARD);
    await expect.poll(() => isSeen(field)).toBe(true);
    expect(await isSeen(button)).toBe(true);
    await page.keyboard.press("Escape");
    await page.locator(".wnd, .dialog").waitFor({ state: "detached" });
  }
});

test("a screen that fails while its window closes does not lock the page", async () => {
  const page = await openPage("widgets");
  await open(page, "broken");
  await page.getByRole("dialog", { name: "Broken" }).waitFor();
  await page.keyboard.press("Escape");
  await page.locator(".wnd").waitFor({ state: "detached" });
  await expect.poll(() => locked(page)).toBe(false);
  await expect.poll(() => resting(page)).toBe(0);
  expect(takeProblems(page)).toEqual(["Error: on purpose"]);
});

test("a sheet pulled 120 px closes, 90 px returns; scrolled content scrolls first", async () => {
  const page = await openPage("widgets", { touch: true });
  await page.locator("#sheet").tap();
  const sheet = page.getByRole("dialog", { name: "126 ratings" });
  await stand(page, ".wndinner");
  const finger = new Finger(page);
  const pull = async (distance: number, from = ".wndheader") => {
    await finger.press(from);
    await finger.move(0, distance);
    await finger.lift();
  };
  const top = async () => {
    await stand(page, ".wndinner");
    return page.locator(".wndinner").evaluate((el) => Math.round(el.getBoundingClientRect().top));
  };
  const scrollTo = async (place: number) => {
    await page.locator(".wndcontent").evaluate((el, wanted) => (el.scrollTop = wanted), place);
    await stand(page, ".wndinner");
  };
  const before = await top();
  await pull(90);
  expect(await top()).toBe(before);
  await scrollTo(600);
  await pull(200, ".wndcontent");
  expect(await top()).toBe(before);
  await scrollTo(0);
  await pull(120);
  await sheet.waitFor({ state: "detached" });
  await expect.poll(() => locked(page)).toBe(false);
});

test.each(["languages", "popover"])("under a thumb the %s come as a sheet that can be pulled away", async (id) => {
  const page = await openPage("widgets", { touch: true });
  await page.locator(`#${id}`).tap();
  const sheet = page.locator(".menu, .tooltipMobileDialog > .dialog-panel");
  await sheet.waitFor();
  await expect.poll(() => locked(page)).toBe(true);
  await stand(page, ".menu, .tooltipMobileDialog > .dialog-panel");
  const finger = new Finger(page);
  await finger.press(".menu, .tooltipMobileDialog > .dialog-panel");
  await finger.move(0, 130);
  await finger.lift();
  await sheet.waitFor({ state: "detached" });
  await expect.poll(() => locked(page)).toBe(false);
  await expect.poll(() => resting(page)).toBe(0);
});

test("a minimized window frees the page and stays behind the next one", async () => {
  const page = await openPage("widgets");
  await open(page, "upload");
  const minimize = page.getByRole("button", { name: "Minimize" });
  await minimize.click();
  // A press anywhere on the bar brings it back
  await page.mouse.click(980, 880);
  await minimize.click();
  expect(await focused(page)).toBe("upload");
  await expect.poll(() => resting(page)).toBe(0);
  await expect.poll(() => locked(page)).toBe(false);
  await open(page, "window");
  await page.locator(".wnd:not(.asette)", { hasText: "Send ZELT" }).waitFor();
  const all = page.locator(".wnd");
  expect(await all.evaluateAll((windows) => windows.map((el) => el.matches(".hiddenState")))).toEqual([false, true]);
  const covered = await page.locator(".hiddenState").evaluate((el: HTMLElement) => {
    el.inert = false;
    const { x, y } = el.getBoundingClientRect();
    return !el.contains(document.elementFromPoint(x + 20, y + 20));
  });
  expect(covered).toBe(true);
  await page.locator(".hiddenState .closeButton").dispatchEvent("click");
  expect(await locked(page)).toBe(true);
  await page.keyboard.press("Escape");
  await expect.poll(() => locked(page)).toBe(false);
});

test("a small window lets the page go on and remembers its corner", async () => {
  const page = await openPage("widgets");
  await open(page, "small");
  const small = page.getByRole("dialog", { name: "Night over the hut" });
  await small.getByRole("button", { name: "Move to the other corner" }).click();
  await expect.poll(() => resting(page)).toBe(0);
  expect(await locked(page)).toBe(false);
  await small.getByRole("button", { name: "Open in full" }).click();
  await small.waitFor({ state: "detached" });
  await expect.poll(() => log(page)).toEqual(["expand"]);
  await open(page, "small");
  expect(await small.getAttribute("position")).toBe("bottom");
});

test("dialogs answer once, and a press beside them is no answer", async () => {
  const page = await openPage("widgets");
  const dialog = page.getByRole("alertdialog");
  await open(page, "dialog");
  await page.getByRole("checkbox").uncheck();
  await page.getByRole("button", { name: "Accept and continue" }).click();
  expect(await log(page)).toEqual(["yes false"]);

  await stopClock(page);
  await page.locator("#dialog").click();
  await page.mouse.click(5, 5);
  await page.clock.runFor(550);
  expect(await dialog.count()).toBe(1);
  await page.mouse.click(5, 5);
  await page.clock.resume();
  await dialog.waitFor({ state: "detached" });
  expect(await log(page)).toEqual([]);

  // With `wrap` the answer decides
  await open(page, "patient");
  await page.keyboard.press("Enter");
  await page.keyboard.press("Enter");
  await dialog.waitFor({ state: "detached" });
  expect(await log(page)).toEqual(["asked", "asked"]);

  // A promised answer is waited for, and asked for once
  await open(page, "slow");
  const publish = page.getByRole("button", { name: "Publish" });
  await publish.click();
  await publish.click();
  expect(await log(page)).toEqual(["asked"]);
  await page.evaluate(() => window.widgetTools.answer(false));
  await publish.click();
  await page.evaluate(() => window.widgetTools.answer(true));
  await dialog.waitFor({ state: "detached" });
  expect(await log(page)).toEqual(["asked"]);

  await open(page, "notice");
  expect(await dialog.getByRole("button").count()).toBe(2);
  await dialog.getByRole("button", { name: "Okay" }).click();
  await dialog.waitFor({ state: "detached" });

  await open(page, "ask");
  await page.keyboard.press("Escape");
  await expect.poll(() => log(page)).toEqual(["asked false"]);
});

test("the key that opened a question does not answer it while it is held", async () => {
  const page = await openPage("widgets");
  await page.locator("#ask").focus();
  await page.keyboard.down("Enter");
  await page.getByRole("alertdialog").waitFor();
  await page.keyboard.down("Enter");
  await page.keyboard.up("Enter");
  expect(await log(page)).toEqual([]);
  await page.keyboard.press("Enter");
  await expect.poll(() => log(page)).toEqual(["asked true"]);
});

test("a dialog that was declined stays away; an accepted one returns", async () => {
  const page = await openPage("widgets");
  await page.evaluate(() => localStorage.setItem("qu_rx", "{broken"));
  await open(page, "remembered");
  await page.getByRole("button", { name: "Fine" }).click();
  await open(page, "remembered");
  // Another window has declined something else meanwhile
  await page.evaluate(() => localStorage.setItem("qu_rx", '{"other":true}'));
  await page.getByRole("button", { name: "Never" }).click();
  await open(page, "remembered");
  expect(await page.getByRole("alertdialog").count()).toBe(0);
  expect(await page.evaluate(() => localStorage.getItem("qu_rx"))).toBe('{"other":true,"tip":true}');
});

test("menus move with the keyboard, and close by themselves", async () => {
  const page = await openPage("widgets");
  await open(page, "menu");
  expect(await focused(page)).toBe("Share");
  await page.keyboard.press("End");
  expect(await focused(page)).toBe("Report");
  await page.keyboard.press("ArrowDown");
  expect(await focused(page)).toBe("Share");
  await page.keyboard.type("sav");
  expect(await focused(page)).toBe("Save for later");
  await page.keyboard.press("Home");
  await page.keyboard.press("Enter");
  await page.getByRole("menu").waitFor({ state: "detached" });
  expect(await log(page)).toEqual(["share"]);
  expect(await focused(page)).toBe("menu");
  await open(page, "menu");
  await page.keyboard.press("Tab");
  expect(await focused(page)).toBe("card");
});

test("popovers open at their buttons and come right after them in the order of Tab", async () => {
  const page = await openPage("widgets");
  await stopClock(page);
  const popover = page.getByRole("dialog", { name: "popover" });
  await open(page, "popover");
  await page.clock.runFor(200);
  await popover.waitFor();
  await page.keyboard.press("Tab");
  expect(await focused(page)).toBe("Follow");
  await page.keyboard.press("Tab");
  expect(await focused(page)).toBe("hover");

  const hover = page.getByRole("dialog", { name: "hover" });
  await page.clock.runFor(1000);
  await hover.waitFor();
  await popover.waitFor({ state: "detached" });
  expect(await focused(page)).toBe("hover");
  await page.keyboard.press("Tab");
  expect(await focused(page)).toBe("Follow");
  await page.keyboard.press("Escape");
  await page.clock.runFor(400);
  await hover.waitFor({ state: "detached" });
  // Nor does the focus that has come back to the button open it again
  await page.clock.runFor(600);
  expect(await hover.count()).toBe(0);
  expect(await focused(page)).toBe("hover");
  expect(await log(page)).toEqual(["popover gone", "hover gone"]);
  await page.clock.resume();

  // One that its screen opens at each press goes with the second
  await page.locator("#card").click();
  await page.getByRole("dialog", { name: "card" }).waitFor();
  await page.locator("#card").click();
  await expect.poll(() => page.locator(".popover").count()).toBe(0);

  // One at a button of a window goes with the window
  await open(page, "window");
  await page.getByRole("button", { name: "Send" }).waitFor();
  await page.evaluate(() => {
    const { widgets, latest } = window.widgetTools;
    const el = document.querySelector<HTMLElement>(".wnd [bi=send]");
    if (el) widgets.tooltip({ el, content: "At the button", open: true });
    if (document.querySelector(".popover")) latest()?.close?.();
  });
  await expect.poll(() => page.locator(".wnd, .popover").count()).toBe(0);
});

test("a popover that hovers waits for the pointer to reach it, and goes with a press on its button", async () => {
  const page = await openPage("widgets");
  const popover = page.getByRole("dialog", { name: "hover" });
  await stopClock(page);
  await page.locator("#hover").hover();
  await page.clock.runFor(600);
  await popover.hover();
  await page.clock.runFor(600);
  expect(await popover.count()).toBe(1);
  await page.mouse.move(0, 0);
  await page.clock.runFor(1000);
  expect(await popover.count()).toBe(0);
  await page.locator("#hover").hover();
  await page.clock.runFor(600);
  expect(await popover.count()).toBe(1);
  await page.locator("#hover").click();
  await page.clock.runFor(400);
  expect(await popover.count()).toBe(0);
});

test("a note strips markup, offers its action and goes; held by pointer or focus it stays", async () => {
  const page = await openPage("widgets");
  await stopClock(page);
  const toast = page.locator(".toast");
  await open(page, "toast");
  await page.clock.runFor(100);
  expect(await focused(page)).toBe("toast");
  expect(await page.getByRole("status").textContent()).toMatch(/Post saved\. You find it under Saved\.\s*Undo/);
  await toast.hover();
  await page.clock.runFor(10_000);
  expect(await toast.count()).toBe(1);
  await page.getByRole("button", { name: "Undo" }).focus();
  await page.mouse.move(0, 0);
  await page.clock.runFor(10_000);
  expect(await toast.count()).toBe(1);
  await page.keyboard.press("Enter");
  await page.clock.runFor(400);
  expect(await log(page)).toEqual(["undo", "gone"]);
  expect(await focused(page)).toBe("toast");
  await open(page, "toast");
  await page.clock.runFor(4900);
  expect(await toast.count()).toBe(1);
  await page.clock.runFor(500);
  expect(await toast.count()).toBe(0);

  // Windows have their buttons where notes usually stand
  await page.evaluate(() => window.widgetTools.actions.window());
  await page.evaluate(() => window.widgetTools.actions.toast());
  await page.clock.runFor(500);
  expect(await toast.evaluate((el) => el.getBoundingClientRect().bottom)).toBeLessThan(100);
  await page.clock.runFor(6000);
  await page.keyboard.press("Escape");
  await page.clock.runFor(500);

  // Words from people are shown as they wrote them
  await open(page, "toasts");
  await page.clock.runFor(100);
  expect(await toast.first().textContent()).toContain("O’Neil & <i>Co</i> follows you");
});

test("progress over the page: the spinner goes 7 s after the last wish, the bar once it is full", async () => {
  const page = await openPage("widgets");
  await stopClock(page);
  const spinner = page.locator("#globalpreloader");
  const ask = (...wish: [boolean, boolean?, boolean?]) =>
    page.evaluate((args) => window.widgetTools.widgets.globalpreloader(...args), wish);
  await page.locator("#ask").focus();
  await ask(true, true);
  await page.clock.runFor(3000);
  // Nothing is pressed twice under it
  await page.keyboard.press("Enter");
  expect(await page.getByRole("alertdialog").count()).toBe(0);
  await ask(true);
  await page.clock.runFor(6500);
  expect(await spinner.isVisible()).toBe(true);
  expect(await spinner.getAttribute("class")).toBe("page-spinner show");
  await page.clock.runFor(700);
  expect(await spinner.isVisible()).toBe(false);
  expect(await focused(page)).toBe("ask");
  await ask(true, false, true);
  await page.clock.runFor(60_000);
  expect(await spinner.isVisible()).toBe(true);

  const bar = page.getByRole("progressbar", { name: "Saving" });
  const fill = (percent: number) => page.evaluate((n) => window.widgetTools.widgets.topPreloader2(n), percent);
  await page.evaluate(() => window.widgetTools.actions.progress());
  await page.clock.runFor(100);
  await fill(70);
  await page.clock.runFor(100);
  expect(await bar.getAttribute("aria-valuenow")).toBe("70");
  await fill(100);
  await page.clock.runFor(700);
  expect(await bar.count()).toBe(1);
  await page.clock.runFor(200);
  expect(await bar.count()).toBe(0);
});

test("everything opened and closed a hundred times leaves nothing behind", async () => {
  const page = await openPage("widgets", { touch: true });
  const left = await page.evaluate(async () => {
    const { actions, log: words } = window.widgetTools;
    let listeners = 0;
    const { addEventListener: add, removeEventListener: remove } = EventTarget.prototype;
    const lasting = (target: EventTarget | undefined) => !target || target === window || target === document;
    EventTarget.prototype.addEventListener = function (...args) {
      if (lasting(this)) listeners++;
      return add.apply(this, args);
    };
    EventTarget.prototype.removeEventListener = function (...args) {
      if (lasting(this)) listeners--;
      return remove.apply(this, args);
    };
    const kinds = [
      actions.window,
      actions.sheet,
      actions.upload,
      actions.small,
      actions.dialog,
      actions.menu,
      actions.card,
      actions.toast,
    ];
    const close = (made: ReturnType<(typeof kinds)[number]>) => {
      if (typeof made === "function") made();
      else if ("destroy" in made) made.destroy();
      else made.close?.();
    };
    const round = async () => {
      const made = kinds.map((kind) => kind());
      await new Promise(requestAnimationFrame);
      for (const each of made) close(each);
      actions.success();
    };
    const count = () => ({
      listeners,
      elements: document.body.getElementsByTagName("*").length,
      inert: document.querySelectorAll("[inert]").length,
      overflow: document.documentElement.style.overflow,
      bars: words.reduce(
        (sum, word) => sum + Number(/ (sheet|gallery)$/.test(word)) - Number(word.endsWith("none")),
        0,
      ),
    });
    const before = count();
    for (let time = 0; time < 100; time++) await round();
    // The last pieces are still on their way out
    let after = count();
    for (let time = 0; time < 100 && JSON.stringify(after) !== JSON.stringify(before); time++) {
      await new Promise((resolve) => setTimeout(resolve, 200));
      after = count();
    }
    return { before, after };
  });
  expect(left.after).toEqual(left.before);
});
