import type { Looks } from "../../frame/looks";

export default {
  "as a page": {
    as: "Nora Vance",
    open: ({ address }) => ({ href: `author?address=${address("Marta Lindqvist")}&report=followers`, history: true }),
    shows: "Posts",
  },
  "one's own": {
    as: "Nora Vance",
    open: ({ address }) => ({ href: `author?address=${address("Nora Vance")}`, history: true }),
    shows: "Change Account",
  },
  "the table of contents": {
    open: ({ address }) => ({ href: `author?address=${address("Marta Lindqvist")}&report=contents`, history: true }),
    // The list's headings say the same as the tabs, which stand there before it
    steps: (page) => page.locator(".author-contents").getByRole("link").first().waitFor(),
    shows: "Posts",
  },
  "in a window": {
    open: ({ address }) => ({ id: "author", essenseData: { address: address("Wren Okafor") }, inWnd: true }),
    shows: "Wren Okafor",
  },
} satisfies Looks<"author">;
