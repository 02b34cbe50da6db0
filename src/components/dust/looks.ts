import type { Looks } from "../../frame/looks";

export default {
  "what will be sent": {
    as: "Nora Vance",
    open: { id: "dust", inWnd: true },
    async steps(page) {
      const receiver = await page.evaluate(() => window.app.user.address.value);
      await page.getByLabel("Receiver address").fill(receiver);
      await page.getByLabel("Amount", { exact: true }).fill("1");
      await page.getByLabel("Count of outputs").fill("3");
      await page.getByRole("button", { name: "Next" }).click();
      await page.getByRole("button", { name: "Yes", exact: true }).click();
    },
    shows: "3 × 0.33333333 ZELT",
  },
} satisfies Looks<"dust">;
