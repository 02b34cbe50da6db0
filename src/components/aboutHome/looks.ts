import type { Looks } from "../../frame/looks";

export default {
  alone: { open: { href: "aboutHome", history: true }, shows: "Say what you think" },
} satisfies Looks<"aboutHome">;
