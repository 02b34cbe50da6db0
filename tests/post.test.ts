/** A post by itself: at once from the feed, by its address, inside other screens, and what becomes of it while it stands. */
import type { Locator, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import { expectAccessible } from "./accessible";
import { atRest, firstFrame, holdRequests, openPage, type PageOptions, started } from "./browser";
import { openNetwork, personCalled, postsOf, signIn } from "./network";

let network: Network;

beforeAll(async () => {
  network = await openNetwork("samples");
});
afterAll(() => network.close());

const MARTA = "Marta Lindqvist";
const HARBOUR = "Low tide at the old harbour";

async function open(path = "", { as, ...options }: PageOptions & { readonly as?: string } = {}): Promise<Page> {
  const page = await openPage("about:blank", options);
  await page.addInitScript(() => (window.hasRealScreens = true));
  await page.goto(network.address + path);
  await started(page);
  if (as !== undefined) await signIn(page, as, network);
  return page;
}

/** Opens an article over the feed. It can be measured once the window has moved in and all its words are there. */
async function openLongRead(page: Page): Promise<Locator> {
  const card = page.locator(".feed article").filter({ hasText: "Windows after eight" });
  await card.locator(".article-link").click();
  const text = page.getByRole("dialog", { name: "Post" }).locator(".wndcontent");
  await text.locator(".article_body p").nth(4).waitFor();
  await atRest(() => text.evaluate((el) => [el.getBoundingClientRect().top, el.scrollHeight]));
  return text;
}

const harbour = () => postsOf(MARTA, network).find(({ c }) => decodeURIComponent(c) === HARBOUR)?.txid ?? "";

/** Opens that post over the page, and answers its window. */
async function openHarbour(page: Page): Promise<Locator> {
  await page.evaluate(
    (href) => window.app.nav.api.load({ id: "post", href, inWnd: true, history: true }),
    `post?s=${harbour()}`,
  );
  return page.getByRole("dialog", { name: "Post" });
}

test.each([{}, { touch: true }])(
  "a pressed post stands without asking anybody; closing it changes nothing below: %o",
  async (options) => {
    const page = await open("", options);
    const card = page.locator(".feed article").filter({ hasText: HARBOUR }).first();
    await card.waitFor();
    // What opening a post needs has come by itself
    await page.waitForFunction(() => window.app.module("post") !== undefined);
    await page.evaluate(() => window.app.widgets.prepare());
    await page.evaluate(() => scrollBy(0, 120));
    const before = await card.boundingBox();
    await page.context().setOffline(true);
    // The driver's own click would move the page
    await card.locator("time").evaluate((time) => (time as HTMLElement).click());
    const post = page.getByRole("dialog", { name: "Post" });
    await post.getByRole("heading", { name: HARBOUR }).waitFor();
    await post.getByText("The keeper says the light will be switched off").waitFor();
    await post.getByRole("button", { name: "Close" }).click();
    await post.waitFor({ state: "detached" });
    const after = await card.boundingBox();
    expect(Math.abs((after?.y ?? Infinity) - (before?.y ?? 0))).toBeLessThan(1);
    await expect.poll(() => new URL(page.url()).search).not.toMatch(/[?&](?:s|mpost)=/);
  },
);

test("whoever turns the phone reads on at the same line of a post in a window", async () => {
  const page = await open("index?read=1", { touch: true });
  const text = await openLongRead(page);
  const line = text.locator(".article_body p").nth(4);
  const top = () => line.evaluate((el) => Math.round(el.getBoundingClientRect().top));
  // A little below the upper edge, where the reader's eyes are
  await text.evaluate(
    (el, way) => el.scrollBy(0, way - el.getBoundingClientRect().top - el.clientHeight / 7),
    await top(),
  );
  const before = await atRest(top);
  for (const [width, height] of [
    [844, 390],
    [390, 844],
  ] as const) {
    await page.setViewportSize({ width, height });
    await expect.poll(() => text.evaluate((el) => el.clientWidth)).toBeGreaterThan(width / 2);
    expect(Math.abs((await atRest(top)) - before)).toBeLessThanOrEqual(1);
  }
});

test("a member who turns the phone reads on at the same comment, though the field for new ones sticks below", async () => {
  const page = await open("", { touch: true, as: "Nora Vance" });
  const post = (await openHarbour(page)).locator(".wndcontent");
  const comment = post.locator("article[data-key]").nth(3);
  await comment.waitFor();
  const top = () => comment.evaluate((el) => Math.round(el.getBoundingClientRect().top));
  await atRest(top);
  await post.evaluate(
    (el, way) => el.scrollBy(0, way - el.getBoundingClientRect().top - el.clientHeight / 7),
    await top(),
  );
  const before = await atRest(top);
  await page.setViewportSize({ width: 844, height: 390 });
  await expect.poll(() => post.evaluate((el) => el.clientWidth)).toBeGreaterThan(422);
  expect(Math.abs((await atRest(top)) - before)).toBeLessThanOrEqual(1);
});

test("whoever turns the phone while writing under a post in a window sees what they write", async () => {
  const page = await open("", { touch: true, as: "Nora Vance" });
  const post = await openHarbour(page);
  await post.getByRole("button", { name: "Reply", exact: true }).nth(2).click();
  const field = post.getByRole("textbox", { name: "Your reply to" });
  await field.fill("So it is");
  await field.evaluate((el) => el.scrollIntoView({ block: "end" }));
  const end = () => field.evaluate((el) => el.getBoundingClientRect().bottom);
  await atRest(end);
  await page.setViewportSize({ width: 844, height: 390 });
  await expect.poll(() => post.evaluate((el) => el.clientWidth)).toBe(844);
  expect(await atRest(end)).toBeLessThanOrEqual(390);

  // Who has scrolled on reads, though the field still has the focus
  await post.getByRole("heading", { name: HARBOUR }).evaluate((el) => el.scrollIntoView());
  await atRest(end);
  await page.setViewportSize({ width: 390, height: 844 });
  await expect.poll(() => post.evaluate((el) => el.clientWidth)).toBe(390);
  expect(await atRest(end)).toBeGreaterThan(844);
});

test("a first page whose script was lost in a network that leads nowhere comes by itself later", async () => {
  const page = await openPage("about:blank");
  await page.addInitScript(() => (window.hasRealScreens = true));
  const leadsAway = ({ href }: URL) => href.startsWith("http") && !href.startsWith(network.address);
  const isScreen = /\/post-[^/]*\.js/;
  await page.route(leadsAway, (route) => route.abort());
  await page.route(isScreen, async (route) => {
    await page.waitForFunction(() => "app" in window && window.app.errors.connection());
    await route.abort();
  });
  await page.goto(`${network.address}post?s=${harbour()}`, { waitUntil: "commit" });
  await page.getByRole("alert").getByText("The connection was lost").waitFor();
  await page.unroute(isScreen);
  await page.unroute(leadsAway);
  await page.getByRole("heading", { name: HARBOUR, level: 1 }).waitFor();
});

test("who comes back to a post that shows another one finds the same line, though that one is no longer at hand", async () => {
  const page = await open();
  const txid = await page.evaluate(async () => {
    const isAlone = (inset: Element) => document.getElementById(inset.getAttribute("data-post") ?? "") === null;
    for (;;) {
      const insets = [...document.querySelectorAll(".feed article .inset:has(.pictures)")];
      const post = insets.find(isAlone)?.closest("article");
      if (post) {
        scrollBy(0, post.getBoundingClientRect().bottom - 200);
        return post.id;
      }
      scrollBy(0, 600);
      await new Promise(requestAnimationFrame);
    }
  });
  const top = () => page.locator(`[id="${txid}"]`).evaluate((post) => Math.round(post.getBoundingClientRect().top));
  const before = await atRest(top);
  await page.evaluate(
    async ([post, people]) => {
      const { nav, sdk, zsdk } = window.app;
      await nav.api.load({ href: "usersettings", history: true });
      for (const author of people) await sdk.node.shares.getprofilefeed({ author, count: 50 });
      await zsdk.share.load(post);
      // A slow device
      const load = zsdk.share.load.bind(zsdk.share);
      zsdk.share.load = async (...wanted) => {
        await new Promise((resolve) => setTimeout(resolve, 100));
        return load(...wanted);
      };
    },
    [txid, network.world.people.slice(0, 20).map(({ address }) => address)] as const,
  );
  await page.goBack();
  await page.locator(`[id="${txid}"] .inset .pictures`).waitFor();
  // Remembered heights are whole pixels
  expect(Math.abs((await atRest(top)) - before)).toBeLessThanOrEqual(1);
});

test("an article that was opened without a network can be read once there is one", async () => {
  const page = await open("index?read=1");
  const card = page.locator(".feed .article-card").first();
  await card.waitFor();
  await page.waitForFunction(() => window.app.module("post") !== undefined);
  await page.evaluate(() => window.app.widgets.prepare());
  await page.context().setOffline(true);
  await card.click();
  const post = page.getByRole("dialog", { name: "Post" });
  await post.getByText("We couldn't load this post").waitFor();
  await page.context().setOffline(false);
  await post.locator(".article_body").waitFor();
});

test("on phones the bar says where one is and leads back; pictures of a host that has moved are shown", async () => {
  const page = await open("", { touch: true });
  const go = (href: string) =>
    page.evaluate(async (to) => {
      await window.app.nav.api.load({ href: to, history: true });
    }, href);
  const bar = page.locator("#menuWrapper");
  const back = bar.getByRole("link", { name: "Back" });
  await go(`author?address=${personCalled(MARTA, network).address}`);
  await bar.getByText(MARTA).waitFor();
  const shelf = postsOf("Cora Whelk", network).find(({ c }) => decodeURIComponent(c) === "Everything on my shelf");
  await go(`post?s=${shelf?.txid}`);
  await bar.getByText("Post", { exact: true }).waitFor();
  await page.getByRole("link", { name: "Picture 1 of 10" }).waitFor();
  await back.tap();
  await bar.getByText(MARTA).waitFor();
  await expect.poll(() => back.getAttribute("href")).toBe("index");
  await go("index");
  await bar.getByRole("link", { name: "Corvella" }).waitFor();
  expect(await back.count()).toBe(0);

  // To the line that was read, by either way: also when a window has stood over the page, and never a step too far
  await page.locator(".post").nth(2).waitFor();
  for (const way of [back, page.locator("#navigationWrapper").getByRole("link", { name: "Back" })]) {
    await firstFrame(page);
    const place = await page.evaluate(() => {
      window.scrollBy(0, 700);
      return window.scrollY;
    });
    expect(place).toBeGreaterThan(600);
    await go("usersettings");
    await bar.getByText("Settings", { exact: true }).waitFor();
    await page.evaluate(async () => {
      const { close } = await window.app.nav.api.load({ id: "userpage", inWnd: true, history: true });
      close();
    });
    await expect.poll(() => page.getByRole("dialog").count()).toBe(0);
    // Until then a click counts as one with the last
    await page.waitForTimeout(800);
    await way.evaluate((link: HTMLElement) => {
      link.click();
      link.click();
    });
    await expect.poll(() => page.evaluate(() => window.scrollY)).toBe(place);
  }
});

test("by its address: a page, also loaded again; over the feed, where a comment is named; in another screen", async () => {
  const txid = harbour();
  const page = await open(`post?s=${txid}`);
  const heading = page.getByRole("heading", { name: HARBOUR, level: 1 });
  await heading.waitFor();
  await expect.poll(() => page.title()).toContain(HARBOUR);
  await page.reload();
  await heading.waitFor();

  await page.goto(`${network.address}index?s=${txid}&mpost=true&commentid=c1&parentid=c0`);
  const over = page.getByRole("dialog", { name: "Post" });
  await over.getByRole("heading", { name: HARBOUR }).waitFor();
  await page.reload();
  await over.getByRole("heading", { name: HARBOUR }).waitFor();
  expect(await over.count()).toBe(1);
  await over.getByRole("button", { name: "Close" }).click();
  await over.waitFor({ state: "detached" });
  await expect.poll(() => new URL(page.url()).search).toBe("");

  await page.evaluate(async (share) => {
    const el = document.querySelector<HTMLElement>(".column-left");
    if (el) await window.app.nav.api.load({ id: "post", el, eid: "test", essenseData: { share, comments: "no" } });
  }, txid);
  await page.locator(".column-left").getByRole("heading", { name: HARBOUR }).waitFor();
});

test("a post inside another one opens in its place; closing it leads back to the page below", async () => {
  const page = await open();
  await page.evaluate(async (repost) => {
    const { share } = window.app.zsdk;
    await share.load(repost);
    // Somebody passes it on
    share.insertFromResponseSmall([{ ...share.getclear(repost)?.export(), txid: "passed-on", c: "", repost }]);
    await window.app.nav.api.load({ id: "post", href: "post?s=passed-on", inWnd: true, history: true });
  }, harbour());
  const post = page.getByRole("dialog", { name: "Post" });
  await post.getByRole("link", { name: HARBOUR }).click();
  await post.getByRole("heading", { name: HARBOUR, level: 2 }).waitFor();
  expect([await post.count(), new URL(page.url()).searchParams.get("s")]).toEqual([1, harbour()]);
  // The way back leads out of a menu first
  await post.getByRole("button", { name: "More" }).first().click();
  await page.getByRole("menu").waitFor();
  await page.evaluate(() => history.back());
  await page.getByRole("menu").waitFor({ state: "detached" });
  await expect.poll(() => new URL(page.url()).searchParams.get("s")).toBe(harbour());
  expect(await post.count()).toBe(1);
  await page.goBack();
  await post.waitFor({ state: "detached" });
  expect(new URL(page.url()).search).toBe("");
});

test("a post over a post's page leaves that page and its address as they were", async () => {
  const page = await open(`post?s=${harbour()}`);
  const below = page.getByRole("heading", { name: HARBOUR, level: 1 });
  const heading = await below.elementHandle();
  const over = page.getByRole("dialog", { name: "Post" });
  const openOver = async (txid = "") => {
    const record = { id: "post", href: `post?s=${txid}`, inWnd: true, history: true } as const;
    await page.evaluate((wanted) => void window.app.nav.api.load(wanted), record);
    await over.waitFor();
  };
  const other = postsOf(MARTA, network).find(({ txid }) => txid !== harbour())?.txid;
  await openOver(other);
  await page.goBack();
  await over.waitFor({ state: "detached" });
  expect(await heading?.evaluate(({ isConnected }) => isConnected)).toBe(true);

  // A notice may lead to the very post that one reads
  for (const txid of [other, harbour()]) {
    await openOver(txid);
    await over.getByRole("button", { name: "Close" }).click();
    await over.waitFor({ state: "detached" });
    await expect.poll(() => new URL(page.url()).search).toBe(`?s=${harbour()}`);
  }
  await page.reload();
  await below.waitFor();
});

test("a post in a window stands where it was after a reload, and when a link in it has led away and back", async () => {
  const page = await open("index?read=1");
  const text = await openLongRead(page);
  const tag = text.locator(".hashtag").first();
  const place = () => text.evaluate((el) => Math.round(el.scrollTop)).catch(() => undefined);
  await tag.evaluate((el) => el.scrollIntoView({ block: "center" }));
  const before = await atRest(place);
  expect(before).toBeGreaterThan(100);
  await page.reload();
  await expect.poll(place).toBe(before);
  // The driver's own click would scroll
  await tag.evaluate((el) => (el as HTMLElement).click());
  await page.waitForURL(/sst=/);
  await page.getByRole("heading", { name: /^#/ }).waitFor();
  await page.goBack();
  await expect.poll(place).toBe(before);
  expect(await atRest(place)).toBe(before);
  await page.goForward();
  await text.waitFor({ state: "detached" });
  await page.goBack();
  await expect.poll(place).toBe(before);
});

test("a page that opens from a post's window has an address and a place in the history of its own", async () => {
  const page = await open(`post?s=${harbour()}&commentid=none`);
  const heading = page.getByRole("heading", { name: HARBOUR, level: 1 });
  const over = page.getByRole("dialog", { name: "Post" });
  const other = postsOf(MARTA, network).find(({ txid }) => txid !== harbour())?.txid ?? "";
  const record = { id: "post", href: `post?s=${other}`, inWnd: true, history: true } as const;
  await page.evaluate((wanted) => void window.app.nav.api.load(wanted), record);
  // Its time leads to the post's own page
  await over.locator("time").first().click();
  await page.locator(`main [id="${other}"]`).waitFor();
  await page.reload();
  await page.locator(`main [id="${other}"]`).waitFor();
  await started(page);
  expect(await over.count()).toBe(0);
  await page.goBack();
  await over.waitFor();
  await heading.waitFor();
  await over.getByRole("button", { name: "Close" }).click();
  await over.waitFor({ state: "detached" });
  await expect.poll(() => new URL(page.url()).search).toBe(`?s=${harbour()}&commentid=none`);
});

test("what strangers write stays words here too", async () => {
  const page = await open();
  page.on("dialog", () => expect.unreachable("A stranger's script has run"));
  const ids = await page.evaluate(async () => {
    const { historical } = window.app.sdk.node.shares;
    const pages = await Promise.all(
      ["webclass", "funny", "garden"].map((tag) => historical({ tagsfilter: [tag], count: 8 })),
    );
    return pages.flatMap(({ posts }) => posts.map(({ txid }) => txid));
  });
  expect(ids.length).toBeGreaterThan(10);
  for (const id of ids) {
    await page.evaluate((s) => window.app.nav.api.load({ href: `post?s=${s}`, history: true }).then(() => {}), id);
    await page.locator(`[id="${id}"]`).waitFor();
    const [schemes, scripts] = await page.evaluate(() => [
      [...document.querySelectorAll<HTMLAnchorElement>(".post-whole a[href]")].map(({ protocol }) => protocol),
      document.querySelectorAll(".post-whole :is(script, iframe, object, [onload], [onerror])").length,
    ]);
    expect([schemes.filter((scheme) => !/^https?:$/.test(scheme)), scripts]).toEqual([[], 0]);
  }
});

/** Changes of the record, and what is said in place of the post. */
const CLOSED = [
  { record: { s: { f: "1" } }, says: "only to followers", way: "Follow" },
  { record: { s: { f: "2" } }, says: "only to people who are signed in", way: "Sign In" },
  { record: { s: { f: "3" } }, says: "visible only to privileged subscribers", way: undefined },
  { record: { deleted: true }, says: "This post has been removed", way: undefined },
] as const;

test("a post that isn't for everybody says for whom, and comes back when that changes", async () => {
  const page = await open(`post?s=${harbour()}`);
  // Until then answers of the network bring the record as it is
  await page.getByRole("heading", { name: `More from ${MARTA}` }).waitFor();
  const words = page.getByText("The keeper says the light will be switched off");
  const change = (record: object) =>
    page.evaluate(
      ([id, changes]) => {
        const { share } = window.app.zsdk;
        share.insertFromResponseSmall([{ ...share.getclear(id)?.export(), ...changes }]);
      },
      [harbour(), record] as const,
    );
  await words.waitFor();
  for (const { record, says, way } of CLOSED) {
    await change(record);
    await page.getByText(says).waitFor();
    expect(await words.count()).toBe(0);
    if (way) await page.locator(".gate").getByText(way, { exact: true }).waitFor();
    await expectAccessible(page);
    await change({ s: {}, deleted: false });
    await words.waitFor();
  }
});

test("members see nothing of an author whose account is locked", async () => {
  const page = await open(`post?s=${harbour()}`, { as: "Nora Vance" });
  const words = page.getByText("The keeper says the light will be switched off");
  await words.waitFor();
  await page.locator(".person-name", { hasText: MARTA }).first().waitFor();
  const { address } = personCalled(MARTA, network);
  await page.evaluate((author) => {
    const { userInfo } = window.app.zsdk;
    const locked = { ...userInfo.get(author)?.export(), adr: author, reputation: -5000 };
    // Newer than what the network may still be saying of her
    userInfo.insertFromResponseSmall([locked], false, Date.now() / 1000 + 30);
  }, address);
  await page.getByText("This author's account is blocked").waitFor();
  expect(await words.count()).toBe(0);
});

test("who knows nothing of a post says so; a failure can be tried again", async () => {
  const page = await open("post?s=nobodyhaswrittenthis");
  await page.getByRole("heading", { name: "We can't find this post" }).waitFor();
  const { port } = network.proxy.record();
  const isProxy = (url: URL) => url.port === String(port);
  await page.route(isProxy, (route) => route.abort());
  await page.evaluate((s) => void window.app.nav.api.load({ href: `post?s=${s}`, history: true }), harbour());
  await page.getByRole("heading", { name: "We couldn't load this post" }).waitFor();
  // With the first answer the page would try again by itself
  const answer = await holdRequests(page, isProxy);
  await page.getByRole("button", { name: "Try again" }).click();
  answer();
  await page.getByRole("heading", { name: HARBOUR }).waitFor();
});

test("an edit shows at once, and goes when the chain refuses it", async () => {
  const author = "Wren Okafor";
  const [post] = postsOf(author, network);
  const page = await open(`post?s=${post?.txid}`, { as: author });
  const heading = page.locator(".post-whole h1");
  await page.locator(".post-whole .post-actions").waitFor();
  const before = await heading.textContent();
  const answer = await holdRequests(page, /sendrawtransactionwithmessage/);
  network.proxy.faults.next("sendrawtransactionwithmessage", { refuse: 30 });
  const refused = page.evaluate(async (id) => {
    const payload = await window.app.zsdk.share.get(id)?.alias();
    payload?.caption.set("Written anew");
    if (payload) await window.app.Actions.addActionAndSendIfCan(payload).catch(() => {});
  }, post?.txid ?? "");
  await page.getByRole("heading", { name: "Written anew" }).waitFor();
  answer();
  await refused;
  await expect.poll(() => heading.textContent()).toBe(before);
});

test("a foreign post is read in one's own language and back; a failure leaves it as it is", async () => {
  const [post] = postsOf("Leyla Sommer", network);
  const page = await open(`post?s=${post?.txid}`, { as: "Nora Vance" });
  const words = page.locator(".post-whole > .post-text");
  const original = (await words.textContent()) ?? "";
  await page.route(/translate\/share/, (route) => route.abort());
  await page.getByRole("button", { name: "Translate" }).click();
  await page.getByText("We couldn't translate this").waitFor();
  expect(await words.textContent()).toBe(original);
  await page.unroute(/translate\/share/);
  await page.getByRole("button", { name: "Translate" }).click();
  await expect.poll(() => words.textContent()).toContain("[en]");
  await page.getByRole("button", { name: "Show the original" }).click();
  await expect.poll(() => words.textContent()).toBe(original);
});
