/** Pictures that posts show beside their own, and those whose server is gone. */
import type { Locator, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import { expectAccessible } from "./accessible";
import { changeAnswers, holdRequests, openPage } from "./browser";
import { openNetwork, postsOf } from "./network";

let network: Network;

beforeAll(async () => {
  network = await openNetwork("product");
});
afterAll(() => network.close());

/** Nothing answers there. */
const GONE = "127.0.0.9:1";

/** Opens one of Marta's posts, of which every node says other things. */
async function openChanged(page: Page, changes: object): Promise<void> {
  const [post] = postsOf("Marta Lindqvist", network);
  const record = { ...post, u: "", i: [], ...changes };
  await changeAnswers(page, /getrawtransactionwithmessagebyid/, (answer) =>
    JSON.stringify({ ...(JSON.parse(answer) as object), data: [record] }),
  );
  // Its author's other posts would bring it as it is
  await page.route(/getprofilefeed/, () => {});
  await page.goto(`${network.address}post?s=${post?.txid}`);
}

function article(...blocks: readonly object[]) {
  return { type: "article", s: { v: "a", version: 2 }, m: { blocks } };
}

const paragraph = (text: string) => ({ type: "paragraph", data: { text: encodeURIComponent(text) } });
const loaded = (pictures: Locator) =>
  pictures.evaluateAll((all: HTMLImageElement[]) => all.map(({ naturalWidth }) => naturalWidth > 0));

test("pictures of a server that only the proxy names as archived come from the archive, also those that stand already", async () => {
  const page = await openPage("about:blank");
  const { address } = network.hosts.pictures;
  const digits = "0123456789abcdef".repeat(2);
  const path = `/images/${digits}/${digits}-original.jpg`;
  await page.route(new URL(path, address).href, async (route) =>
    route.fulfill({ response: await route.fetch({ url: `${address}boats.svg` }) }),
  );
  network.proxy.faults.next("peertubeserversList", { data: { archivedPeertubeServers: [GONE, "27.0.0.8:1"] } });
  const answer = await holdRequests(page, /peertubeserversList/);
  await openChanged(page, { i: [`http://${GONE}${path}`, `http://127.0.0.8:1${path}`] });
  const pictures = page.locator(".post-whole .pictures img");
  await expect.poll(() => loaded(pictures)).toEqual([false, false]);
  answer();
  await expect.poll(() => loaded(pictures)).toEqual([true, false]);
  expect(await pictures.last().getAttribute("src")).toContain("127.0.0.8");

  // One whose address was known before the list, and that comes into the page after it
  await page.evaluate((src) => document.body.append(Object.assign(new Image(), { src })), `http://${GONE}${path}`);
  await expect.poll(() => loaded(page.locator("body > img"))).toEqual([true]);
  await pictures.first().click();
  await page.locator(".gallery-shown > .loaded").waitFor();
});

test("an article shows allowed pictures among its words, a hundred at most, and a line for each block in them", async () => {
  const page = await openPage("about:blank");
  const asked: string[] = [];
  page.on("request", (request) => asked.push(request.url()));
  const source = `${network.hosts.pictures.address}boats.svg?a&b`;
  const picture = `<img src="${source.replace("&", "&amp;")}" style="position: fixed" width="9000">`;
  const foreign = `<img src="http://${GONE}/a.png"><img src=//${GONE}/b.png srcset="http://${GONE}/c.png"><img>`;
  await openChanged(
    page,
    article(
      paragraph(`<p>One</p><p>Two${foreign}</p><ul><li>Three</li><li>Four</li></ul>`),
      paragraph(`Before ${picture} after`),
      { type: "quote", data: { text: encodeURIComponent(picture), caption: "" } },
      { type: "list", data: { style: "ordered", items: [encodeURIComponent(picture)] } },
      ...Array.from({ length: 5 }, () => paragraph("<b><p><img src=favicon.svg>".repeat(600))),
      paragraph(`<img src="${"<b>".repeat(990)}${"<p>x".repeat(1000)}">`),
      paragraph("The end"),
    ),
  );
  const body = page.locator(".article_body");
  await body.getByText("The end").waitFor();
  expect((await body.locator("p").first().innerText()).trim()).toBe("One\nTwo\nThree\nFour");
  const sources = await body.locator("img").evaluateAll((all) => all.map((one) => one.getAttribute("src")));
  expect(sources.slice(0, 4)).toEqual([source, source, source, "favicon.svg"]);
  expect(sources.length).toBeLessThanOrEqual(100);
  await expect.poll(() => loaded(body.locator("img").first())).toEqual([true]);
  expect(await body.locator("[style], [width], p p, p li").count()).toBe(0);
  expect(await body.locator("*").count()).toBeLessThan(4000);
  expect(asked.filter((address) => address.includes(GONE))).toEqual([]);
});

test("a row has all of its pictures, each in its frame", async () => {
  const page = await openPage("about:blank");
  const url = `${network.hosts.pictures.address}boats.svg`;
  await openChanged(page, article({ type: "carousel", data: Array.from({ length: 6 }, () => ({ url })) }));
  const frames = page.locator(".article_carousel .picture");
  await frames.first().waitFor();
  const places = (all: Element[]) =>
    all.map((frame) => [frame, ...frame.children].map((one) => one.getBoundingClientRect().top));
  const [first = []] = await frames.evaluateAll(places);
  expect(first[1]).toBe(first[0]);
  expect(await frames.evaluateAll(places)).toEqual(Array.from({ length: 6 }, () => first));
});

test("what stands below an article's picture reads as it was written", async () => {
  const page = await openPage("about:blank");
  const file = { url: `${network.hosts.pictures.address}boats.svg` };
  const caption = encodeURIComponent("Fish &amp; chips,<br><b>at five</b>&nbsp;");
  await openChanged(page, article({ type: "image", data: { file, caption } }));
  const below = page.locator(".article_image_caption");
  expect((await below.innerText()).trim()).toBe("Fish & chips,\nat five");
  expect(await below.locator("b").count()).toBe(1);
  expect(await page.getByRole("button", { name: "Fish & chips, at five" }).count()).toBe(1);
});

test("the picture of a link's card opens the viewer, and its words the link", async () => {
  const page = await openPage("about:blank");
  await openChanged(page, { u: "https://slowrepair.example/true-a-wheel" });
  const card = page.locator(".post-whole .link-card");
  await card.locator("img").click();
  const shown = page.locator(".gallery-shown > .loaded");
  expect(await shown.getAttribute("src")).toBe(await card.locator("img").getAttribute("src"));
  expect(await page.getByRole("dialog").count()).toBe(1);
  await page.goBack();
  await shown.waitFor({ state: "detached" });
  await expectAccessible(page);
  await card.getByText("True a wheel").click();
  await page.getByText("This link leads to a site that isn't ours").waitFor();
});

test("a post with a video shows its pictures, too, but not the one that stands on the video", async () => {
  const [boats, bread] = ["boats", "bread"].map((name) => `${network.hosts.pictures.address}${name}.svg`);
  for (const { u, pictures } of [
    { u: "https://www.youtube.com/watch?v=aqz-KE-bpKQ", pictures: [boats, bread] },
    { u: "https://www.bitchute.com/video/UGlrF9o9b-Q/", pictures: [bread] },
  ]) {
    const page = await openPage("about:blank");
    await openChanged(page, { u, i: [boats, bread] });
    const shown = page.locator(".post-whole .pictures img");
    await expect
      .poll(() => shown.evaluateAll((all) => all.map((picture) => picture.getAttribute("src"))))
      .toEqual(pictures);
  }
});
