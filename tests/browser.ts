/** Chromium for tests: pages in both layouts and all themes, with their script errors collected. */
import { chromium, type Browser, type BrowserContextOptions, type Page } from "playwright-core";
import { afterAll, afterEach, expect, inject } from "vitest";
import { findChromium } from "../scripts/setup.mjs";

export interface PageOptions extends BrowserContextOptions {
  /** A phone with a finger instead of a wide page with a mouse. */
  touch?: boolean;
  theme?: "" | "black" | "gray";
}

let browser: Promise<Browser> | undefined;
const open: { page: Page; problems: string[] }[] = [];

afterEach(async () => {
  for (const { page, problems } of open.splice(0)) {
    await page.context().close();
    expect(problems, "script errors on the page").toEqual([]);
  }
});

afterAll(async () => {
  await (await browser)?.close();
  browser = undefined;
});

/** Opens a page of `tests/pages/` by name, or any address. It closes after the test, which fails if a script failed. */
export async function openPage(nameOrAddress: string, options: PageOptions = {}): Promise<Page> {
  const { touch = false, theme = "", ...context } = options;
  browser ??= chromium.launch({ executablePath: findChromium(), args: ["--disable-background-networking"] });
  const page = await (
    await (
      await browser
    ).newContext({
      viewport: touch ? { width: 390, height: 844 } : { width: 1280, height: 900 },
      hasTouch: touch,
      isMobile: touch,
      ...context,
    })
  ).newPage();
  page.setDefaultTimeout(20_000);
  const problems: string[] = [];
  open.push({ page, problems });
  page.on("pageerror", (error) => problems.push(String(error)));
  page.on("console", (message) => {
    if (message.type() === "error" && !/Failed to load resource/.test(message.text())) problems.push(message.text());
  });
  if (theme) {
    await page.addInitScript((name) => {
      const set = () => document.documentElement.setAttribute("theme", name);
      document.addEventListener("readystatechange", set, { once: true });
    }, theme);
  }
  await page.goto(/^(https?|about):/.test(nameOrAddress) ? nameOrAddress : `${inject("pages")}${nameOrAddress}.html`);
  return page;
}

/** Errors that a test causes on purpose; answers and forgets those collected so far. */
export function takeProblems(page: Page): string[] {
  return open.find((entry) => entry.page === page)?.problems.splice(0) ?? [];
}
