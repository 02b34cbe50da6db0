import type { Looks } from "../../frame/looks";

/** Thousands speak under her second newest post. */
const AUTHOR = "Marta Lindqvist";

export default {
  "a long conversation, for a member who answers": {
    as: "Nora Vance",
    open: ({ posts, address }) => ({
      id: "comments",
      essenseData: { txid: posts(AUTHOR)[1] ?? "", receiver: address(AUTHOR), close: true },
      inWnd: true,
    }),
    steps: async (page) => {
      await page
        .getByRole("button", { name: /^Replies/ })
        .first()
        .click();
      await page.locator(".comment-answer [data-do=reply]").first().click();
      await page.getByRole("textbox", { name: /^Your reply/ }).fill("I think so, too. ".repeat(40));
    },
    shows: "Characters Available",
  },
  "the last comment alone, for a visitor": {
    open: ({ posts }) => ({
      id: "comments",
      essenseData: { txid: posts(AUTHOR)[1] ?? "", listpreview: true, preview: true },
      inWnd: true,
    }),
    shows: "Sign in to comment",
  },
  "whom the author has blocked": {
    as: "Wren Okafor",
    open: ({ posts, address }) => ({
      id: "comments",
      essenseData: { txid: posts("Priya Raman")[0] ?? "", receiver: address("Priya Raman") },
      inWnd: true,
    }),
    shows: "Priya Raman blocked you",
  },
  "the author, who may take away anything": {
    as: AUTHOR,
    open: ({ posts, address }) => ({
      id: "comments",
      essenseData: { txid: posts(AUTHOR)[1] ?? "", receiver: address(AUTHOR) },
      inWnd: true,
    }),
    steps: async (page) => {
      await page.getByRole("button", { name: "Old first" }).click();
      await page.locator(".comments-list [data-do=menu]").nth(2).click();
    },
    shows: "Remove",
  },
} satisfies Looks<"comments">;
