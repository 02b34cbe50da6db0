import type { Looks } from "../../frame/looks";

export default {
  "for visitors": { open: { href: "about", history: true }, shows: "Say what you think" },
  "questions inside it": {
    as: "Nora Vance",
    open: { href: "about?id=about-faq", history: true },
    shows: "What is a block?",
  },
  "instead of others": { open: { href: "about?id=about-facebook", history: true }, shows: "Instead of Facebook" },
} satisfies Looks<"about">;
