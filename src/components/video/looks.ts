import type { Looks } from "../../frame/looks";

const open = { href: "video", history: true } as const;

export default {
  "the film": { open, shows: "Join the mailing list" },
  "for those who want news": {
    open,
    steps: async (page) => {
      await page.getByRole("button", { name: "Join the mailing list" }).click();
      await page.getByRole("button", { name: "Join", exact: true }).click();
    },
    shows: "Your name",
  },
} satisfies Looks<"video">;
