import type { Looks } from "../../frame/looks";

export default {
  "the form": { as: "Nora Vance", open: { href: "createpaymentlink", history: true }, shows: "c_url_type" },
} satisfies Looks<"createpaymentlink">;
