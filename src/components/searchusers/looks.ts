import type { Looks } from "../../frame/looks";

export default {
  "above the posts that were found": { open: { href: "index?ss=nora", history: true }, shows: "Accounts" },
} satisfies Looks<"searchusers">;
