import type { Looks } from "../../frame/looks";

export default {
  "people while somebody types": {
    on: "touch",
    open: { id: "mobilesearch", inWnd: true, history: true },
    steps: (page) => page.getByRole("searchbox").pressSequentially("nora"),
    shows: "Nora Vance",
  },
} satisfies Looks<"mobilesearch">;
