/** Whatever spends, publishes or deletes takes a press once people could see what it is about, and no other. */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { openPage, stopClock } from "./browser";

/** A form as any screen may draw it: only the kit's class says that its button spends. */
async function openForm(touch = false) {
  const page = await openPage("widgets", { heeds: true, touch });
  await stopClock(page);
  await page.evaluate(() => {
    const form = document.createElement("form");
    form.innerHTML = `<input aria-label="Sum" /><p class="amount">5 ZELT</p><button class="button button-accent">Pay</button>`;
    form.addEventListener("submit", (event) => {
      event.preventDefault();
      window.widgetTools.log.push("paid");
    });
    document.body.prepend(form);
  });
  const button = page.getByRole("button", { name: "Pay" });
  await isReady(page, false);
  return { page, button };
}

/** Waits for the state that the button shows. */
async function isReady(page: Page, ready: boolean): Promise<void> {
  const button = page.getByRole("button", { name: "Pay" });
  await expect.poll(() => button.getAttribute("aria-disabled")).toBe(ready ? null : "true");
}

const log = (page: Page) => page.evaluate(() => window.widgetTools.log.splice(0));

test.each(["mouse", "finger", "key"])("a press by %s counts once the button could be seen", async (by) => {
  const { page, button } = await openForm(by === "finger");
  const { x = 0, y = 0 } = (await button.boundingBox()) ?? {};
  const press = async () => {
    if (by === "mouse") await page.mouse.click(x + 9, y + 9);
    else if (by === "finger") await page.touchscreen.tap(x + 9, y + 9);
    else await page.getByLabel("Sum").press("Enter");
  };
  await press();
  await page.clock.runFor(600);
  await press();
  expect(await log(page)).toEqual([]);
  await page.clock.runFor(200);
  await isReady(page, true);
  await press();
  expect(await log(page)).toEqual(["paid"]);
});

test("a field that grows with its words costs no press, however many lines they have", async () => {
  const { page, button } = await openForm();
  await page.evaluate(() => {
    const words = document.createElement("textarea");
    words.style.cssText = "display: block; field-sizing: content";
    document.querySelector("form")?.prepend(words);
  });
  await page.clock.runFor(1500);
  await isReady(page, true);
  await page.locator("form textarea").pressSequentially("One\ntwo\nthree\nfour");
  await page.clock.runFor(1500);
  await button.click();
  expect(await log(page)).toEqual(["paid"]);
});

test("whoever doubts the press that opened a question and presses again has not answered it", async () => {
  const page = await openPage("widgets", { heeds: true });
  await stopClock(page);
  await page.locator("#ask").click();
  const yes = page.locator(".btn1");
  const { x = 0, y = 0 } = (await yes.boundingBox()) ?? {};
  await expect.poll(() => yes.getAttribute("aria-disabled")).toBe("true");
  await page.clock.runFor(900);
  await page.mouse.click(x + 9, y + 9);
  expect(await log(page)).toEqual([]);
  await page.clock.runFor(200);
  await page.mouse.click(x + 9, y + 9);
  await expect.poll(() => log(page)).toEqual(["asked true"]);
});

test("the second half of a double tap on an answer presses nothing below the question, a calm tap does", async () => {
  const page = await openPage("widgets", { heeds: true, touch: true });
  await stopClock(page);
  await page.evaluate(() => {
    const field = document.createElement("input");
    field.style.cssText = "position: fixed; inset: 0; z-index: 1";
    for (const event of ["click", "focus"]) field.addEventListener(event, () => window.widgetTools.log.push(event));
    document.body.append(field);
    window.widgetTools.actions.ask();
  });
  const yes = page.locator(".btn1");
  // Its time begins once the page has noticed it
  await expect.poll(() => yes.getAttribute("aria-disabled")).toBe("true");
  await page.clock.runFor(1500);
  await expect.poll(() => yes.getAttribute("aria-disabled")).toBe(null);
  const { x = 0, y = 0 } = (await yes.boundingBox()) ?? {};
  const tap = () => page.touchscreen.tap(x + 9, y + 9);
  await tap();
  await expect.poll(() => log(page)).toEqual(["asked true"]);
  await page.clock.runFor(250);
  await tap();
  expect(await log(page)).toEqual([]);
  await page.clock.runFor(250);
  await tap();
  expect(await log(page)).toEqual(["focus", "click"]);
});

test.each(["finger", "key"])("what a press by %s puts in its own place waits longer for the next one", async (by) => {
  const page = await openPage("widgets", { heeds: true, touch: by === "finger" });
  await stopClock(page);
  await page.evaluate(() => {
    const button = document.createElement("button");
    button.textContent = "See the bill";
    button.addEventListener("click", () => {
      if (button.textContent === "Pay") window.widgetTools.log.push("paid");
      button.textContent = "Pay";
      button.className = "button button-accent";
    });
    document.body.prepend(button);
  });
  const press = async () => {
    const button = page.locator("body > button").first();
    if (by === "finger") await button.tap({ force: true });
    else await button.press("Enter");
  };
  await press();
  await isReady(page, false);
  await page.clock.runFor(1300);
  await press();
  expect(await log(page)).toEqual([]);
  await page.clock.runFor(300);
  await isReady(page, true);
  await press();
  expect(await log(page)).toEqual(["paid"]);
});

test("quick clicks that were meant for something else never pay, one calm press does", async () => {
  const { page, button } = await openForm();
  const { x = 0, y = 0 } = (await button.boundingBox()) ?? {};
  for (let click = 0; click < 9; click++) {
    await page.mouse.click(x + 9, y + 9);
    await page.clock.runFor(170);
  }
  expect(await log(page)).toEqual([]);
  await page.clock.runFor(700);
  await isReady(page, true);
  await page.mouse.click(x + 9, y + 9);
  expect(await log(page)).toEqual(["paid"]);
});

test("what comes unasked takes nothing before people have paused, and every press that comes sooner begins anew", async () => {
  const page = await openPage("widgets", { heeds: true });
  await stopClock(page);
  await page.evaluate(() => {
    const star = document.createElement("button");
    star.textContent = "5 stars";
    for (const type of ["pointerdown", "click", "keydown"])
      star.addEventListener(type, () => window.widgetTools.log.push(type));
    document.body.prepend(star);
    star.focus();
    window.widgetTools.holdPresses();
  });
  const star = page.getByRole("button", { name: "5 stars" });
  for (let count = 0; count < 4; count += 1) {
    await page.clock.runFor(900);
    if (count % 2 === 0) await star.click();
    else await page.keyboard.press("Enter");
  }
  expect(await log(page)).toEqual([]);
  await page.clock.runFor(1100);
  await star.click();
  expect(await log(page)).toEqual(["pointerdown", "click"]);
});

test("a key that is still held pays nothing", async () => {
  const { page } = await openForm();
  await page.clock.runFor(800);
  await page.locator("body").focus();
  await page.keyboard.down("Enter");
  await page.getByLabel("Sum").focus();
  await page.keyboard.down("Enter");
  await page.keyboard.up("Enter");
  expect(await log(page)).toEqual([]);
  await page.keyboard.press("Enter");
  expect(await log(page)).toEqual(["paid"]);
});

test("another sum, another place or a page that was away begin anew; the same drawn again and scrolling don't", async () => {
  const { page } = await openForm();
  const acts: readonly (readonly [what: string, isNews: boolean, act: () => void])[] = [
    ["the same sum", false, () => document.querySelector("form .amount")?.replaceChildren("5 ZELT")],
    ["another sum", true, () => document.querySelector("form .amount")?.replaceChildren("6 ZELT")],
    ["it is being sent", true, () => document.querySelector("form button")?.setAttribute("aria-busy", "true")],
    ["that was refused", true, () => document.querySelector("form button")?.removeAttribute("aria-busy")],
    ["scrolling", false, () => scrollTo(0, 90)],
    [
      "something above it",
      true,
      () => document.body.prepend(document.createElement("hr"), "News", document.createElement("hr")),
    ],
    [
      "another tab",
      true,
      () => {
        document.dispatchEvent(new Event("visibilitychange"));
      },
    ],
    [
      "a field that grows with what is written in it",
      false,
      () => {
        const field = document.querySelector("form input") as HTMLInputElement;
        field.style.cssText = "display: block; height: 200px";
        field.dispatchEvent(new Event("input", { bubbles: true }));
      },
    ],
  ];
  const button = page.getByRole("button", { name: "Pay" });
  const seen: (readonly [what: string, isNews: boolean])[] = [];
  for (const [what, , act] of acts) {
    await page.clock.runFor(1500);
    await isReady(page, true);
    await page.evaluate(act);
    await page.clock.runFor(100);
    seen.push([what, (await button.getAttribute("aria-disabled")) === "true"]);
  }
  expect(seen).toEqual(acts.map(([what, isNews]) => [what, isNews]));
});
