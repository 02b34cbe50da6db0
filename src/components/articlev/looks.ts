import type { Looks } from "../../frame/looks";

const PICTURE = "data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7";
const PARTS = `<h2>Heading</h2><p>Words, <b>bold</b> and <a href="https://archive.example/">linked</a></p>
  <ul><li>One<ol><li>Two</li></ol></li></ul><blockquote>Quote</blockquote><hr>
  <figure><img src="${PICTURE}"><figcaption>Caption</figcaption></figure>`;

export default {
  "a new article": { as: "Nora Vance", open: { id: "articlev", inWnd: true }, shows: "Create a new Longread" },
  "marked words become a link": {
    as: "Nora Vance",
    open: { id: "articlev", inWnd: true },
    steps: async (page) => {
      await page.locator(".article-editor[aria-busy=false] .article-text").click();
      await page.keyboard.type("These are marked");
      await page.keyboard.press("Shift+Home");
      await page.getByRole("button", { name: "Bold" }).click();
      await page.getByRole("button", { name: "Link" }).click();
      await page.getByRole("textbox", { name: "Add link to external site" }).waitFor();
    },
    shows: "These are marked",
  },
  "one of all kinds of parts": {
    as: "Nora Vance",
    open: { id: "articlev", inWnd: true },
    steps: async (page) => {
      const text = page.locator(".article-editor[aria-busy=false] .article-text");
      await text.click();
      await text.evaluate((el, markup) => {
        const clipboardData = new DataTransfer();
        clipboardData.setData("text/html", markup);
        el.dispatchEvent(new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true }));
      }, PARTS);
      for (const part of ["Row of pictures", "Video"]) {
        await page.getByRole("button", { name: "Add", exact: true }).click();
        await page.getByRole("menuitem", { name: part }).click();
      }
      await page.keyboard.type("No film");
      await page.keyboard.press("Enter");
      await text.locator("figure img").click();
    },
    shows: "This video link isn't valid",
  },
  "the list of parts": {
    as: "Nora Vance",
    open: { id: "articlev", inWnd: true },
    steps: async (page) => {
      await page.locator(".article-editor[aria-busy=false] .article-text").click();
      await page.keyboard.press("/");
      await page.getByRole("menuitem", { name: "Quote" }).waitFor();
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
