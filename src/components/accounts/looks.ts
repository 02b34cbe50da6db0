import type { Page } from "playwright-core";
import type { Looks } from "../../frame/looks";

const open = { id: "accounts", inWnd: true } as const;

/** Adds an account whose words have never been used. */
async function addSecond(page: Page): Promise<void> {
  await page.getByRole("button", { name: "Add Account" }).click();
  await page
    .getByRole("dialog")
    .getByRole("textbox")
    .or(page.getByRole("dialog").locator("#secret"))
    .last()
    .fill(`${"abandon ".repeat(11)}about`);
  await page.getByRole("button", { name: "Add", exact: true }).click();
}

export default {
  "two accounts": { as: "Nora Vance", open, steps: addSecond, shows: "Nora Vance" },
  "the keys of the present one": {
    as: "Nora Vance",
    open: { ...open, essenseData: { dumpkey: true } },
    shows: "Whoever sees this key can write",
  },
  "the question before one goes": {
    as: "Nora Vance",
    open,
    async steps(page) {
      await addSecond(page);
      await page.getByRole("button", { name: /from this device$/ }).click();
    },
    shows: "Do you really want to remove this address from this device?",
  },
} satisfies Looks<"accounts">;
