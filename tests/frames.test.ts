/** Posts in other people's pages: by the codes of the share window, and in pages that want more than to show them. */
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, onTestFinished, test } from "vitest";
import type { Network } from "../localnet/network";
import { hexEncode } from "../src/base/hex-text";
import { openPage, started } from "./browser";
import { filmsIn, openNetwork, personCalled, postsOf } from "./network";
import { openAs } from "./signed-in";

let network: Network;

beforeAll(async () => {
  network = await openNetwork("samples");
});
afterAll(() => network.close());

/** A site of its own. Under `localhost` it shares the application's storage with it as far as browsers allow that. */
async function serve(body: string, host = "localhost"): Promise<string> {
  const server = createServer((_, response) =>
    response.writeHead(200, { "content-type": "text/html" }).end(`<!doctype html><title>Site</title>${body}`),
  );
  await new Promise<void>((resolve) => server.listen(0, resolve));
  onTestFinished(() => void server.close());
  return `http://${host}:${(server.address() as AddressInfo).port}/`;
}

const frameFor = (action: string, id: string, settings: object, more = "") =>
  `<iframe width="400" height="800" src="${network.address}openapi.html?${new URLSearchParams({ action, id, embeddingSettigns: hexEncode(JSON.stringify(settings)) }).toString()}${more}"></iframe>`;

test("the copied code shows the post in another site's page, as tall as it is", async () => {
  const [post] = postsOf("Marta Lindqvist", network);
  const page = await openAs("Nora Vance", network, `post?s=${post?.txid}`, {
    permissions: ["clipboard-read", "clipboard-write"],
  });
  await page.locator(".post").getByRole("button", { name: "Share", exact: true }).first().click();
  await page.getByRole("button", { name: "Embed" }).click();
  await page.getByLabel("Black Theme").check();
  await page.getByRole("button", { name: "Copy the code" }).click();
  const code = await page.evaluate(() => navigator.clipboard.readText());
  expect(code).toContain("/js/widgets.js");

  await page.goto(await serve(`<p style="height: 2000px">Far down</p>${code}`, "127.0.0.1"));
  const frame = page.locator("iframe");
  const inside = frame.contentFrame();
  await frame.scrollIntoViewIfNeeded();
  // One stands there before the post does
  await inside.locator(".post").getByRole("link", { name: "Continue on Corvella" }).waitFor();
  expect(await inside.locator("html").getAttribute("theme")).toBe("black");
  const heights = async () => [await frame.evaluate((el) => el.clientHeight), await tall(inside.locator("#content"))];
  await expect.poll(async () => new Set(await heights()).size).toBe(1);
  // What was long goes again
  const [before = 0] = await heights();
  await inside
    .locator(".post-text")
    .first()
    .evaluate((el) => el.setAttribute("hidden", ""));
  await expect.poll(async () => (await heights())[0]).toBeLessThan(before);
});

test("pictures open where the reader looks, however tall the frame is", async () => {
  const posts = postsOf("Marta Lindqvist", network).filter(({ i }) => i && i.length > 0);
  const ids = posts.slice(0, 6).map(({ txid }) => txid);
  const query = new URLSearchParams({ action: "lenta", ids: ids.join(",") }).toString();
  const frame = `<iframe width="600" height="9000" style="border: 0" src="${network.address}openapi.html?${query}"></iframe>`;
  const page = await openPage(await serve(frame, "127.0.0.1"));
  const inside = page.locator("iframe").contentFrame();
  const picture = inside.locator(".post .picture").last();
  // All of the frame that fits is seen before and after: only where it stands has changed
  await picture.scrollIntoViewIfNeeded();
  expect(await page.evaluate(() => scrollY)).toBeGreaterThan(900);
  await picture.click();
  const box = async () => (await inside.getByRole("dialog").boundingBox()) ?? { y: NaN, height: NaN };
  const height = await page.evaluate(() => innerHeight);
  await expect.poll(async () => Math.abs((await box()).y) < 2 && (await box()).height <= height).toBe(true);
  // And follow when the page around them moves
  await page.mouse.move(5, 5);
  await page.evaluate(() => scrollBy(0, -400));
  await expect.poll(async () => Math.abs((await box()).y) < 2).toBe(true);
});

test("a film in a frame has no button that would take it away", async () => {
  const frame = `<iframe width="700" height="900" src="${network.address}openapi.html?action=lenta&ids=${filmsIn(network)[0]?.txid}"></iframe>`;
  const page = await openPage(await serve(frame, "127.0.0.1"));
  const inside = page.locator("iframe").contentFrame();
  await inside.getByRole("button", { name: "Play the video" }).click();
  await inside.getByRole("button", { name: "Full screen" }).waitFor();
  expect(await inside.getByRole("button", { name: "Small window" }).count()).toBe(0);
});

const tall = (content: { evaluate(read: (el: Element) => number): Promise<number> }) =>
  content.evaluate((el) => Math.ceil(el.getBoundingClientRect().height));

test.each(["localhost", "127.0.0.1"])("a page at %s gets no hand on who is signed in", async (host) => {
  const page = await openAs("Nora Vance", network);
  await page.goto(`${network.address}favicon.svg`);
  const stored = (on: Page) => on.evaluate(() => JSON.stringify([localStorage, sessionStorage]));
  const before = await stored(page);
  const nora = personCalled("Nora Vance", network).address;
  const acts: unknown[] = [];
  const note = (act: unknown) => void acts.push(act);
  network.world.chain.listeners.act.add(note);
  onTestFinished(() => void network.world.chain.listeners.act.delete(note));

  const hostile = await page.context().newPage();
  // Whatever it touches of the device, and whoever it listens to
  await hostile.addInitScript(() => {
    const touched: string[] = [];
    Object.assign(window, { touched });
    if (!location.pathname.endsWith("openapi.html")) return;
    for (const name of ["getItem", "setItem", "removeItem"] as const)
      Storage.prototype[name] = () => (touched.push(name), null) as never;
    IDBFactory.prototype.open = () => (touched.push("database"), {}) as never;
    const { addEventListener: add } = window;
    window.addEventListener = (...given: Parameters<typeof add>) => {
      if (["message", "storage"].includes(given[0])) touched.push(given[0]);
      add.apply(window, given);
    };
    window.open = (address) => (touched.push(`opened ${new URL(String(address)).pathname}`), null);
  });
  const [post] = postsOf("Marta Lindqvist", network);
  const id = post?.txid ?? "";
  const settings = {
    comments: "all",
    openapi: false,
    autoplay: true,
    renderClbk: 1,
    own: 1,
    ref: "javascript:alert(1)",
  };
  const more = "&ext=5f7b7d&connect=a&path=77616c6c6574&commentid=1&ref=a";
  const shown = [
    ["lenta", id],
    ["comment", id],
    ["channel", nora],
    ["editImage", "x"],
    ["constructor", "x"],
  ] as const;
  await hostile.goto(await serve(shown.map(([action, one]) => frameFor(action, one, settings, more)).join(""), host));
  await hostile.frameLocator("iframe >> nth=1").getByRole("button", { name: "Reply" }).first().waitFor();
  await hostile.evaluate(() => {
    for (const words of [1, "signin", { action: "call", method: "user.signin" }])
      for (let index = 0; index < frames.length; index++) frames[index]?.postMessage(words, "*");
  });
  const touched = new Set<string>();
  for (const frame of hostile.frames().slice(1)) {
    const pressed = await frame.evaluate(async () => {
      // Links open windows of their own
      document.addEventListener("click", (event) => {
        if ((event.target as Element).closest("a")) event.preventDefault();
      });
      for (let round = 0; round < 2; round++) {
        for (const one of document.querySelectorAll<HTMLElement>("button, a, [tabindex]"))
          if (one.isConnected) one.click();
        await new Promise((resolve) => setTimeout(resolve, 300));
      }
      return (window as unknown as { touched: string[] }).touched;
    });
    for (const one of pressed) touched.add(one);
  }
  expect([...touched]).toEqual(["opened /tessarine/post"]);
  expect(acts).toEqual([]);
  expect(await stored(page)).toBe(before);
});

test("whoever answers a comment in a frame goes on at that comment on the site", async () => {
  const [post] = postsOf("Marta Lindqvist", network);
  const page = await openPage(await serve(frameFor("comment", post?.txid ?? "", {})));
  const comment = page.locator("iframe").contentFrame().locator("[data-key]").first();
  const opening = page.waitForEvent("popup");
  await comment.getByRole("button", { name: "Reply", exact: true }).click();
  const { searchParams } = new URL((await opening).url());
  expect(searchParams.get("commentid")).toBe(await comment.getAttribute("data-key"));
});

test("the answers to a comment that stands alone open below it", async () => {
  const [post] = postsOf("Marta Lindqvist", network);
  const page = await openPage(await serve(frameFor("comment", post?.txid ?? "", {})));
  const comments = page.locator("iframe").contentFrame().locator("[data-key]");
  const commentid = await comments.filter({ hasText: "Replies" }).first().getAttribute("data-key");
  await page.goto(await serve(frameFor("comment", post?.txid ?? "", { commentPs: { commentid } })));
  await comments.getByRole("button", { name: "Replies" }).click();
  await comments.nth(1).waitFor();
  expect(await comments.first().getAttribute("data-key")).toBe(commentid);
});

test("what isn't there is said, with the way to the site", async () => {
  const page = await openPage(await serve(frameFor("lenta", "0".repeat(64), {}) + frameFor("nothing", "x", {})));
  const [unknown, nothing] = [0, 1].map((index) => page.locator("iframe").nth(index).contentFrame());
  await unknown?.getByText("We can't find this post").waitFor();
  await unknown?.getByRole("link", { name: "Continue on Corvella" }).waitFor();
  await nothing?.getByRole("link", { name: "Continue on Corvella" }).waitFor();
});

test("own links in an article show what they lead to once somebody comes near; those that lead nowhere stay links", async () => {
  const page = await openAs("Nora Vance", network, "page404");
  await started(page);
  const [post] = postsOf("Marta Lindqvist", network);
  const paths = [
    `post?s=${post?.txid}`,
    "help?page=faq&id=signback",
    `post?s=${"0".repeat(64)}`,
    "welcome?publicroom=r",
  ];
  const blocks = paths.map((path) => ({ type: "linkTool", data: { link: network.address + path, meta: {} } }));
  const space = Array.from({ length: 60 }, () => ({ type: "paragraph", data: { text: "Far down" } }));
  await page.evaluate(
    async (all) => {
      const shareobj = {
        txid: "a",
        caption: "Links",
        message: { blocks: all },
        settings: { v: "a", version: 2 },
        address: "a",
      };
      await window.app.nav.api.load({ id: "post", inWnd: true, essenseData: { shareobj: shareobj as never } });
    },
    [...space, ...blocks],
  );
  const article = page.locator(".article_body");
  await article.waitFor();
  const cards = article.locator("[data-own-link] > *");
  expect(await cards.count()).toBe(0);
  const last = article.getByRole("link", { name: /publicroom/ });
  await last.scrollIntoViewIfNeeded();
  await article.getByText("We walked out at five").waitFor();
  await article.locator(".link-card").waitFor();
  expect(await article.locator(".link-card").getAttribute("href")).toBe(network.address + paths[1]);
  expect(await article.locator(".article_link:visible").allInnerTexts()).toEqual(
    [paths[2], paths[3]].map((path) => network.address + path),
  );
});
