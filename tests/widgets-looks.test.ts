/** Every widget in all layouts and colours: usable for everybody, and inside the page. */
import { describe, expect, test } from "vitest";
import { expectAccessible } from "./accessible";
import { openPage, type PageOptions } from "./browser";

const LOOKS: readonly PageOptions[] = [
  { theme: "" },
  { theme: "gray" },
  { theme: "black", touch: true },
  { theme: "", touch: true, viewport: { width: 320, height: 640 } },
];

describe.each(LOOKS)("$theme $touch $viewport", (look) => {
  const PIECES = ["window", "sheet", "fromtop", "upload", "small", "dialog", "notice", "poll", "menu", "languages"];
  test.each([PIECES, ["popover", "toasts", "progress", "success"]])("%s … shut nobody out and fit", async (...ids) => {
    const page = await openPage("widgets", { ...look, reducedMotion: "reduce" });
    for (const id of ids) {
      await page.locator(`#${id}`).press("Enter");
      await page.waitForTimeout(150);
      await expectAccessible(page);
      const fits = await page.evaluate(() => {
        const pieces = ".wndinner, .dialog-panel, .menu, .popover, .toast, .successCheck, .top-progress-text";
        return [...document.querySelectorAll(pieces)].map((piece) => {
          const { left, right, top, bottom } = piece.getBoundingClientRect();
          const inside = left >= 0 && right <= innerWidth && top >= 0 && bottom <= innerHeight;
          return inside && piece.scrollWidth <= piece.clientWidth;
        });
      });
      expect(fits, `${id} stands inside the page`).toContain(true);
      expect(fits, `${id} stands inside the page`).not.toContain(false);
      await page.evaluate(() => window.widgetTools.latest()?.close?.());
      await page.keyboard.press("Escape");
    }
  });
});
