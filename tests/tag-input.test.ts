/** The tag input in the application: what is typed, pasted and chosen reaches the screen that keeps the list, in its normal form. */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { openPage, started } from "./browser";
import { openNetwork } from "./network";

/** Opens it for a list that takes no more than so many tags. */
async function openInput(page: Page, most: number): Promise<void> {
  await page.evaluate(async (limit) => {
    const el = document.querySelector<HTMLElement>("#content");
    if (!el) return;
    const list: string[] = [];
    const add = (tag: string) => {
      if (list.length < limit && !list.includes(tag)) list.push(tag);
    };
    const remove = (tag: string) => list.splice(list.indexOf(tag), 1);
    Object.assign(window, { list });
    await window.app.nav.api.load({
      id: "taginput",
      el,
      essenseData: {
        tags: () => list,
        addTag: add,
        addTags: (tags) => tags.forEach(add),
        removeTag: remove,
        removeTags: (tags) => tags.forEach(remove),
      },
    });
  }, most);
}

test("on phones a word that somebody leaves in the search becomes a tag", async () => {
  const network = await openNetwork("samples");
  try {
    const page = await openPage("about:blank", { touch: true });
    await page.addInitScript(() => (window.hasRealScreens = true));
    await page.goto(`${network.address}page404`);
    await started(page);
    await openInput(page, 6);
    await page.getByRole("button", { name: "Add topics or tags" }).click();
    await page.getByRole("searchbox").fill("sunlight");
    await page.getByRole("dialog").getByRole("button", { name: "Back" }).click();
    await page.getByRole("button", { name: "Remove #sunlight" }).waitFor();
  } finally {
    await network.close();
  }
});

test("tags come from typing, pasting and topics, and a topic goes as a whole", async () => {
  const network = await openNetwork("samples");
  try {
    const page = await openPage("about:blank");
    await page.addInitScript(() => (window.hasRealScreens = true));
    await page.goto(`${network.address}page404`);
    await started(page);
    await openInput(page, 6);
    const list = () => page.evaluate(() => Reflect.get(window, "list") as readonly string[]);
    const field = page.getByRole("searchbox", { name: "Add topics or tags" });
    const chips = page.getByRole("button", { name: /^Remove / });

    await field.pressSequentially("Travel,New York");
    expect([await list(), await field.inputValue()]).toEqual([["travel", "new"], "York"]);
    await field.fill("#red #car");
    await page.keyboard.press("Enter");
    expect([await list(), await field.inputValue()]).toEqual([["travel", "new", "red_car"], ""]);
    await field.pressSequentially("?");
    await page.keyboard.press("Enter");
    expect(await list()).toHaveLength(3);

    await field.pressSequentially("memes/f");
    await page.getByRole("option", { name: "Memes/Funny" }).click();
    await expect.poll(list).toEqual(["travel", "new", "red_car", "funny", "memes"]);
    await expect.poll(() => chips.count()).toBe(4);
    // The list is full with the next one. What it refuses isn't shown as taken
    await field.pressSequentially("sea sun ");
    await expect.poll(() => chips.count()).toBe(5);

    await page.getByRole("button", { name: "Remove Memes/Funny" }).click();
    await expect.poll(list).toEqual(["travel", "new", "red_car", "sea"]);
    await expect.poll(() => chips.count()).toBe(4);

    // Some keyboards of phones hand over a word together with the space behind it
    const keyboard = await page.context().newCDPSession(page);
    await field.fill("");
    await keyboard.send("Input.imeSetComposition", { text: "trip", selectionStart: 4, selectionEnd: 4 });
    await keyboard.send("Input.insertText", { text: "trip " });
    expect([(await list()).at(-1), await field.inputValue()]).toEqual(["trip", ""]);
  } finally {
    await network.close();
  }
});
