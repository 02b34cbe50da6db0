/** The main screens on a small phone, in the languages that need the most room: nothing is cut off, and no button takes two lines. */
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import { openPage, started } from "./browser";
import { openNetwork } from "./network";

let network: Network;

beforeAll(async () => {
  network = await openNetwork("samples");
});
afterAll(() => network.close());

/** What of the page's own words can't be read whole: they end in dots or behind an edge, or a button's words take a second line. */
async function cramped(page: Page): Promise<string[]> {
  return page.evaluate(() => {
    const found = new Set<string>();
    // Few test machines have a font for Korean; its letters are about as wide as this one
    const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
    while (texts.nextNode())
      if (/\p{Script=Hangul}/u.test(texts.currentNode.nodeValue ?? ""))
        texts.currentNode.nodeValue = texts.currentNode.nodeValue?.replace(/\p{Script=Hangul}/gu, "m") ?? "";
    // People's words may end in dots, and rows that can be swiped end behind an edge
    const elsewhere = "article, bdi, .person-name, .person, [aria-hidden=true], .visually-hidden, .scroll-row";
    for (const el of document.querySelectorAll<HTMLElement>("body *")) {
      if (el.closest(elsewhere) || !el.checkVisibility() || el.clientWidth === 0) continue;
      const words = [...el.childNodes].filter((node) => node.nodeType === Node.TEXT_NODE && node.nodeValue?.trim());
      if (words.length === 0) continue;
      if (getComputedStyle(el).overflowX !== "visible" && el.scrollWidth > el.clientWidth + 1)
        found.add(`cut off: ${el.innerText}`);
      const button = el.closest<HTMLElement>("button, .button, .tab");
      if (!button || button.matches(".menu-item, .person-text, .choice, .drop")) continue;
      for (const text of words) {
        const range = document.createRange();
        range.selectNodeContents(text);
        const tops = [...range.getClientRects()].map(({ top }) => top);
        // Glyphs of other fonts stand a little higher or lower
        if (Math.max(...tops) - Math.min(...tops) > 8) found.add(`two lines: ${el.innerText}`);
      }
    }
    const ruler = document.createElement("canvas").getContext("2d");
    for (const field of document.querySelectorAll<HTMLInputElement>("input:placeholder-shown")) {
      const own = getComputedStyle(field);
      const { font, letterSpacing } = getComputedStyle(field, "::placeholder");
      if (!ruler || !field.checkVisibility() || field.clientWidth < 10) continue;
      Object.assign(ruler, { font, letterSpacing });
      const words = field.placeholder.replace(/\p{Script=Hangul}/gu, "m");
      // Not from `clientWidth`: Chromium 158 leaves out the padding there
      const edges = [own.paddingLeft, own.paddingRight, own.borderLeftWidth, own.borderRightWidth];
      if (ruler.measureText(words).width > edges.reduce((room, edge) => room - parseFloat(edge), field.offsetWidth))
        found.add(`cut off: ${field.placeholder}`);
    }
    return [...found];
  });
}

const SCREENS = ["index", "userpage?id=wallet", "userpage?id=usersettings", "userpage?id=test"];
const WINDOWS = [
  { id: "notifications" },
  { id: "share" },
  { id: "mobilesearch" },
  { id: "newcollection" },
  { id: "wallet", essenseData: { simple: true, action: "send" } },
] as const;

test.each(["de", "ru", "kr"])("%s has room on small phones", async (language) => {
  const page = await openPage("about:blank", { touch: true, viewport: { width: 360, height: 720 } });
  await page.addInitScript(() => (window.hasRealScreens = true));
  const found: Record<string, string[]> = {};
  const look = async (name: string) => {
    await page.evaluate(async () => window.app.localization.more("interface"));
    const words = await cramped(page);
    if (words.length > 0) found[name] = words;
  };
  await page.goto(`${network.address}authorization?loc=${language}`);
  await started(page);
  await look("sign-in");
  const secret = network.world.people.find(({ name }) => name === "Nora Vance")?.phrase ?? "";
  await page.evaluate(async (phrase) => {
    await window.app.user.signin(phrase);
    await window.app.reload({ href: "index" });
  }, secret);
  for (const href of SCREENS) {
    await page.goto(`${network.address}${href}`);
    await started(page);
    await page.locator("main").getByRole("button").first().waitFor();
    await look(href);
  }
  await page.goto(network.address);
  await started(page);
  for (const screen of WINDOWS) {
    await page.evaluate(async (call) => {
      await window.app.nav.api.load({ ...call, inWnd: true, history: true });
    }, screen);
    await look(screen.id);
    await page.goBack();
    await page.getByRole("dialog").waitFor({ state: "detached" });
  }
  expect(found).toEqual({});
});
