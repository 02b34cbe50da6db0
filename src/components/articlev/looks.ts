import type { Looks } from "../../frame/looks";

export default {
  "a new article": { as: "Nora Vance", open: { id: "articlev", inWnd: true }, shows: "Create a new Longread" },
  "one that has been opened elsewhere": {
    as: "Nora Vance",
    open: { id: "articlev", inWnd: true },
    steps: async (page) => {
      await page.locator(".article-editor[aria-busy=false]").waitFor();
      // As another window does
      await page.evaluate(async () => {
        const { held } = await navigator.locks.query();
        const turn = held?.find(({ name }) => name?.endsWith(" turn"))?.name ?? "";
        await navigator.locks.request(turn, { steal: true }, () => {});
      });
    },
    shows: "Write here",
  },
} satisfies Looks<"articlev">;
