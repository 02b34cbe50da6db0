/** Collections: put together while reading, ordered, kept over a reload, published and read. */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import type { Network } from "../localnet/network";
import { openPage, smallPicture, type PageOptions } from "./browser";
import { Finger } from "./finger";
import { openNetwork, signInByForm } from "./network";

async function openAsNora(network: Network, options?: PageOptions): Promise<Page> {
  const page = await openPage("about:blank", options);
  await signInByForm(page, "Nora Vance", network);
  return page;
}

async function addFirstPost(page: Page): Promise<void> {
  await page.locator(".feed article").first().getByRole("button", { name: "More", exact: true }).click();
  await page.getByText("Add to collection").click();
  await page.getByRole("button", { name: "New collection", exact: true }).click();
}

const pick = (page: Page) => page.locator(".feed .collecting").getByRole("button", { name: "Add to collection" });

/** The window may count it before its post in the feed has changed. */
async function pickAnother(page: Page, count: number): Promise<void> {
  await pick(page).first().click();
  await page.getByRole("heading", { name: `Create a new collection ${count}` }).waitFor();
  const picked = page.locator(".feed .collecting").getByRole("button", { name: "Remove from collection" });
  await expect.poll(() => picked.count()).toBe(count);
}

test("posts are picked in the feed, ordered by mouse and keyboard, and stand in that order on the collection's page", async () => {
  const network = await openNetwork("product");
  const page = await openAsNora(network);
  const button = (name: string) => page.getByRole("button", { name, exact: true });
  await addFirstPost(page);
  await button("Add publications").click();
  await pickAnother(page, 2);
  await pickAnother(page, 3);
  await button("Open again").click();

  const cards = page.locator(".sort-card");
  const order = (shown = cards) => shown.evaluateAll((all) => all.map((card) => card.getAttribute("data-id") ?? ""));
  await expect.poll(async () => (await order()).length).toBe(3);
  const [first = "", second = "", third = ""] = await order();
  const [from, to] = [await cards.nth(0).boundingBox(), await cards.nth(2).boundingBox()];
  if (!from || !to) throw new Error("The cards can't be seen");
  await page.mouse.move(from.x + 200, from.y + 30);
  await page.mouse.down();
  await page.mouse.move(from.x + 200, to.y + 45, { steps: 15 });
  // The others make way for the one that is held over them
  await expect.poll(() => order(page.locator(".sort-card:not(.sort-dragged)"))).toEqual([second, third, first]);
  await page.mouse.up();
  await expect.poll(order).toEqual([second, third, first]);
  await cards.nth(2).getByRole("button", { name: /^Move/ }).press("Enter");
  await button("Up").press("Enter");
  await expect.poll(order).toEqual([second, first, third]);
  // The focus has moved with the card
  await page.keyboard.press("Enter");
  await expect.poll(order).toEqual([first, second, third]);

  await button("Save").click();
  await page.getByText("Collection cover is required").waitFor();
  const chooser = page.waitForEvent("filechooser");
  await page.getByRole("button", { name: "Add cover" }).click();
  await (await chooser).setFiles(smallPicture());
  await page.getByRole("textbox", { name: "Collection name" }).fill("Three of a day");
  await page.getByRole("button", { name: "Change" }).waitFor();
  // The picture has arrived on the device
  await expect.poll(() => page.evaluate(() => JSON.stringify(localStorage))).toContain("kept:");
  await page.reload();
  await addFirstPost(page);
  await expect.poll(order).toEqual([first, second, third]);
  expect(await page.getByRole("textbox", { name: "Collection name" }).inputValue()).toBe("Three of a day");
  await button("Save").click();
  await page.locator(".collection-editor").waitFor({ state: "detached" });

  const me = network.world.people.find(({ name }) => name === "Nora Vance")?.address;
  const asked = [0, "", 1, "", [], [], [], [], [], "", me];
  const newest = () => {
    const { data } = network.world.records.answer("getprofilecollections", asked) ?? {};
    const { contents } = data as { readonly contents: readonly { readonly txid: string; readonly c: string }[] };
    return contents[0];
  };
  // The editor closes as soon as the queue has it, which may be before the chain hears of it
  await expect.poll(() => decodeURIComponent(newest()?.c ?? "")).toBe("Three of a day");
  await page.goto(`${network.address}collection?c=${newest()?.txid}`);
  await page.getByRole("heading", { name: "Three of a day", level: 1 }).waitFor();
  await expect
    .poll(() => page.locator(".feed article").evaluateAll((all) => all.map(({ id }) => id)))
    .toEqual([first, second, third]);
  await network.close();
});

test("by their addresses people find their own collections, and an editor that saves", async () => {
  const network = await openNetwork("product");
  const page = await openAsNora(network);
  await page.goto(`${network.address}collections`);
  await page.getByRole("link", { name: "Ravens of the quay" }).waitFor();
  await page.goto(`${network.address}newcollection`);
  await page.getByRole("button", { name: "Save", exact: true }).click();
  await page.getByText("Collection cover is required").waitFor();
  await network.close();
});

test("a finger moves a post by its grip at once, and by its card after a rest", async () => {
  const network = await openNetwork("product");
  const page = await openAsNora(network, { touch: true });
  await addFirstPost(page);
  await page.getByRole("button", { name: "Add publications", exact: true }).click();
  await pick(page).first().click();
  await page.getByRole("heading", { name: "Create a new collection 2" }).waitFor();
  await page.getByRole("button", { name: "Open again", exact: true }).click();
  const cards = page.locator(".sort-card");
  await cards.nth(1).waitFor();
  const order = () => cards.evaluateAll((all) => all.map((card) => card.getAttribute("data-id")));
  const [first, second] = await order();
  const finger = new Finger(page);
  const drag = async (part: string, rest: number) => {
    await finger.press(`.sort-card >> nth=0 >> ${part}`);
    // By the page's own clock: it has noticed the rest before the finger moves
    await page.evaluate((time) => new Promise((resolve) => setTimeout(resolve, time)), rest);
    await finger.move(0, 80, 12);
    await finger.lift();
  };
  await drag(".sort-grip", 0);
  await expect.poll(order).toEqual([second, first]);
  await drag(".person-text", 300);
  await expect.poll(order).toEqual([first, second]);
  await network.close();
});

test("posts go on coming into a collection that another window changes, until its editor is closed", async () => {
  const network = await openNetwork("product");
  const page = await openPage("about:blank");
  await page.clock.install();
  await signInByForm(page, "Nora Vance", network);
  await addFirstPost(page);
  await page.getByRole("button", { name: "Add publications", exact: true }).click();
  const other = await page.context().newPage();
  await other.goto(network.address);
  await addFirstPost(other);
  const name = other.getByRole("textbox", { name: "Collection name" });
  await name.fill("By two");
  await pick(page).first().click();
  await other.getByRole("heading", { name: "Create a new collection 2" }).waitFor();
  expect(await name.inputValue()).toBe("By two");
  await page.getByRole("button", { name: "Open again" }).click();
  // A note lies over the button for some seconds
  await page.clock.fastForward(5000);
  await page.getByRole("button", { name: "Cancel", exact: true }).click();
  await pick(page).first().waitFor({ state: "detached" });
  await network.close();
});
