import type { Looks } from "../../frame/looks";

export default {
  alone: { open: { href: "aboutYoutube", history: true }, shows: "Instead of YouTube" },
} satisfies Looks<"aboutYoutube">;
