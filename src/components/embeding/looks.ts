import type { Looks } from "../../frame/looks";

const as = "Nora Vance";

export default {
  "for pictures": {
    as,
    open: { id: "embeding", essenseData: { type: "images" }, inWnd: true },
    shows: "Drop pictures here or choose some",
  },
  "for a link that is none": {
    as,
    open: { id: "embeding", essenseData: { type: "url", value: "my page" }, inWnd: true },
    steps: (page) => page.getByRole("button", { name: "Add", exact: true }).click(),
    shows: "A link looks like",
  },
  "for an amount": {
    as,
    open: { id: "embeding", essenseData: { type: "donate" }, inWnd: true },
    shows: "Amount of your transaction",
  },
} satisfies Looks<"embeding">;
