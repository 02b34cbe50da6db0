import type { Page } from "playwright-core";
import type { Looks } from "../../frame/looks";

const open = { href: "application?id=learn.toolbox", history: true } as const;
const as = "Wren Okafor";

async function install(page: Page): Promise<void> {
  await page.getByRole("button", { name: "Install" }).click();
  await page.locator(".notactive").waitFor();
}

async function openReviews(page: Page): Promise<void> {
  await install(page);
  await page.getByRole("button", { name: "Ratings and reviews" }).click();
}

export default {
  "not installed yet, for a visitor": { open, shows: "I pressed every button" },
  "an opened app": { as, open, steps: install, shows: "Toolbox" },
  "over another page": {
    as,
    open: { id: "application", inWnd: true, essenseData: { application: "learn.toolbox", inWnd: true } },
    steps: install,
    shows: "Toolbox",
  },
  "its author's switch": {
    as: "Nora Vance",
    open,
    async steps(page) {
      await page.evaluate(async () => {
        const host = await window.app.apps.host();
        const { application } = await host.get.application("learn.toolbox");
        await host.install({ ...application, tscope: application.scope });
      });
      await page.getByRole("switch").waitFor();
    },
    shows: "Development Environment",
  },
  "its reviews": { as, open, steps: openReviews, shows: "Finally an example" },
  "stars for it": {
    as,
    open,
    async steps(page) {
      await openReviews(page);
      await page.getByRole("button", { name: "Rate the app" }).click();
      await page.getByRole("button", { name: "4 stars" }).click();
    },
    shows: "Send rating",
  },
  "nobody knows it": { open: { ...open, href: "application?id=no.such.app" }, shows: "This app doesn't answer" },
} satisfies Looks<"application">;
