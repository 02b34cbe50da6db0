import type { Looks } from "../../frame/looks";

export default {
  "a year by posts": {
    as: "Nora Vance",
    open: { href: "advertising", history: true },
    shows: "Spent",
  },
  "by months, one of them open": {
    as: "Nora Vance",
    open: { href: "advertising", history: true },
    isYesterday: true,
    steps: async (page) => {
      await page.getByRole("button", { name: "months" }).click();
      await page.locator(".open-row").first().click();
    },
    shows: "Boosts",
  },
} satisfies Looks<"advertising">;
