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

const PARTS = ".wndinner, .dialog-panel, .menu, .popover, .toast, .successCheck, .top-progress-text";

describe.each(LOOKS)("$theme $touch $viewport", (look) => {
  const PIECES = ["window", "sheet", "fromtop", "upload", "small", "dialog", "notice", "poll", "menu", "languages"];
  test.each([PIECES, ["popover", "toasts", "progress", "success"]])("%s … shut nobody out and fit", async (...ids) => {
    const page = await openPage("widgets", { ...look, reducedMotion: "reduce" });
    // The mark of success goes by itself, on a busy machine before anybody has looked at it
    await page.evaluate(() => {
      const later = setTimeout;
      Object.assign(window, { setTimeout: (work: () => void, time = 0) => (time < 900 ? later(work, time) : 0) });
    });
    for (const id of ids) {
      await page.locator(`#${id}`).press("Enter");
      // Some of the one before may still be there
      await page.locator(`:is(${PARTS}):not([data-seen])`).first().waitFor();
      await expectAccessible(page);
      const fits = () =>
        page.evaluate((parts) => {
          const pieces = [...document.querySelectorAll<HTMLElement>(parts)].map((piece) => {
            piece.dataset["seen"] = "";
            const { left, right, top, bottom } = piece.getBoundingClientRect();
            const inside = left >= 0 && right <= innerWidth && top >= 0 && bottom <= innerHeight;
            return inside && piece.scrollWidth <= piece.clientWidth;
          });
          return pieces.length > 0 && !pieces.includes(false);
        }, PARTS);
      // It may still be on its way there
      await expect.poll(fits, { message: `${id} stands inside the page` }).toBe(true);
      await page.evaluate(() => window.widgetTools.latest()?.close?.());
      await page.keyboard.press("Escape");
    }
  });
});
