import type { Looks } from "../../frame/looks";

export default {
  "with an invitation": {
    open: { id: "welcome", href: "welcome", history: true },
    steps: async (page) => {
      await page.evaluate(async () => {
        const [someone] = window.app.meta.suggestedAccounts?.["en"] ?? [];
        window.app.platform.matrixchat.connectWith = typeof someone === "string" ? someone : undefined;
        await window.app.reload({ current: true });
      });
    },
    shows: "invites you to a chat",
  },
  "in a window": { open: { id: "welcome", inWnd: true }, shows: "Welcome to Corvella" },
} satisfies Looks<"welcome">;
