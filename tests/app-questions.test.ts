/** What an opened app can ask of its user, and how it can't hide, force or overhear the answer. */
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import { openNetwork, personCalled } from "./network";
import { openAs } from "./signed-in";

let network: Network;
beforeAll(async () => {
  network = await openNetwork("samples");
});
afterAll(() => network.close());

const inside = (page: Page) => page.frameLocator(".app-place > iframe");

async function openToolbox(as: string): Promise<Page> {
  const page = await openAs(as, network, "application?id=learn.toolbox", { heeds: true });
  await page.getByRole("button", { name: "Install" }).click();
  await inside(page).getByRole("button", { name: "sign", exact: true }).waitFor();
  return page;
}

/** As the app's own program would do it. */
const say = (page: Page, ...messages: readonly object[]) =>
  inside(page)
    .locator("body")
    .evaluate((_, all) => {
      for (const message of all) parent.postMessage(message, "*");
    }, messages);
const questionOf = (page: Page, heading: string) =>
  page
    .getByRole("dialog", { name: "Toolbox asks for permission" })
    .filter({ has: page.getByRole("heading", { name: heading }) });
const answers = (page: Page) => inside(page).locator("#answers > li");

test("a question names the app, its site and all that will be done, and waits until it can have been read", async () => {
  const page = await openToolbox("Jonas Pell");
  const heed = (time: string) =>
    page.evaluate((text) => document.documentElement.style.setProperty("--heed", text), time);
  // A slow machine presses later than people read
  await heed("60s");
  await inside(page).getByRole("button", { name: "payment", exact: true }).click();
  const question = questionOf(page, "Access to account information");
  const allow = question.getByRole("button", { name: "Allow", exact: true });
  // A press that was meant for something else
  await allow.click({ force: true, noWaitAfter: true });
  await page.keyboard.press("Enter");
  expect(await question.count()).toBe(1);
  await heed("");
  const presses = await inside(page)
    .locator("body")
    .evaluateHandle(({ ownerDocument }) => {
      const got: string[] = [];
      ownerDocument.addEventListener("pointerdown", ({ type }) => got.push(type));
      return got;
    });
  await question.locator(".granted:not([aria-disabled])").dblclick();

  const bill = questionOf(page, "Make a payment");
  const nora = personCalled("Nora Vance", network);
  for (const words of ["Toolbox", network.hosts.apps.scopeOf("toolbox"), nora.address, "0.50", "For the tools"])
    await bill.getByText(words).first().waitFor();
  await bill.locator(".forbid:not([aria-disabled])").click();
  await answers(page).getByText('"forbid"').waitFor();
  expect(await presses.jsonValue()).toEqual([]);
  await expect.poll(() => page.evaluate(() => document.activeElement?.localName), { timeout: 5000 }).toBe("iframe");
});

test("a full screen neither hides a question nor covers it later", async () => {
  const page = await openToolbox("Tilda Brimm");
  const isFull = () => page.evaluate(() => document.fullscreenElement !== null);
  // As after a press on something in the app
  const cover = () =>
    inside(page)
      .locator("body")
      .evaluate((body) => void body.requestFullscreen());
  await cover();
  await expect.poll(isFull).toBe(true);
  await say(page, { action: "account" });
  const question = questionOf(page, "Access to account information");
  await question.waitFor();
  expect(await isFull()).toBe(false);
  await page.keyboard.press("Escape");

  await inside(page).getByRole("button", { name: "account", exact: true }).click();
  await question.waitFor();
  await cover();
  await question.waitFor({ state: "detached" });
  await answers(page).getByText('"cancel"').waitFor();
});

test("an app that rests below a window doesn't keep the focus, and its windows don't come for ever", async () => {
  const page = await openToolbox("Callum Firth");
  await page.evaluate(() => window.app.nav.api.load({ id: "donate", inWnd: true, essenseData: { receiver: "x" } }));
  const amount = page.getByRole("dialog").getByRole("textbox");
  await amount.fill("");
  await inside(page)
    .locator("input")
    .evaluate((field: HTMLInputElement) => field.focus());
  await expect.poll(() => amount.evaluate((field) => field === document.activeElement)).toBe(true);
  await page.keyboard.press("Escape");

  const { address } = personCalled("Nora Vance", network);
  const wish = { action: "channel", data: { address } };
  // Each is closed at once, which on a slow machine takes seconds: they pass ten times as slowly in the page
  await page.evaluate(() => {
    const begin = performance.now();
    const now = performance.now.bind(performance);
    performance.now = () => begin + (now() - begin) / 10;
  });
  let windows = 0;
  for (; windows < 10; windows += 1) {
    await say(page, wish, wish, wish);
    const shown = await page
      .getByRole("dialog")
      .elementHandle({ timeout: 3000 })
      .catch(() => undefined);
    if (!shown) break;
    await page.keyboard.press("Escape");
    // The next may stand by then
    await shown.waitForElementState("hidden");
  }
  expect(windows).toBeLessThan(5);
});
