import type { Looks } from "../../frame/looks";

export default {
  question: {
    as: "Nora Vance",
    open: { id: "downloadMedia", inWnd: true, essenseData: { obj: { txid: "film" } } },
    shows: "Yes",
  },
} satisfies Looks<"downloadMedia">;
