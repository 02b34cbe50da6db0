/** Articles: written, kept, found again, published and read. */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { expectAccessible } from "./accessible";
import { holdRequests, openPage } from "./browser";
import { openNetwork } from "./network";

test("an article is kept while it is written, is back after a reload, and reads as it was written", async () => {
  const network = await openNetwork("product");
  const page = await beginArticle(network);
  await page.reload();
  await page.locator(".ce-paragraph", { hasText: "piece of lead" }).waitFor();

  await publish(page);
  // Its card shows before the chain has it
  await page.locator(".article-editor").waitFor({ state: "detached" });
  const card = page.locator(".feed article").filter({ hasText: "The comma that stopped a ferry" });
  await card.first().waitFor();
  network.world.chain.mine();
  await card
    .getByRole("link", { name: /The comma that stopped a ferry/ })
    .first()
    .click();
  await page.locator(".article_body p", { hasText: "In 1894 a single piece" }).waitFor();
  // Nobody reads what is just fading
  await page.getByText("SUCCESS", { exact: true }).waitFor({ state: "detached" });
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

test("whoever leaves right after a letter, or writes on elsewhere while it is being published, finds each word again", async () => {
  const network = await openNetwork("product");
  const page = await beginArticle(network);
  await page.waitForURL(/art=/);
  const address = page.url();
  await page.keyboard.type(" Nobody knew.");
  await page.goBack();
  await page.locator(".article-editor").waitFor({ state: "detached" });
  // The editor's parts tell of the last letters half a second late
  await page.evaluate(() => new Promise((resolve) => setTimeout(resolve, 1000)));
  await page.goto(address);
  await page.locator(".article-editor[aria-busy=false] .ce-paragraph", { hasText: "missing. Nobody knew." }).waitFor();

  const other = await page.context().newPage();
  await other.goto(address);
  const written = other.locator(".article-editor[aria-busy=false] .ce-paragraph");
  await written.filter({ hasText: "Nobody knew." }).waitFor();
  const release = await holdRequests(page, "**/rpc/sendrawtransactionwithmessage");
  await publish(page);
  await page.locator(".article-editor[aria-busy=true]").waitFor();
  // A window over it would be taken for the editor's own, and an empty page stay
  expect(await page.getByRole("button", { name: "My Longreads" }).first().isDisabled()).toBe(true);
  await written.click();
  await other.keyboard.press("End");
  await other.keyboard.type(" Nora did.");
  await written.filter({ hasText: "Nora did." }).waitFor();
  release();
  await page.locator(".article-editor").waitFor({ state: "detached" });
  // It has become an article of its own
  await expect.poll(() => articleOf(other.url())).not.toBe(articleOf(address));
  await other.reload();
  await written.filter({ hasText: "Nora did." }).waitFor();

  // A window that shows what is published now begins a new one
  const third = await page.context().newPage();
  await third.goto(other.url());
  await third.locator(".article-editor[aria-busy=false] .ce-paragraph", { hasText: "Nora did." }).waitFor();
  await publish(other);
  await expect.poll(() => third.getByRole("textbox", { name: "Caption" }).inputValue()).toBe("");
  await network.close();
});

test("who leaves while an article is being published, opens it again and writes on keeps each word, in one draft", async () => {
  const network = await openNetwork("product");
  const page = await beginArticle(network);
  await pastePicture(page);
  const release = await holdRequests(page, "**/images/upload");
  await publish(page);
  await page.locator(".article-editor[aria-busy=true]").waitFor();
  await page.goBack();
  await page.locator(".article-editor").waitFor({ state: "detached" });

  await page.getByRole("button", { name: "Write an article" }).click();
  await page.locator(".article-editor[aria-busy=false] .ce-block").first().waitFor();
  await page.getByRole("button", { name: "go to last draft" }).click();
  const written = page.locator(".article-editor[aria-busy=false] .ce-paragraph");
  await written.filter({ hasText: "went missing." }).click();
  await page.keyboard.press("End");
  const before = articleOf(page.url());
  release();
  // It is published in the middle of that
  for (let letters = 0; articleOf(page.url()) === before && letters < 2000; letters += 1)
    await page.keyboard.type("a", { delay: 20 });
  await page.keyboard.type(" Nora did.");
  await page.getByText("Draft saved").waitFor();
  await page.goto(`${network.address}articlev`);
  await page.getByRole("button", { name: "My Longreads" }).first().click();
  await page.locator(".draft-open").click();
  await written.filter({ hasText: /missing\.a+ Nora did\./ }).waitFor();
  await network.close();
});

test("a picture's frame and half an address are back after the page is killed, and that goes out only as a whole link", async () => {
  const network = await openNetwork("product");
  const page = await beginArticle(network);
  await pastePicture(page);
  await page.locator(".image-tool__image-picture").click();
  await page.locator(".ce-toolbar__settings-btn").click();
  await page.locator(".ce-popover-item", { hasText: "With border" }).click();
  await page.reload();
  await page.locator(".article-editor[aria-busy=false] .image-tool--withBorder").waitFor();

  await page.locator(".ce-paragraph").last().click();
  await page.keyboard.press("End");
  await page.keyboard.press("Enter");
  await page.locator(".ce-toolbar__plus").click();
  await page.locator(".ce-popover-item", { hasText: "Link" }).click();
  const typed = "https://lead.example/?a=1&b=<2";
  await page.getByPlaceholder("Add link to external site").pressSequentially(typed);
  const again = await page.context().newPage();
  await page.close();
  await again.goto(page.url());
  const field = again.locator(".article-editor[aria-busy=false]").getByPlaceholder("Add link to external site");
  await expect.poll(() => field.inputValue()).toBe(typed);

  await publish(again);
  await again.locator(".toast", { hasText: "Add link to external site" }).waitFor();
  expect(await field.evaluate((el) => el === document.activeElement)).toBe(true);
  await again.keyboard.press("End");
  await again.keyboard.type("3");
  await again.keyboard.press("Enter");
  await again.locator(".article-part", { hasText: `${typed}3` }).waitFor();
  await publish(again);
  await again.locator(".article-editor").waitFor({ state: "detached" });
  await again
    .getByRole("link", { name: /The comma that stopped a ferry/ })
    .first()
    .click();
  expect(await again.locator(".article_link_custom").innerText()).toContain(`${typed}3`);
  await network.close();
});

test("a window that hears late that its article is published goes on in a new one, with each letter", async () => {
  const network = await openNetwork("product");
  const page = await beginArticle(network);
  const other = await page.context().newPage();
  await other.addInitScript(() => {
    const late = new WeakSet<Event>();
    addEventListener("storage", (event) => {
      if (late.has(event)) return;
      event.stopImmediatePropagation();
      const { key, newValue, oldValue, storageArea, url } = event;
      const again = new StorageEvent("storage", { key, newValue, oldValue, storageArea, url });
      late.add(again);
      setTimeout(() => dispatchEvent(again), 3000);
    });
  });
  await other.goto(page.url());
  const written = other.locator(".article-editor[aria-busy=false] .ce-paragraph");
  await written.filter({ hasText: "went missing." }).click();
  await other.keyboard.press("End");
  await publish(page);
  await page.locator(".article-editor").waitFor({ state: "detached" });
  await other.keyboard.type(" Nora did.");
  const before = articleOf(other.url());
  await expect.poll(() => articleOf(other.url())).not.toBe(before);
  await other.keyboard.type(" So she said.");
  await other.getByText("Draft saved").waitFor();
  await other.getByRole("button", { name: "My Longreads" }).first().click();
  await other.locator(".draft-open").click();
  await written.filter({ hasText: "missing. Nora did. So she said." }).waitFor();
  await network.close();
});

function articleOf(address: string): string | null {
  return new URL(address).searchParams.get("art");
}

async function beginArticle(network: Awaited<ReturnType<typeof openNetwork>>): Promise<Page> {
  const page = await openPage(`${network.address}authorization`);
  const phrase = network.world.people.find(({ name }) => name === "Nora Vance")?.phrase ?? "";
  await page.getByLabel("Your Private Login Key").fill(phrase);
  await page.getByRole("button", { name: "Sign In", exact: true }).click();
  await page.getByRole("button", { name: "What's new?" }).click();
  await page.getByRole("button", { name: "Write an article" }).click();
  const tags = page.locator(".article-editor").getByRole("searchbox", { name: "Add topics or tags" });
  await tags.fill("letterpress");
  await tags.press("Enter");
  await page.locator(".article-editor").getByText("#letterpress").waitFor();
  await page.getByRole("textbox", { name: "Caption" }).fill("The comma that stopped a ferry");
  await page.getByRole("textbox", { name: "Caption" }).press("Tab");
  await page.locator(".ce-paragraph").first().click();
  await page.keyboard.type("In 1894 a single piece of lead went missing.");
  await page.getByText("Draft saved").waitFor();
  return page;
}

async function pastePicture(page: Page): Promise<void> {
  await page.keyboard.press("Enter");
  await page
    .locator(".ce-paragraph")
    .last()
    .evaluate(async (el) => {
      const picture = await new Promise<Blob | null>((resolve) => document.createElement("canvas").toBlob(resolve));
      const clipboardData = new DataTransfer();
      if (picture) clipboardData.items.add(new File([picture], "a.png", { type: "image/png" }));
      el.dispatchEvent(new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true }));
    });
  await page.locator(".image-tool__image-picture").waitFor();
}

async function publish(page: Page): Promise<void> {
  await page.getByRole("button", { name: "Publish" }).click();
  await page.getByRole("button", { name: "Yes" }).click();
}
