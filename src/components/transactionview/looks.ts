import type { Looks } from "../../frame/looks";

export default {
  "one that nobody knows": {
    open: { id: "transactionview", inWnd: true, essenseData: { txid: "0".repeat(64) } },
    shows: "We can't find this transaction",
  },
} satisfies Looks<"transactionview">;
