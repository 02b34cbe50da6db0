import type { Looks } from "../../frame/looks";

export default {
  "a price": {
    as: "Marta Lindqvist",
    open: { id: "managepaidsubscription", inWnd: true },
    shows: "Per year",
  },
} satisfies Looks<"managepaidsubscription">;
