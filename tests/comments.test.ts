/** The conversation under a post, as people have it: no word is lost, nothing is sent twice, and nobody loses the line they read. */
import type { Page } from "playwright-core";
import { beforeEach, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import type { CommentsOptions } from "../src/components/comments/options";
import { atRest, holdRequests, openPage, type PageOptions, started, takeProblems, wheelTo } from "./browser";
import { confirmSent, openNetwork, personCalled, postsOf, signIn } from "./network";

let network: Network;

beforeEach(async () => {
  network = await openNetwork("samples");
  return () => network.close();
});

const talkOf = (count: number) => {
  const posts = postsOf("Marta Lindqvist", network);
  const post = posts.find(({ comments }) => comments > count * 0.9 && comments < count * 1.1);
  if (!post) throw new Error(`No post has ${count} comments`);
  return post;
};

/** A page with little on it: a conversation is put in its place. */
const quietPage = () => `${network.address}page404`;

async function open(as: string, options?: PageOptions): Promise<Page> {
  const page = await openPage("about:blank", options);
  await page.addInitScript(() => (window.hasRealScreens = true));
  await page.goto(quietPage());
  await started(page);
  await signIn(page, as, network, true);
  return page;
}

/** The same conversation in a second window. */
async function showBeside(page: Page, post: Parameters<typeof show>[1]): Promise<Page> {
  const other = await page.context().newPage();
  await other.addInitScript(() => (window.hasRealScreens = true));
  await other.goto(quietPage());
  await started(other);
  await show(other, post);
  return other;
}

/** Puts the conversation into the page, as a post's screen does. */
async function show(
  page: Page,
  { txid, address }: { txid: string; address: string },
  more: Partial<CommentsOptions> = {},
) {
  await page.evaluate(
    async ([essenseData]) => {
      const { content } = window.app.el;
      // The page that stood there has to end, and may only just be opening
      const leave = () => window.app.nav.api.load({ href: "page404", history: true });
      await leave().catch(leave).catch(leave);
      content.innerHTML = `<div class="columns"><main class="column-main"><h1>Post</h1><section class="card"></section></main></div>`;
      const el = content.querySelector<HTMLElement>("section") ?? content;
      await window.app.nav.api.load({ id: "comments", el, eid: "thread", essenseData });
    },
    [{ txid, receiver: address, ...more }] as const,
  );
}

const field = (page: Page) => page.getByRole("textbox", { name: "Your comment" });
const comments = (page: Page) => page.locator(".comments-list article");
const saying = (page: Page, words: string) => comments(page).filter({ hasText: words });
const said = (txid: string, words: string) => {
  const { data } = network.world.records.answer("getcomments", [txid, "", ""]) ?? {};
  return (data as { msg: string }[]).filter(({ msg }) => msg.includes(words)).length;
};

test("a comment stands at once, keeps its place when it is confirmed, and is sent once however often it is pressed", async () => {
  const page = await open("Nora Vance");
  const post = talkOf(20);
  await show(page, post);
  const files = page.waitForEvent("filechooser");
  await page.getByRole("button", { name: "Add pictures" }).click();
  await (await files).setFiles("public/icon-192.png");
  await field(page).fill("Two boats 🚤 at https://example.org/tide");
  await page.keyboard.press("Control+Enter");
  await page.keyboard.press("Control+Enter");
  const mine = saying(page, "Two boats");
  await mine.getByText("Action is waiting").waitFor();
  await expect.poll(() => field(page).inputValue()).toBe("");
  expect(await comments(page).first().textContent()).toContain("Two boats");
  await mine.evaluate((el) => Object.assign(el, { isSame: true }));
  await confirmSent(network);
  await mine.getByText("Action is waiting").waitFor({ state: "detached" });
  expect(await mine.evaluate((el) => "isSame" in el)).toBe(true);
  expect(await comments(page).first().textContent()).toContain("Two boats");
  expect(said(post.txid, "Two boats")).toBe(1);
  await mine.getByRole("button", { name: "Picture 1 of 1" }).waitFor();
  // Nobody else is told where a picture lies on this device
  expect(said(post.txid, "data:image")).toBe(0);
});

test("comments stand while the field's file is kept away, and the field comes by itself", async () => {
  const page = await open("Nora Vance");
  const files = /assets\/writing-.*\.js/;
  await page.route(files, (route) => route.abort());
  await show(page, talkOf(20));
  await comments(page).first().waitFor();
  expect(await field(page).count()).toBe(0);
  await page.unroute(files);
  await field(page).waitFor();
  takeProblems(page);
});

test("two windows with the caret in both write one comment, which is sent once", async () => {
  const page = await open("Nora Vance");
  const post = talkOf(20);
  await show(page, post);
  const other = await showBeside(page, post);
  await field(page).fill("Two");
  await expect.poll(() => field(other).inputValue()).toBe("Two");
  await field(other).fill("Two ferries");
  await expect.poll(() => field(page).inputValue()).toBe("Two ferries");
  network.proxy.faults.next("sendrawtransactionwithmessage", { late: 500 });
  await field(page).press("Control+Enter");
  await saying(page, "Two ferries").waitFor();
  for (const window of [page, other]) await expect.poll(() => field(window).inputValue()).toBe("");
  await confirmSent(network);
  expect(said(post.txid, "Two ferries")).toBe(1);
});

test("what was typed survives a reload, a refusal and a lost connection, and then is sent once", async () => {
  const page = await open("Nora Vance");
  const post = talkOf(20);
  await show(page, post);
  await field(page).fill("Written on a train");
  const again = async () => {
    await page.reload();
    await started(page);
    await show(page, post);
  };
  await again();
  expect(await field(page).inputValue()).toBe("Written on a train");

  const send = page.getByRole("button", { name: "Send", exact: true });
  network.proxy.faults.next("sendrawtransactionwithmessage", { refuse: 29 });
  await send.click();
  await page.getByText("your limit of comments for today").waitFor();
  expect(await field(page).inputValue()).toBe("Written on a train");
  await saying(page, "Written on a train").waitFor({ state: "detached" });

  await page.context().setOffline(true);
  await field(page).fill("Written on a train, in a tunnel");
  await send.click();
  await expect.poll(() => send.getAttribute("aria-busy")).toBe(null);
  expect(await field(page).inputValue()).toBe("Written on a train, in a tunnel");
  await page.context().setOffline(false);

  // The network has it, and nobody says so before the page is gone
  network.proxy.faults.next("sendrawtransactionwithmessage", { accept: true, late: 60_000 });
  await send.click();
  await expect.poll(() => said(post.txid, "in a tunnel")).toBe(1);
  await again();
  await saying(page, "in a tunnel").waitFor();
  await expect.poll(() => field(page).inputValue()).toBe("");
  expect(said(post.txid, "Written on a train")).toBe(1);
});

test("what is written in place of a comment that another window was sending when it closed isn't taken for that", async () => {
  const page = await open("Nora Vance");
  const post = talkOf(20);
  await show(page, post);
  const other = await showBeside(page, post);
  await field(page).fill("Two boats");
  await expect.poll(() => field(other).inputValue()).toBe("Two boats");
  network.proxy.faults.next("sendrawtransactionwithmessage", { accept: true, late: 60_000 });
  await field(page).press("Control+Enter");
  await expect.poll(() => said(post.txid, "Two boats")).toBe(1);
  await page.close();
  await field(other).fill("Three ferries");
  await confirmSent(network);
  // From now on the queue has only a mark of the words that have gone
  const waiting = () => other.evaluate(() => window.app.Actions.getCurrentAccount()?.waiting.length);
  await expect.poll(waiting).toBe(0);
  const draft = () => other.evaluate(() => localStorage.getItem("corvellacomments"));
  const before = await draft();
  const third = await showBeside(other, post);
  // It has found out what became of the first one
  await expect.poll(draft).not.toBe(before);
  expect(await field(third).inputValue()).toBe("Three ferries");
});

test("where only the last comment stands, a refusal leaves it there, also with a refused answer below it", async () => {
  const page = await open("Nora Vance");
  const post = talkOf(300);
  await show(page, post, { preview: true, listpreview: true, close: true });
  const last = page.locator(`[data-key="${await comments(page).getAttribute("data-key")}"]`);
  const limit = page.getByText("your limit of comments for today");
  const refuse = async (words: string) => {
    network.proxy.faults.next("sendrawtransactionwithmessage", { refuse: 29 });
    await page.keyboard.type(words);
    await page.keyboard.press("Control+Enter");
    await limit.waitFor();
    await last.waitFor();
    expect(await comments(page).count()).toBe(1);
    await limit.waitFor({ state: "detached" });
  };
  await field(page).click();
  await refuse("Me too");

  await last.getByRole("button", { name: "Reply" }).click();
  const answer = page.getByRole("textbox", { name: /^Your reply to/ });
  await expect.poll(() => answer.evaluate((el) => el === document.activeElement)).toBe(true);
  await speak(page, post.txid, "Newer than that");
  const newest = () => page.evaluate((id) => window.app.zsdk.share.lastComment(id)?.message, post.txid);
  await expect.poll(newest).toBe("Newer than that");
  await refuse("So do I");
  expect(await answer.inputValue()).toContain("So do I");
});

test.each([
  ["while they write something new", true],
  ["after they have left", false],
])("what is refused later comes back to its writer %s", async (_, stays) => {
  const page = await open("Nora Vance");
  const post = talkOf(20);
  await show(page, post);
  await field(page).fill("Said before");
  await page.keyboard.press("Control+Enter");
  await saying(page, "Said before").waitFor();
  await expect.poll(() => field(page).inputValue()).toBe("");
  await field(page).fill("Meanwhile");
  if (!stays) await page.evaluate(() => window.app.nav.api.load({ href: "page404", history: true }));
  await page.evaluate(() => {
    const [act] = window.app.Actions.getCurrentAccount()?.getActions("comment") ?? [];
    act?.refuse("actions_rejectedByTime");
    act?.report();
  });
  await page.getByText("The network refused your comment").waitFor();
  if (!stays) await show(page, post);
  await expect.poll(() => field(page).inputValue()).toBe("Said before\nMeanwhile");
});

test("two windows hold the same draft with its picture, and neither answers the other without end", async () => {
  const page = await open("Nora Vance");
  const post = talkOf(20);
  await show(page, post);
  const other = await showBeside(page, post);
  await field(page).fill("With a boat");
  const files = page.waitForEvent("filechooser");
  await page.getByRole("button", { name: "Add pictures" }).click();
  await (await files).setFiles("public/icon-192.png");
  const kept = () => other.evaluate(() => Object.values(localStorage).find((text) => text.includes("With a boat")));
  await expect.poll(kept).toContain(".png");
  const writes = await other.evaluate(
    () =>
      new Promise<number>((resolve) => {
        let count = 0;
        addEventListener("storage", ({ newValue }) => (count += newValue?.includes("With a boat") ? 1 : 0));
        setTimeout(() => resolve(count), 1000);
      }),
  );
  expect(writes).toBeLessThan(5);
  await field(other).fill("With a boat and a mast");
  await expect.poll(() => field(page).inputValue()).toBe("With a boat and a mast");
  expect(await kept()).toContain(".png");
});

/** Somebody else comments; the page hears of it as from the notification socket. */
async function speak(page: Page, txid: string, words: string, parentid = "", images: string[] = []): Promise<string> {
  const author = personCalled("Priya Raman", network).address;
  const msg = JSON.stringify({ message: words, url: "", images, info: "" });
  const act = {
    txid: Buffer.from(words.padEnd(32).slice(0, 32)).toString("hex"),
    tag: "comment",
    record: { postid: txid, parentid, answerid: parentid, msg },
    author,
    time: network.world.clock(),
    burnt: 0,
    payments: new Map(),
  };
  network.world.records.file(act);
  await page.evaluate(
    ([id, posttxid, addrFrom]) =>
      window.app.zsdk.ws.update("comment", {
        msg: "comment",
        mesType: "post",
        reason: "post",
        addr: window.app.user.address.value,
        addrFrom,
        txid: id,
        commentid: id,
        posttxid,
        parentid: "",
        time: "0",
        nblock: 0,
      }),
    [act.txid, txid, author] as const,
  );
  return act.txid;
}

test("a link to an answer leads to it without naming its thread; what it shows comes from no stranger's server", async () => {
  const page = await open("Nora Vance");
  const post = talkOf(300);
  const { data } = network.world.records.answer("getcomments", [post.txid, "", ""]) ?? {};
  const thread = (data as { id: string }[]).at(-1)?.id;
  const answerid = await speak(page, post.txid, "Deep down", thread, ["https://elsewhere.example/who-is-here.png"]);
  // It is marked for a moment only
  const isMarked = () => document.querySelector(".comment-marked")?.textContent.includes("Deep down");
  await Promise.all([page.waitForFunction(isMarked), show(page, post, { reply: { answerid, noaction: true } })]);
  expect(await saying(page, "Deep down").locator(".pictures").count()).toBe(0);
});

test("who sends a comment with the keyboard goes on in the field", async () => {
  const page = await open("Nora Vance");
  await show(page, talkOf(20));
  await field(page).fill("By key alone");
  const send = page.getByRole("button", { name: "Send", exact: true });
  await expect.poll(() => send.getAttribute("aria-disabled")).toBe(null);
  for (let stops = 0; stops < 6 && !(await send.evaluate((el) => el === document.activeElement)); stops += 1)
    await page.keyboard.press("Tab");
  await page.keyboard.press("Enter");
  await saying(page, "By key alone").waitFor();
  await expect.poll(() => field(page).evaluate((el) => el === document.activeElement)).toBe(true);
});

test("in a thread of thousands an answer of somebody else never moves what is being read", async () => {
  const page = await open("Nora Vance");
  const post = talkOf(3000);
  await show(page, post, { fromtop: true });
  await comments(page).nth(5).waitFor();
  const top = () =>
    comments(page)
      .nth(2)
      .evaluate((el) => Math.round(el.getBoundingClientRect().top));
  const before = await atRest(top);
  await speak(page, post.txid, "Hello from Priya");
  const news = page.getByRole("button", { name: "1 new" });
  await news.waitFor();
  expect(await top()).toBe(before);
  await news.click();
  await saying(page, "Hello from Priya").waitFor();

  // Further down the browser holds the line, and nothing has to wait
  for (let pages = 0; pages < 2; pages += 1) {
    const next = page.getByRole("button", { name: /^Show next/ });
    await wheelTo(page, next);
    await next.click();
  }
  const read = await atRest(() =>
    page.evaluate(() => {
      const line = [...document.querySelectorAll(".comments-list article")].find(
        (el) => el.getBoundingClientRect().top > 100,
      );
      return { key: line?.getAttribute("data-key"), top: line?.getBoundingClientRect().top ?? 0 };
    }),
  );
  await speak(page, post.txid, "Another one");
  await page.waitForTimeout(800);
  const now = await page.locator(`[data-key="${read.key}"]`).evaluate((el) => el.getBoundingClientRect().top);
  expect(Math.abs(now - read.top)).toBeLessThanOrEqual(1);
  await page.evaluate(() => scrollTo(0, 0));
  await saying(page, "Another one").waitFor();
});

test("who answers sees what others have answered meanwhile, and a thread that was closed opens with all of it", async () => {
  const page = await open("Nora Vance");
  const post = talkOf(20);
  await show(page, post);
  const first = comments(page).first();
  const thread = (await first.getAttribute("data-key")) ?? "";
  await first.getByRole("button", { name: "Reply", exact: true }).click();
  const answer = page.getByRole("textbox", { name: /^Your reply to/ });
  await expect.poll(() => answer.evaluate((el) => el === document.activeElement)).toBe(true);
  await page.keyboard.type("I think so");
  await speak(page, post.txid, "So do we", thread);
  const news = page.getByRole("button", { name: "1 new" });
  await news.waitFor();
  await page.keyboard.press("Control+Enter");
  await saying(page, "So do we").waitFor();
  await saying(page, "I think so").waitFor();
  await news.waitFor({ state: "detached" });

  await confirmSent(network);
  await expect.poll(() => saying(page, "Action is waiting").count()).toBe(0);
  await page.context().setOffline(true);
  await first.getByRole("button", { name: "Reply", exact: true }).click();
  await answer.fill("From a tunnel");
  await page.keyboard.press("Control+Enter");
  await saying(page, "From a tunnel").waitFor();
  await atRest(() => comments(page).count());
  expect(await saying(page, "I think so").count()).toBe(1);
  await page.context().setOffline(false);

  await field(page).fill("Well");
  await speak(page, post.txid, "And our cat", thread);
  await news.waitFor();
  const answers = first.getByRole("button", { name: /^Replies/ });
  await answers.click();
  await saying(page, "So do we").waitFor({ state: "detached" });
  await field(page).fill("");
  await page.mouse.wheel(0, 20);
  await news.waitFor({ state: "detached" });
  await answers.click();
  await saying(page, "And our cat").waitFor();
  await saying(page, "So do we").waitFor();
});

test("an answer stays that is in a block before its thread has come again", async () => {
  const page = await open("Nora Vance");
  const { txid, address } = talkOf(20);
  await show(page, { txid, address });
  await comments(page).first().getByRole("button", { name: "Reply", exact: true }).click();
  await page.getByRole("textbox", { name: /^Your reply to/ }).fill("I think so");
  const send = await holdRequests(page, /sendrawtransaction/);
  let [isAsked, release] = [false, () => {}];
  const released = new Promise<void>((resolve) => (release = resolve));
  await page.route(/getcomments/, async (route) => {
    const response = await route.fetch();
    isAsked ||= route.request().postData()?.includes(txid) === true;
    await released;
    await route.fulfill({ response });
  });
  await page.keyboard.press("Control+Enter");
  await expect.poll(() => isAsked).toBe(true);
  send();
  await confirmSent(network);
  await expect.poll(() => saying(page, "Action is waiting").count()).toBe(0);
  release();
  await page.unrouteAll({ behavior: "wait" });
  expect(await atRest(() => saying(page, "I think so").count())).toBe(1);
});

test("a thumb shows at once, and is taken back when the chain refuses it", async () => {
  const page = await open("Nora Vance");
  await show(page, talkOf(20));
  const good = comments(page)
    .first()
    .getByRole("button", { name: /^Good comment/ });
  const before = (await good.getAttribute("aria-label")) ?? "";
  network.proxy.faults.next("sendrawtransactionwithmessage", { refuse: 31 });
  const release = await holdRequests(page, /sendrawtransactionwithmessage/);
  await good.click();
  await expect.poll(() => good.getAttribute("aria-pressed")).toBe("true");
  release();
  await page.getByText("limit of comment ratings").waitFor();
  await expect.poll(() => good.getAttribute("aria-pressed")).toBe("false");
  expect(await good.getAttribute("aria-label")).toBe(before);
  await good.dblclick();
  await expect.poll(() => good.getAttribute("aria-pressed")).toBe("true");
  // The refused one, and one for both clicks
  expect(await page.evaluate(() => window.app.Actions.getCurrentAccount()?.getActions("cScore").length)).toBe(2);
});

test("a field that comes late leaves the keyboard to whoever writes elsewhere by now", async () => {
  const page = await open("Nora Vance");
  const release = await holdRequests(page, /assets\/writing-.*\.js/);
  await show(page, talkOf(20));
  await comments(page).first().getByRole("button", { name: "Reply", exact: true }).click();
  const search = page.getByPlaceholder("Search on Corvella");
  await search.pressSequentially("harbour ");
  release();
  await page.getByRole("textbox", { name: /^Your reply/ }).waitFor();
  await page.waitForTimeout(300);
  await page.keyboard.type("boats");
  expect(await search.inputValue()).toBe("harbour boats");
});

test("a report names the comment", async () => {
  const { metrics } = network.hosts;
  metrics.received.length = 0;
  const page = await open("Wren Okafor");
  await show(page, talkOf(20));
  const id = await comments(page).first().getAttribute("data-key");
  await comments(page).first().getByRole("button", { name: "More" }).click();
  await page.getByRole("menuitem", { name: /^Report/ }).click();
  await page.getByLabel("Spam").check();
  await page.getByRole("button", { name: "Next" }).click();
  await expect.poll(() => metrics.received.join(), { timeout: 60_000 }).toContain(`'POST_COMPLAIN','${id}','Spam'`);
});

test.each(["page", "window"])(
  "who looks at somebody's page finds their line in the thread of a %s again",
  async (place) => {
    const page = await openPage("about:blank");
    await page.addInitScript(() => (window.hasRealScreens = true));
    // This build lacks them, and what stands in place of a missing picture has another height
    await page.route(/\/emoji\//, (route) => route.fulfill({ path: "public/icon-192.png" }));
    const { txid } = talkOf(300);
    await page.goto(place === "page" ? `${network.address}post?s=${txid}` : quietPage());
    await started(page);
    if (place === "window")
      await page.evaluate(async (share) => {
        await window.app.nav.api.load({
          id: "post",
          href: `post?s=${share}`,
          inWnd: true,
          history: true,
          essenseData: { share },
        });
      }, txid);
    await page.getByRole("button", { name: "Old first" }).click();
    const next = page.getByRole("button", { name: /^Show next/ });
    await wheelTo(page, next);
    const key = await comments(page).last().getAttribute("data-key");
    await next.click();
    const line = page.locator(`[data-key="${key}"]`);
    const top = () => line.evaluate((el) => Math.round(el.getBoundingClientRect().top));
    const before = await atRest(top);
    await line.locator(".comment-name").click();
    await page.locator(".author-name").waitFor();
    // The window goes a moment later
    await line.waitFor({ state: "detached" });
    // Pages on the way may show one of its comments, as articles do
    await page.evaluate(
      async ([id, commentid]) => {
        const el = document.createElement("div");
        document.querySelector("main > *")?.append(el);
        await window.app.platform.papi.comment(id, el, { openapi: true, commentPs: { commentid } });
      },
      [txid, key ?? ""] as const,
    );
    await comments(page).waitFor();
    await page.goBack();
    await expect.poll(async () => Math.abs((await top()) - before)).toBeLessThanOrEqual(1);
    expect(Math.abs((await atRest(top)) - before)).toBeLessThanOrEqual(1);
  },
);

test("who comes back to an open thread hears of what was answered there meanwhile", async () => {
  const page = await open("Nora Vance");
  const { txid } = talkOf(300);
  await page.goto(`${network.address}post?s=${txid}`);
  const replies = (expanded: boolean) => comments(page).getByRole("button", { name: /^Replies/, expanded });
  const closed = replies(false).first();
  const thread = await closed.evaluate((el) => el.closest<HTMLElement>("[data-key]")?.dataset["key"] ?? "");
  await closed.click();
  const answers = page.locator(".comments-list article.comment-answer");
  await answers.first().waitFor();
  await page.locator(`[data-key="${thread}"] .comment-name`).click();
  await page.locator(".author-name").waitFor();
  // No conversation stands here that could hear it
  const told = page.evaluate(
    () => new Promise<void>((done) => window.app.zsdk.updatelisteners.set("test", () => done())),
  );
  await speak(page, txid, "And our cat", thread);
  await told;
  await page.goBack();
  await answers.first().waitFor();
  await saying(page, "And our cat")
    .or(page.getByRole("button", { name: "1 new" }))
    .waitFor();

  // They may leave before a thread has come
  const release = await holdRequests(page, /getcomments/);
  await closed.click();
  const late = page.locator(".comments-list .skeleton").first();
  await late.waitFor();
  await page.evaluate(() => void window.app.nav.api.load({ href: "page404", history: true }));
  await answers.first().waitFor({ state: "detached" });
  await page.goBack();
  await answers.first().waitFor();
  release();
  await late.waitFor({ state: "detached" });
  expect(await replies(true).count()).toBe(2);

  // What they have chosen in the settings meanwhile counts
  await page.evaluate(() => void window.app.nav.api.load({ href: "usersettings", history: true }));
  await page.getByRole("combobox", { name: "Default sorting of comments" }).selectOption("New first");
  await page.goBack();
  await page.getByRole("button", { name: "New first", pressed: true }).waitFor();
});

test("a visitor who wants to report a comment is led to sign in, and then to the report", async () => {
  const page = await openPage("about:blank");
  await page.addInitScript(() => (window.hasRealScreens = true));
  await page.goto(`${network.address}post?s=${talkOf(20).txid}`);
  await comments(page).first().getByRole("button", { name: "More" }).click();
  await page.getByRole("menuitem", { name: /^Report/ }).click();
  await page.getByLabel("Your Private Login Key").fill(personCalled("Wren Okafor", network).phrase ?? "");
  await page.getByRole("button", { name: "Sign In", exact: true }).click();
  await page.getByLabel("Spam").waitFor();
});

test("people answer, change and remove, and find an unsent answer again", async () => {
  const page = await open("Nora Vance");
  const post = talkOf(20);
  await show(page, post);
  const first = comments(page).first();
  await first.getByRole("button", { name: "Reply" }).click();
  const answer = page.getByRole("textbox", { name: /^Your reply to/ });
  await expect.poll(() => answer.evaluate((el) => el === document.activeElement)).toBe(true);
  await page.keyboard.type("so do I");
  await show(page, post);
  await page.getByText(/isn't sent yet/).waitFor();
  await page.getByRole("button", { name: "Continue" }).click();
  await expect.poll(() => answer.inputValue()).toMatch(/^@.*, so do I$/);
  await answer.focus();
  await page.keyboard.press("Control+Enter");
  const mine = saying(page, "so do I");
  await mine.waitFor();
  await answer.waitFor({ state: "detached" });
  const name = first.locator(".comment-name");
  await expect.poll(() => name.evaluate((el) => el === document.activeElement)).toBe(true);
  await expect.poll(() => mine.getByText("Action is waiting").count()).toBe(1);
  await confirmSent(network);
  await mine.getByText("Action is waiting").waitFor({ state: "detached" });

  await mine.getByRole("button", { name: "More" }).click();
  await page.getByRole("menuitem", { name: "Edit" }).click();
  const change = page.getByRole("textbox", { name: "Edit your comment" });
  await change.fill("So did I");
  await page.keyboard.press("Control+Enter");
  await saying(page, "So did I").waitFor();
  await confirmSent(network);
  await saying(page, "So did I").getByText("Action is waiting").waitFor({ state: "detached" });
  await saying(page, "So did I").getByRole("button", { name: "More" }).click();
  await page.getByRole("menuitem", { name: "Remove" }).click();
  await page.getByRole("button", { name: "Yes" }).click();
  await saying(page, "Comment has been removed").waitFor();
});
