import type { Looks } from "../../frame/looks";

const as = "Nora Vance";

export default {
  "a question": { as, open: { id: "support", inWnd: true }, shows: "What happened? Any detail helps" },
  "a video author without links": {
    as,
    open: { id: "support", essenseData: { template: "videoblogger" }, inWnd: true },
    steps: (page) => page.getByRole("button", { name: "Send", exact: true }).click(),
    shows: "Provide at least one link to an existing channel",
  },
  "nobody gives coins": {
    as,
    open: { id: "support", essenseData: { template: "balance", parameters: { error: "iplimit" } }, inWnd: true },
    shows: "There is some problem with sending your actions",
  },
} satisfies Looks<"support">;
