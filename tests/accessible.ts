/** Checks that a page can be used by everybody, and that it does not scroll sideways. */
import axe from "axe-core";
import type { Page } from "playwright-core";
import { expect } from "vitest";

export async function expectAccessible(page: Page, within?: string): Promise<void> {
  await page.evaluate(axe.source);
  const found = await page.evaluate(async (selector) => {
    // A menu over the page is no part of its regions
    const rules = { region: { enabled: !document.querySelector(".menu-ground") } };
    return (await window.axe.run(selector ?? document, { resultTypes: ["violations"], rules })).violations;
  }, within);
  const violations = found.map(({ id, nodes }) => `${id}: ${nodes.map((node) => node.html).join(" | ")}`);
  expect(violations).toEqual([]);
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
