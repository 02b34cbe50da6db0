/** Where people go on after a change of page, a step back and a reload: by eye, by key and by ear. */
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import { atRest, lateCode, openPage, started } from "./browser";
import { openNetwork, personCalled, postsOf } from "./network";
import { openAs } from "./signed-in";

let network: Network;
beforeAll(async () => {
  network = await openNetwork("samples");
});
afterAll(() => network.close());

/** What has the focus, and in which post it stands. */
const present = (page: Page) =>
  page.evaluate(() => {
    const { activeElement: el } = document;
    return [el?.localName, el?.textContent?.trim(), el?.closest("article")?.id];
  });

test.each([
  { link: ".person-name", leads: /authorn|^[^?]+$/ },
  { link: ".hashtag", leads: /sst=/ },
])("by key: a new page begins at its heading, and a step back leads to the link $link", async ({ link, leads }) => {
  const page = await openPage("about:blank");
  await page.addInitScript(() => (window.hasRealScreens = true));
  await page.goto(network.address);
  await started(page);
  const chosen = page.locator(`.home-feed ${link}`).nth(3);
  await chosen.waitFor();
  // Posts are drawn once more when their links have come, and take the shapes of their pictures
  await lateCode(page, "late-words");
  await atRest(() => page.locator(".home-feed").innerHTML());
  await chosen.focus();
  const before = await present(page);
  const place = await page.evaluate(() => scrollY);
  await page.keyboard.press("Enter");
  await page.waitForURL(leads);
  await expect.poll(async () => (await present(page))[0]).toBe("h1");
  expect(String((await present(page))[1])).toBe(before[1]);
  await page.goBack();
  await expect.poll(() => present(page)).toEqual(before);
  expect(await page.evaluate(() => scrollY)).toBe(place);
});

test("by key: who signs in, chooses another language or signs out goes on at the heading of what comes", async () => {
  const page = await openPage("about:blank");
  await page.addInitScript(() => (window.hasRealScreens = true));
  await page.goto(`${network.address}authorization`);
  await page.getByLabel("Your Private Login Key").fill(personCalled("Nora Vance", network).phrase ?? "");
  await page.keyboard.press("Enter");
  await expect.poll(() => present(page)).toEqual(["h1", "All Posts", undefined]);
  await page.evaluate(() => window.app.localization.set("de"));
  await expect.poll(() => present(page)).toEqual(["h1", "Alle Beiträge", undefined]);
  await page.evaluate(async () => {
    await window.app.user.signout();
    await window.app.reload({ href: "authorization" });
  });
  await expect.poll(() => present(page)).toEqual(["h1", "Bei Ihrem Konto anmelden", undefined]);
});

test("whoever reads comments finds the same place after a reload, and after a look at another page", async () => {
  const post = postsOf("Marta Lindqvist", network).find(({ comments }) => comments > 15 && comments < 50);
  const page = await openPage("about:blank");
  await page.addInitScript(() => {
    window.hasRealScreens = true;
    // Each growth of the page is a reason to go there, also before the comments have their heading
    const foot = document.createElement("div");
    let height = 0;
    const grow = () => {
      foot.style.height = `${(height += 0.1)}px`;
      if (document.body && !foot.isConnected) document.body.append(foot);
      requestAnimationFrame(grow);
    };
    grow();
  });
  await page.goto(`${network.address}post?s=${post?.txid}`);
  await page.locator(".comment").nth(9).scrollIntoViewIfNeeded();
  /** The comment in the middle of the window, and where it begins. What stands above it may be a line longer than before. */
  const place = () =>
    page.evaluate(() => {
      const read = document.elementFromPoint(innerWidth / 2, innerHeight / 2)?.closest(".comment");
      // How long ago it was written changes meanwhile
      const words = read?.querySelector(".comment-text")?.textContent?.trim();
      return [
        read?.querySelector(".comment-name")?.textContent,
        words,
        Math.round(read?.getBoundingClientRect().top ?? NaN),
      ];
    });
  // Until pictures of people have come
  const before = await atRest(place, 1000);
  expect(await page.evaluate(() => scrollY)).toBeGreaterThan(600);
  for (const _ of Array.from({ length: 3 })) {
    await page.reload();
    await expect.poll(place).toEqual(before);
  }
  await page.evaluate(() => void window.app.nav.api.load({ href: "help", history: true }));
  await page.waitForURL(/help/);
  await expect.poll(() => page.evaluate(() => scrollY)).toBe(0);
  await page.goBack();
  await expect.poll(place).toEqual(before);
});

test("of two posts over the page a step back closes the upper one, a step forward brings it again", async () => {
  const page = await openAs("Nora Vance", network);
  await started(page);
  const posts = postsOf("Marta Lindqvist", network).filter(({ c }) => c);
  const windows = page.locator(".wnd.sette");
  for (const { txid } of posts.slice(0, 2)) {
    const before = await windows.count();
    const open = { href: `post?s=${txid}`, inWnd: true, history: true };
    await page.evaluate((record) => void window.app.nav.api.load(record), open);
    await expect.poll(() => windows.count()).toBe(before + 1);
  }
  await page.goBack();
  await expect.poll(() => windows.count()).toBe(1);
  expect(new URL(page.url()).searchParams.get("s")).toBe(posts[0]?.txid);
  await page.goForward();
  await expect.poll(() => windows.count()).toBe(2);
  await windows.last().getByRole("button", { name: "Close" }).first().click();
  await expect.poll(() => new URL(page.url()).searchParams.get("s")).toBe(posts[0]?.txid);
  await page.goBack();
  await expect.poll(() => windows.count()).toBe(0);
});
