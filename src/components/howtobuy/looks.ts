import type { Looks } from "../../frame/looks";

export default {
  "with the exchange open": {
    open: { href: "howtobuy", history: true },
    steps: (page) => page.getByRole("button", { name: "Buying ZELT with cryptocurrency" }).click(),
    shows: "Find peer-to-peer Sellers",
  },
} satisfies Looks<"howtobuy">;
