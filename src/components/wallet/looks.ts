import type { Looks } from "../../frame/looks";

export default {
  "as a page": { as: "Nora Vance", open: { href: "wallet", history: true }, shows: "Payments" },
  "sending to somebody": {
    as: "Nora Vance",
    open: ({ address }) => ({
      id: "wallet",
      inWnd: true,
      essenseData: { simple: true, action: "send", address: address("Marta Lindqvist"), amount: 5 },
    }),
    async steps(page) {
      await page.getByRole("button", { name: "Next" }).click();
    },
    shows: "To be paid by Sender",
  },
  "getting coins": {
    as: "Nora Vance",
    open: { id: "wallet", inWnd: true, essenseData: { simple: true, action: "recieve" } },
    shows: "Copy address",
  },
} satisfies Looks<"wallet">;
