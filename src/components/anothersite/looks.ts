import type { Looks } from "../../frame/looks";

export default {
  "in a window, with a very long address": {
    open: {
      id: "anothersite",
      essenseData: { link: `https://elsewhere.example/${"a-very-long-way/".repeat(20)}` },
      inWnd: true,
    },
    shows: "This link leads to a site that isn't ours:",
  },
} satisfies Looks<"anothersite">;
