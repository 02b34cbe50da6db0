import type { Looks } from "../../frame/looks";

export default {
  "as a page": {
    as: "Nora Vance",
    open: ({ address }) => ({ href: `author?address=${address("Marta Lindqvist")}&report=followers`, history: true }),
    shows: "Posts",
  },
  "in a window": {
    open: ({ address }) => ({ id: "author", essenseData: { address: address("Wren Okafor") }, inWnd: true }),
    shows: "Wren Okafor",
  },
} satisfies Looks<"author">;
