import type { Looks } from "../../frame/looks";

export default {
  "for all systems": { open: { href: "applications", history: true }, shows: "Windows" },
  "the node, in a window": {
    open: { id: "applications", essenseData: { key: "node" }, inWnd: true },
    shows: "Download the Corvella node",
  },
} satisfies Looks<"applications">;
