/** The road from screen to screen, as a person takes it, on the built application with sample screens. */
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import { atRest, lateCode, openPage, scrollPage, started } from "./browser";
import { Finger } from "./finger";
import { openNetwork } from "./network";

let network: Network;

beforeAll(async () => {
  network = await openNetwork("samples");
});
afterAll(() => network.close());

const open = async (href = "", options = {}) => {
  const page = await openPage("about:blank", options);
  await page.addInitScript(() => {
    const note = ({ timeStamp }: Event) => Object.assign(window, { clicked: timeStamp });
    window.addEventListener("click", note, { capture: true });
  });
  await page.goto(network.address + href);
  return page;
};
const heading = (page: Page, name: string) => page.getByRole("heading", { name }).waitFor();
/** One click opens one page: the next link answers a moment later. */
const follow = async (page: Page, link: string) => {
  await page.waitForFunction(() => {
    const { clicked = -Infinity } = window as { readonly clicked?: number };
    return performance.now() > clicked + 800;
  });
  await page.getByRole("link", { name: link }).click();
};
const path = (page: Page) => new URL(page.url()).pathname.split("/").at(-1) + new URL(page.url()).search;

test("pages open by link and by name; back and forward keep their place", async () => {
  const page = await open();
  await heading(page, "Feed");
  await page.locator("#below").scrollIntoViewIfNeeded();
  const place = await page.evaluate(() => scrollY);
  expect(place).toBeGreaterThan(1000);
  await page.locator("#below").click();
  await heading(page, "Post two");
  expect(path(page)).toBe("post?s=two");
  expect(await page.evaluate(() => scrollY)).toBe(0);

  await follow(page, "Next post");
  await heading(page, "Post three");
  await page.goBack();
  await heading(page, "Post two");
  await page.goBack();
  await heading(page, "Feed");
  await expect.poll(() => page.evaluate(() => scrollY)).toBe(place);
  await page.reload();
  await heading(page, "Feed");
  await expect.poll(() => page.evaluate(() => scrollY)).toBe(place);
  await page.goForward();
  await heading(page, "Post two");

  await follow(page, "Home");
  await page.locator("#by-name").click();
  await heading(page, "Help");
  await expect.poll(() => page.getByRole("listitem").allTextContents()).toEqual(["Nora", "Theo"]);
  expect(path(page)).toBe("help");
});

test("while a page is on its way the old one's links work; one that failed can be tried again", async () => {
  const page = await open();
  await heading(page, "Feed");
  await page.evaluate(() => Object.assign(window, { sameDocument: true }));
  const openFar = () => page.evaluate(() => void window.app.nav.api.load({ href: "post?s=far", history: true }));
  await page.route("**/config.js?far", () => {});
  await openFar();
  await expect.poll(() => path(page)).toBe("post?s=far");
  await follow(page, "First post");
  await heading(page, "Post one");
  expect(await page.evaluate(() => "sameDocument" in window)).toBe(true);

  await page.unroute("**/config.js?far");
  await page.route("**/config.js?far", (route) => route.abort(), { times: 1 });
  await openFar();
  await page.getByRole("button", { name: "Try again" }).click();
  await heading(page, "Post far");
  await page.getByRole("button", { name: "Try again" }).waitFor({ state: "detached" });
});

test("a window lives in the address: reload, back and forward bring it and take it", async () => {
  const page = await open();
  await page.locator("#window").click();
  const wnd = page.getByRole("dialog", { name: "A post" });
  await wnd.getByRole("heading", { name: "Post seven" }).waitFor();
  expect(path(page)).toBe("index?s=seven&mpost=true");
  await page.reload();
  await wnd.getByRole("heading", { name: "Post seven" }).waitFor();
  await page.goBack();
  await wnd.waitFor({ state: "detached" });
  expect(path(page)).toBe("index");
  await page.goForward();
  await wnd.getByRole("heading", { name: "Post seven" }).waitFor();

  await wnd.getByRole("button", { name: "Close" }).click();
  await wnd.waitFor({ state: "detached" });
  expect(path(page)).toBe("index");
  await follow(page, "First post");
  await heading(page, "Post one");
  await page.goBack();
  await heading(page, "Feed");
});

test("only parameters change where the page follows them", async () => {
  const page = await open();
  await page.locator("h1").evaluate((title) => title.setAttribute("data-same", ""));
  await follow(page, "Best");
  await expect.poll(() => page.locator("#tab").textContent()).toBe("best");
  expect(path(page)).toBe("index?r=best");
  await page.goBack();
  await expect.poll(() => page.locator("#tab").textContent()).toBe("all");
  expect(await page.locator("h1[data-same]").count()).toBe(1);
});

test("what is not there, not allowed or not ours", async () => {
  const page = await open();
  await follow(page, "Nobody");
  await heading(page, "This page isn't here");
  expect(path(page)).toBe("nobody");
  await follow(page, "Go to the home page");
  await heading(page, "Feed");

  // Signing in is asked for where the table says so; elsewhere a visitor stays where he is
  await follow(page, "Accounts");
  await heading(page, "Screen authorization");
  expect(path(page)).toBe("authorization");
  await page.goBack();
  await heading(page, "Feed");
  await follow(page, "Wallet");
  expect(await page.getByRole("heading", { name: "Screen wallet" }).count()).toBe(0);

  await page.locator("#script").click({ force: true });
  expect(await page.title()).toBe("Feed · Corvella");
  await page.locator("#foreign").click();
  const notice = page.getByRole("dialog", { name: "Another site" });
  const leave = notice.getByRole("link", { name: "https://elsewhere.example/page" });
  await leave.waitFor();
  const [tab] = await Promise.all([page.context().waitForEvent("page"), leave.click()]);
  await tab.close();
  await page.keyboard.press("Escape");
  await notice.waitFor({ state: "detached" });
});

test("pulled down at its top, a phone's page comes anew; scrolled, it only scrolls", async () => {
  const page = await open("", { touch: true });
  await heading(page, "Feed");
  await started(page);
  // The page can be pulled once the code for it has come and run
  await lateCode(page, "pull");
  const times = () => page.locator("#times").textContent();
  const finger = new Finger(page);
  await finger.press("h1");
  await finger.move(0, 180, 12);
  await finger.lift();
  await expect.poll(times).toBe("2");
  await scrollPage(page, 500);
  await page.waitForTimeout(500);
  await finger.press("#application", { y: -1200 });
  await finger.move(0, 180, 12);
  await finger.lift();
  await page.waitForTimeout(500);
  expect(await times()).toBe("2");
});

test("a visitor who opens a page for members lands where he can sign in", async () => {
  const page = await open("wallet");
  await heading(page, "Screen authorization");
  expect(path(page)).toBe("authorization");
});

test("popovers and menus open at their buttons and give the focus back", async () => {
  const page = await open();
  const button = page.getByRole("button", { name: "People" });
  await button.click();
  await page.getByRole("dialog", { name: "People" }).getByText("Marta").waitFor();
  await page.keyboard.press("Escape");
  await page.getByRole("dialog").waitFor({ state: "detached" });
  expect(await button.evaluate((element) => element === document.activeElement)).toBe(true);
  await page.getByRole("button", { name: "Menu" }).press("Enter");
  await page.keyboard.press("ArrowDown");
  await page.keyboard.press("Enter");
  await page.getByRole("menu").waitFor({ state: "detached" });
});

test("a screen closed a thousand times leaves nothing behind", async () => {
  const page = await open("", { reducedMotion: "reduce" });
  await heading(page, "Feed");
  await started(page);
  // What comes by itself after the first screen has elements, listeners and a timer of its own
  await page.getByRole("searchbox", { name: "Search on Corvella" }).waitFor();
  await lateCode(page, "logger");
  const left = await page.evaluate(async () => {
    const { app } = window;
    let timers = 0;
    let listeners = 0;
    const { setInterval: set, clearInterval: clear } = window;
    Object.assign(window, {
      setInterval: (...args: Parameters<typeof setInterval>) => (timers++, set(...args)),
      clearInterval: (id: number) => (timers--, clear(id)),
    });
    const { addEventListener: add, removeEventListener: remove } = EventTarget.prototype;
    const lasting = (target: EventTarget | null) =>
      [null, undefined, window, document, document.body].includes(target as null);
    EventTarget.prototype.addEventListener = function (...args) {
      if (lasting(this)) listeners++;
      return add.apply(this, args);
    };
    EventTarget.prototype.removeEventListener = function (...args) {
      if (lasting(this)) listeners--;
      return remove.apply(this, args);
    };
    const count = () => ({
      timers,
      listeners,
      // In the head stand files that code of services has asked for meanwhile
      elements: document.body.getElementsByTagName("*").length,
      heard: app.events.scroll.size + (app.module("help")?.iclbks.size ?? 0),
      inert: document.querySelectorAll("[inert]").length,
      overflow: document.documentElement.style.overflow,
    });
    const load = app.nav.api.load;
    const once = async (eid: string) => {
      const el = document.body.appendChild(document.createElement("div"));
      const help = await load({ id: "help", el, eid });
      const post = await load({ id: "post", essenseData: { share: eid }, inWnd: true });
      help.close();
      post.close();
      el.remove();
    };
    const many = (times: number) => Promise.all(Array.from({ length: times }, (_, index) => once(`sample ${index}`)));
    /** What closes goes a moment later: counts until that is `wanted`, or else until nothing changes any more. */
    const counted = async (wanted?: string) => {
      let last = "";
      for (let time = 0; time < 100; time++) {
        const now = JSON.stringify(count());
        if (now === (wanted ?? last)) break;
        last = now;
        await new Promise((resolve) => setTimeout(resolve, 200));
      }
      return count();
    };
    // The code of saved posts comes when the page has nothing else to do, and listens from then on
    await Promise.all([app.sdk.localshares.canPause(), app.sdk.node.shares.getsavedbyids({})]);
    await many(1);
    const before = await counted();
    for (let time = 0; time < 20; time++) await many(50);
    return { before, after: await counted(JSON.stringify(before)) };
  });
  expect(left.after).toEqual(left.before);
});

/** Data of a screen that doesn't come until the function that this answers is called. */
async function holdFar(page: Page): Promise<() => void> {
  let release = () => {};
  const released = new Promise<void>((resolve) => (release = resolve));
  await page.route("**/config.js?far", async (route) => {
    await released;
    await route.continue();
  });
  return release;
}

test.each([
  { leave: "a step back", left: "index" },
  { leave: "another page", left: "help" },
  { leave: "a new start", left: "help" },
])("a window still on its way never comes after $leave", async ({ leave, left }) => {
  const page = await open();
  await heading(page, "Feed");
  const release = await holdFar(page);
  const asked = page.waitForRequest("**/config.js?far");
  await page.evaluate(() => {
    const { load } = window.app.nav.api;
    const opening = load({ id: "post", href: "post?s=far", inWnd: true, history: true });
    const end = opening.then(
      () => "stands",
      (error: { code: string }) => error.code,
    );
    Object.assign(window, { end });
  });
  await asked;
  if (leave === "a step back") await page.goBack();
  else if (leave === "a new start") await page.evaluate(() => window.app.reload({ href: "help" }));
  else await page.evaluate(() => void window.app.nav.api.load({ href: "help", history: true }));
  await heading(page, left === "index" ? "Feed" : "Help");
  release();
  expect(await page.evaluate(() => (window as unknown as { end: Promise<string> }).end)).toBe("closed");
  expect(await page.getByRole("dialog").count()).toBe(0);
  expect(path(page)).toBe(left);
});

test("whoever waits for a new start opens menus above the windows that come back, not below", async () => {
  const page = await open();
  await heading(page, "Feed");
  await page.evaluate(() => window.app.nav.api.load({ id: "post", href: "post?s=far", inWnd: true, history: true }));
  const release = await holdFar(page);
  const asked = page.waitForRequest("**/config.js?far");
  const isBack = page.evaluate(async () => {
    const before = document.querySelector("[role=dialog]");
    await window.app.reload({ current: true });
    return [...document.querySelectorAll("[role=dialog]")].some((one) => one !== before);
  });
  await asked;
  release();
  expect(await isBack).toBe(true);
});

test("a press that is repeated before its window can be seen opens no second one", async () => {
  const page = await open();
  await heading(page, "Feed");
  const release = await holdFar(page);
  const asked = page.waitForRequest("**/config.js?far");
  await page.evaluate(() => {
    // What callers hand in they make anew with each press
    const press = (share: string) =>
      window.app.nav.api.load({ id: "post", inWnd: true, essenseData: { share, by: { name: "Marta" } } as never });
    Object.assign(window, { press, opening: Promise.all([press("far"), press("far"), press("near")]) });
  });
  await asked;
  release();
  const closeAgain = () =>
    page.evaluate(async () => {
      const { press, opening } = window as unknown as {
        readonly press: (share: string) => Promise<{ close(): void }>;
        readonly opening: Promise<readonly { close(): void }[]>;
      };
      const count = () => document.querySelectorAll("[role=dialog]").length;
      const [one, repeated, other] = await opening;
      // The second half of a double press may come just after the window
      await press("far");
      const together = count();
      for (const opened of [one, other]) opened?.close();
      return { together, isSame: one === repeated, afterwards: (await press("far")) !== one };
    });
  expect(await closeAgain()).toEqual({ together: 2, isSame: true, afterwards: true });
});

test("what is embedded ends with its host, also while its data is on the way", async () => {
  const page = await open();
  await heading(page, "Feed");
  const release = await holdFar(page);
  const asked = page.waitForRequest("**/config.js?far");
  await page.evaluate(() => {
    const el = document.createElement("div");
    document.querySelector("#content h1")?.after(el);
    const opening = window.app.nav.api.load({ id: "post", el, eid: "far", essenseData: { share: "far" } });
    const end = opening.then(
      () => "stands",
      (error: { code: string }) => error.code,
    );
    Object.assign(window, { el, end });
  });
  await asked;
  await follow(page, "First post");
  await heading(page, "Post one");
  release();
  const left = await page.evaluate(async () => {
    const { el, end } = window as unknown as { el: HTMLElement; end: Promise<string> };
    return [await end, el.textContent];
  });
  expect(left).toEqual(["closed", ""]);
});

test("after a reload near its end a page stands where it stood, however late the footer comes", async () => {
  const page = await open("", { viewport: { width: 1280, height: 400 } });
  await heading(page, "Feed");
  await page.locator("footer button").waitFor();
  // To its end, however long it is
  await scrollPage(page, 100_000);
  const place = await page.evaluate(() => scrollY);
  await page.route(/footer-.*\.js/, async (route) => {
    await page.locator("#below").waitFor();
    await page.waitForTimeout(500);
    await route.continue();
  });
  await page.reload();
  await page.locator("footer button").waitFor();
  await expect.poll(() => page.evaluate(() => scrollY)).toBe(place);
});

test("a start at the home path forgets the way that led to an earlier page", async () => {
  const page = await open("post?s=old");
  await heading(page, "Post old");
  await page.goto(`${network.address}index?video=1`);
  await heading(page, "Feed");
  expect(await page.evaluate(() => window.app.nav.api.backChainGet()?.full)).toBe("index");
  await page.goto(`${network.address}i?stx=abc`);
  await page
    .getByText(/transaction/i)
    .filter({ visible: true })
    .first()
    .waitFor();
});

test("a page that is refreshed follows its present address, and not the place of an earlier return", async () => {
  const page = await open();
  await heading(page, "Feed");
  await scrollPage(page, 500);
  await page.waitForTimeout(300);
  await page.reload();
  await expect.poll(() => page.evaluate(() => scrollY)).toBe(500);
  await page.evaluate(() => window.app.nav.api.load({ href: "index?r=best", history: true, handler: true }));
  await page.evaluate(() => window.app.nav.restartCurrent());
  expect(await page.locator("#tab").textContent()).toBe("best");
  expect(await atRest(() => page.evaluate(() => scrollY))).toBe(0);
});
