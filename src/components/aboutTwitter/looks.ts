import type { Looks } from "../../frame/looks";

export default {
  alone: { open: { href: "aboutTwitter", history: true }, shows: "Short thoughts, long ones too, and no owner" },
} satisfies Looks<"aboutTwitter">;
