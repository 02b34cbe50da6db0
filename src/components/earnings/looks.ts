import type { Looks } from "../../frame/looks";

export default {
  "a year of an author": {
    as: "Nora Vance",
    open: { id: "earnings", inWnd: true },
    isYesterday: true,
    steps: (page) => page.locator(".figure-row[data-level='1'] .open-row").first().click(),
    shows: "Disable the program",
  },
} satisfies Looks<"earnings">;
