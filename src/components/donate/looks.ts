import type { Looks } from "../../frame/looks";

export default {
  "sends at once": {
    as: "Nora Vance",
    open: ({ address }) => ({
      id: "donate",
      inWnd: true,
      essenseData: { receiver: address("Marta Lindqvist"), value: 2, min: 0.5, send: true, donatemode: true },
    }),
    shows: "Arrives",
  },
  "only asks": {
    as: "Nora Vance",
    open: ({ address }) => ({
      id: "donate",
      inWnd: true,
      essenseData: { receiver: address("Marta Lindqvist"), donatemode: true },
    }),
    shows: "Nothing is sent yet",
  },
} satisfies Looks<"donate">;
