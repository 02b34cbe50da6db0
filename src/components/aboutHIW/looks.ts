import type { Looks } from "../../frame/looks";

export default {
  alone: { open: { href: "aboutHIW", history: true }, shows: "What is a blockchain?" },
} satisfies Looks<"aboutHIW">;
