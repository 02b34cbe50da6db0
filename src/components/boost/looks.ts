import type { Looks } from "../../frame/looks";

export default {
  "a page, with the price worked out": {
    open: { href: "boost", history: true },
    steps: (page) => page.getByRole("button", { name: "How we work out the price" }).click(),
    shows: "An example with round numbers",
  },
  "over another window": {
    open: { id: "boost", inWnd: true, essenseData: { autoplay: true, minimal: true } },
    shows: "Where to buy ZELT",
  },
} satisfies Looks<"boost">;
