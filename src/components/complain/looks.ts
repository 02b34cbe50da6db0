import type { Looks } from "../../frame/looks";

export default {
  "about an account": {
    as: "Nora Vance",
    open: ({ address }) => ({
      id: "complain",
      // As much of a profile as the window reads
      essenseData: { item: "user", obj: { address: address("Free Flour Daily") } as never },
      inWnd: true,
    }),
    steps: (page) => page.getByLabel("Spam").check(),
    shows: "Copyrighted content",
  },
} satisfies Looks<"complain">;
