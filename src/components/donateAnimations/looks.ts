import type { Looks } from "../../frame/looks";

export default {
  "a donation": {
    as: "Nora Vance",
    open: { id: "donateAnimations", inWnd: true },
    async steps(page) {
      // Half faded between two alerts, words are hard to read for a moment
      await page.addStyleTag({ content: ".donation-alert { transition: none !important; opacity: 1 !important }" });
      await page.evaluate(() => {
        const alert = { senderName: "Marta", senderMessage: "For the bread", value: 5 };
        for (let time = 0; time < 20; time++) window.app.platform.donateAnimation?.inqueue(alert);
      });
    },
    shows: "For the bread",
  },
} satisfies Looks<"donateAnimations">;
