import type { Looks } from "../../frame/looks";

export default {
  "a new article": { as: "Nora Vance", open: { id: "articlev", inWnd: true }, shows: "Create a new Longread" },
} satisfies Looks<"articlev">;
