import type { Looks } from "../../frame/looks";

export default {
  questions: { open: { href: "help", history: true }, shows: "What is Corvella?" },
  "who decides": { open: { href: "help?page=curation", history: true }, shows: "Report a post" },
  "what is different": { open: { href: "help?page=differents", history: true }, shows: "Nobody owns this one." },
  "against hatred": { open: { href: "help?page=racism", history: true }, shows: "What nobody can do" },
  guides: { open: { href: "help?page=guides", history: true }, shows: "Help center" },
  "the coin in figures": { open: { href: "help?page=zelt", history: true }, shows: "The largest addresses" },
  roadmap: { open: { href: "help?page=roadmap", history: true }, shows: "The first block, and the first post." },
} satisfies Looks<"help">;
