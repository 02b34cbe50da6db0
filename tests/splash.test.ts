import { expect, test } from "vitest";
import { expectAccessible } from "./accessible";
import { openPage } from "./browser";
import type { Tools } from "./pages/splash";

declare global {
  interface Window {
    tools: Tools;
  }
}

test.each([
  { touch: true, theme: "" },
  { touch: false, theme: "black" },
  { theme: "gray", viewport: { width: 320, height: 480 }, reducedMotion: "reduce" },
] as const)("a slow start tells how it is coming along, then gives way: %o", async (options) => {
  const page = await openPage("splash", options);
  const splash = await page.evaluateHandle(() => window.tools.start());
  const status = page.getByRole("status");
  await status.getByText("Connecting to network… · proxy-7.example.org:8899").waitFor();
  // The logo has arrived
  await page.locator("#splashScreen .icon").evaluate(async (logo) => {
    await Promise.all(logo.getAnimations().map(({ finished }) => finished));
  });
  await expectAccessible(page);

  const [logo, lines, height] = await Promise.all([
    page.locator("#splashScreen img").boundingBox(),
    status.boundingBox(),
    page.evaluate(() => innerHeight),
  ]);
  const centre = (logo?.y ?? 0) + (logo?.height ?? 0) / 2;
  expect(Math.abs(centre - height / 2)).toBeLessThan(1);
  expect(lines?.y).toBeGreaterThan(centre + 60);
  expect((lines?.y ?? 0) + (lines?.height ?? 0)).toBeLessThan(height);

  // What is below can be pressed at once
  const isFree = await splash.evaluate((started) => {
    started.hideSplashScreen();
    return !document.elementFromPoint(innerWidth / 2, innerHeight / 2)?.closest("#splashScreen");
  });
  expect(isFree).toBe(true);
  await page.locator("#splashScreen").waitFor({ state: "detached" });
  await page.getByRole("button", { name: "Read" }).click();
});
