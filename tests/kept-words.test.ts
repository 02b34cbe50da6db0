/** Whoever loses the page, the account or the room on the device finds again what they have written: in posts, comments and articles. */
import type { Page } from "playwright-core";
import { beforeEach, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import { openPage } from "./browser";
import { openNetwork, personCalled, postsOf } from "./network";

let network: Network;

beforeEach(async () => {
  network = await openNetwork("product");
  return () => network.close();
});

async function signIn(page: Page, name = "Nora Vance"): Promise<void> {
  await page.getByLabel("Your Private Login Key").fill(personCalled(name, network).phrase ?? "");
  await page.getByRole("button", { name: "Sign In", exact: true }).click();
  await page.getByRole("button", { name: `Profile: ${name}` }).waitFor();
}

async function openAsNora(): Promise<Page> {
  const page = await openPage("about:blank");
  await page.clock.install();
  await page.goto(`${network.address}authorization`);
  await signIn(page);
  return page;
}

/** The newest post of somebody else. */
function postOf(name: string): string {
  return `${network.address}post?s=${postsOf(name, network)[0]?.txid}`;
}

const post = (page: Page) => page.getByRole("textbox", { name: "What's new?" });
const comment = (page: Page) => page.getByRole("textbox", { name: "Your comment" });

async function writePost(page: Page, words: string): Promise<void> {
  if ((await post(page).count()) === 0) await page.locator(".write-closed").click();
  await post(page).fill(words);
}

/** Not a letter has room on the device any more. */
const fill = (page: Page) =>
  page.evaluate(() => {
    for (let size = 2 ** 22; size >= 1; size = Math.floor(size / 2))
      try {
        for (let part = 0; ; part += 1) localStorage.setItem(`full ${size} ${part}`, "x".repeat(size));
      } catch {
        // Smaller pieces may still fit
      }
  });

const empty = (page: Page) =>
  page.evaluate(() => {
    for (const key of Object.keys(localStorage)) if (key.startsWith("full ")) localStorage.removeItem(key);
  });

test("two windows without room keep the words of both, and the browser asks before one goes", async () => {
  const page = await openAsNora();
  const other = await page.context().newPage();
  await other.goto(postOf("Wren Okafor"));
  await comment(other).fill("Short");
  await writePost(page, "The ferry #river ");
  await page.getByText("Draft saved").waitFor();
  await fill(page);
  const long = `The ferryman waits for nobody #river ${"but the fog ".repeat(40)}`;
  await post(page).fill(long);
  await page.getByText("This device has no room left").waitFor();
  // The same record, another draft
  await comment(other).fill("Fog");
  await comment(other).fill("Foggy");
  const asked = page.waitForEvent("dialog");
  const leaving = page.close({ runBeforeUnload: true });
  const dialog = await asked;
  expect(dialog.type()).toBe("beforeunload");
  await dialog.dismiss();
  await leaving;

  // The other window writes in the same place
  await other.goto(network.address);
  await writePost(other, "Fog #river ");
  // The page has heard of it as soon as it can read it
  await expect.poll(() => page.evaluate(() => localStorage.getItem("corvellashare"))).toContain("Fog");
  await page.clock.runFor(1500);
  expect(await post(page).inputValue()).toBe(long);
  await empty(other);
  // What found no room is tried again after a while
  const note = async () => {
    await page.clock.runFor(1000);
    return page.getByText("in another window").count();
  };
  await expect.poll(note).toBe(1);
  expect(await post(other).inputValue()).toBe("Fog #river ");
  await other.getByRole("button", { name: "Post", exact: true }).click();
  await expect.poll(() => post(page).inputValue()).toBe(long);
  await expect.poll(() => page.evaluate(() => localStorage.getItem("corvellashare"))).toContain("ferryman");
  await page.reload();
  await page.locator(".write-closed").click();
  await expect.poll(() => post(page).inputValue()).toBe(long);
});

test("words wait for their account where nobody could be asked, and go with a sign-out that has asked", async () => {
  const page = await openAsNora();
  await writePost(page, "The ferryman waits #river ");
  await page.getByText("Draft saved").waitFor();
  await page.goto(postOf("Wren Okafor"));
  await comment(page).fill("Fog again");
  const other = await page.context().newPage();
  await other.goto(network.address);
  const signOut = async () => {
    await other.getByRole("button", { name: /^Profile: / }).click();
    await other.getByRole("menuitem", { name: "Sign out" }).click();
    const reminder = other.getByText("Please write it down first");
    const question = other.getByText("not sent will be deleted");
    await reminder.or(question).waitFor();
    if (await reminder.isVisible())
      await other.getByRole("alertdialog").getByRole("button", { name: "Sign out" }).click();
    await question.waitFor();
  };
  await signOut();
  await other.getByRole("button", { name: "Cancel" }).click();
  await other.reload();
  await other.locator(".write-closed").waitFor();
  await signOut();
  await other.getByRole("alertdialog").getByRole("button", { name: "Sign out" }).click();
  await other.getByLabel("Your Private Login Key").waitFor();
  await expect.poll(() => other.evaluate(() => Object.values(localStorage).join(" "))).not.toContain("ferryman");
  expect(await other.evaluate(() => Object.values(localStorage).join(" "))).not.toContain("Fog again");
});

test("a picture that is still being made small when its account leaves isn't shown to the next one", async () => {
  const page = await openAsNora();
  await page.locator(".write-closed").click();
  await page.evaluate(() => (Worker.prototype.postMessage = () => {}));
  const chooser = page.waitForEvent("filechooser");
  await page.getByRole("button", { name: "Add pictures" }).last().click();
  await (await chooser).setFiles("public/icon-192.png");
  await page.locator(".thumb").waitFor();
  await page.getByRole("button", { name: /^Profile: / }).click();
  await page.getByRole("menuitem", { name: "Sign out" }).click();
  await signIn(page, "Wren Okafor");
  await page.locator(".write-closed").click();
  await post(page).waitFor();
  await page.waitForTimeout(1000);
  expect(await page.locator(".thumb").count()).toBe(0);
});

test("a picture that was chosen just before a reload is there after it", async () => {
  const page = await openAsNora();
  const choose = async (press: () => Promise<void>) => {
    // Large ones take their time
    await page.evaluate(() => (Worker.prototype.postMessage = () => {}));
    const count = () =>
      page.evaluate(
        () =>
          new Promise<number>((resolve) => {
            const opening = indexedDB.open("drafts");
            opening.onsuccess = () => {
              const all = opening.result.transaction("pictures").objectStore("pictures").count();
              all.onsuccess = () => resolve(all.result);
            };
          }),
      );
    // The one of the comment lies there, too
    const before = await count();
    const chooser = page.waitForEvent("filechooser");
    await press();
    await (await chooser).setFiles("public/icon-192.png");
    await expect.poll(count).toBeGreaterThan(before);
    await page.reload();
  };
  await page.goto(postOf("Wren Okafor"));
  await comment(page).click();
  await choose(() => page.getByRole("button", { name: "Add pictures" }).first().click());
  await page.getByRole("img", { name: /Picture 1/ }).waitFor();

  await page.goto(`${network.address}articlev`);
  const editor = page.locator(".article-editor[aria-busy=false]");
  await editor.locator(".article-text > p").first().click();
  await page.keyboard.type("The ferryman waits");
  await choose(async () => {
    await page.keyboard.press("Enter");
    await page.getByRole("button", { name: "Add", exact: true }).click();
    await page.getByRole("menuitem", { name: "Image" }).click();
  });
  await editor.locator(".article-text figure img").waitFor();
  await page.getByText("Draft saved").waitFor();
  await page.reload();
  await editor.locator(".article-text figure img").waitFor();
  expect(await editor.locator(".article-text figure img").count()).toBe(1);
});
