import type { Looks } from "../../frame/looks";

export default {
  "a member's own menu": {
    as: "Nora Vance",
    steps: (page) => page.getByRole("button", { name: "Profile: Nora Vance" }).click(),
    shows: "Sign out",
  },
} satisfies Looks<"menu">;
