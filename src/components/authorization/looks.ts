import type { Looks } from "../../frame/looks";

export default {
  "as a page": { open: { id: "authorization", history: true }, shows: "Your Private Login Key" },
  "in a window, after a wrong phrase": {
    open: { id: "authorization", inWnd: true },
    async steps(page) {
      await page.getByLabel("Your Private Login Key").fill("no phrase");
      await page.getByRole("dialog").getByRole("button", { name: "Sign In", exact: true }).click();
    },
    shows: "This private key is not valid",
  },
} satisfies Looks<"authorization">;
