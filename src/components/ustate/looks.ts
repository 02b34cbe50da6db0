import type { Looks } from "../../frame/looks";

export default {
  "what is left": { as: "Nora Vance", open: { id: "ustate", inWnd: true }, shows: "Post count" },
  "nearly nothing": { as: "Tilda Brimm", open: { id: "ustate", inWnd: true }, shows: "Post count" },
} satisfies Looks<"ustate">;
