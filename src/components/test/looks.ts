import type { Looks } from "../../frame/looks";

export default {
  "one's own profile": { as: "Nora Vance", open: { id: "test", inWnd: true }, shows: "Nickname" },
} satisfies Looks<"test">;
