import type { Looks } from "../../frame/looks";

export default {
  "all that somebody has done": {
    as: "Nora Vance",
    open: { id: "activities", inWnd: true, essenseData: { activityFilter: "all" } },
    shows: "You created a collection",
  },
  "nothing waits": {
    as: "Nora Vance",
    open: { id: "activities", inWnd: true, essenseData: { activityFilter: "pending" } },
    shows: "No pending operations",
  },
} satisfies Looks<"activities">;
