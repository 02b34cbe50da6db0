import type { Looks } from "../../frame/looks";

export default {
  "why, and who": { open: { href: "donations", history: true }, shows: "Why we ask" },
  "the ways, and a letter": {
    open: { href: "donations", history: true },
    async steps(page) {
      await page.getByRole("button", { name: "Support Corvella Now" }).click();
      await page.getByRole("button", { name: "in another way" }).click();
    },
    shows: "Would you like to help in another way",
  },
  "waiting for a deposit": {
    as: "Nora Vance",
    open: { href: "donations", history: true },
    async steps(page) {
      await page.getByRole("button", { name: "Support Corvella Now" }).click();
      await page.getByRole("button", { name: "Litecoin" }).click();
    },
    shows: "Scan this code to pay",
  },
} satisfies Looks<"donations">;
