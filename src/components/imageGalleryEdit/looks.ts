import type { Page } from "playwright-core";
import type { Looks } from "../../frame/looks";
import type { PictureEditorOptions } from "./options";

/** Only the page knows where the pictures lie. */
const open = (names: readonly string[], options: Omit<PictureEditorOptions, "images"> = {}) => {
  return async (page: Page) => {
    await page.evaluate(
      async ([shown, more]) => {
        const { pictures = "" } = window.app.meta.pictureHosts?.own ?? {};
        const images = shown.map((name, index) => ({ original: pictures + name, index }));
        await window.app.nav.api.load({ id: "imageGalleryEdit", inWnd: true, essenseData: { images, ...more } });
      },
      [names, options] as const,
    );
    await page.locator(".gallery-edit :is(canvas, .empty)").first().waitFor();
  };
};

export default {
  "filters and a frame on one of several": {
    steps: async (page) => {
      await open(["harbour.svg", "boats.svg"], { initialValue: 1 })(page);
      await page.getByRole("button", { name: "Crop", exact: true }).click();
      await page.getByRole("button", { name: "Filters" }).click();
      await page.getByRole("button", { name: "Vintage" }).click();
      await page.locator(".filter:last-child canvas").waitFor();
    },
    shows: "Save",
  },
  "somebody's face": {
    steps: open(["boats.svg"], { apply: true, crop: { aspectRatio: 1, style: "round apply" } }),
    shows: "Pinhole",
  },
  "a picture that is gone": { steps: open(["gone.svg"]), shows: "This picture can't be loaded" },
} satisfies Looks<"imageGalleryEdit">;
