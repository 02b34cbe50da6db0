/** Articles: written, kept, found again, published and read. */
import { expect, test } from "vitest";
import { expectAccessible } from "./accessible";
import { openPage } from "./browser";
import { openNetwork } from "./network";

test("an article is kept while it is written, is back after a reload, and reads as it was written", async () => {
  const network = await openNetwork("product");
  const page = await openPage(`${network.address}authorization`);
  const phrase = network.world.people.find(({ name }) => name === "Nora Vance")?.phrase ?? "";
  await page.getByLabel("Your Private Login Key").fill(phrase);
  await page.getByRole("button", { name: "Sign In", exact: true }).click();
  await page.getByRole("button", { name: "What's new?" }).click();
  await page.getByRole("button", { name: "Write an article" }).click();
  await page.getByRole("textbox", { name: "Caption" }).fill("The comma that stopped a ferry");
  await page.getByRole("textbox", { name: "Caption" }).press("Tab");
  await page.locator(".ce-paragraph").first().click();
  await page.keyboard.type("In 1894 a single piece of lead went missing.");
  await page.getByText("Draft saved").waitFor();
  await page.reload();
  await page.locator(".ce-paragraph", { hasText: "piece of lead" }).waitFor();

  const tags = page.getByRole("searchbox", { name: "Add topics or tags" }).last();
  await tags.fill("letterpress");
  await tags.press("Enter");
  await page.getByText("#letterpress").first().waitFor();
  await page.getByRole("button", { name: "Publish" }).click();
  await page.getByRole("button", { name: "Yes" }).click();
  const card = page.locator(".feed article").filter({ hasText: "The comma that stopped a ferry" });
  await card.first().waitFor();
  network.world.chain.mine();
  await card
    .getByRole("link", { name: /The comma that stopped a ferry/ })
    .first()
    .click();
  await page.locator(".article_body p", { hasText: "In 1894 a single piece" }).waitFor();
  await expectAccessible(page);
  expect(await page.locator(".article_body").count()).toBe(1);

  await page.getByRole("dialog").getByText("Post is waiting for").waitFor({ state: "detached" });
  // To be changed it stands there whole, and unchanged it isn't published again
  await page.getByRole("dialog").getByRole("button", { name: "More" }).first().click();
  await page.getByRole("menuitem", { name: "Edit post" }).click();
  await page.locator(".article-editor[aria-busy=false] .ce-paragraph", { hasText: "piece of lead" }).waitFor();
  await page.getByRole("button", { name: "Save", exact: true }).click();
  await page.getByRole("button", { name: "Yes" }).click();
  await page.getByText("No changes").waitFor();
  await network.close();
});
