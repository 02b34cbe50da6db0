import type { Looks } from "../../frame/looks";

export default {
  "nothing begun": { as: "Nora Vance", open: { id: "articlesv", inWnd: true }, shows: "Create" },
  "as a page": { as: "Nora Vance", open: { href: "articlesv", history: true }, shows: "Drafts" },
} satisfies Looks<"articlesv">;
