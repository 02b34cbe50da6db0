import type { Looks, LocalWorld } from "../../frame/looks";

const scores =
  (author: string, index: number) =>
  ({ posts }: LocalWorld) => ({
    id: "postscores" as const,
    essenseData: { share: posts(author).at(index) ?? "" },
    inWnd: true,
    history: true,
  });

export default {
  "from everybody": { as: "Nora Vance", open: scores("Tamsin Reed", -1), shows: "ratings" },
  "the reader's own post": { as: "Marta Lindqvist", open: scores("Marta Lindqvist", 0), shows: "ratings" },
  unknown: {
    as: "Nora Vance",
    open: { id: "postscores", essenseData: { share: "0".repeat(64) }, inWnd: true },
    shows: "We can't find this post",
  },
} satisfies Looks<"postscores">;
