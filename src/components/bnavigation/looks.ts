import type { Looks } from "../../frame/looks";

export default {
  "for a visitor": { on: "touch", shows: "Sign in" },
  "for a member who looks for a topic": {
    on: "touch",
    as: "Nora Vance",
    open: { href: "index?sst=funny", history: true },
    shows: "Back",
  },
} satisfies Looks<"bnavigation">;
