import type { Looks } from "../../frame/looks";

export default {
  "coins worked out": { open: { href: "easynode", history: true }, shows: "1,421.67" },
  "too few": {
    open: { id: "easynode", inWnd: true },
    steps: (page) => page.getByRole("dialog").getByLabel("Coins in your node").fill("49"),
    shows: "50 ZELT Minimum",
  },
} satisfies Looks<"easynode">;
