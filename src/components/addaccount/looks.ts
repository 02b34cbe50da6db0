import type { Looks } from "../../frame/looks";

export default {
  "after a wrong key": {
    as: "Nora Vance",
    open: { id: "addaccount", inWnd: true },
    async steps(page) {
      await page.getByLabel("Enter Mnemonic Phrase or Private Key").fill("no phrase");
      await page.getByRole("button", { name: "Add", exact: true }).click();
    },
    shows: "Wrong Private Key",
  },
} satisfies Looks<"addaccount">;
