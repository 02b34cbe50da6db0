import type { Looks } from "../../frame/looks";

export default {
  "for a visitor": { open: { href: "devapplications", history: true }, shows: "Build apps that nobody can switch off" },
} satisfies Looks<"devapplications">;
