import type { Page } from "playwright-core";
import type { Looks } from "../../frame/looks";

const openConsole = (page: Page) =>
  page.evaluate(() => window.app.nav.api.load({ href: "system16", history: true }).then(() => {}));

export default {
  "a visitor": { open: { href: "system16", history: true }, shows: "Candidates" },
  "an administrator": {
    as: "Nora Vance",
    open: { href: "userpage?id=system16", history: true },
    shows: "Upkeep",
  },
  "choosing a proxy": {
    open: { href: "system16", history: true },
    async steps(page) {
      await page.getByRole("button", { name: "Watch another" }).click();
    },
    shows: "Add Proxy",
  },
  "no answer": {
    async steps(page) {
      await page.route(/\/(?:info|ping)$/, (route) => route.abort());
      await openConsole(page);
    },
    shows: "Unable to Connect to Proxy",
  },
} satisfies Looks<"system16">;
