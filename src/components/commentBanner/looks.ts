import type { Looks } from "../../frame/looks";

export default {
  "an invitation to comment": {
    as: "Nora Vance",
    open: { id: "commentBanner", essenseData: {}, inWnd: true },
    shows: "Comment on this post",
  },
  "an offer to follow": {
    as: "Nora Vance",
    open: ({ address }) => ({
      id: "commentBanner",
      essenseData: { address: address("Wilf Larder") },
      inWnd: true,
    }),
    shows: "Follow Wilf Larder",
  },
  "an offer to block": {
    as: "Nora Vance",
    open: ({ address }) => ({
      id: "commentBanner",
      essenseData: { address: address("Free Flour Daily"), block: true },
      inWnd: true,
    }),
    shows: "Do you want to block",
  },
} satisfies Looks<"commentBanner">;
