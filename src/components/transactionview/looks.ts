import type { Looks } from "../../frame/looks";

export default {
  "a post's transaction, for a visitor": {
    open: ({ posts }) => ({
      id: "transactionview",
      inWnd: true,
      essenseData: { txid: posts("Marta Lindqvist")[0] ?? "", share: true },
    }),
    shows: "Confirmations",
  },
  "one that nobody knows": {
    open: { id: "transactionview", inWnd: true, essenseData: { txid: "0".repeat(64) } },
    shows: "We can't find this transaction",
  },
} satisfies Looks<"transactionview">;
