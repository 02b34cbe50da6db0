import type { Looks } from "../../frame/looks";

export default {
  "begins with a post that the address names": {
    open: ({ posts }) => ({ href: `index?s=${posts("Marta Lindqvist")[0]}`, history: true }),
    shows: "Marta Lindqvist",
  },
  "what a moderator judges": {
    as: "Tilda Brimm",
    open: { href: "index?r=jury", history: true },
    steps: (page) => page.locator(".jury-case button:enabled").first().waitFor(),
    shows: "Does the comment violate",
  },
  "nothing found": { open: { href: "index?sst=nobodysaysthis", history: true }, shows: "We found nothing" },
} satisfies Looks<"lenta">;
