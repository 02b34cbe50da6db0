import type { Looks } from "../../frame/looks";

export default {
  "a month": {
    as: "Nora Vance",
    open: ({ address }) => ({
      id: "getpaidsubscription",
      inWnd: true,
      essenseData: { address: address("Marta Lindqvist") },
    }),
    steps: (page) => page.getByRole("radio", { name: /1 month/ }).check(),
    shows: "To pay",
  },
} satisfies Looks<"getpaidsubscription">;
