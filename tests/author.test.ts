/** Pages of authors: there at once, each of their feeds keeps the reader's place, and what somebody does there shows everywhere. */
import type { Page } from "playwright-core";
import { beforeEach, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import { compact } from "../localnet/people/writing";
import { atRest, changeAnswers, holdRequests, openPage, scrollPage, type PageOptions } from "./browser";
import { openNetwork, personCalled, postsOf } from "./network";
import { openAs } from "./signed-in";

const SENDING = /sendrawtransactionwithmessage/;

let network: Network;

beforeEach(async () => {
  network = await openNetwork("samples");
  // After the pages: one that still stands would report the end of its connection
  return () => network.close();
});

const pageOf = (name: string) => `authorn?address=${personCalled(name, network).address}`;
const posts = (page: Page) => page.locator(".feed article");

async function open(path = "", { as, ...options }: PageOptions & { readonly as?: string } = {}): Promise<Page> {
  if (as) return openAs(as, network, path, options);
  const page = await openPage("about:blank", options);
  await page.addInitScript(() => (window.hasRealScreens = true));
  await page.goto(network.address + path);
  return page;
}

/** The post that begins at the reader's eyes, and how high it stands. */
const place = (page: Page) =>
  page.evaluate(() => {
    const post = [...document.querySelectorAll(".feed article")].find(
      (article) => article.getBoundingClientRect().bottom > 120,
    );
    return `${post?.id} ${Math.round(post?.getBoundingClientRect().top ?? 0)}`;
  });

test("from a feed an author stands before anybody has answered", async () => {
  const page = await open();
  const name = posts(page).first().locator(".person-name");
  await expect.poll(async () => (await name.textContent())?.trim()).toMatch(/\w/);
  await page.waitForFunction(() => window.app.module("authorn"));
  const author = (await name.textContent())?.trim() ?? "";
  const release = await holdRequests(page, /\/rpc/);
  await name.click();
  await page.getByRole("heading", { level: 1, name: author }).waitFor();
  expect(await page.title()).toContain(author);
  // Only the page that goes is dimmed
  await expect.poll(() => page.locator(".fading").count()).toBe(0);
  release();
  await posts(page).first().waitFor();
});

test("what a lost network has kept from an author's page comes with the next one", async () => {
  const page = await open("", { as: "Nora Vance" });
  const name = posts(page).filter({ hasText: "Priya Raman" }).first().locator(".person-name");
  await name.waitFor();
  await page.waitForFunction(() => window.app.module("authorn"));
  await page.context().setOffline(true);
  await name.click();
  // Something stands in the place of the cover
  await page.locator(".author-ground > *").first().waitFor({ state: "attached" });
  await page.context().setOffline(false);
  await page.locator(".author-cover > img").waitFor();
  await page.getByRole("heading", { name: /^Followers/ }).waitFor();
  await page.getByRole("heading", { name: /^Collections/ }).waitFor();
});

test("who posts while no proxy answers finds the post on their page, and finds it once when one does", async () => {
  const page = await open("", { as: "Wren Okafor", touch: true });
  await page.getByRole("button", { name: "New post" }).tap();
  await page.getByRole("textbox", { name: "What's new?" }).fill("In the tunnel #trains");
  const { port } = network.proxy.record();
  await page.route(
    (url) => url.port === String(port),
    (route) => route.abort(),
  );
  await page.getByRole("button", { name: "Post", exact: true }).tap();
  await page.getByText("Edit profile").first().waitFor();
  const post = posts(page).filter({ hasText: "In the tunnel" });
  await post.waitFor();
  expect(await posts(page).count()).toBe(1);
  await page.unrouteAll();
  await posts(page).nth(1).waitFor();
  expect(await post.count()).toBe(1);
});

test("each feed keeps its place, also on the way back", async () => {
  const page = await open(pageOf("Marta Lindqvist"));
  // As a person presses it: the test's own click would scroll first
  const press = (name: string) => page.locator(".tab", { hasText: name }).evaluate((tab: HTMLElement) => tab.click());
  await posts(page).nth(2).waitFor();
  await scrollPage(page, 2500);
  // Until nothing above the reader's eyes changes any more
  const before = await atRest(() => place(page), 1000);

  await press("Long Reads");
  await page.locator(".tab[aria-current]", { hasText: "Long Reads" }).waitFor();
  await expect.poll(() => page.evaluate(() => location.search)).toContain("read=1");
  await posts(page).first().waitFor();
  // Its beginning, right below the tabs
  await expect
    .poll(() =>
      posts(page)
        .first()
        .evaluate((post) => post.getBoundingClientRect().top),
    )
    .toSatisfy((top: number) => top > 100 && top < 200);

  await press("Posts");
  await expect.poll(() => place(page)).toBe(before);
  await page.goBack();
  await page.locator(".tab[aria-current]", { hasText: "Long Reads" }).waitFor();
  await page.goBack();
  await expect.poll(() => place(page)).toBe(before);

  const other = pageOf("Theo Baxter");
  await page.evaluate((href) => void window.app.nav.api.load({ href, history: true }), other);
  await page.getByRole("heading", { level: 1, name: "Theo Baxter" }).waitFor();
  await posts(page).first().waitFor();
  await page.goBack();
  await page.getByRole("heading", { level: 1, name: "Marta Lindqvist" }).waitFor();
  await expect.poll(() => place(page)).toBe(before);
});

test("a link to one of somebody's posts begins there, with the way to the newer ones above it", async () => {
  const [newest, , , named] = postsOf("Marta Lindqvist", network);
  const href = `${pageOf("Marta Lindqvist")}&s=${named?.txid}`;
  const page = await open(href);
  const first = () => posts(page).first().getAttribute("id");
  expect(await first()).toBe(named?.txid);
  await page.getByRole("button", { name: "Show new posts" }).click();
  await expect.poll(first).toBe(newest?.txid);
  expect(new URL(page.url()).searchParams.has("s")).toBe(false);

  await page.goto(network.address + href);
  for (const name of ["Video", "Posts"]) {
    await page.locator(".tab", { hasText: name }).click();
    await page.locator(".tab[aria-current]", { hasText: name }).waitFor();
  }
  await page.locator(`article[id="${newest?.txid}"]`).waitFor();

  for (const name of ["Video", "Posts"]) {
    await page.goBack();
    await page.locator(".tab[aria-current]", { hasText: name }).waitFor();
  }
  await expect.poll(first).toBe(named?.txid);

  // When an opened post closes, the address names none any more
  await posts(page).first().locator(".person time").click();
  await page.getByRole("dialog").getByRole("button", { name: "Close" }).click();
  await page.waitForURL((url) => !url.searchParams.has("s"));
  await page.locator(".tab", { hasText: "Video" }).click();
  await page.locator(".tab[aria-current]", { hasText: "Video" }).waitFor();
  await page.goBack();
  await expect.poll(first).toBe(named?.txid);
  await page.getByRole("button", { name: "Show new posts" }).waitFor();
});

test("a search among somebody's posts goes on to its end, and finds only theirs", async () => {
  const page = await open(pageOf("Marta Lindqvist"));
  const asked: unknown[][] = [];
  page.on("request", (request) => {
    // Reports of use are no JSON, and may come now
    if (!request.url().endsWith("/search")) return;
    const { parameters = [] } = request.postDataJSON() as { readonly parameters?: unknown[] };
    asked.push(parameters);
  });
  // Before, nobody knows the chain's height
  await page.waitForFunction(() => window.app.platform.currentBlock > 0);
  await page.getByRole("button", { name: "Search on Marta Lindqvist" }).click();
  await page.getByRole("searchbox", { name: "Search on Marta Lindqvist" }).fill("the");
  await page.keyboard.press("Enter");
  await expect.poll(() => asked.length).toBeGreaterThan(0);
  await posts(page).first().waitFor();
  await expect
    .poll(async () => {
      await page.evaluate(() => scrollTo(0, document.body.scrollHeight));
      return page.getByText("You have reached the end").isVisible();
    })
    .toBe(true);
  expect(asked.length).toBeGreaterThan(1);
  expect(asked.map(([, , , start]) => start)).toEqual(asked.map((_, index) => 10 * index));
  expect(new Set(asked.map(([, , block]) => block)).size).toBe(1);
  const authors = await posts(page).locator(".person-name").allTextContents();
  expect(new Set(authors.map((name) => name.trim()))).toEqual(new Set(["Marta Lindqvist"]));
});

test("following and blocking show at once and everywhere; a refusal takes them back", async () => {
  const page = await open(pageOf("Marta Lindqvist"), { as: "Nora Vance" });
  const head = page.locator(".author");
  const button = head.locator(".relation .button");
  await expect.poll(() => button.textContent()).toBe("Follow");
  const release = await holdRequests(page, SENDING);
  await button.click();
  await page.getByRole("menuitem", { name: "Follow without notifications" }).click();
  await expect.poll(() => button.textContent()).toBe("Following");
  // The menu of any of her posts says the same
  await posts(page).first().getByRole("button", { name: "More" }).click();
  await page.getByRole("menuitem", { name: "Unfollow" }).waitFor();
  await page.keyboard.press("Escape");
  release();
  await head.getByRole("button", { name: "64 followers" }).waitFor();
  await head.getByRole("button", { name: "64 followers" }).click();
  await page.getByRole("dialog").getByText("Nora Vance").waitFor();
  await page.keyboard.press("Escape");

  await page.unroute(SENDING);
  network.proxy.faults.next("sendrawtransactionwithmessage", { refuse: 22 });
  await head.getByRole("button", { name: "More about Marta Lindqvist" }).click();
  await page.getByRole("menuitem", { name: "Block User" }).click();
  const refuse = await holdRequests(page, SENDING);
  await page.getByRole("button", { name: "Yes" }).click();
  const cover = head.locator(".author-cover img");
  await expect.poll(() => cover.count()).toBe(0);
  refuse();
  await expect.poll(() => cover.count()).toBe(1);
  await expect.poll(() => button.textContent()).toBe("Following");

  // The same posts stand in a window over the page
  await page.evaluate(async (address) => {
    await window.app.nav.api.load({ id: "author", inWnd: true, essenseData: { address } });
  }, personCalled("Marta Lindqvist", network).address);
  const feeds = page.locator(".feed");
  await expect.poll(() => feeds.count()).toBe(2);
  await feeds.nth(1).locator("article").first().waitFor();
  await page.getByRole("dialog").getByRole("button", { name: "More about Marta Lindqvist" }).click();
  await page.getByRole("menuitem", { name: "Block User" }).click();
  await page.getByRole("button", { name: "Yes" }).click();
  for (const feed of await feeds.all()) await feed.getByText("You have blocked this user").first().waitFor();
});

test("whoever unblocks somebody at one of their posts goes on at that post, though those above it open, too", async () => {
  const page = await open(pageOf("Marta Lindqvist"), { as: "Nora Vance" });
  await page.locator(".author").getByRole("button", { name: "More about Marta Lindqvist" }).click();
  await page.getByRole("menuitem", { name: "Block User" }).click();
  await page.getByRole("button", { name: "Yes" }).click();
  const unblock = page.getByRole("button", { name: "Unblock" });
  const post = posts(page).filter({ has: unblock }).nth(3);
  await post.scrollIntoViewIfNeeded();
  await page.mouse.move(640, 500);
  await page.mouse.wheel(0, 200);
  const id = await post.getAttribute("id");
  const top = () => page.evaluate((name) => document.getElementById(name ?? "")?.getBoundingClientRect().top ?? 0, id);
  const before = await atRest(top);
  await post.getByRole("button", { name: "Unblock" }).click();
  await page.getByRole("alertdialog").getByRole("button", { name: "Unblock" }).click();
  await unblock.first().waitFor({ state: "detached" });
  await expect.poll(() => page.evaluate(() => document.activeElement?.id)).toBe(id);
  expect(Math.abs((await atRest(top)) - before)).toBeLessThan(5);
});

test("whatever a profile says does no harm, and who is gone or unknown isn't a broken page", async () => {
  const { address } = personCalled("Marta Lindqvist", network);
  const show = async (change: object, path = `authorn?address=${address}`) => {
    // Before a page has stored what the profile really says
    const page = await openPage("about:blank");
    await page.addInitScript(() => (window.hasRealScreens = true));
    await changeAnswers(page, /getuserprofile/, (answer) =>
      JSON.stringify(JSON.parse(answer), (_, value: { readonly adr?: string } | null) =>
        value?.adr === address ? { ...value, ...change } : value,
      ),
    );
    await page.goto(network.address + path);
    return page;
  };
  const name = "W".repeat(20);
  const hostile = await show({ name, i: "", s: encodeURIComponent("javascript:alert('http://x')"), a: "%3Cb%3Ebold" });
  await hostile.getByRole("heading", { level: 1, name }).waitFor();
  await hostile.getByText("<b>bold").waitFor();
  expect(await hostile.getByRole("link", { name: /javascript/ }).count()).toBe(0);

  const gone = await show({ deleted: true });
  await gone.getByRole("heading", { level: 1, name: "Account deleted" }).waitFor();
  expect(await gone.locator(".feed, .tab, .relation").count()).toBe(0);
  await gone.getByText("Information").click();
  await gone.getByRole("button", { name: address }).waitFor();
  expect(await gone.getByRole("term").count()).toBe(1);

  const locked = await show({ reputation: -50 });
  await locked.locator(".author .notice-bad").waitFor();
  await locked.getByText("Information").click();
  await locked.getByRole("term").filter({ hasText: "Joined" }).waitFor();

  const nobody = await show({}, "authorn?address=nobodyhasthisname");
  await nobody.getByRole("heading", { name: "This page isn't here" }).waitFor();
});

test("a link by name asks again when nobody has answered, instead of denying that there is such a person", async () => {
  const page = await openPage("about:blank");
  await page.route(/\/rpc/, (route) => route.abort());
  await page.goto(`${network.address}marta%20lindqvist`);
  await page.getByText("We couldn't load this page").waitFor();
  await page.unroute(/\/rpc/);
  // It may also come by itself meanwhile
  const again = page.getByRole("button", { name: "Try again" }).first();
  await again.click({ timeout: 5000 }).catch(() => {});
  await page.getByRole("heading", { level: 1, name: "Marta Lindqvist" }).waitFor();
});

test("an author in a window stays as the reader left them when a window above closes", async () => {
  const page = await open();
  await posts(page).first().waitFor();
  const show = (id: "author" | "channel", essenseData: object) =>
    page.evaluate(async (json) => {
      const record = JSON.parse(json) as Parameters<typeof window.app.nav.api.load>[0];
      await window.app.nav.api.load({ ...record, inWnd: true, history: true });
    }, JSON.stringify({ id, essenseData }));
  await show("author", { address: personCalled("Marta Lindqvist", network).address });
  const present = page.locator(".author-alone .tab[aria-current]");
  await page.locator(".author-alone .tab", { hasText: "Following" }).click();
  await expect.poll(() => present.textContent()).toContain("Following");
  await show("channel", { id: personCalled("Theo Baxter", network).address });
  await page.goBack();
  await page.locator(".channel").waitFor({ state: "detached" });
  expect(await present.textContent()).toContain("Following");
});

test("older links show the same page, with lists of people as its parts; names lead there, too", async () => {
  const page = await open("author?address=marta%20lindqvist&report=followers");
  await page.getByRole("heading", { level: 1, name: "Marta Lindqvist" }).waitFor();
  await page.getByRole("listitem").first().waitFor();
  await page.locator(".tab", { hasText: "Posts" }).click();
  await posts(page).first().waitFor();
  await page.goBack();
  await page.getByRole("listitem").first().waitFor();
});

test("from one's own older page the way leads to another account, and to its page", async () => {
  const page = await open("author", { as: "Nora Vance" });
  const change = page.getByRole("button", { name: "Change Account" });
  await change.waitFor();
  await page.evaluate((words) => window.app.sdk.pool.add(words), personCalled("Wren Okafor", network).phrase ?? "");
  await change.click();
  await page.getByRole("button", { name: "Wren Okafor", exact: true }).click();
  await page.getByRole("heading", { level: 1, name: "Wren Okafor" }).waitFor();
  await page.getByRole("button", { name: "Edit profile" }).waitFor();
  expect(await page.getByRole("dialog").count()).toBe(0);
});

test("whoever loads an author's page again sees what they have written meanwhile; whoever comes back to it is where they were", async () => {
  const page = await open(pageOf("Marta Lindqvist"));
  await posts(page).nth(2).waitFor();
  await scrollPage(page, 2500);
  const before = await atRest(() => place(page), 1000);
  await page.goto("data:text/html,another site");
  await page.goBack();
  await expect.poll(() => place(page)).toBe(before);

  const { world } = network;
  const author = personCalled("Marta Lindqvist", network).address;
  const record = compact("en", { m: "The oven is warm", t: ["slowbread"] });
  const txid = "a".repeat(64);
  world.records.file({ txid, tag: "share", record, author, time: world.clock(), burnt: 0, payments: new Map() }, 1);
  world.chain.mine();
  await page.reload();
  await page.locator(".feed").getByText("The oven is warm").waitFor();
});

test("the number of new posts comes to the feeds' links beside an author, and beside the store of mini-apps", async () => {
  for (const path of [pageOf("Marta Lindqvist"), "home"]) {
    const page = await open(path);
    const link = page.getByRole("navigation", { name: "Feeds" }).getByRole("link", { name: "All Posts" });
    await link.waitFor();
    // While the page comes, it is drawn for other reasons
    await atRest(() => page.locator("main").innerHTML());
    await page.evaluate(() => window.app.sdk.newmaterials.count("common", 3));
    await expect.poll(() => link.textContent()).toContain("3");
  }
});
