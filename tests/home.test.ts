/** The home screen as a reader has it: posts at once, a place that is kept, and nothing that strangers write does harm. */
import type { Page } from "playwright-core";
import { beforeEach, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import { expectAccessible } from "./accessible";
import { atRest, holdRequests, lateCode, openPage, scrollPage, type PageOptions } from "./browser";
import { openNetwork, signInByForm } from "./network";

let network: Network;

beforeEach(async () => {
  network = await openNetwork("product");
  // After the pages: one that still stands would report the end of its connection
  return () => network.close();
});

const posts = (page: Page) => page.locator(".feed article");

async function open(path = "", options?: PageOptions): Promise<Page> {
  const page = await openPage(network.address + path, options);
  await posts(page).first().waitFor();
  return page;
}

/** The post that begins at the reader's eyes, and how high it stands. */
const place = (page: Page) =>
  page.evaluate(() => {
    const post = [...document.querySelectorAll(".feed article")].find(
      (article) => article.getBoundingClientRect().bottom > 64,
    );
    return { id: post?.id, top: Math.round(post?.getBoundingClientRect().top ?? 0) };
  });

/** How far the post `before` has moved, in pixels; endless once it has gone. Another one may begin at the reader's eyes after the first of them. */
const moved = (page: Page, { id, top }: Awaited<ReturnType<typeof place>>) =>
  page.evaluate(
    ([present, before]) => {
      const post = document.querySelector(`.feed article[id="${present}"]`);
      return post ? Math.abs(Math.round(post.getBoundingClientRect().top) - Number(before)) : Infinity;
    },
    [id, top],
  );

/** Turns the wheel as somebody in a hurry, until so many posts have come by, each in one place. */
async function scrollThrough(page: Page, count: number): Promise<void> {
  const seen = new Set<string>();
  let latest = performance.now();
  while (seen.size < count) {
    const { size } = seen;
    await page.mouse.wheel(0, 1200);
    const standing = await posts(page).evaluateAll((all) => all.map((post) => post.id));
    expect(new Set(standing).size).toBe(standing.length);
    for (const id of standing) seen.add(id);
    if (seen.size > size) latest = performance.now();
    else if (performance.now() - latest > 60_000)
      throw new Error(`Nothing new after ${size} posts: ${await page.locator(".feed-foot").innerHTML()}`);
  }
}

test.each([
  { path: "", options: {} },
  { path: "", options: { touch: true, theme: "black" } },
  { path: "index?video=1", options: { theme: "gray" } },
  { path: "index?r=best", options: { touch: true } },
] as const)("fit for all: %o", async ({ path, options }) => {
  const page = await open(path, options);
  await page.locator("#splashScreen").waitFor({ state: "detached" });
  // Names come after the posts
  await expect.poll(() => page.locator(".feed .person-name").filter({ hasNotText: /\S/ }).count()).toBe(0);
  await expectAccessible(page);
  expect(await page.evaluate(() => document.documentElement.scrollWidth <= innerWidth)).toBe(true);
});

test("posts can be read before their authors' names are there; nothing moves when those come, or when they can't", async () => {
  for (const isLost of [false, true]) {
    const page = await openPage("about:blank");
    let answer = () => {};
    const wanted = new Promise<void>((resolve) => (answer = resolve));
    await page.route(/getuserprofile/, async (route) => {
      await wanted;
      await (isLost ? route.fulfill({ status: 500, json: { error: { code: 1, message: "No" } } }) : route.continue());
    });
    await page.goto(network.address);
    const names = page.locator(".feed .person-name");
    const bottoms = () =>
      posts(page).evaluateAll((all) => all.slice(0, 2).map((post) => post.getBoundingClientRect().bottom));
    await posts(page).nth(1).waitFor();
    expect((await names.first().textContent())?.trim()).toBe("");
    const before = await bottoms();
    answer();
    await expect.poll(async () => (await names.first().textContent())?.trim()).toMatch(isLost ? /^P\w{7}…$/ : /\w/);
    expect(await bottoms()).toEqual(before);
    await page.close();
  }
});

test("a thousand posts down, to a post, to its author and back, and after a reload: the same post at the same height", async () => {
  const page = await open();
  await scrollThrough(page, 1000);
  expect(await posts(page).count()).toBeLessThan(40);
  const before = await atRest(() => place(page));
  const press = (part: string) =>
    page.evaluate(([id, inside]) => document.getElementById(id)?.querySelector<HTMLElement>(inside)?.click(), [
      before.id ?? "",
      part,
    ] as const);
  await press("time");
  await page.getByRole("dialog", { name: "Post" }).waitFor();
  await page.goBack();
  await page.getByRole("dialog").waitFor({ state: "detached" });
  expect(await moved(page, before)).toBe(0);
  await press(".person-name");
  await page.locator(".author").waitFor();
  await page.goBack();
  await expect.poll(() => moved(page, before)).toBeLessThanOrEqual(1);
  await page.reload();
  await expect.poll(() => moved(page, before)).toBeLessThanOrEqual(1);
  expect(await atRest(() => moved(page, before))).toBeLessThanOrEqual(1);
});

test("who reads below a tall picture finds the same line after a reload", async () => {
  const page = await open();
  const tall = posts(page).filter({ has: page.locator(".pictures[style*='--ratio: 0.']") });
  await expect
    .poll(async () => {
      await page.evaluate(() => scrollBy(0, 600));
      return tall.count();
    })
    .toBeGreaterThan(0);
  await tall.first().evaluate((post) => scrollBy(0, post.getBoundingClientRect().bottom - 200));
  const before = await atRest(() => place(page));
  await page.reload();
  await posts(page).first().waitFor();
  await expect.poll(() => moved(page, before)).toBeLessThanOrEqual(1);

  // Browsers forget what is written into the address while the page ends: the next posts may have come then
  await page.evaluate(() => {
    const href = "index";
    history.replaceState({ ...history.state, href, page: href, lasting: href }, "", href);
  });
  await page.reload();
  await posts(page).first().waitFor();
  await expect.poll(() => moved(page, before)).toBeLessThanOrEqual(1);
});

test("each feed has its address, and the browser's own steps lead back to the place in it", async () => {
  const page = await open();
  await scrollThrough(page, 40);
  const before = await atRest(() => place(page));
  await page.getByRole("link", { name: "Top posts" }).click();
  await page.getByRole("heading", { name: "Top posts" }).waitFor();
  expect([new URL(page.url()).searchParams.get("r"), (await place(page)).id === before.id]).toEqual(["best", false]);
  await page.goBack();
  await expect.poll(() => moved(page, before)).toBeLessThanOrEqual(1);

  // A feed that was read to its end doesn't say below its posts that there are none
  await page.goto(`${network.address}index?ss=sourdough`);
  const end = page.getByText("You have reached the end");
  await end.waitFor();
  await posts(page).first().getByRole("link", { name: "Nora Vance" }).last().click();
  await page.getByRole("heading", { level: 1, name: "Nora Vance" }).waitFor();
  await page.goBack();
  await end.waitFor();
});

/** Settles once the device has the first posts. From then on a reload shows them before it has an answer. */
async function areKept(page: Page): Promise<void> {
  const first = String(await posts(page).first().getAttribute("id"));
  const answers = () =>
    page.evaluate(async () => {
      const answered = <Value>(request: IDBRequest<Value>) =>
        new Promise<Value>((resolve, reject) => {
          request.addEventListener("success", () => resolve(request.result));
          request.addEventListener("error", () => reject(request.error ?? new Error("unreadable")));
        });
      const db = await answered(indexedDB.open("records"));
      const all: unknown = await answered(db.transaction("shareRequest").objectStore("shareRequest").getAll());
      db.close();
      return JSON.stringify(all);
    });
  await expect.poll(answers).toContain(first);
}

/** The feed as it stood when the newest three posts hadn't been written yet; from then on they are there. */
async function openBeforeThreeCame(page: Page): Promise<void> {
  await page.route(/gethierarchicalstrip/, async (route) => {
    const response = await route.fetch();
    const answer = (await response.json()) as { data: { contents: unknown[] } };
    answer.data.contents.splice(0, 3);
    await route.fulfill({ response, json: answer });
  });
  await page.goto(network.address);
  await posts(page).first().waitFor();
  // An answer on its way would otherwise be given twice, which ends the whole run
  await page.unrouteAll({ behavior: "wait" });
  await areKept(page);
}

test("who goes home by the name in the bar comes back to the line that they read elsewhere", async () => {
  const page = await openPage(`${network.address}terms`);
  await page.getByRole("heading", { name: "8. Changes" }).waitFor();
  await scrollPage(page, 500);
  await page.getByRole("link", { name: "Corvella", exact: true }).click();
  await posts(page).first().waitFor();
  await page.goBack();
  await expect.poll(() => page.evaluate(() => scrollY)).toBe(500);
});

test("new posts wait behind the bar, and nothing moves until somebody wants them", async () => {
  const page = await openPage("about:blank");
  await openBeforeThreeCame(page);
  const first = await place(page);
  await page.clock.setSystemTime(Date.now() + 60_000);
  await page.reload();
  const bar = page.getByRole("button", { name: "Show new posts (3)" });
  await bar.waitFor();
  expect(await moved(page, first)).toBe(0);
  await bar.click();
  await bar.waitFor({ state: "hidden" });
  await expect.poll(async () => (await place(page)).id).not.toBe(first.id);
  expect(await posts(page).nth(3).getAttribute("id")).toBe(first.id);
});

test("a feed in another language begins at its top, also after a reload", async () => {
  const page = await openPage("about:blank");
  await signInByForm(page, "Wren Okafor", network);
  await posts(page).first().waitFor();
  await scrollThrough(page, 30);
  await page.waitForURL(/fx=/);
  // From now on nobody knows in which language that place was written
  await page.reload();
  await posts(page).first().waitFor();
  await page.getByRole("button", { name: /^Profile: / }).click();
  await page.getByRole("menuitem", { name: "Language" }).click();
  await page.getByRole("menuitem", { name: "Deutsch" }).click();
  await page.waitForURL((url) => !url.searchParams.has("fx"));
});

test("a visitor whose computer has slept with the page open hears what has come meanwhile, once there is a network", async () => {
  const page = await openPage("about:blank");
  await page.clock.install();
  await openBeforeThreeCame(page);
  await network.proxy.close();
  const isLost = page.waitForEvent("requestfailed", (request) => request.url().includes("gethierarchicalstrip"));
  await page.clock.fastForward("08:00:00");
  await isLost;
  await network.proxy.listen();
  await page.getByRole("button", { name: "Show new posts (3)" }).waitFor();
});

test("posts bring their last comment, for which nobody is asked; hidden ones stay away, and own ones are written below the post", async () => {
  const page = await openPage("about:blank");
  let hidden = "";
  await page.route(/getsubscribesfeed/, async (route) => {
    const response = await route.fetch();
    const answer = (await response.json()) as {
      data: { contents: { txid: string; lastComment?: string | { blck_cnt_cmt?: number } }[] };
    };
    const [, second] = answer.data.contents.filter(({ lastComment }) => typeof lastComment === "object");
    if (typeof second?.lastComment === "object") second.lastComment.blck_cnt_cmt = 1;
    // The next posts may come before somebody looks at these
    hidden ||= second?.txid ?? "";
    await route.fulfill({ response, json: answer });
  });
  await signInByForm(page, "Nora Vance", network);
  const asked: string[] = [];
  page.on("request", (request) => asked.push(new URL(request.url()).pathname.split("/").at(-1) ?? ""));
  const letThrough = await holdRequests(page, /\/threads-/);
  await page.goto(network.address);
  const last = page.locator(".feed-comment");
  await last.first().waitFor();
  const covering = page.locator(`[id="${hidden}"]`);
  await covering.getByRole("button", { name: "Comment", exact: true }).waitFor();
  expect([await covering.locator(last).count(), asked.filter((method) => method === "getcomments")]).toEqual([0, []]);

  // By its id: others that stand above may get their comments later
  const post = page.locator(`[id="${await posts(page).filter({ has: last }).first().getAttribute("id")}"]`);
  await post.getByRole("button", { name: "Comment", exact: true }).click();
  // Cards are drawn again with all that arrives, also while the field's code is on its way
  await page.waitForTimeout(2000);
  letThrough();
  await expect
    .poll(() =>
      post.getByRole("textbox", { name: "Your comment" }).evaluate((field) => field === document.activeElement),
    )
    .toBe(true);
  await page.keyboard.type("So did I");
  await post.getByRole("button", { name: "Send" }).click();
  await post.getByRole("article", { name: "Comment by Nora Vance" }).getByText("So did I").waitFor();
  await page.unrouteAll({ behavior: "wait" });
});

test("what strangers write stays words", async () => {
  for (const tag of ["webclass", "funny"]) {
    const page = await open(`index?sst=${tag}`);
    page.on("dialog", () => expect.unreachable("A stranger's script has run"));
    await page.waitForTimeout(700);
    const [schemes, scripts] = await page.evaluate(() => [
      [...document.querySelectorAll<HTMLAnchorElement>(".feed a[href]")].map(({ protocol }) => protocol),
      document.querySelectorAll(".feed :is(script, iframe, object, [onload], [onerror])").length,
    ]);
    expect([schemes.filter((scheme) => !/^https?:$/.test(scheme)), scripts]).toEqual([[], 0]);
  }
});

test("without a network stored posts can be read; a new visitor hears why there are none, and gets them later", async () => {
  const { port } = network.proxy.record();
  const isProxy = (url: URL) => url.port === String(port);
  const page = await open();
  await areKept(page);
  await page.route(isProxy, (route) => route.abort());
  await page.reload();
  await posts(page).first().waitFor();
  await page.getByRole("status").getByText("We can't reach the network").waitFor();

  const other = await openPage("about:blank");
  await other.route(isProxy, (route) => route.abort());
  await other.goto(network.address);
  await other.getByRole("alert").getByText("We can't reach the network").waitFor();
  // With the first answer the posts come by themselves, and the button goes
  const letThrough = await holdRequests(other, isProxy);
  await other.getByRole("button", { name: "Try again" }).click();
  letThrough();
  await posts(other).first().waitFor();
});

test("a network that is back a moment after the start needs nobody's help", async () => {
  const { port } = network.proxy.record();
  const page = await openPage("about:blank");
  const refused = new Set<string>();
  await page.route(
    (url) => url.port === String(port),
    (route) => {
      const { pathname } = new URL(route.request().url());
      if (refused.has(pathname)) return route.continue();
      refused.add(pathname);
      return route.abort();
    },
  );
  await page.goto(network.address);
  await posts(page).first().waitFor();
});

test("who has never saved their key is asked before they sign out", async () => {
  const page = await openPage("about:blank");
  await page.clock.install();
  await signInByForm(page, "Nora Vance", network);
  const address = await page.evaluate(() => localStorage.getItem("useraddress"));
  await page.evaluate((name) => localStorage.setItem(`needshowkey_${name}`, "true"), address);
  await page.reload();
  // Once nothing has happened on the page for a while
  const reminder = page.getByText("Please write down the twelve words");
  await expect.poll(async () => (await page.clock.fastForward(1000), reminder.isVisible())).toBe(true);
  await page.getByRole("button", { name: "Later" }).click();
  const leave = async () => {
    await page.getByRole("button", { name: "Profile: Nora Vance" }).click();
    await page.getByRole("menuitem", { name: "Sign out" }).click();
  };
  await leave();
  await page
    .getByRole("alertdialog")
    .getByText("Without your twelve words nobody can open this account again")
    .waitFor();
  await page.getByRole("button", { name: "Cancel" }).click();
  expect(await page.evaluate(() => localStorage.getItem("useraddress"))).toBe(address);
  await leave();
  await page.getByRole("alertdialog").getByRole("button", { name: "Sign out" }).click();
  await page.getByLabel("Your Private Login Key").waitFor();
  expect(await page.evaluate(() => [localStorage.getItem("useraddress"), localStorage.getItem("mnemonic")])).toEqual([
    "",
    "",
  ]);
});

test("whoever goes to the bar over the page by key stays at their place in it", async () => {
  const page = await open();
  await page.getByRole("button", { name: "Sign up" }).focus();
  await scrollPage(page, 2000);
  const before = await atRest(() => place(page));
  for (let stops = 0; stops < 4; stops++) await page.keyboard.press("Shift+Tab");
  await page.waitForTimeout(300);
  expect(await moved(page, before)).toBe(0);
});

test("who reads on while their post is on its way stays at their line", async () => {
  const page = await openPage("about:blank");
  await signInByForm(page, "Nora Vance", network);
  await posts(page).first().waitFor();
  await page.getByRole("button", { name: "What's new?" }).click();
  await page.getByRole("textbox", { name: "What's new?" }).fill("The ferryman waits for nobody #river ");
  const release = await holdRequests(page, /sendrawtransaction/);
  await page.getByRole("button", { name: "Post", exact: true }).click();
  // Posts become taller with what it brings
  await lateCode(page, "late-words");
  await page.evaluate(() => scrollTo(0, 3000));
  const before = await atRest(() => place(page));
  release();
  await page.getByRole("button", { name: "What's new?" }).waitFor();
  await atRest(() => place(page));
  expect(await moved(page, before)).toBe(0);
});

test("a window that gets narrow or wide keeps the names of the feeds, and their topics", async () => {
  const page = await open();
  await page.setViewportSize({ width: 700, height: 800 });
  await page.getByRole("button", { name: "Topics and tags" }).waitFor();
  await page.reload();
  await posts(page).first().waitFor();
  await page.setViewportSize({ width: 1280, height: 800 });
  await page.getByRole("switch", { name: "Best first" }).waitFor();
});

test("a phone that is turned and turned back shows the same line at the same height", async () => {
  const page = await open("", { touch: true });
  const turn = async () => {
    await page.waitForTimeout(500);
    await page.setViewportSize({ width: 844, height: 390 });
    await expect.poll(() => page.evaluate(() => document.querySelector(".feed")?.clientWidth)).toBeGreaterThan(600);
  };
  await scrollThrough(page, 20);
  await page.waitForTimeout(500);
  await page.evaluate(() => scrollTo(0, 0));
  await turn();
  expect(await page.evaluate(() => scrollY)).toBe(0);
  await page.setViewportSize({ width: 390, height: 844 });
  await scrollThrough(page, 20);
  const before = await atRest(() => place(page));
  await turn();
  expect((await place(page)).id).toBe(before.id);
  await page.waitForTimeout(500);
  await page.setViewportSize({ width: 390, height: 844 });
  await expect.poll(() => moved(page, before)).toBeLessThanOrEqual(1);
});

test("pictures and faces that a lost network has cost come back with it", async () => {
  const page = await open();
  const isPicture = (url: URL) => url.pathname.endsWith(".svg") && url.pathname.includes("/pictures/");
  const lost = () =>
    page.evaluate(() => [...document.images].filter((image) => image.complete && image.naturalWidth === 0).length);
  await page.route(isPicture, (route) => route.abort());
  await scrollThrough(page, 30);
  await expect.poll(lost).toBeGreaterThan(3);
  await page.context().setOffline(true);
  await page.unrouteAll();
  // Its first answer may still fail
  const asked = new Set<string>();
  await page.route(isPicture, (route) => {
    const address = route.request().url();
    if (asked.has(address)) return route.continue();
    asked.add(address);
    return route.abort();
  });
  await page.context().setOffline(false);
  await expect.poll(() => page.locator(".feed .avatar img[hidden]").count()).toBe(0);
  await expect.poll(lost).toBe(0);
});

test("whoever wants the new posts sees that they are on their way, and loses nothing when they can't come", async () => {
  const reader = await open();
  await scrollThrough(reader, 60);
  await reader.waitForURL(/fx=/);
  // Somebody else goes on where the address leads
  const page = await open(new URL(reader.url()).search);
  const bar = page.getByRole("button", { name: "Show new posts" });
  await bar.waitFor();
  await page.evaluate(() => scrollBy(0, 500));
  const before = await atRest(() => place(page));
  let answer: "fail" | "wait" = "fail";
  let release = () => {};
  await page.route(/gethierarchicalstrip/, async (route) => {
    if (answer === "fail") return route.abort();
    await new Promise<void>((resolve) => (release = resolve));
    await route.continue();
  });
  // The driver's own click may scroll to where the bar would stand if it didn't stick
  const press = async () => {
    const { x = 0, y = 0, width = 0, height = 0 } = (await bar.boundingBox()) ?? {};
    await page.mouse.click(x + width / 2, y + height / 2);
  };
  await press();
  await page.getByText("We can't reach the network").filter({ visible: true }).first().waitFor();
  await expect.poll(() => moved(page, before)).toBeLessThan(10);
  expect(await bar.isVisible()).toBe(true);
  await expect.poll(() => bar.getAttribute("aria-busy")).toBeNull();
  answer = "wait";
  await press();
  await expect.poll(() => bar.getAttribute("aria-busy")).toBe("true");
  expect(await moved(page, before)).toBeLessThan(10);
  await expect.poll(() => (release(), bar.isVisible())).toBe(false);
  await expect.poll(() => page.evaluate(() => scrollY)).toBe(0);
});

test("a click on a post's words opens it, a double click marks one of them", async () => {
  const page = await open();
  await page.locator("#splashScreen").waitFor({ state: "detached" });
  // Texts are drawn once more when their links are there
  await lateCode(page, "late-words");
  const words = page.locator(".feed .post-text").first();
  await atRest(() => words.innerHTML());
  const { x = 0, y = 0 } = (await words.boundingBox()) ?? {};
  const mouse = await page.context().newCDPSession(page);
  const send = (type: "mousePressed" | "mouseReleased", clickCount: number) =>
    mouse.send("Input.dispatchMouseEvent", { type, x: x + 20, y: y + 12, button: "left", clickCount });
  // In one go, however slow the machine is
  await Promise.all([1, 2].flatMap((count) => [send("mousePressed", count), send("mouseReleased", count)]));
  expect(await page.evaluate(() => getSelection()?.toString().trim().length)).toBeGreaterThan(0);
  await page.waitForTimeout(400);
  expect(new URL(page.url()).pathname).toBe("/tessarine/index");
  await page.evaluate(() => getSelection()?.removeAllRanges());
  await words.click({ position: { x: 20, y: 12 } });
  await page.getByRole("dialog", { name: "Post" }).getByRole("button", { name: "Close" }).click();
  await page.getByRole("dialog").waitFor({ state: "detached" });
});

test("the number of a post's comments leads to them, however long the post is", async () => {
  const page = await open("index?read=1", { touch: true });
  const release = await holdRequests(page, /\/article-\w+\.js/);
  await posts(page)
    .first()
    .getByRole("link", { name: /^\d+ comments?$/ })
    .tap();
  const post = page.getByRole("dialog", { name: "Post" });
  await post.locator("[data-thread]").waitFor({ state: "attached" });
  // On a slow line its words come after all else, and must not push the comments away
  await page.waitForTimeout(1000);
  release();
  await post.getByRole("heading", { name: "What I do about it" }).waitFor();
  const comment = post.getByRole("article", { name: /^Comment by/ });
  const isInSight = () => comment.first().evaluate((el) => el.getBoundingClientRect().top < innerHeight);
  await expect.poll(isInSight).toBe(true);
});

test("feeds that have new posts say how many", async () => {
  let tell = (_: object) => {};
  const page = await openPage("about:blank");
  await page.routeWebSocket(/.*/, (socket) => {
    const server = socket.connectToServer();
    server.onMessage((message) => socket.send(message));
    tell = (message) => socket.send(JSON.stringify(message));
  });
  await signInByForm(page, "Nora Vance", network);
  await posts(page).first().waitFor();
  const news = { msg: "new block", height: network.world.chain.height + 1, time: network.world.clock() };
  const feeds = page.getByRole("navigation", { name: "Feeds" });
  await expect
    .poll(() => {
      tell({ ...news, sharesSubscr: 2, sharesLang: { en: 3 }, contentsLang: { article: { en: 120 } } });
      return feeds.getByRole("link").allTextContents();
    })
    .toEqual(expect.arrayContaining(["All Posts", "Long Reads99 new"]));
  await feeds.getByRole("link", { name: "Long Reads" }).click();
  await expect.poll(() => feeds.getByRole("link", { name: "Long Reads" }).textContent()).toBe("Long Reads");
  expect(await feeds.getByRole("link", { name: "All Posts" }).textContent()).toMatch(/^All Posts\d+ new$/);
});

test("what was saved on an earlier visit can be read when the network goes, though nobody has looked at it before", async () => {
  const before = await open();
  const address = `${network.address}post?s=${await posts(before).first().getAttribute("id")}`;
  await before.getByRole("link", { name: "Long Reads" }).click();
  const card = posts(before)
    .filter({ has: before.locator(".article-card") })
    .first();
  await card.getByRole("button", { name: "More", exact: true }).click();
  await before.getByRole("menuitem", { name: "Save post" }).click();
  await before.getByText("Post saved").waitFor();

  // On this visit no feed is read before, and no long read
  const page = await openPage(address, { storageState: await before.context().storageState() });
  const loaded = () =>
    page.evaluate(
      () =>
        performance.getEntriesByType("resource").filter(({ name }) => /saved-posts|rare-feeds|sanitise/.test(name))
          .length,
    );
  await expect.poll(loaded).toBe(4);
  await atRest(loaded);
  await page.context().setOffline(true);
  await page.getByRole("link", { name: "Saved", exact: true }).click();
  await page.waitForURL(/r=saved/);
  await page.getByText("You have reached the end").waitFor();
  expect(await posts(page).count()).toBe(1);
  await posts(page).locator(".article-link").click();
  await page.getByRole("dialog", { name: "Post" }).locator(".article_body p").first().waitFor();
});
