/** What the home screen's address asks for, and the reader's place in it. */
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import { atRest, lateCode, openPage } from "./browser";
import { openNetwork, signInByForm } from "./network";

let network: Network;

beforeAll(async () => {
  network = await openNetwork("product");
});
afterAll(() => network.close());

interface Call {
  readonly method: string;
  readonly parameters: readonly unknown[];
}

const posts = (page: Page) => page.locator(".feed article");
const idsOf = (page: Page) => posts(page).evaluateAll((all) => all.map(({ id }) => id));
/** The call for posts that a step causes. */
async function asked(page: Page, method: string, step: () => Promise<unknown>): Promise<Call> {
  const [request] = await Promise.all([page.waitForRequest((one) => one.url().endsWith(`/${method}`)), step()]);
  return request.postDataJSON() as Call;
}

test("each feed asks for its own posts, by click and by address", async () => {
  const page = await openPage("about:blank");
  // The common feed asks for posts of followed people, too. It gets no answer that could be kept for later
  await page.route(/getsubscribesfeed/, () => {});
  await page.clock.install();
  await signInByForm(page, "Nora Vance", network);
  await page.goto(`${network.address}index?read=1`);
  await posts(page).first().waitFor();
  await page.unrouteAll();
  for (const [name, method] of [
    ["My Subscriptions", "getsubscribesfeed"],
    ["Top posts", "gethotposts"],
    ["Most Discussed", "getmostcommentedfeed"],
  ] as const) {
    // One click opens one page: the next link answers a moment later
    await page.clock.fastForward(800);
    await asked(page, method, () => page.getByRole("link", { name }).click());
  }
  const visitor = await openPage("about:blank");
  await asked(visitor, "gethotposts", () => visitor.goto(`${network.address}index?r=best`));
});

test("a shared post stands first, and a copied address goes on where its reader was", async () => {
  const page = await openPage(network.address);
  await posts(page).nth(5).waitFor();
  const shared = (await idsOf(page))[5] ?? "";
  const other = await openPage(`${network.address}index?s=${shared}`);
  await posts(other).first().waitFor();
  expect((await idsOf(other))[0]).toBe(shared);

  expect(page.url()).not.toContain("fx=");
  const scrollOn = () => page.evaluate(() => scrollBy(0, 1500));
  await expect.poll(async () => (await scrollOn(), new URL(page.url()).searchParams.has("fx"))).toBe(true);
  const copied = page.url();
  const position = Buffer.from(new URL(copied).searchParams.get("fx") ?? "", "hex").toString();
  const third = await openPage("about:blank");
  const { parameters } = await asked(third, "gethierarchicalstrip", () => third.goto(copied));
  const { block, b } = JSON.parse(position) as { block: number; b: string };
  expect(parameters.slice(0, 2)).toEqual([block, b]);
});

/** The line at the reader's eyes: a post, and how high it stands. */
const place = (page: Page) =>
  page.evaluate(() => {
    const all = [...document.querySelectorAll(".feed article")];
    const post = all.find((article) => article.getBoundingClientRect().bottom > 64);
    return [post?.id, Math.round(post?.getBoundingClientRect().bottom ?? 0)];
  });

test.each([{ touch: false }, { touch: true }])(
  "reloads keep the reader's place from the first on: %o",
  async (look) => {
    const page = await openPage(network.address, look);
    await posts(page).first().waitFor();
    for (const depth of [400, 6000]) {
      await page.evaluate(async (wanted) => {
        for (let top = scrollY; top <= wanted; top += 200) {
          scrollTo(0, top);
          await new Promise(requestAnimationFrame);
        }
      }, depth);
      // Links, pictures and previews have come
      await lateCode(page, "late-words");
      const [post, height] = await atRest(() => place(page), 1000);
      await page.reload();
      // Pages scroll by whole pixels, posts end between them
      const moved = async () => {
        const [present, now] = await place(page);
        return present === post ? Math.abs(Number(now) - Number(height)) : Infinity;
      };
      await expect.poll(moved).toBeLessThanOrEqual(1);
    }
  },
);
