import type { Looks } from "../../frame/looks";

export default {
  "invitation to the desktop application": {
    on: "wide",
    open: { id: "popup", essenseData: { key: "application" }, inWnd: true },
    shows: "Better on your computer",
  },
} satisfies Looks<"popup">;
