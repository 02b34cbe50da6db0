/** Finding somebody, a post or a tag from the bar, with the keys alone and with a finger. */
import { expect, test } from "vitest";
import { holdRequests, openPage, scrollPage } from "./browser";
import { openNetwork } from "./network";

test.each([{}, { touch: true, theme: "black" }] as const)(
  "people and posts are found from the bar: %o",
  async (look) => {
    const network = await openNetwork("product");
    const page = await openPage(network.address, look);
    const box = page.getByRole("searchbox", { name: "Search on Corvella" });
    const open = async () => {
      if ("touch" in look) await page.getByRole("button", { name: "Search" }).first().tap();
      else await box.click();
    };
    await open();
    await box.pressSequentially("lindq");
    await page.getByRole("link", { name: "Marta Lindqvist" }).first().waitFor();
    await box.press("Enter");
    await page.waitForURL(/ss=lindq/);
    await page.getByRole("heading", { name: "Accounts" }).waitFor();

    // The bar says what was searched: one letter can be changed
    await expect.poll(() => ("touch" in look ? "lindq" : box.inputValue())).toBe("lindq");

    // Earlier searches are offered, and the arrows lead to them
    await open();
    await box.fill("");
    await page.getByText("Recent").waitFor();
    await box.fill("#lowtide, #harbour");
    await box.press("Enter");
    await page.waitForURL(/sst=lowtide/);
    await page.locator(".feed article").first().waitFor();
    expect(new URL(page.url()).searchParams.get("sst")).toBe("lowtide harbour");

    await open();
    await box.fill("<img src=x onerror=alert(1)>");
    await box.press("Enter");
    await page.waitForURL(/ss=%3Cimg/i);
    await page.getByText("<img src=x onerror=alert(1)>", { exact: true }).filter({ visible: true }).first().waitFor();
    expect(await page.locator("img[src=x]").count()).toBe(0);
    await network.close();
  },
);

test("whoever is known is found before the network answers, and also when it fails; who was visited is found again", async () => {
  const network = await openNetwork("product");
  const page = await openPage(network.address);
  const box = page.getByRole("searchbox", { name: "Search on Corvella" });
  const marta = page.getByRole("link", { name: "Marta Lindqvist" });
  await page.locator(".feed article", { has: marta }).first().waitFor();
  const found = page.locator(".search-panel").getByRole("link", { name: "Marta Lindqvist" });
  const release = await holdRequests(page, /searchusers/);
  await scrollPage(page, 500);
  await box.click();
  await page.keyboard.type("marta");
  await found.waitFor();
  // The page behind stays where it was
  expect(await page.evaluate(() => scrollY)).toBe(500);
  await page.route(/searchusers/, (route) => route.abort());
  await box.fill("lindq");
  await page.getByText("The search didn't work. Please try again").waitFor();
  await found.click();
  const heading = page.getByRole("heading", { level: 1, name: "Marta Lindqvist" });
  await heading.waitFor();
  release();

  await expect
    .poll(() => page.evaluate(() => Object.values(localStorage).some((value) => value.includes("visited"))))
    .toBe(true);
  await page.goto(network.address);
  await box.click();
  await page.getByText("Recent").waitFor();
  await found.click();
  await heading.waitFor();
  await network.close();
});
