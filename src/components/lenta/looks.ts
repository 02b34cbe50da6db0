import type { Looks } from "../../frame/looks";

export default {
  "begins with a post that the address names": {
    open: ({ posts }) => ({ href: `index?s=${posts("Marta Lindqvist")[0]}`, history: true }),
    shows: "Marta Lindqvist",
  },
  "nothing found": { open: { href: "index?sst=nobodysaysthis", history: true }, shows: "We found nothing" },
} satisfies Looks<"lenta">;
