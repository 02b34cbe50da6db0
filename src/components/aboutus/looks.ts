import type { Looks } from "../../frame/looks";

export default {
  empty: { open: { href: "aboutus", history: true }, shows: "Sign up" },
} satisfies Looks<"aboutus">;
