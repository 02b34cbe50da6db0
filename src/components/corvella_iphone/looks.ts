import type { Looks } from "../../frame/looks";

export default {
  "on another device": { open: { href: "corvella_iphone", history: true }, shows: "Go to the apps" },
} satisfies Looks<"corvella_iphone">;
