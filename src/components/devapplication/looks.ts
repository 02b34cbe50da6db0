import type { Page } from "playwright-core";
import type { Looks } from "../../frame/looks";

const open = { href: "devapplication?id=learn.toolbox", history: true } as const;
const edit = (page: Page) => page.getByRole("button", { name: "Edit", exact: true }).click();

export default {
  "a new app, with a domain that is none": {
    as: "Nora Vance",
    open: { href: "devapplication", history: true },
    steps: async (page) => {
      await page.getByRole("textbox", { name: "Name", exact: true }).fill("Chess");
      await page.getByLabel("Domain", { exact: true }).fill("https://chess.example");
      await page.getByText("How to put your app online").click();
      await page.getByRole("button", { name: "Save" }).click();
    },
    shows: "Please enter a domain such as app.example.com",
  },
  "one's own": { as: "Nora Vance", open, shows: "Open the app" },
  "one's own, to be changed": { as: "Nora Vance", open, steps: edit, shows: "The ID can't be changed." },
  "somebody else's": { as: "Priya Raman", open, shows: "Only the author of this app can open it here" },
} satisfies Looks<"devapplication">;
