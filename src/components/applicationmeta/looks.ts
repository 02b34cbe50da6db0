import type { Looks } from "../../frame/looks";

const open = { id: "applicationmeta", inWnd: true, essenseData: { application: "learn.toolbox" } } as const;

export default {
  "before it is installed": { as: "Wren Okafor", open, shows: "Requests signed by you" },
  "what it may do": {
    as: "Nora Vance",
    open: { href: "application?id=learn.toolbox", history: true },
    async steps(page) {
      await page.getByRole("button", { name: "Install" }).click();
      await page.locator(".notactive").waitFor();
      await page
        .getByRole("button", { name: "App settings" })
        .or(page.getByRole("button", { name: "Menu" }))
        .first()
        .click();
      const item = page.getByRole("menuitem", { name: "App settings" });
      if (await item.isVisible()) await item.click();
    },
    shows: "Requests signed by you",
  },
} satisfies Looks<"applicationmeta">;
