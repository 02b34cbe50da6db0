import type { Looks } from "../../frame/looks";

export default {
  "a new one, and what is missing": {
    as: "Nora Vance",
    open: { id: "newcollection", inWnd: true },
    steps: (page) => page.getByRole("button", { name: "Save" }).click(),
    shows: "Collection cover is required",
  },
  "a published one": {
    as: "Nora Vance",
    open: ({ collections }) => ({
      id: "newcollection",
      inWnd: true,
      essenseData: { txid: collections("Nora Vance")[0] ?? "" },
    }),
    steps: (page) =>
      page
        .getByRole("button", { name: /^Move / })
        .first()
        .click(),
    shows: "Drag to change the order",
  },
} satisfies Looks<"newcollection">;
