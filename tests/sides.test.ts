/** What stands beside the feed: it never delays or moves the posts, filters them in all windows, and says why one is recommended. */
import type { Page } from "playwright-core";
import { beforeEach, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import type { ActivityRecord } from "../src/net/wire/records";
import { atRest, holdRequests, openPage, wheelTo } from "./browser";
import { filmsIn, openNetwork, personCalled, signInByForm } from "./network";

let network: Network;

beforeEach(async () => {
  network = await openNetwork("product");
  return () => network.close();
});

const posts = (page: Page) => page.locator(".feed article");
const topic = (page: Page, name: string) => page.getByRole("button", { name, exact: true });

/** Nobody here has posted one today. */
function showTopVideos(count: number): void {
  const films = [...new Map(filmsIn(network).map((film) => [film.address, film])).values()].slice(0, count);
  const contents = films.map((film) => ({ ...film, c: encodeURIComponent("A long title ".repeat(8)) }));
  network.proxy.faults.next("gethotposts", { data: { height: network.world.chain.height, contents } }, Infinity);
}

test.each([{ isLost: false }, { isLost: true }])("the posts stay where they are: %o", async ({ isLost }) => {
  const page = await openPage("about:blank");
  let answer = () => {};
  const wanted = new Promise<void>((resolve) => (answer = resolve));
  await page.route(/getlastcomments|gettags|gethotposts/, async (route) => {
    await wanted;
    await (isLost ? route.fulfill({ status: 500, json: { error: { code: 1, message: "No" } } }) : route.continue());
  });
  await page.goto(network.address);
  await posts(page).nth(1).waitFor();
  await topic(page, "Politics").waitFor();
  const tops = () =>
    posts(page).evaluateAll((all) => all.slice(0, 2).map((post) => Math.round(post.getBoundingClientRect().top)));
  const before = await tops();
  answer();
  const comments = page.getByRole("region", { name: "Latest comments" });
  if (isLost) await page.waitForTimeout(1000);
  else await comments.getByRole("link").first().waitFor();
  expect([await tops(), await comments.count()]).toEqual([before, isLost ? 0 : 1]);
});

test.each([
  { videos: 3, isLate: false, moves: 0 },
  { videos: 3, isLate: true, moves: 0 },
  { videos: 2, isLate: false, moves: 0 },
  { videos: 2, isLate: true, moves: 1 },
])(
  "top videos stand above the posts from the first visit on, and move them only where there are too few: %j",
  async ({ videos, isLate, moves }) => {
    // Whose words come a little later
    const page = await openPage("about:blank", { locale: "de-DE", wantsVideos: true });
    await page.addInitScript(() => {
      const tops = new Set<number>();
      Object.assign(window, { tops });
      // After everything else that is done for a frame
      const observer = new ResizeObserver(() => {
        const post = document.querySelector(".home-feed article");
        if (post) tops.add(Math.round(post.getBoundingClientRect().top));
      });
      const look = () => {
        observer.disconnect();
        if (document.body) observer.observe(document.body);
        requestAnimationFrame(look);
      };
      look();
    });
    showTopVideos(videos);
    const release = await holdRequests(page, isLate ? /gethotposts/ : /gethierarchicalstrip/);
    const isNoted = () => page.waitForFunction(() => localStorage.getItem("topvideos"));
    await page.goto(network.address);
    await (isLate ? posts(page).first().waitFor() : Promise.all([isNoted(), page.locator(".home-feed").waitFor()]));
    release();
    await isNoted();
    const shown = videos < 3 ? 0 : videos;
    for (const places of [1 + moves, 1]) {
      await topic(page, "Politik").waitFor();
      await expect.poll(() => page.locator(".home-videos article:visible").count()).toBe(shown);
      await expect.poll(() => page.getByRole("heading", { name: "Top-Videos" }).count()).toBe(Math.sign(shown));
      // The place of too few videos goes a little later
      await expect.poll(() => page.evaluate("tops.size")).toBe(places);
      await page.reload();
    }
  },
);

test("whoever comes back from another feed finds the top videos, too", async () => {
  showTopVideos(3);
  const page = await openPage(network.address, { wantsVideos: true });
  const videos = page.locator(".home-videos article");
  await videos.first().waitFor();
  await page.getByRole("link", { name: "Long Reads" }).click();
  await videos.first().waitFor({ state: "detached" });
  await posts(page).first().waitFor();
  await page.goBack();
  await videos.first().waitFor();
});

test("what a short break has kept away comes with the connection", async () => {
  const page = await openPage("about:blank");
  await page.route(/assets\/beside/, (route) => route.abort());
  await page.goto(network.address);
  await posts(page).nth(1).waitFor();
  await page.context().setOffline(true);
  await page.mouse.move(640, 500);
  const notice = page.getByText("We can't reach the network right now").first();
  while (!(await notice.isVisible())) {
    await page.mouse.wheel(0, 3000);
    await page.waitForTimeout(100);
  }
  expect(await topic(page, "Politics").count()).toBe(0);
  await page.unrouteAll();
  await page.context().setOffline(false);
  await topic(page, "Politics").waitFor();
  await page.getByRole("region", { name: "Latest comments" }).waitFor();
});

test("the topics go when the reader turns to a feed that has none before they have come", async () => {
  const page = await openPage("about:blank");
  const release = await holdRequests(page, /assets\/categories-.*\.js/);
  const asked = page.waitForRequest(/assets\/categories-.*\.js/);
  await page.goto(network.address);
  await asked;
  await page.locator('a[href="index?r=best"]').first().click();
  await page.waitForURL(/r=best/);
  await posts(page).first().waitFor();
  release();
  const politics = page.getByRole("button", { name: "Politics", exact: true, includeHidden: true });
  await politics.waitFor({ state: "attached" });
  await politics.waitFor({ state: "hidden" });
});

test("the page moves on over a side column that has nothing more to show", async () => {
  const { address } = personCalled("Nora Vance", network);
  const page = await openPage(`${network.address}authorn?address=${address}`);
  await posts(page).nth(1).waitFor();
  await page.locator(".column-left a").last().hover();
  await page.mouse.wheel(0, 500);
  await expect.poll(() => page.evaluate(() => scrollY)).toBeGreaterThan(0);
});

test("whoever scrolls down beside the feed finds the coin's price below the comments", async () => {
  const page = await openPage(network.address);
  const comments = page.getByRole("region", { name: "Latest comments" });
  await comments.getByRole("link").first().hover();
  const amount = page.getByRole("textbox", { name: "Coins in your node" });
  await expect
    .poll(async () => {
      await page.mouse.wheel(0, 1000);
      return amount.isVisible();
    })
    .toBe(true);
});

test("choose a topic, hide one, make one's own: the feed follows, and another window agrees", async () => {
  const page = await openPage("about:blank");
  const asked: unknown[] = [];
  page.on("request", (request) => {
    if (!request.url().includes("gethierarchicalstrip")) return;
    const { parameters } = request.postDataJSON() as { readonly parameters: readonly unknown[] };
    asked.push([parameters[4], parameters[8]].map(String));
  });
  await page.goto(network.address);
  await topic(page, "Memes/Funny").click();
  await expect.poll(() => asked.at(-1)).toEqual(["funny,memes", ""]);
  await topic(page, "Hide Politics").click();
  await expect.poll(() => asked.at(-1)).toEqual(["funny,memes", expect.stringContaining("politics")]);

  await topic(page, "Add a topic").click();
  const editor = page.getByRole("dialog", { name: "Add a topic" });
  await editor.getByRole("textbox", { name: "Name" }).fill("кошки & Кот!");
  await editor.getByRole("button", { name: "Save" }).click();
  await editor.getByRole("alert").getByText("Please add Tags").waitFor();
  await editor.getByRole("searchbox").pressSequentially("#Kittens,");
  await editor.getByText("#kittens", { exact: true }).waitFor();
  await editor.getByRole("searchbox").pressSequentially("paws");
  await editor.getByRole("textbox", { name: "Name" }).press("Enter");
  await expect.poll(() => asked.at(-1)).toEqual([expect.stringContaining("kittens,paws"), expect.anything()]);

  const other = await page.context().newPage();
  await other.goto(network.address);
  const isPressed = (name: string) => topic(other, name).getAttribute("aria-pressed");
  expect([await isPressed("Кошки  Кот"), await isPressed("Memes/Funny"), await isPressed("Hide Politics")]).toEqual([
    "true",
    "true",
    "true",
  ]);
  await topic(page, "Take out Memes/Funny").click();
  await expect.poll(() => isPressed("Memes/Funny")).toBe("false");
  const order = (shown: Page) => shown.getByRole("switch", { name: "Best first" });
  await order(page).click();
  await expect.poll(() => order(other).isChecked()).toBe(false);
  await other.close();
});

test("a video opens beside the feed; the browser's own step back closes it, and the feed is where it was", async () => {
  const page = await openPage(`${network.address}index?video=1`);
  await posts(page).nth(8).waitFor();
  // It comes after the posts, and watches over them
  await topic(page, "Politics").waitFor();
  await page.mouse.move(640, 500);
  // So far that the posts above are put away meanwhile
  for (let step = 0; step < 12; step++) {
    await page.mouse.wheel(0, 400);
    await page.waitForTimeout(100);
  }
  const [id, before] = await atRest(() =>
    posts(page).evaluateAll((all) => {
      const post = all.find((one) => one.getBoundingClientRect().top > 150);
      return [post?.id ?? "", Math.round(post?.getBoundingClientRect().top ?? -1)] as const;
    }),
  );
  const card = page.locator(`.feed [id="${id}"]`);
  const top = async () => Math.round((await card.boundingBox())?.y ?? -1);
  await card.getByRole("heading").getByRole("link").click();
  const film = page.locator(`.home-film [data-post="${id}"]`);
  await film.waitFor();
  expect([page.url().includes(`v=${id}`), await page.getByRole("dialog").count()]).toEqual([true, 0]);
  await page.getByRole("heading", { name: "Other videos" }).waitFor();
  // The list beside it got another width, and holds its line then
  await page.waitForTimeout(500);
  expect(await page.evaluate(() => scrollY)).toBe(0);
  await page.goBack();
  await film.waitFor({ state: "detached" });
  await expect.poll(async () => Math.abs((await top()) - before)).toBeLessThanOrEqual(1);
  await page.goForward();
  await film.waitFor();
  await page.goBack();
  await film.waitFor({ state: "detached" });

  // Another feed begins at its top
  await card.getByRole("heading").getByRole("link").click();
  await film.waitFor();
  await page.locator('a[href="index?r=best"]').first().click();
  await film.waitFor({ state: "detached" });
  await posts(page).first().waitFor();
  await page.waitForTimeout(300);
  expect(await page.evaluate(() => scrollY)).toBe(0);
});

test("a recommended post says why it is there, also after the page was loaded again", async () => {
  const page = await openPage("about:blank");
  await signInByForm(page, "Nora Vance", network);
  // Nobody who reads in English has these in the feed
  await page.evaluate(() => {
    const date = Math.floor(Date.now() / 1000);
    const tags = Object.fromEntries(["звёзды", "поезда", "юмор"].map((tag) => [tag, { c: 5, date }]));
    localStorage.setItem("memtags", JSON.stringify({ tags }));
  });
  await page.goto(network.address);
  await expect.poll(() => page.evaluate(() => localStorage.getItem("recommendations"))).toContain("unseen");
  const label = page.getByRole("button", { name: "Recommended", exact: true });
  await wheelTo(page, label.first());
  await label.first().click();
  const reason = page.getByRole("dialog", { name: "Why do I see this?" });
  await reason.getByRole("link", { name: "#звёзды" }).waitFor();
  await reason.getByText("5 points").first().waitFor();
});

test("10,000 acts scroll, each comes once, and strangers' words stay words", async () => {
  const page = await openPage("about:blank");
  await signInByForm(page, "Nora Vance", network);
  const hostile = encodeURIComponent("<img src=x onerror=alert(1)>");
  const act = (height: number): ActivityRecord => ({
    hash: `act${height}`,
    type: "contentscore",
    txType: 300,
    height,
    time: 1_700_000_000 + height * 60,
    val: 4,
    relatedContent: {
      hash: "p",
      address: "P",
      description: hostile,
      account: { n: hostile, a: "javascript:alert(1)" },
    },
  });
  await page.route(/getactivities/, async (route) => {
    const { parameters } = route.request().postDataJSON() as { readonly parameters: readonly [string, number] };
    const top = Math.min(parameters[1], 10_000);
    // The last one comes again with the next page
    const data = Array.from({ length: Math.min(501, top) }, (_, index) => act(top - index));
    await route.fulfill({ json: { data: top > 1 ? data : [] } });
  });
  await page.goto(`${network.address}activities`);
  await page.getByText("<img src=x onerror=alert(1)>").first().waitFor();
  const seen = await page.evaluate(
    () =>
      new Promise<{ height: number; most: number }>((resolve) => {
        let [most, still] = [0, 0];
        const step = () => {
          most = Math.max(most, document.querySelectorAll(".activity-list .list-row").length);
          const before = scrollY;
          scrollBy(0, 4000);
          still = scrollY === before ? still + 1 : 0;
          const { scrollHeight: height } = document.body;
          // All of them have their place. The next ones may take longer than 60 frames to come
          if (still > 60 && height > 10_000 * 60) resolve({ height, most });
          else requestAnimationFrame(step);
        };
        step();
      }),
  );
  // Few have elements
  expect(seen.height).toBeLessThan(10_000 * 140);
  expect(seen.most).toBeLessThan(150);
});
