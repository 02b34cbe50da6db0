import type { Looks } from "../../frame/looks";

export default {
  "the own payments": {
    as: "Nora Vance",
    open: { id: "transactionslist", inWnd: true, history: true },
    shows: "Received",
  },
} satisfies Looks<"transactionslist">;
