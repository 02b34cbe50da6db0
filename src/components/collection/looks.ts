import type { Looks, LocalWorld } from "../../frame/looks";

const page =
  (author: string) =>
  ({ collections }: LocalWorld) => ({ href: `collection?c=${collections(author)[0]}`, history: true });

export default {
  "as a page, for a visitor": { open: page("Marta Lindqvist"), shows: "Author's collections" },
  "as a page, for its author": { as: "Nora Vance", open: page("Nora Vance"), shows: "Delete" },
  "in a window": {
    as: "Nora Vance",
    open: ({ collections }) => ({
      id: "collection",
      inWnd: true,
      essenseData: { txid: collections("Marta Lindqvist")[0] ?? "" },
    }),
    shows: "Marta Lindqvist",
  },
  "only its card": {
    open: ({ collections }) => ({
      id: "collection",
      inWnd: true,
      essenseData: { txid: collections("Marta Lindqvist")[0] ?? "", openapi: true, preview: true, openonclick: true },
    }),
    shows: "Photographs of places",
  },
  unknown: { open: { href: "collection?c=nobody", history: true }, shows: "Collection not found" },
} satisfies Looks<"collection">;
