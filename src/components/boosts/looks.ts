import type { Looks } from "../../frame/looks";

export default {
  "made and received": {
    as: "Nora Vance",
    open: { href: "userpage?id=boosts", history: true },
    shows: "Sent",
  },
} satisfies Looks<"boosts">;
