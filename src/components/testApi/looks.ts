import type { Looks } from "../../frame/looks";

export default {
  "an answer": {
    as: "Nora Vance",
    open: { href: "testApi", history: true },
    async steps(page) {
      await page.getByRole("button", { name: "Add header" }).click();
      await page.getByLabel("Address").fill("manifest.webmanifest");
      await page.getByRole("button", { name: "Send" }).click();
    },
    shows: "start_url",
  },
} satisfies Looks<"testApi">;
