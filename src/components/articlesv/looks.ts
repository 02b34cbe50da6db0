import type { Looks } from "../../frame/looks";

export default {
  "nothing begun": { as: "Nora Vance", open: { id: "articlesv", inWnd: true }, shows: "Create" },
} satisfies Looks<"articlesv">;
