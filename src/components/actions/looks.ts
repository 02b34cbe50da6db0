import type { Looks } from "../../frame/looks";

export default {
  "as a page": { as: "Nora Vance", open: { id: "actions", href: "actions", history: true }, shows: "Balance:" },
  "in a window": { as: "Nora Vance", open: { id: "actions", inWnd: true }, shows: "Unspents:" },
} satisfies Looks<"actions">;
