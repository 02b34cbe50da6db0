import type { Looks } from "../../frame/looks";

export default {
  "as a page": {
    as: "Nora Vance",
    open: { id: "usersettings", href: "usersettings", history: true },
    shows: "Kept on this device",
  },
  "in a window, for a visitor": { open: { id: "usersettings", inWnd: true }, shows: "Use animations" },
  "clearing what lies on the device": {
    as: "Nora Vance",
    open: { id: "usersettings", href: "usersettings", history: true },
    steps: (page) => page.getByRole("button", { name: "Clear Local Storage" }).click(),
    shows: "Do you really want to clear Local Storage?",
  },
} satisfies Looks<"usersettings">;
