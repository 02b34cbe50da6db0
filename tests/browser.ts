/** Chromium for tests: pages in both layouts and all themes, with their script errors collected. */
import {
  chromium,
  type Browser,
  type BrowserContextOptions,
  type Locator,
  type Page,
  type Route,
} from "playwright-core";
import { expect, inject } from "vitest";
import { findTestBrowser } from "../scripts/setup.mjs";

export interface PageOptions extends BrowserContextOptions {
  /** A phone with a finger instead of a wide page with a mouse. */
  touch?: boolean;
  theme?: "" | "black" | "gray";
  /**
   * Whatever spends, publishes or deletes waits until people have had time to see it. In tests without this it can be
   * pressed at once.
   */
  heeds?: boolean;
  /** A browser with a camera, which asks nobody before it films. */
  films?: boolean;
  /**
   * Keeps the place for top videos that a first visit has. Without it tests are steadier: that place may be filled, or
   * taken away again, before the first posts come or after them.
   */
  wantsVideos?: boolean;
}

/** The worker's browser, and a second one with a camera for tests that film. They end with the worker. */
const browsers = new Map<boolean, Promise<Browser>>();
const open: { page: Page; problems: string[] }[] = [];

/** `close-pages.ts` calls it after each test. */
export async function closePages(): Promise<void> {
  const pages = open.splice(0);
  for (const { page } of pages) await page.context().close();
  for (const { problems } of pages) expect(problems, "script errors on the page").toEqual([]);
}

/** What people would have seen when a test failed: the topmost window, or else the page. */
export async function whatStands(): Promise<string> {
  return (await Promise.all(open.map(({ page }) => wordsOn(page)))).join("\n");
}

/** The same of one page. */
export async function wordsOn(page: Page): Promise<string> {
  const words = page.evaluate(() => {
    const windows = [...document.querySelectorAll<HTMLElement>("dialog, [role=dialog]")];
    return (windows.findLast((one) => one.checkVisibility()) ?? document.body).innerText.replace(/\s+/g, " ");
  });
  const late = new Promise<string>((resolve) => setTimeout(resolve, 5000, "(no answer)"));
  return `${page.url()}: ${(await Promise.race([words.catch(String), late])).slice(0, 600)}`;
}

/** Opens a page of `tests/pages/` by name, or any address. It closes after the test, which fails if a script failed. */
export async function openPage(nameOrAddress: string, options: PageOptions = {}): Promise<Page> {
  const entry = await newPage(options);
  open.push(entry);
  await entry.page.goto(
    /^(https?|about):/.test(nameOrAddress) ? nameOrAddress : `${inject("pages")}${nameOrAddress}.html`,
  );
  return entry.page;
}

/**
 * Opens a page for tests that run side by side: they close it themselves, and look at its script errors. Unless a test
 * wants it (`serviceWorkers: "allow"`), there is no worker: requests that it makes can't be held up or counted here.
 */
export async function newPage(options: PageOptions = {}): Promise<{ page: Page; problems: string[] }> {
  const { touch = false, theme = "", heeds = false, films = false, wantsVideos = false, ...context } = options;
  const camera = films ? ["--use-fake-device-for-media-stream", "--use-fake-ui-for-media-stream"] : [];
  const browser =
    browsers.get(films) ??
    chromium.launch({ executablePath: findTestBrowser(), args: ["--disable-background-networking", ...camera] });
  browsers.set(films, browser);
  const page = await (
    await (
      await browser
    ).newContext({
      viewport: touch ? { width: 390, height: 844 } : { width: 1280, height: 900 },
      hasTouch: touch,
      isMobile: touch,
      serviceWorkers: "block",
      ...context,
    })
  ).newPage();
  // Also for other tabs that a test opens
  page.context().setDefaultTimeout(60_000);
  const problems: string[] = [];
  page.on("pageerror", (error) => problems.push(String(error)));
  page.on("console", (message) => {
    if (message.type() === "error" && !/Failed to load resource|^WebSocket .* net::ERR_/.test(message.text()))
      problems.push(message.text());
  });
  // Tests ask for the files that a page has loaded, and browsers remember only the first 250
  await page.context().addInitScript(() => performance.setResourceTimingBufferSize(10_000));
  if (!heeds) {
    await page.context().addInitScript(() => {
      const sheet = new CSSStyleSheet();
      sheet.replaceSync(":root { --heed: 0ms }");
      document.adoptedStyleSheets.push(sheet);
    });
  }
  if (!wantsVideos) {
    await page.context().addInitScript(() => {
      try {
        if (window.parent === window && !localStorage.getItem("topvideos")) localStorage.setItem("topvideos", "0");
      } catch {
        // Pages such as about:blank have no storage
      }
    });
  }
  if (theme) {
    await page.addInitScript((name) => {
      const set = () => document.documentElement.setAttribute("theme", name);
      document.addEventListener("readystatechange", set, { once: true });
    }, theme);
  }
  return { page, problems };
}

/** Waits until the first screen stands. The splash shows only where that takes long, so its absence says nothing. */
export async function started(page: Page): Promise<void> {
  await page.waitForFunction(() => "app" in window);
  await page.evaluate(async () => window.app.appready);
  await page.locator("#splashScreen").waitFor({ state: "detached" });
}

/** Keeps requests of a page waiting until the function that it answers is called, however long that takes. */
export async function holdRequests(page: Page, address: Parameters<Page["route"]>[0]): Promise<() => void> {
  let release = () => {};
  const released = new Promise<void>((resolve) => (release = resolve));
  await page.route(address, async (route) => {
    await released;
    await route.continue();
  });
  return release;
}

/**
 * Changes the words that servers answer. The page may close at any point, and takes the answer along; one that is still
 * there sees a broken line.
 */
export async function changeAnswers(
  page: Page,
  address: Parameters<Page["route"]>[0],
  change: (answer: string) => string,
  options?: Parameters<Page["route"]>[2],
): Promise<void> {
  const answer = async (route: Route) => {
    const read = async () => {
      const response = await route.fetch();
      return { response, text: await response.text() };
    };
    const known = await read().catch(() => undefined);
    await (known ? route.fulfill({ response: known.response, body: change(known.text) }) : route.abort());
  };
  await page.route(address, answer, options);
}

/** Settles once code has come and run that the page asks for by itself. `name` is its file's. */
export async function lateCode(page: Page, name: string): Promise<void> {
  const code = await page.waitForFunction((start) => {
    const files = performance.getEntriesByType("resource").map((file) => file.name);
    return files.find((file) => file.includes(`/${start}-`) && file.endsWith(".js"));
  }, name);
  await page.evaluate(`import(${JSON.stringify(await code.jsonValue())})`);
}

/** A page that has just come jumps to its top with its first frame. People see that before they scroll or write. */
export async function firstFrame(page: Page): Promise<void> {
  await page.evaluate(() => new Promise(requestAnimationFrame));
}

/** Scrolls a page that has just come. */
export async function scrollPage(page: Page, top: number): Promise<void> {
  await firstFrame(page);
  await page.evaluate((place) => scrollTo(0, place), top);
}

/** Scrolls on until the wanted element is there. */
export async function wheelTo(page: Page, wanted: Locator): Promise<void> {
  const look = async () => {
    await page.mouse.wheel(0, 1000);
    return wanted.count();
  };
  await expect.poll(look).toBe(1);
}

/** A file of one point, for people to choose. */
export function smallPicture(name = "a.png") {
  const bytes = "iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNkYPhfDwAChwGA60e6kgAAAABJRU5ErkJggg==";
  return { name, mimeType: "image/png", buffer: Buffer.from(bytes, "base64") };
}

/** From now on time passes in the page only with `page.clock.runFor`. */
export async function stopClock(page: Page): Promise<void> {
  await page.clock.install();
  await page.clock.pauseAt(Date.now() + 60_000);
}

/** Errors that a test causes on purpose; answers and forgets those collected so far. */
export function takeProblems(page: Page): string[] {
  return open.find((entry) => entry.page === page)?.problems.splice(0) ?? [];
}

/** What a look shows once two in a row agree: on a busy machine the page may still be moving. */
export async function atRest<Value>(look: () => Promise<Value>, pause = 400): Promise<Value> {
  let before = await look();
  for (;;) {
    await new Promise((resolve) => setTimeout(resolve, pause));
    const now = await look();
    if (JSON.stringify(now) === JSON.stringify(before)) return now;
    before = now;
  }
}
