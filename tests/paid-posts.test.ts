/** Posts for those who pay: open to whoever has paid, wherever they look and whatever goes wrong, and to nobody else. */
import type { Page } from "playwright-core";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { Network } from "../localnet/network";
import type { LoadRecord } from "../src/frame/load-record";
import { COIN } from "../src/base/amounts";
import type { FeedRecord } from "../src/net/wire/records";
import { started, takeProblems } from "./browser";
import { openNetwork, personCalled, postsOf } from "./network";
import { openAs } from "./signed-in";

const [READER, AUTHOR] = ["Nora Vance", "Piero Galletti"];
let network: Network;
let page: Page;
let txid: string;
let words: string;

beforeEach(async () => {
  network = await openNetwork("samples");
  const post = postsOf(AUTHOR, network).find(({ s }) => Number(s.f) === 3);
  [txid, words] = [post?.txid ?? "", decodeURIComponent(post?.m ?? "").slice(0, 20)];
  page = await openAs(READER, network, "page404");
  await started(page);
});
afterEach(async () => {
  vi.restoreAllMocks();
  await network.close();
});

function havePaid(): void {
  const { chain, clock } = network.world;
  const payment = { txid, time: clock() - 60, amount: 5 * COIN, height: chain.height };
  vi.spyOn(chain, "transfers").mockReturnValue([payment]);
}

/** The latest posts of followed people begin with this one. */
function putFirst(): void {
  const { records } = network.world;
  const answer = records.answer.bind(records);
  const asked = [0, "", 999, "", [], [], [], [], [], "", personCalled(READER, network).address];
  const { contents } = (answer("getsubscribesfeed", asked) as { readonly data: FeedRecord }).data;
  const before = contents[contents.findIndex((post) => post.txid === txid) - 1]?.txid;
  vi.spyOn(records, "answer").mockImplementation((method, [height, after, ...more]) =>
    answer(method, [height, method === "getsubscribesfeed" && after === "" ? before : after, ...more]),
  );
}

test("a dead answer keeps nobody out who has paid, and their feed has the post from its first page on", async () => {
  havePaid();
  network.proxy.faults.next("getfromtotransactions", { refuse: 1 });
  // It stands for a moment only
  await Promise.all([page.locator(".gate").waitFor(), page.goto(`${network.address}post?s=${txid}`)]);
  await page.locator(".post-text").getByText(words).waitFor();
  takeProblems(page);
  putFirst();
  await page.goto(`${network.address}index?r=sub`);
  await page.locator(".feed article").getByText(words).waitFor();
});

test("what is paid on one device opens on the other when the reader takes that up, and stays open there without a network", async () => {
  const phone = await openAs(READER, network, `post?s=${txid}`, { touch: true });
  await phone.locator(".gate button").waitFor();
  await page.goto(`${network.address}post?s=${txid}`);
  await page.locator(".gate button").click();
  await page.getByRole("radio").first().check();
  await page.getByRole("button", { name: /^Pay .*ZELT/ }).click();
  const payment = page.waitForResponse(/sendrawtransaction/);
  await page.getByRole("button", { name: "Accept" }).click();
  await page.locator(".post-text").getByText(words).waitFor();
  // The page opens the post before the chain hears of the payment
  await payment;
  await phone.evaluate(() => {
    window.dispatchEvent(new Event("blur"));
    window.dispatchEvent(new Event("focus"));
  });
  await phone.locator(".post-text").getByText(words).waitFor();
  await phone.route(/\/rpc/, (route) => route.abort("internetdisconnected"));
  await phone.reload();
  await phone.locator(".post-text").getByText(words).waitFor();
  takeProblems(phone);
});

test("a feed inside another screen opens its posts, too, once their author is paid", async () => {
  const { address } = personCalled(AUTHOR, network);
  await page.evaluate(async (author) => {
    const el = document.querySelector<HTMLElement>("#content") ?? document.body;
    await window.app.nav.api.load({ id: "lenta", el, eid: "inside", essenseData: { author, second: true } });
  }, address);
  const post = page.locator(`article[id="${txid}"]`);
  await post.locator(".gate").waitFor();
  havePaid();
  await page.evaluate(
    (author) => window.app.sdk.paidsubscription.checkvisibilityStrong(author, { update: true }).then(() => {}),
    address,
  );
  await post.getByText(words).waitFor();
});

test("the list beside a film has no word of one that the reader hasn't paid for", async () => {
  const { records } = network.world;
  const answer = records.answer.bind(records);
  let closed = "";
  vi.spyOn(records, "answer").mockImplementation((method, asked) => {
    const answered = answer(method, asked);
    if (method !== "gettopfeed" || !answered) return answered;
    const { contents, ...more } = answered.data as FeedRecord;
    closed = contents[0]?.txid ?? "";
    const close = (post: (typeof contents)[number]) =>
      post.txid === closed ? { ...post, s: { ...post.s, f: "3" } } : post;
    return { data: { ...more, contents: contents.map(close) } };
  });
  await page.evaluate(async () => {
    const el = document.querySelector<HTMLElement>("#content") ?? document.body;
    const parameters = { type: "video", depth: 100_000, count: 20, lang: "en" } as const;
    const essenseData = { loaders: [{ loader: "gettopfeed", parameters }], startload: true } as const;
    await window.app.nav.api.load({ id: "recommendations", el, eid: "beside", essenseData });
  });
  const films = page.locator(".small-video[href]");
  await films.first().waitFor();
  const links = await films.evaluateAll((all) => all.map((film) => film.getAttribute("href")));
  expect(closed).not.toBe("");
  expect(links).not.toContain(`post?s=${closed}`);
});

test("whoever has lifted up a closed post finds none of its words in their own log", async () => {
  const open = (record: LoadRecord) =>
    page.evaluate(
      async (json) => {
        await window.app.nav.api.load(JSON.parse(json));
      },
      JSON.stringify({ ...record, inWnd: true }),
    );
  const userinfo = { address: personCalled(AUTHOR, network).address };
  await open({ id: "zelt", essenseData: { id: txid, userinfo, format: "liftUpThePost" } });
  const dialog = page.getByRole("dialog");
  await dialog.getByLabel("Amount").fill("5");
  await dialog.getByRole("button", { name: "Pay 5.00 ZELT" }).click();
  await dialog.waitFor({ state: "detached" });
  // Nodes leave out what the last block has brought
  network.world.chain.mine();
  network.world.chain.mine();
  await page.evaluate(() => window.app.sdk.node.get.refresh());
  await open({ id: "activities", essenseData: { activityFilter: "interactions" } });
  const row = dialog.getByRole("link", { name: "You boosted" }).first();
  await row.getByText("privileged subscribers").waitFor();
  expect(await row.textContent()).not.toContain(words);
});

test("an article can be written for those who pay as long as its writer has a price", async () => {
  await page.goto(`${network.address}articlev`);
  const choice = page.getByRole("combobox", { name: "Who sees it" });
  const offers = () => choice.getByRole("option", { name: "privileged" }).count();
  await choice.waitFor();
  expect(await offers()).toBe(0);
  for (const [price, count] of [
    [5, 1],
    [-1, 0],
  ] as const) {
    await page.evaluate((coins) => window.app.sdk.paidsubscription.setcondition(coins).then(() => {}), price);
    await expect.poll(offers).toBe(count);
  }
});

test("after a change of account nobody finds the feed of who was here before", async () => {
  const newest = (where: Page) =>
    where.evaluate(() => document.querySelector(".feed .share_common a[href*='post?s=']")?.getAttribute("href") ?? "");
  const own = await openAs("Priya Raman", network, "index?r=sub");
  await expect.poll(() => newest(own)).not.toBe("");
  const hers = await newest(own);
  const other = await openAs("Wren Okafor", network, "index?r=sub");
  await expect.poll(() => newest(other)).not.toBe("");
  expect(await newest(other)).not.toBe(hers);
  await other.evaluate(
    async (key) => {
      await window.app.user.signin(key);
      await window.app.reload({ current: true });
    },
    Buffer.from(personCalled("Priya Raman", network).privateKey).toString("hex"),
  );
  await expect.poll(() => newest(other)).toBe(hers);
});
