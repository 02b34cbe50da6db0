import type { Looks } from "../../frame/looks";

export default {
  "the own list": {
    as: "Nora Vance",
    open: ({ address }) => ({
      id: "collections",
      inWnd: true,
      essenseData: { address: address("Nora Vance"), count: 100 },
    }),
    shows: "Ravens of the quay",
  },
  "the own page": {
    as: "Nora Vance",
    open: { href: "collections", history: true },
    shows: "Ravens of the quay",
  },
  "the choice for a post": {
    as: "Nora Vance",
    open: ({ address, posts }) => ({
      id: "collections",
      inWnd: true,
      essenseData: { address: address("Nora Vance"), select: true, addContent: posts("Nora Vance")[0] ?? "" },
    }),
    shows: "New collection",
  },
  "nobody's": {
    as: "Nora Vance",
    open: ({ address }) => ({
      id: "collections",
      inWnd: true,
      essenseData: { address: address("Wren Okafor") },
    }),
    shows: "No collections",
  },
} satisfies Looks<"collections">;
