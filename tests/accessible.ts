/** Checks that a page can be used by everybody, and that it does not scroll sideways. */
import { readFileSync } from "node:fs";
import { createRequire } from "node:module";
import type axe from "axe-core";
import type { Page } from "playwright-core";
import { expect } from "vitest";

const checker = readFileSync(createRequire(import.meta.url).resolve("axe-core/axe.min.js"), "utf8");

export async function expectAccessible(page: Page, within?: string): Promise<void> {
  await expectNoViolations(page, within);
  await expectNoSidewaysScrolling(page);
}

/** For a page that has been found accessible before, in other colours or another width. */
export async function expectStillAccessible(page: Page): Promise<void> {
  await expectNoViolations(page, undefined, ["color-contrast"]);
  await expectNoSidewaysScrolling(page);
}

async function expectNoViolations(page: Page, within?: string, runOnly?: string[]): Promise<void> {
  if (!(await page.evaluate(() => "axe" in window))) await page.evaluate(checker);
  const found = await page.evaluate(
    async ([selector, only]) => {
      // A menu over the page is no part of its regions
      const rules = { region: { enabled: !document.querySelector(".menu-ground") } };
      const options: axe.RunOptions = { resultTypes: ["violations"], rules, ...(only && { runOnly: only }) };
      return (await window.axe.run(selector ?? document, options)).violations;
    },
    [within, runOnly] as const,
  );
  const violations = found.map(({ id, nodes }) => `${id}: ${nodes.map((node) => node.html).join(" | ")}`);
  expect(violations).toEqual([]);
}

async function expectNoSidewaysScrolling(page: Page): Promise<void> {
  const sideways = await page.evaluate(
    () => document.documentElement.scrollWidth - document.documentElement.clientWidth,
  );
  expect(sideways, "pixels that the page scrolls sideways").toBeLessThanOrEqual(0);
}

declare global {
  interface Window {
    axe: typeof axe;
  }
}
