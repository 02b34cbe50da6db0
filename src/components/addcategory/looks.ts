import type { Page } from "playwright-core";
import type { Looks } from "../../frame/looks";

const open = (page: Page, editing: boolean) =>
  page.evaluate(async (isOld) => {
    const category = { id: "own", name: isOld ? "Slow bread" : "", tags: isOld ? ["slowbread", "rye"] : [] };
    const essenseData = {
      category,
      editing: isOld,
      save: (changed: typeof category) => window.app.sdk.categories.add(changed),
      remove: () => Promise.resolve(),
    };
    await window.app.nav.api.load({ id: "addcategory", inWnd: true, essenseData });
  }, editing);

export default {
  "a topic of one's own": { steps: (page) => open(page, true), shows: "#slowbread" },
  "a new one without tags": {
    async steps(page) {
      await open(page, false);
      await page.getByRole("textbox", { name: "Name" }).fill("Unterwasserarchäologie");
      await page.getByRole("button", { name: "Save" }).click();
    },
    shows: "Please add Tags",
  },
} satisfies Looks<"addcategory">;
