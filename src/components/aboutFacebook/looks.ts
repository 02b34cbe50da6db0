import type { Looks } from "../../frame/looks";

export default {
  alone: { open: { href: "aboutFacebook", history: true }, shows: "Friends, yes. Files about you, no" },
} satisfies Looks<"aboutFacebook">;
