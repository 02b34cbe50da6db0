import type { Looks } from "../../frame/looks";

export default {
  "somebody to follow": {
    as: "Nora Vance",
    open: ({ address }) => ({
      id: "usermodal",
      inWnd: true,
      essenseData: { share: { address: address("Tilda Brimm") } },
    }),
    shows: "Tilda Brimm",
  },
} satisfies Looks<"usermodal">;
