/** Tablets, and phones that are held sideways: wide as a small computer's window, and yet there are only fingers. */
import type { Locator, Page } from "playwright-core";
import { expect, test } from "vitest";
import { changeAnswers, openPage } from "./browser";
import { openNetwork } from "./network";
import { openAs } from "./signed-in";

const TABLET = "Mozilla/5.0 (Linux; Android 14; Tablet) AppleWebKit/537.36 Chrome/130.0 Safari/537.36";
const held = (width: number, height: number) => ({ viewport: { width, height }, screen: { width, height } });

test.each([
  { device: "a tablet upright", ...held(820, 1180), userAgent: TABLET, hasField: true, hasSides: false },
  { device: "a tablet sideways", ...held(1180, 820), userAgent: TABLET, hasField: true, hasSides: true },
  { device: "a phone sideways", ...held(844, 390), hasField: false, hasSides: false },
])(
  "on $device one finds the way to a new post, to the settings and back",
  async ({ hasField, hasSides, ...device }) => {
    const network = await openNetwork("samples");
    const page = await openAs("Nora Vance", network, "", { touch: true, ...device });
    const bar = page.locator(".bottom-bar");
    const close = () => page.getByRole("dialog").getByRole("button", { name: "Close" }).first().tap();

    await bar.getByRole("button", { name: "New post" }).tap();
    await page.getByRole("dialog", { name: "New post" }).locator("textarea:focus").press("ArrowLeft");
    await page.goBack();
    await page.getByRole("dialog").waitFor({ state: "detached" });
    // The press of a key is no reason for a ring here, which would hold the bar while people scroll
    expect(await bar.locator(":focus-visible").count()).toBe(0);
    await bar.getByRole("button", { name: "Menu" }).tap();
    await page.getByRole("dialog").getByRole("button", { name: "Settings" }).tap();
    await page.getByRole("dialog").getByText("Appearance").waitFor();
    await close();

    await page.locator(".home-feed .person-name").first().tap();
    await page.locator(".author-name").waitFor();
    // One press opens one page: the next link answers a moment later
    await page.waitForTimeout(800);
    await bar.getByRole("link", { name: "Back" }).tap();
    await page.locator(".home-feed article").first().waitFor();
    await expect.poll(() => page.locator(".home-write .card").isVisible()).toBe(hasField);
    await expect.poll(() => page.getByRole("heading", { name: "Latest comments" }).isVisible()).toBe(hasSides);
    await network.close();
  },
);

test("a tag without an end makes the page no wider than the phone", async () => {
  const network = await openNetwork("product");
  const page = await openPage("about:blank", { touch: true });
  const tag = "x".repeat(60);
  await changeAnswers(page, /gethierarchicalstrip/, (answer) => {
    const feed = JSON.parse(answer) as { data: { contents: { t: string[] }[] } };
    for (const post of feed.data.contents) post.t = [tag];
    return JSON.stringify(feed);
  });
  await page.goto(network.address);
  const link = page.getByRole("link", { name: `#${tag}` }).first();
  await link.waitFor();
  const [end, width] = await link.evaluate((el) => [el.getBoundingClientRect().right, document.body.scrollWidth]);
  expect(end).toBeLessThan(390);
  expect(width).toBe(390);
  await network.close();
});

test("what somebody writes stands above a keyboard that lies over the page, and so does the button that sends it", async () => {
  const network = await openNetwork("samples");
  const page = await openAs("Nora Vance", network, "test", { touch: true, ...held(820, 1180), userAgent: TABLET });
  const end = (control: Locator) => control.evaluate((el) => el.getBoundingClientRect().bottom);
  const email = page.getByLabel("Email");
  await email.tap();
  await coverPage(page, 480);
  await expect.poll(() => end(email)).toBeLessThan(480);

  await page.goto(network.address);
  await page.getByRole("button", { name: "What's new?" }).tap();
  await page.getByLabel("What's new?").fill("Bread\n".repeat(9));
  await coverPage(page, 480);
  const post = page.getByRole("button", { name: "Post", exact: true });
  await expect.poll(() => end(post)).toBeLessThan(480);

  // Of a long text, that is the pressed line
  await coverPage(page, 1180);
  const words = page.getByLabel("What's new?");
  await words.fill("Bread\n".repeat(90));
  await words.evaluate((el) => el.scrollIntoView({ block: "start" }));
  const top = () => words.evaluate((el) => el.getBoundingClientRect().top);
  const pressed = 900 - (await top());
  await page.touchscreen.tap(300, 900);
  await coverPage(page, 480);
  await expect.poll(async () => (await top()) + pressed).toBeLessThan(480);

  // Small tablets have no room for both
  await page.setViewportSize({ width: 1024, height: 470 });
  await expect.poll(() => end(post)).toBeGreaterThan(await end(page.getByLabel("What's new?")));
  await network.close();
});

test("in an article the pressed line stands above such a keyboard", async () => {
  const network = await openNetwork("samples");
  const page = await openAs("Nora Vance", network, "articlev", { touch: true, ...held(820, 1180), userAgent: TABLET });
  await page.locator(".article-editor[aria-busy=false] .article-text").tap();
  await page.keyboard.insertText("Bread\n".repeat(40));
  // The page knows of keyboards once it has nothing better to do
  await coverPage(page, 1180);
  await page.evaluate(() => scrollTo(0, 400));
  await page.touchscreen.tap(300, 900);
  await coverPage(page, 480);
  const end = () => page.evaluate(() => getSelection()?.focusNode?.parentElement?.getBoundingClientRect().bottom);
  await expect.poll(end).toBeLessThan(480);

  // The keyboard goes while somebody chooses, and comes back over what was added
  const top = () => page.evaluate(() => getSelection()?.focusNode?.parentElement?.getBoundingClientRect().top);
  await page.keyboard.press("ControlOrMeta+End");
  await page.getByRole("button", { name: "Add", exact: true }).click();
  await coverPage(page, 1180);
  await page.getByRole("menuitem", { name: "Quote" }).click();
  await coverPage(page, 480);
  await page.locator(".article-text:focus").waitFor();
  await expect.poll(top).toBeLessThan(480);
  expect(await top()).toBeGreaterThan(100);
  await network.close();
});

/** A keyboard as Chrome shows it on Android, from this height down. */
async function coverPage(page: Page, top: number): Promise<void> {
  // The page follows the keyboard once it has nothing better to do
  await page.waitForFunction((y) => {
    const { virtualKeyboard } = navigator as Navigator & {
      readonly virtualKeyboard: EventTarget & { readonly overlaysContent: boolean };
    };
    if (!virtualKeyboard.overlaysContent) return false;
    const value = new DOMRect(0, y, innerWidth, innerHeight - y);
    Object.defineProperty(virtualKeyboard, "boundingRect", { value, configurable: true });
    virtualKeyboard.dispatchEvent(new Event("geometrychange"));
    return true;
  }, top);
}
