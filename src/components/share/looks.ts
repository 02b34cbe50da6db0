import type { Looks } from "../../frame/looks";

export default {
  "a new post": {
    as: "Nora Vance",
    open: {
      id: "share",
      inWnd: true,
      essenseData: { dontsave: true, description: "Mix it at night, bake it when you are ready.", tags: ["slowbread"] },
    },
    shows: "#slowbread",
  },
  "a repost": {
    as: "Nora Vance",
    open: ({ posts }) => ({ id: "share", inWnd: true, essenseData: { repost: posts("Wren Okafor")[0] ?? "" } }),
    shows: "Wren Okafor",
  },
} satisfies Looks<"share">;
