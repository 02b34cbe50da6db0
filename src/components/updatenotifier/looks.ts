import type { Looks } from "../../frame/looks";

export default {
  "a newer release": {
    on: "touch",
    open: { id: "updatenotifier", essenseData: { updateInfo: { version: "9.0.0" } }, inWnd: true },
    shows: "Install now",
  },
} satisfies Looks<"updatenotifier">;
