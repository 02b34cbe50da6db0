import type { Page } from "playwright-core";
import type { Looks } from "../../frame/looks";

const type = async (page: Page, pin: string) => {
  for (const digit of pin) await page.keyboard.press(digit);
};

export default {
  "a new PIN that differs": {
    as: "Nora Vance",
    open: { id: "pinlock", inWnd: true, essenseData: { mode: "set" } },
    async steps(page) {
      await page.getByText("Create a PIN code").waitFor();
      await type(page, "1234");
      await page.getByText("Repeat the PIN code").waitFor();
      await type(page, "1243");
    },
    shows: "PIN codes do not match",
  },
  "a PIN is set": {
    as: "Nora Vance",
    open: { id: "pinlock", inWnd: true, essenseData: { mode: "set" } },
    async steps(page) {
      await page.getByText("Create a PIN code").waitFor();
      await type(page, "1234");
      await page.getByText("Repeat the PIN code").waitFor();
      await type(page, "1234");
    },
    shows: "Lock after",
  },
  "locked, after three wrong PINs": {
    as: "Nora Vance",
    async steps(page) {
      await lock(page);
      for (const left of [4, 3, 2]) {
        await type(page, "0000");
        await page.evaluate(async (rest) => {
          const pinlock = await window.app.sdk.pinlock.load();
          while (pinlock.info().left !== rest) await new Promise((resolve) => setTimeout(resolve, 20));
        }, left);
        // Keys that are pressed while a PIN is being checked don't count
        await page.locator('.pin[aria-busy="false"][aria-label="Entered 0 of 4"]').waitFor();
      }
    },
    shows: "attempts left: 2",
  },
  "blocked, and asked whether to sign out": {
    as: "Nora Vance",
    async steps(page) {
      await lock(page);
      await page.evaluate(async () => {
        const pinlock = await window.app.sdk.pinlock.load();
        for (const pin of ["0000", "0001", "0002", "0003", "0004"]) await pinlock.verify(pin);
      });
      await page.getByText("Too many attempts").first().waitFor();
      await page.getByRole("button", { name: "Forgot PIN code?" }).click();
    },
    shows: "Without them, access to the account will be lost forever",
  },
} satisfies Looks<"pinlock">;

async function lock(page: Page): Promise<void> {
  await page.evaluate(async () => {
    const pinlock = await window.app.sdk.pinlock.load();
    await pinlock.set("1234");
    pinlock.lock();
  });
  await page.getByText("Enter PIN code").waitFor();
}
