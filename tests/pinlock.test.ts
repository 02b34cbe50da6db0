/** The PIN lock as its owner and others meet it: nothing of a locked page can be read or reached, in any window, at any moment. */
import type { Page } from "playwright-core";
import { beforeEach, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import { expectAccessible } from "./accessible";
import { openPage, stopClock, type PageOptions } from "./browser";
import { openNetwork } from "./network";

let network: Network;
let phrase: string;

beforeEach(async () => {
  network = await openNetwork("samples");
  phrase = network.world.people.find(({ name }) => name === "Nora Vance")?.phrase ?? "";
  return () => network.close();
});

const type = async (page: Page, pin: string) => {
  for (const digit of pin) await page.keyboard.press(digit);
};
const keypad = (page: Page) => page.getByRole("dialog", { name: "Welcome back" });
const feed = (page: Page) => page.locator(".feed .share_common").first();
const lock = (page: Page) => page.evaluate(async () => (await window.app.sdk.pinlock.load()).lock());

/** Signed in, with the PIN 1234. */
async function openWithPin(): Promise<Page> {
  const page = await openSignedIn();
  await page.evaluate(async () => (await window.app.sdk.pinlock.load()).set("1234"));
  return page;
}

async function openSignedIn(options: PageOptions = {}): Promise<Page> {
  const page = await openPage("about:blank", options);
  await page.context().addInitScript(() => {
    window.hasRealScreens = true;
    // Everything that could be read in any frame since the page was opened
    const read: string[] = [];
    Object.assign(window, { read });
    const look = () => {
      const words = document.body?.innerText.trim();
      // How a slow start is coming along says nothing of anybody
      if (words && read.at(-1) !== words && !/^Corvella \d/.test(words)) read.push(words);
      requestAnimationFrame(look);
    };
    look();
  });
  await page.goto(`${network.address}authorization`);
  await page.getByLabel("Your Private Login Key").fill(phrase);
  await page.getByRole("button", { name: "Sign In", exact: true }).click();
  await feed(page).waitFor();
  return page;
}

async function choosePin(page: Page): Promise<void> {
  await page.evaluate(() => {
    void window.app.nav.api.load({ id: "pinlock", inWnd: true, essenseData: { mode: "set" } });
  });
  await page.getByText("Create a PIN code").waitFor();
  await type(page, "1234");
  await page.getByText("Repeat the PIN code").waitFor();
  await type(page, "1234");
  await page.getByRole("button", { name: "Done" }).click();
  await page.getByRole("dialog", { name: "PIN lock" }).waitFor({ state: "detached" });
}

const readSince = (page: Page) => page.evaluate(() => (window as unknown as { read: string[] }).read);

test.each([false, true])("a locked page tells nothing and can't be reached; a finger: %s", async (touch) => {
  const page = await openSignedIn({ touch });
  await choosePin(page);
  await lock(page);
  await keypad(page).waitFor();
  // Whatever the page goes on to do
  await page.evaluate(() => {
    void window.app.widgets.ask("Send 5 ZELT?");
    window.app.widgets.sitemessage("News from Theo");
    window.app.platform.titleManager.page("A post");
  });
  await page.locator(".dialog", { hasText: "Send 5 ZELT?" }).waitFor({ state: "attached" });
  const words = await page.locator("html").ariaSnapshot();
  expect(words).toContain("Welcome back, Nora Vance");
  expect(words).not.toMatch(/ZELT|News|Theo|All Posts/);
  expect(await page.title()).toBe("Corvella");
  expect(await page.evaluate(() => document.body.innerText.trim())).toBe("");
  await expectAccessible(page);
  const reached = new Set<string>();
  for (let press = 0; press < 20; press++) {
    await page.keyboard.press("Tab");
    reached.add(await page.evaluate(() => document.activeElement?.closest(".pinlock-cover, body")?.className ?? ""));
  }
  await page.keyboard.press("Escape");
  expect([...reached].filter((place) => place !== "" && place !== "pinlock-cover")).toEqual([]);

  for (const digit of "1234") {
    const key = keypad(page).getByRole("button", { name: `Digit ${digit}` });
    await (touch ? key.tap() : key.click());
  }
  await keypad(page).waitFor({ state: "detached" });
  // The question is still there, and answers
  await page.getByRole("alertdialog").getByRole("button").last().click();
  await feed(page).click({ trial: true });
});

test("a locked page comes back locked, and shows nothing before its cover stands", async () => {
  const page = await openWithPin();
  await lock(page);
  await page.reload();
  await keypad(page).waitFor();
  // The page behind goes on
  await feed(page).waitFor({ state: "attached" });
  expect(await readSince(page)).toEqual([]);
  await type(page, "0000");
  await page.getByText("Wrong PIN code").waitFor();
  await type(page, "1234");
  await feed(page).waitFor();
});

test("it locks after the chosen time, and a page that is opened later is locked from the start", async () => {
  const page = await openWithPin();
  await page.evaluate(async () => (await window.app.sdk.pinlock.load()).setTimeout(5));
  const passed = (minutes: number) =>
    page.evaluate((time) => {
      const key = "pinlock_state_production";
      const state = JSON.parse(localStorage.getItem(key) ?? "{}") as { lastActivity: number };
      localStorage.setItem(key, JSON.stringify({ ...state, lastActivity: Date.now() - time * 60_000 }));
    }, minutes);
  await passed(4);
  await page.clock.install();
  await page.reload();
  await feed(page).waitFor();
  expect(await keypad(page).count()).toBe(0);
  await page.clock.fastForward("02:00");
  await keypad(page).waitFor();
  await type(page, "1234");
  await keypad(page).waitFor({ state: "detached" });
  await passed(6);
  await page.reload();
  await keypad(page).waitFor();
});

test("two windows are locked, blocked and opened together", async () => {
  const page = await openWithPin();
  const other = await page.context().newPage();
  await other.goto(network.address);
  await feed(other).waitFor();
  // Also where there was no PIN when the window was opened
  await page.evaluate(async () => (await window.app.sdk.pinlock.load()).clear());
  await other.reload();
  await feed(other).waitFor();
  await page.evaluate(async () => (await window.app.sdk.pinlock.load()).set("1234"));
  await lock(page);
  await Promise.all([keypad(page).waitFor(), keypad(other).waitFor()]);
  for (const [index, tab] of [page, other, page, other].entries()) {
    await type(tab, "0000");
    await expect
      .poll(() => other.evaluate(async () => (await window.app.sdk.pinlock.load()).info().fails))
      .toBe(index + 1);
    await tab.getByRole("textbox", { name: "Entered 0 of 4" }).waitFor();
  }
  await other.getByText("attempts left: 1").waitFor();
  await type(page, "0000");
  for (const tab of [page, other]) await tab.getByRole("timer").waitFor();
  await type(other, "1234");
  await other.evaluate(() => {
    const key = "pinlock_state_production";
    const state = JSON.parse(localStorage.getItem(key) ?? "{}") as object;
    localStorage.setItem(key, JSON.stringify({ ...state, blockedUntil: Date.now() }));
  });
  await page.getByRole("timer").waitFor({ state: "detached" });
  await type(page, "1234");
  await Promise.all([feed(page).waitFor(), feed(other).waitFor()]);
});

test("who has forgotten the PIN signs out in all windows, and none shows what it had", async () => {
  const page = await openWithPin();
  const other = await page.context().newPage();
  await other.goto(network.address);
  await feed(other).waitFor();
  await lock(other);
  await keypad(page).waitFor();
  await keypad(other).waitFor();
  for (const tab of [page, other])
    await tab.evaluate(() => void (window as unknown as { read: string[] }).read.splice(0));
  const signOut = page.getByRole("alertdialog").getByRole("button", { name: "Sign out" });
  await stopClock(page);
  await page.getByRole("button", { name: "Forgot PIN code?" }).click();
  await page.clock.runFor(1000);
  expect(await signOut.isDisabled()).toBe(true);
  await page.clock.resume();
  await signOut.click();
  await page.getByLabel("Your Private Login Key").waitFor();
  await other.getByRole("button", { name: "Sign In" }).first().waitFor();
  for (const tab of [page, other]) {
    expect(await tab.evaluate(() => window.app.user.getstate())).toBe(0);
    expect((await readSince(tab)).join("\n")).not.toContain("My Subscriptions");
  }
});

test("a change to another account takes the PIN along, and opens no lock", async () => {
  const page = await openWithPin();
  const other = await page.context().newPage();
  await other.goto(network.address);
  await feed(other).waitFor();
  const wren = network.world.people.find(({ name }) => name === "Wren Okafor");
  await other.evaluate(
    (secret) => window.app.sdk.pool.add(secret),
    wren?.phrase ?? Buffer.from(wren?.privateKey ?? []).toString("hex"),
  );
  const change = async (name: string) => {
    await other.getByRole("button", { name: /^Profile: / }).click();
    await other.getByRole("menuitem", { name: "Accounts" }).click();
    await other.getByRole("button", { name, exact: true }).click();
  };
  // The note comes before the page is drawn for the other account, and may have gone by then
  await Promise.all([other.getByText("PIN code disabled").waitFor(), change("Wren Okafor")]);
  await other.getByRole("button", { name: "Profile: Wren Okafor" }).waitFor();
  const hasPin = () => page.evaluate(async () => (await window.app.sdk.pinlock.load()).enabled());
  expect(await hasPin()).toBe(false);
  // Who stays with the account in another window sets a new one
  await page.evaluate(async () => (await window.app.sdk.pinlock.load()).set("1234"));
  await lock(page);
  await keypad(page).waitFor();
  expect(await keypad(other).count()).toBe(0);
  await change("Nora Vance");
  await keypad(other).waitFor();
  expect(await keypad(page).count()).toBe(1);
  await type(other, "1234");
  await Promise.all([feed(page).waitFor(), feed(other).waitFor()]);
});
