import type { Looks } from "../../frame/looks";

export default {
  "as a page": { open: { id: "terms", href: "terms", history: true }, shows: "Your words are your key" },
  "to be accepted": { open: { id: "terms", inWnd: true }, shows: "Accept and continue" },
} satisfies Looks<"terms">;
