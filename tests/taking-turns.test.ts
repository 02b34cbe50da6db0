import { setTimeout as wait } from "node:timers/promises";
import { chromium, type Browser, type Page } from "playwright-core";
import { expect, inject, onTestFinished, test } from "vitest";
import { findChromium } from "../scripts/setup.mjs";
import { openPage } from "./browser";
import type { TakingTurnsPage } from "./pages/taking-turns";

/** Takes turns with others for some seconds; answers how many. */
const count = (page: Page) =>
  page.evaluate(async () => {
    const { exclusively } = window as unknown as TakingTurnsPage;
    const next = () => localStorage.setItem("count", String(Number(localStorage.getItem("count")) + 1));
    let turns = 0;
    for (const end = Date.now() + 3000; Date.now() < end; turns++) await exclusively("count", next);
    return turns;
  });

/** The process through which windows hear of what others have stored. */
async function findStorage(browser: Browser): Promise<number> {
  const session = await browser.newBrowserCDPSession();
  const { processInfo } = await session.send("SystemInfo.getProcessInfo");
  const service = processInfo.find(({ type }) => type.startsWith("storage."));
  if (!service) throw new Error("The browser stores things in another way now");
  return service.id;
}

/** As on a busy computer, windows hear late of what others have stored. Answers how to end that. */
function holdUp(storage: number): () => Promise<void> {
  const end = new AbortController();
  const holding = (async () => {
    while (!end.signal.aborted) {
      process.kill(storage, "SIGSTOP");
      await wait(250);
      process.kill(storage, "SIGCONT");
      await wait(150);
    }
  })();
  return () => {
    end.abort();
    return holding;
  };
}

test("two windows that take turns find what the other one has stored, however late that comes", async (context) => {
  context.skip(process.platform === "win32", "Windows can't hold a process up");
  // The small browser of other tests has one process for both windows, which hides the fault
  const browser = await chromium.launch({ executablePath: findChromium() });
  onTestFinished(() => browser.close());
  const profile = await browser.newContext();
  const open = async () => {
    const page = await profile.newPage();
    await page.goto(`${inject("pages")}taking-turns.html`);
    await page.waitForFunction(() => "exclusively" in window);
    return page;
  };
  const pages = [await open(), await open()] as const;
  const storage = await findStorage(browser);
  const release = holdUp(storage);
  const turns = await Promise.all(pages.map(count)).finally(release);
  expect(Math.min(...turns)).toBeGreaterThan(1);
  const counted = () => pages[0].evaluate(() => Number(localStorage.getItem("count")));
  await expect.poll(counted).toBe(turns.reduce((sum, one) => sum + one, 0));

  // Nobody waits for what somebody has cleared away
  await (await open()).evaluate(() => localStorage.clear());
  expect(Math.min(...(await Promise.all(pages.map(count))))).toBeGreaterThan(1);

  // Nor does anybody begin too soon because the window before them has gone
  process.kill(storage, "SIGSTOP");
  onTestFinished(() => void process.kill(storage, "SIGCONT"));
  await pages[0].evaluate(() =>
    (window as unknown as TakingTurnsPage).exclusively("last", () => localStorage.setItem("last", "stored")),
  );
  const found = pages[1].evaluate(() =>
    (window as unknown as TakingTurnsPage).exclusively("last", () => localStorage.getItem("last")),
  );
  const locks = () => pages[1].evaluate(async () => (await navigator.locks.query()).held?.map(({ name }) => name));
  await expect.poll(locks).toContain("last");
  await locks();
  await pages[0].goto("about:blank");
  await wait(200);
  process.kill(storage, "SIGCONT");
  expect(await found).toBe("stored");
});

test("who forbids the page to store anything has its turns all the same", async () => {
  const page = await openPage("about:blank");
  // Browsers deny a sandbox the same
  await page.route("**/*", async (route) => {
    const response = await route.fetch();
    const denied = { "content-security-policy": "sandbox allow-scripts", "access-control-allow-origin": "*" };
    await route.fulfill({ response, headers: { ...response.headers(), ...denied } });
  });
  await page.goto(`${inject("pages")}taking-turns.html`);
  await page.waitForFunction(() => "exclusively" in window);
  const work = () => (window as unknown as TakingTurnsPage).exclusively("work", () => "done");
  expect(await page.evaluate(() => navigator.locks.query().catch(({ name }: Error) => name))).toBe("SecurityError");
  expect(await page.evaluate(work)).toBe("done");
});
