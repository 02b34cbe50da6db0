import type { Looks } from "../../frame/looks";

const open = { href: "diagnosticsPage", history: true } as const;

export default {
  "before the check": { open, shows: "Start the check" },
  "with its result": {
    as: "Nora Vance",
    open,
    steps: (page) => page.getByRole("button", { name: "Start the check" }).click(),
    shows: "You can sign in there",
  },
} satisfies Looks<"diagnosticsPage">;
