import type { Looks } from "../../frame/looks";

export default {
  "a question that is open": {
    open: { id: "monetization", inWnd: true },
    steps: (page) => page.getByText("Where can I buy ZELT?").click(),
    shows: "From other people on",
  },
  "a page, with the price worked out": {
    open: { href: "monetization", history: true },
    steps: (page) => page.getByRole("button", { name: "28 cents for a thousand views" }).click(),
    shows: "Step by step",
  },
} satisfies Looks<"monetization">;
