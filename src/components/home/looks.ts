import type { Looks } from "../../frame/looks";

export default {
  "all apps, with what is offered for a few letters": {
    open: { href: "home", history: true },
    steps: async (page) => {
      await page.getByRole("button", { name: "Memes/Funny" }).click();
      await page.getByRole("searchbox", { name: "Search apps" }).fill("tide");
    },
    shows: "Search only in",
  },
  "an author's own": {
    as: "Nora Vance",
    open: ({ address }) => ({ href: `home?search=address:${address("Nora Vance")}`, history: true }),
    shows: "Dough clock",
  },
  "nothing found": {
    open: { href: "home?search=<b>tideglass</b>", history: true },
    shows: "We found nothing for “<b>tideglass</b>”",
  },
} satisfies Looks<"home">;
