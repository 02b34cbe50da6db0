import type { Looks } from "../../frame/looks";

export default {
  "the form": { as: "Nora Vance", open: { href: "createpaymentlink", history: true }, shows: "c_url_type" },
  "with an item": {
    as: "Nora Vance",
    open: { href: "createpaymentlink", history: true },
    async steps(page) {
      await page.getByRole("button", { name: "Add: items" }).click();
    },
    shows: "items: 1",
  },
} satisfies Looks<"createpaymentlink">;
