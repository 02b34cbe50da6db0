import type { Looks } from "../../frame/looks";

const open = { id: "streampeertube", inWnd: true } as const;

export default {
  "a new stream": { as: "Nora Vance", open, shows: "Stream key" },
  "with its key uncovered": {
    as: "Nora Vance",
    open,
    steps: (page) => page.getByRole("button", { name: "Show the key" }).click(),
    shows: "Whoever has the key",
  },
} satisfies Looks<"streampeertube">;
