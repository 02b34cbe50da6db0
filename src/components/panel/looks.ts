import type { Looks } from "../../frame/looks";

export default {
  "beside the feed": { on: "wide", as: "Nora Vance", shows: "Latest comments" },
} satisfies Looks<"panel">;
