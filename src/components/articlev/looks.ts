import type { Looks } from "../../frame/looks";

export default {
  "a new article": { as: "Nora Vance", open: { id: "articlev", inWnd: true }, shows: "Create a new Longread" },
  "words are marked": {
    on: "wide",
    as: "Nora Vance",
    open: { id: "articlev", inWnd: true },
    steps: async (page) => {
      await page.locator(".article-editor[aria-busy=false] .ce-paragraph").click();
      await page.keyboard.type("These are marked");
      await page.keyboard.press("Shift+Home");
      await page.getByRole("button", { name: "Bold" }).waitFor();
    },
    shows: "These are marked",
  },
  "the list of parts": {
    on: "wide",
    as: "Nora Vance",
    open: { id: "articlev", inWnd: true },
    steps: async (page) => {
      await page.locator(".article-editor[aria-busy=false] .ce-paragraph").click();
      // The editor hears keys in a part as soon as it has time
      await page.evaluate(() => new Promise((resolve) => requestIdleCallback(resolve)));
      await page.keyboard.press("/");
      await page.getByRole("option", { name: "Quote" }).waitFor();
    },
    shows: "Row of pictures",
  },
  "one that has been opened elsewhere": {
    as: "Nora Vance",
    open: { id: "articlev", inWnd: true },
    steps: async (page) => {
      await page.locator(".article-editor[aria-busy=false]").waitFor();
      // As another tab does
      await page.evaluate(async () => {
        const { held } = await navigator.locks.query();
        const turn = held?.find(({ name }) => name?.endsWith(" turn"))?.name ?? "";
        await navigator.locks.request(turn, { steal: true }, () => {});
      });
    },
    shows: "Write here",
  },
} satisfies Looks<"articlev">;
