/** Checks that a page can be used by everybody, that it does not scroll sideways, and that its styles have come with it. */
import { readdirSync, readFileSync } from "node:fs";
import type axe from "axe-core";
import type { Page } from "playwright-core";
import { expect } from "vitest";

const kit = new URL("../src/ui/kit/", import.meta.url);
/** Class names for which the kit has styles. */
const pieces = readdirSync(kit).flatMap((name) =>
  [...readFileSync(new URL(name, kit), "utf8").matchAll(/^ {2}\.([\w-]+)/gm)].map(([, piece = ""]) => piece),
);

export async function expectAccessible(page: Page, within?: string): Promise<void> {
  await expectStyles(page);
  await expectNoViolations(page, within);
  await expectNoSidewaysScrolling(page);
}

/** For a page that has been found accessible before, in other colours or another width. */
export async function expectStillAccessible(page: Page): Promise<void> {
  await expectNoViolations(page, undefined, ["color-contrast"]);
  await expectNoSidewaysScrolling(page);
}

async function expectNoViolations(page: Page, within?: string, runOnly?: string[]): Promise<void> {
  await rest(page);
  // Posts are dimmed while others are on their way
  await page.waitForFunction(() => !document.querySelector(".feed.fading, .fading .feed"));
  // Loaded from an address, the checker is compiled once by the browser, and not anew in each page
  if (!(await page.evaluate(() => "axe" in window)))
    await page.addScriptTag({ url: new URL("assets/axe.js", page.url()).href });
  const found = await page.evaluate(
    async ([selector, only]) => {
      // An open menu lies over the page, outside of its regions, and this rule would complain
      const rules = { region: { enabled: !document.querySelector(".menu-ground") } };
      const options: axe.RunOptions = { resultTypes: ["violations"], rules, ...(only && { runOnly: only }) };
      return (await window.axe.run(selector ?? document, options)).violations;
    },
    [within, runOnly] as const,
  );
  const violations = found.map(({ id, nodes }) => `${id}: ${nodes.map((node) => node.html).join(" | ")}`);
  expect(violations).toEqual([]);
}

/**
 * Waits until nothing fades or moves any more: before that, colours and places aren't the final ones. Spinners go on
 * for ever, and what is folded away stands still, so neither is waited for.
 */
const rest = (page: Page) =>
  page.evaluate(async () => {
    const passing = document.getAnimations().filter(({ effect }) => {
      const isSeen =
        effect instanceof KeyframeEffect && effect.target?.checkVisibility({ contentVisibilityAuto: true }) === true;
      return isSeen && effect.getComputedTiming().endTime !== Infinity;
    });
    await Promise.allSettled(passing.map(({ finished }) => finished));
  });

/** Most of the kit comes only with the code that imports it, which is easily forgotten. */
async function expectStyles(page: Page): Promise<void> {
  const bare = await page.evaluate((names) => {
    const selectors = (rules: CSSRuleList): string[] =>
      [...rules].flatMap((rule) => {
        if (rule instanceof CSSStyleRule) return rule.selectorText.split(/,\s*/);
        if (rule instanceof CSSImportRule) return rule.styleSheet ? selectors(rule.styleSheet.cssRules) : [];
        return rule instanceof CSSGroupingRule ? selectors(rule.cssRules) : [];
      });
    const styled = new Set(
      [...document.styleSheets]
        .flatMap((sheet) => selectors(sheet.cssRules))
        .map((text) => /^\.([\w-]+)/.exec(text)?.[1]),
    );
    return names.filter((name) => !styled.has(name) && document.querySelector(`.${name}`));
  }, pieces);
  expect([...new Set(bare)], "pieces of the kit whose styles are missing").toEqual([]);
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
