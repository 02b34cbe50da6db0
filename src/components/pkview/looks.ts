import type { Looks } from "../../frame/looks";

export default {
  "a reminder": {
    as: "Nora Vance",
    open: { id: "pkview", inWnd: true, essenseData: { showsavelabel: true } },
    shows: "Twelve words open your account",
  },
} satisfies Looks<"pkview">;
