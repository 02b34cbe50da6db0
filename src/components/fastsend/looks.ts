import type { Looks } from "../../frame/looks";

export default {
  "a list and a line that is none": {
    as: "Nora Vance",
    open: { id: "fastsend", inWnd: true },
    async steps(page) {
      const address = await page.evaluate(() => window.app.user.address.value);
      await page.getByRole("textbox", { name: "Receivers" }).fill(`${address} 1.5\n${address} 0.25\nbread 3`);
    },
    shows: "1.75000000 ZELT",
  },
} satisfies Looks<"fastsend">;
