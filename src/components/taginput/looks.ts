import type { Page } from "playwright-core";
import type { Looks } from "../../frame/looks";

/** The list of tags is made in the page, since functions can't be sent there. */
async function open(page: Page): Promise<void> {
  await page.evaluate(async () => {
    const tags = new Set(["slowbread", "مرحبا", "a_tag_of_25_letters_is_lo"]);
    const el = document.createElement("div");
    document.querySelector("#content .column-main")?.prepend(el);
    await window.app.nav.api.load({
      id: "taginput",
      el,
      essenseData: {
        tags: () => [...tags],
        addTag: (tag) => tags.add(tag),
        removeTag: (tag) => tags.delete(tag),
      },
    });
  });
}

export default {
  "with tags": { steps: open, shows: "#slowbread" },
  "offers tags for what is typed": {
    on: "wide",
    async steps(page) {
      await open(page);
      await page.getByRole("searchbox", { name: "Add topics or tags" }).fill("foo");
    },
    shows: "#food",
  },
  "offers them on a phone": {
    on: "touch",
    async steps(page) {
      await open(page);
      await page.getByRole("button", { name: "Add topics or tags" }).tap();
      await page.getByRole("searchbox", { name: "Add topics or tags" }).pressSequentially("sea,foo");
      await page.getByRole("dialog").getByText("#sea", { exact: true }).waitFor();
    },
    shows: "#food",
  },
} satisfies Looks<"taginput">;
