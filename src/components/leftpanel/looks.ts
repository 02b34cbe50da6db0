import type { Looks } from "../../frame/looks";

export default {
  "topics and tags over the page": {
    open: { id: "leftpanel", inWnd: true, essenseData: {} },
    shows: "Best first",
  },
  "while somebody searches": {
    on: "wide",
    open: { href: "index?sst=bread,%20<b>rye</b>", history: true },
    shows: "You searched for",
  },
} satisfies Looks<"leftpanel">;
