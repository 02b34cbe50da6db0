/** Writing posts: nothing that was typed is lost, whatever happens to the page, the network or the chain. */
import type { Page } from "playwright-core";
import { beforeEach, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import { expectAccessible } from "./accessible";
import { firstFrame, holdRequests, openPage, smallPicture, type PageOptions } from "./browser";
import { Finger } from "./finger";
import { confirmSent, openNetwork, postsOf, signInByForm } from "./network";

let network: Network;

beforeEach(async () => {
  network = await openNetwork("product");
  return () => network.close();
});

async function openAsNora(options?: PageOptions): Promise<Page> {
  const page = await openPage("about:blank", options);
  await signInByForm(page, "Nora Vance", network);
  return page;
}

const field = (page: Page) => page.getByRole("textbox", { name: "What's new?" });
const WORDS = "The ferryman waits for nobody but the fog #river, #slowbread";

test("a post with tags from its words stands in the feed at once, and its draft is gone", async () => {
  const page = await openAsNora();
  // As in Safari, where lists keep the reader's place themselves
  await page.evaluate(() => Object.assign(CSS, { supports: (name: string) => name !== "overflow-anchor" }));
  await page.getByRole("button", { name: "What's new?" }).click();
  await field(page).pressSequentially(`${WORDS} `);
  await page.getByText("#river", { exact: true }).first().waitFor();
  await page.getByText("Draft saved").waitFor();
  await page.getByRole("button", { name: "Add a poll" }).click();
  await page.getByRole("textbox", { name: "Question" }).fill("Fog or rain?");
  await page.getByRole("button", { name: "Create" }).click();
  await page.getByRole("button", { name: "Post", exact: true }).click();
  await page.getByRole("button", { name: "What's new?" }).waitFor();
  const post = page.locator(".feed article").filter({ hasText: "The ferryman waits" });
  await post.getByText("#river").first().waitFor();
  expect(await page.evaluate(() => scrollY)).toBe(0);
  await page.reload();
  await post.getByText("Fog or rain?").waitFor();
  await confirmSent(network);
  await holdRequests(page, /create-widgets/);
  await page.reload({ waitUntil: "commit" });
  await page.getByRole("button", { name: "What's new?" }).click();
  await page.locator("textarea:focus").waitFor();
  // The next presses of somebody who presses quickly land beside the field
  for (const clickCount of [2, 3]) {
    await page.mouse.down({ clickCount });
    await page.mouse.up({ clickCount });
  }
  await page.keyboard.type("Fog");
  expect(await field(page).inputValue()).toBe("Fog");
});

test("a pasted link shows at once what it leads to", async () => {
  const page = await openAsNora({ permissions: ["clipboard-read", "clipboard-write"] });
  await page.goto(`${network.address}share`);
  await field(page).focus();
  const paste = async (words: string) => {
    await page.evaluate((copied) => navigator.clipboard.writeText(copied), words);
    await page.keyboard.press("ControlOrMeta+v");
  };
  const card = page.locator(".write-post .link-card");
  const link = () => card.getAttribute("href");
  // The wrong one is replaced, with the words before it, or taken back
  await paste("Look at https://slowrepair.example/patch-a-tube");
  await card.waitFor();
  await page.keyboard.press("ControlOrMeta+a");
  await paste("See https://slowrepair.example/true-a-wheel");
  await expect.poll(link).toBe("https://slowrepair.example/true-a-wheel");
  await field(page).fill("");
  await page.getByRole("button", { name: "Remove the link" }).click();
  await field(page).focus();
  await paste("https://slowrepair.example/true-a-wheel");
  await card.waitFor();
  await page.keyboard.press("ControlOrMeta+z");
  await card.waitFor({ state: "detached" });
  // Phones' keyboards have a clipboard of their own
  await page.keyboard.insertText("https://slowrepair.example/true-a-wheel");
  await card.waitFor();

  // Its end is typed or cut off
  await page.keyboard.type("?from=here and ");
  await expect.poll(link).toBe("https://slowrepair.example/true-a-wheel?from=here");
  await field(page).fill("");
  await page.keyboard.type("Round ");
  expect(await link()).toContain("true-a-wheel");
});

test("a post that goes out while its writer is elsewhere stands in the feed when they come back", async () => {
  const page = await openAsNora();
  const release = await holdRequests(page, /sendrawtransaction/);
  await page.getByRole("button", { name: "What's new?" }).click();
  await field(page).fill(WORDS);
  await page.getByRole("button", { name: "Post", exact: true }).click();
  const post = page.locator(".feed article").filter({ hasText: "The ferryman waits" });
  await post.getByText("This publication will soon be sent").waitFor();
  await page.getByRole("link", { name: "Top posts" }).click();
  await page.getByRole("heading", { name: "Top posts" }).waitFor();
  const nothingWaits = page.getByRole("button", { name: "My activity", exact: true });
  expect(await nothingWaits.count()).toBe(0);
  release();
  await confirmSent(network);
  await nothingWaits.waitFor();
  await page.goBack();
  await post.waitFor();
});

test.for([{}, { touch: true }])("the field for tags moves no button that somebody is pressing: %o", async (options) => {
  const page = await openAsNora(options);
  const release = await holdRequests(page, /\/taginput-/);
  await page.goto(`${network.address}share`, { waitUntil: "commit" });
  const button = page.getByRole("button", { name: "Add pictures" }).first();
  await page.getByText("Publish later").waitFor();
  const before = await button.boundingBox();
  release();
  await page.locator(".tag-input").waitFor();
  expect(await button.boundingBox()).toEqual(before);
});

test.for([{}, { touch: true }])("the line that somebody writes isn't behind the buttons: %o", async (options) => {
  const page = await openAsNora(options);
  await page.goto(`${network.address}share`);
  await field(page).waitFor();
  await firstFrame(page);
  await field(page).fill("The ferry waits\n".repeat(60));
  await page.keyboard.type("for nobody");
  const end = await field(page).evaluate((words) => words.getBoundingClientRect().bottom);
  expect(end).toBeLessThan((await page.locator(".write-bar").boundingBox())?.y ?? 0);
});

test("words and pictures are back after a reload, in other windows, and after the chain's no", async () => {
  const page = await openAsNora();
  await page.getByRole("button", { name: "What's new?" }).click();
  await field(page).fill(WORDS);
  const chooser = page.waitForEvent("filechooser");
  await page.getByRole("button", { name: "Add pictures" }).first().click();
  await (await chooser).setFiles(smallPicture());
  await page.getByRole("img", { name: /Picture 1/ }).waitFor();
  // The words were saved before it came. It lies on the device, or has been uploaded by now
  await expect.poll(() => page.evaluate(() => JSON.stringify(localStorage))).toMatch(/images\W+(?:kept|http)/);
  await page.getByText("Draft saved").waitFor();
  await page.reload();
  await page.locator(".write-closed").click();
  await expect.poll(() => field(page).inputValue()).toBe(WORDS);
  await page.getByRole("img", { name: /Picture 1/ }).waitFor();

  network.proxy.faults.next("sendrawtransactionwithmessage", { refuse: 2 });
  await page.getByRole("button", { name: "Post", exact: true }).click();
  await page.getByRole("alert").first().waitFor();
  expect(await field(page).inputValue()).toBe(WORDS);
  await page.reload();
  await page.locator(".write-closed").click();
  await expect.poll(() => field(page).inputValue()).toBe(WORDS);
});

test("the button that leads to the field outlasts the way there, or some screen readers would miss it", async () => {
  const page = await openAsNora();
  const seen = await page.locator(".write-closed").evaluateHandle((button) => {
    // On a busy machine the button's time would be over before the next frame
    const { setTimeout: set } = window;
    const slowly = (action: TimerHandler, time = 0, ...rest: unknown[]) => set(action, time * 5, ...rest);
    Object.assign(window, { setTimeout: slowly });
    const found: boolean[] = [];
    document.addEventListener("focusin", ({ target }) => {
      const look = () => found.push(button.isConnected);
      // Not in the same frame
      if (target !== button) requestAnimationFrame(() => requestAnimationFrame(look));
    });
    return found;
  });
  await page.locator(".write-closed").press("Enter");
  await expect.poll(() => seen.jsonValue()).toEqual([true]);
  await expect.poll(() => page.getByRole("button", { name: "What's new?" }).count()).toBe(0);
});

test("a post that two windows write together is published once, though both send it", async () => {
  const page = await openAsNora();
  const other = await page.context().newPage();
  await other.goto(network.address);
  const windows = [page, other];
  for (const window of windows) await window.locator(".write-closed").click();
  await field(page).fill("The ferryman waits");
  await expect.poll(() => field(other).inputValue()).toBe("The ferryman waits");
  await field(other).fill(WORDS);
  await expect.poll(() => field(page).inputValue()).toBe(WORDS);
  const held = await Promise.all(windows.map((window) => holdRequests(window, /sendrawtransactionwithmessage/)));
  const press = async (window: Page) => {
    const post = window.getByRole("button", { name: "Post", exact: true });
    await post.click();
    await post.and(window.locator(":disabled")).waitFor();
  };
  await Promise.all(windows.map(press));
  for (const release of held) release();
  for (const window of windows) await window.getByRole("button", { name: "What's new?" }).waitFor();
  await confirmSent(network);
  expect(postsOf("Nora Vance", network).filter(({ m }) => decodeURIComponent(m).includes("ferryman"))).toHaveLength(1);
});

test("a change that was closed in the middle goes on, until it is cancelled", async () => {
  const page = await openAsNora();
  const bread = postsOf("Nora Vance", network).find(({ c }) => decodeURIComponent(c) === "Bread that waits for you");
  await page.goto(`${network.address}post?s=${bread?.txid}`);
  const edit = async () => {
    await page.getByRole("button", { name: "More" }).first().click();
    await page.getByRole("menuitem", { name: "Edit post" }).click();
    return page.getByRole("dialog").getByRole("textbox", { name: "What's new?" });
  };
  const words = await edit();
  const before = await words.inputValue();
  await words.fill(`${before} And salt.`);
  await page.getByText("Draft saved").waitFor();
  await page.keyboard.press("Escape");
  await page.reload();
  await edit();
  await expect.poll(() => words.inputValue()).toBe(`${before} And salt.`);
  await page.getByRole("button", { name: "Cancel" }).click();
  await page.getByRole("alertdialog").getByRole("button", { name: "Yes" }).click();
  await edit();
  await expect.poll(() => words.inputValue()).toBe(before);
});

test("the parts of a post stand as its writer has put them, by mouse, finger or keys", async () => {
  const page = await openAsNora({ touch: true });
  await page.goto(`${network.address}share`);
  await field(page).fill(`${WORDS} https://example.com/fog `);
  await page.getByRole("button", { name: "Add a poll" }).click();
  await page.getByRole("button", { name: "Create" }).click();
  await page.getByText("Write a question first").waitFor();
  await page.getByRole("textbox", { name: "Question" }).fill("Fog or rain?");
  await page.getByRole("button", { name: "Create" }).click();
  const order = () => page.locator(".write-movable").evaluateAll((all) => all.map((el) => el.getAttribute("data-id")));
  await expect.poll(order).toEqual(["cm", "u", "p"]);

  const height = async (part: string) => (await page.locator(`[data-id="${part}"]`).boundingBox())?.y ?? 0;
  const way = (await height("cm")) - (await height("u"));
  const finger = new Finger(page);
  // What drags comes after the first drawing
  await expect
    .poll(async () => {
      await finger.press('[data-id="u"] .write-grip');
      await finger.move(0, way - 10, 12);
      await finger.lift();
      return order();
    })
    .toEqual(["u", "cm", "p"]);
  await page.getByRole("button", { name: "Move Poll, place 3 of 3" }).press("Enter");
  await page.getByRole("button", { name: "Up", exact: true }).press("Enter");
  await expect.poll(order).toEqual(["u", "p", "cm"]);
  await expectAccessible(page);
  await page.reload();
  await expect.poll(order).toEqual(["u", "p", "cm"]);
  await field(page).press("ControlOrMeta+Enter");
  await page.getByRole("heading", { level: 1, name: "Nora Vance" }).waitFor();
  await page.goto(network.address);
  const words = await page.locator(".feed article").filter({ hasText: "The ferryman waits" }).first().innerText();
  expect(words.indexOf("Fog or rain")).toBeLessThan(words.indexOf("The ferryman"));
});

/** Their menu leads there from the post's own page. */
async function editPost(page: Page, txid = ""): Promise<void> {
  if (txid) await page.goto(`${network.address}post?s=${txid}`);
  await page.getByRole("button", { name: "More" }).first().click();
  await page.getByRole("menuitem", { name: "Edit post" }).click();
}

test("a change that was begun here stands though the post was changed elsewhere, and its writer is asked before it replaces that", async () => {
  const [page, other] = [await openAsNora(), await openAsNora()];
  const bread = postsOf("Nora Vance", network).find(({ c }) => decodeURIComponent(c) === "Bread that waits for you");
  const words = (at: Page) => field(at).last();
  const published = () => {
    network.world.chain.mine();
    return decodeURIComponent(postsOf("Nora Vance", network).find(({ txid }) => txid === bread?.txid)?.m ?? "");
  };
  await editPost(page, bread?.txid);
  await words(page).fill("Begun here, and long");
  await page.getByText("Draft saved").waitFor();

  await editPost(other, bread?.txid);
  await words(other).fill("Published elsewhere");
  await other.getByRole("button", { name: "Save changes" }).click();
  await expect.poll(published).toBe("Published elsewhere");

  // As this device had it, and as it is
  const save = page.getByRole("button", { name: "Save changes" });
  const question = page.getByRole("alertdialog").filter({ hasText: "Replace it with your version?" });
  await save.click();
  await question.getByRole("button", { name: "No" }).click();
  await page.reload();
  await editPost(page);
  await page.getByText("You see your own version").waitFor();
  await words(page).pressSequentially("!");
  expect(await words(page).inputValue()).toBe("Begun here, and long!");
  await save.click();
  await question.getByRole("button", { name: "Yes" }).click();
  await expect.poll(published).toBe("Begun here, and long!");
});

test("what was written for a post that is deleted meanwhile is a new one", async () => {
  const [page, other] = [await openAsNora(), await openAsNora()];
  const [post] = postsOf("Nora Vance", network);
  await editPost(page, post?.txid);
  await field(page).last().fill("Still worth reading");
  await other.goto(`${network.address}post?s=${post?.txid}`);
  await other.getByRole("button", { name: "More" }).first().click();
  await other.getByRole("menuitem", { name: "Delete post" }).click();
  await other.getByRole("alertdialog").getByRole("button", { name: "Yes" }).click();
  const newest = () => {
    network.world.chain.mine();
    return postsOf("Nora Vance", network)[0];
  };
  await expect.poll(() => newest()?.txid).not.toBe(post?.txid);
  await page.getByRole("button", { name: "Save changes" }).click();
  await page.getByText("You can publish your version as a new one").waitFor();
  await page.getByRole("dialog", { name: "New post" }).getByRole("button", { name: "Post", exact: true }).click();
  await expect.poll(() => decodeURIComponent(newest()?.m ?? "")).toBe("Still worth reading");
});

test("what a link of another site or a repost brings takes no place of a draft, and keeps its own words", async () => {
  const page = await openAsNora();
  await page.getByRole("button", { name: "What's new?" }).click();
  await field(page).fill("Plain words #river ");
  await page.getByText("Draft saved").waitFor();

  const request = `_${Buffer.from(JSON.stringify({ a: "share", de: "From a shop" })).toString("hex")}`;
  await page.goto(`${network.address}index?ext=${request}`);
  const shared = page.getByRole("dialog").getByRole("textbox", { name: "What's new?" });
  await shared.pressSequentially(" and mine");
  await page.keyboard.press("Escape");
  await shared.waitFor({ state: "detached" });
  await page.goto(`${network.address}index?ext=${request}`);
  await expect.poll(() => shared.inputValue()).toContain("and mine");
  // Also without that link, as when its tab was closed
  await page.goto(network.address);
  await page.locator(".toast").getByRole("button", { name: "Continue your draft" }).click();
  await expect.poll(() => shared.inputValue()).toContain("and mine");

  await page.goto(`${network.address}share?repost=${postsOf("Wren Okafor", network)[0]?.txid}`);
  const words = page.getByRole("textbox", { name: /Your commentary|What's new/ });
  await words.fill("About Wren #river ");
  await page.getByRole("button", { name: "Remove the repost" }).click();
  await page.getByText("Your other draft comes back").waitFor();
  await words.pressSequentially("on ");
  await page.reload();
  await expect.poll(() => words.inputValue()).toBe("About Wren #river on ");
  const post = page.getByRole("button", { name: "Post", exact: true });
  await post.click();
  await expect.poll(() => words.inputValue()).toBe("Plain words #river ");
  // The same after a repost that has stayed one
  await page.goto(`${network.address}share?repost=${postsOf("Wren Okafor", network)[0]?.txid}`);
  await words.fill("More about Wren #river ");
  await post.click();
  await expect.poll(() => words.inputValue()).toBe("Plain words #river ");
  // Who has written nothing beside the repost goes on with the draft
  await page.goto(`${network.address}share?repost=${postsOf("Wren Okafor", network)[0]?.txid}`);
  await page.getByRole("button", { name: "Remove the repost" }).click();
  await expect.poll(() => words.inputValue()).toBe("Plain words #river ");
  await page.reload();
  await expect.poll(() => words.inputValue()).toBe("Plain words #river ");
});

test("a poll that isn't created yet is there when its dialog opens again, and so is the one that is", async () => {
  const page = await openAsNora();
  await page.getByRole("button", { name: "What's new?" }).click();
  const add = () => page.getByRole("button", { name: "Add a poll" }).click();
  const question = page.getByRole("textbox", { name: "Question" });
  await add();
  await question.fill("Fog or rain?");
  await page.keyboard.press("Escape");
  await page.getByText("Draft saved").waitFor();
  await page.reload();
  await page.locator(".write-closed").click();
  // It doesn't go out without what was begun
  await field(page).fill(WORDS);
  await page.getByRole("button", { name: "Post", exact: true }).click();
  await expect.poll(() => question.inputValue()).toBe("Fog or rain?");
  await page.getByRole("textbox", { name: "Poll options 1" }).fill("Fog");
  await page.getByRole("button", { name: "Create" }).click();
  await add();
  expect(await page.getByRole("textbox", { name: "Poll options 1" }).inputValue()).toBe("Fog");
  // Whoever takes a part out by key goes on in the post, not at the page's top
  await page.keyboard.press("Escape");
  await page.getByRole("button", { name: "Remove the poll" }).press("Enter");
  const form = page.getByRole("form", { name: "New post" });
  await expect.poll(() => form.evaluate((el) => el === document.activeElement)).toBe(true);
});
