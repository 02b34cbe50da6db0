import type { Page } from "playwright-core";
import type { Looks } from "../../frame/looks";

/** Only the page knows where the pictures lie. */
const open = (names: readonly string[], initialValue?: string) => async (page: Page) => {
  await page.evaluate(
    async ([shown, first]) => {
      const { pictures = "" } = window.app.meta.pictureHosts?.own ?? {};
      const images = shown.map((name) => ({ name, src: pictures + name }));
      const essenseData = { images, ...(first !== undefined && { initialValue: first }) };
      await window.app.nav.api.load({ id: "imagegallery", inWnd: true, history: true, essenseData });
    },
    [names, initialValue] as const,
  );
  await page.locator(".gallery-area :is(.loaded, .empty)").first().waitFor();
};

export default {
  "one of several": { steps: open(["harbour.svg", "boats.svg", "map.svg"], "boats.svg"), shows: "of 3" },
  "a picture that is gone": { steps: open(["gone.svg", "map.svg"]), shows: "This picture can't be loaded" },
  "no pictures": { steps: open([]), shows: "No pictures found" },
} satisfies Looks<"imagegallery">;
