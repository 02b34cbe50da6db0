import type { Looks } from "../../frame/looks";

export default {
  "one's own profile": { as: "Nora Vance", open: { id: "test", inWnd: true }, shows: "Nickname" },
  "as a page, with something changed": {
    as: "Nora Vance",
    open: { id: "test", href: "test", history: true },
    steps: (page) => page.getByRole("textbox", { name: "Website" }).fill("https://example.com/a/long/way"),
    shows: "Save",
  },
  "a name of one's own for the first time": { open: { id: "test", inWnd: true }, shows: "You must create name" },
  "another donation address": {
    as: "Nora Vance",
    open: { id: "test", inWnd: true },
    async steps(page) {
      await page.getByRole("button", { name: "Add a donation address" }).click();
      await page.getByRole("textbox", { name: "Address" }).fill("0x12");
      await page.getByRole("combobox", { name: "Currency" }).focus();
    },
    shows: "This isn't a complete BTC address",
  },
} satisfies Looks<"test">;
