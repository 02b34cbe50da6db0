import type { Looks } from "../../frame/looks";

export default {
  "price and calculator": { open: { id: "staking", inWnd: true }, shows: "since it last changed" },
  "folded away": {
    open: { id: "staking", inWnd: true },
    async steps(page) {
      await page.getByRole("dialog").getByRole("button", { name: "Hide the calculator" }).click();
    },
    shows: "Price of Zeltcoin",
  },
} satisfies Looks<"staking">;
