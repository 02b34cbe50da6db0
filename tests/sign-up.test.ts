/** Becoming somebody: from an empty browser to the first own post, and no step loses the words that open the account. */
import { expect, test } from "vitest";
import { openPage } from "./browser";
import { openNetwork } from "./network";

test.each([{}, { touch: true }] as const)("from an empty browser to a first post: %o", async (look) => {
  const network = await openNetwork("product");
  const page = await openPage(`${network.address}registration`, look);
  const name = page.getByRole("textbox", { name: "Nickname" });
  await name.fill("Nora Vance");
  await page.getByRole("button", { name: "Continue" }).click();
  await page
    .getByText(/letters|digits/i)
    .first()
    .waitFor();
  await name.fill(`pebble_${look.touch ? "b" : "a"}`);
  await page.getByRole("button", { name: "Continue" }).click();

  const words = page.locator(".phrase li");
  await expect.poll(() => words.count()).toBe(12);
  const phrase = (await words.allTextContents()).map((word) => word.trim()).join(" ");
  // Who goes now finds them again
  await page.reload();
  await expect.poll(async () => (await words.allTextContents()).map((word) => word.trim()).join(" ")).toBe(phrase);
  expect(await page.content()).not.toContain(phrase);
  await page.getByRole("button", { name: "I have written them down" }).click();
  await page.getByRole("button", { name: "Next" }).click();
  await page.getByRole("button", { name: "Continue" }).click();
  await page.locator(".feed article").first().waitFor();
  await network.close();
});
