import type { Looks } from "../../frame/looks";

export default {
  "as a page": { open: { href: "transportsmanagement", history: true }, shows: "External proxy" },
  "on a phone, with changes that wait": {
    steps: async (page) => {
      await page.evaluate(async () => {
        const { app } = window;
        const tor = { settings: () => ({ torMode: "AUTO", bridgeType: "NONE" }) };
        const shell = { ...app.shell, kind: "phone", ios: false, plugins: { ...app.shell.plugins, tor } };
        Object.defineProperty(app, "shell", { value: shell });
        await app.nav.api.load({ id: "transportsmanagement", inWnd: true });
      });
      await page.getByText("Always", { exact: true }).click();
      await page.getByRole("switch", { name: "Use SnowFlake" }).check();
    },
    shows: "Discard changes",
  },
} satisfies Looks<"transportsmanagement">;
