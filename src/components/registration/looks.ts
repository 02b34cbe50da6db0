import type { Page } from "playwright-core";
import type { Looks } from "../../frame/looks";

const open = { id: "registration", href: "registration", history: true } as const;

/** Each look signs up somebody else. */
async function beSomebody(page: Page): Promise<void> {
  await page.getByRole("textbox", { name: "Nickname" }).fill(`reed_${Math.random().toString(36).slice(2, 10)}`);
  await page.getByRole("button", { name: "Continue" }).click();
  await page.locator(".phrase").waitFor();
}

export default {
  "the first step": { open, shows: "What shall we call you?" },
  "in a window": { open: { id: "registration", inWnd: true, essenseData: {} }, shows: "What shall we call you?" },
  "after a press that needs an account": {
    open: { id: "registration", inWnd: true, essenseData: { isForAct: true } },
    shows: "Already a Member? Sign In",
  },
  "the words": { open, steps: beSomebody, shows: "Twelve words open your account" },
  "whom to read": {
    open,
    steps: async (page) => {
      await beSomebody(page);
      await page.getByRole("button", { name: "Later" }).click();
      await page.getByRole("button", { name: "Follow: Tilda Brimm" }).click();
    },
    shows: "Follow Popular Bloggers",
  },
} satisfies Looks<"registration">;
