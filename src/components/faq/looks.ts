import type { Looks } from "../../frame/looks";

export default {
  "one answer open": {
    open: { href: "faq?id=signback", history: true },
    shows: "They are your name and your password in one",
  },
} satisfies Looks<"faq">;
