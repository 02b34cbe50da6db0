/**
 * What strangers write so that whoever reads it is frozen. Where nothing can be counted the words are so long that a page which went through them
 * in the slow way would need many minutes; a lying proxy can send any length.
 */
import type { Page } from "playwright-core";
import { beforeEach, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import { compact } from "../localnet/people/writing";
import { changeAnswers, openPage } from "./browser";
import { filmsIn, openNetwork, personCalled } from "./network";

const POST = "a".repeat(64);
const STRANGER = "Priya Raman";
const LONG = 1_000_000;

let network: Network;
beforeEach(async () => {
  network = await openNetwork("product");
  return () => network.close();
});

function write(tag: string, record: object, txid = POST): void {
  const { world } = network;
  const author = personCalled(STRANGER, network).address;
  world.records.file({ txid, tag, record, author, time: world.clock(), burnt: 0, payments: new Map() }, 1);
  world.chain.mine();
}

const share = (fields: Record<string, unknown>) => write("share", compact("en", { m: "Look here", ...fields }));

function article(type: string, data: object): void {
  const blocks = [
    { type, data },
    { type: "paragraph", data: { text: "The end" } },
  ];
  write("article", compact("en", { c: "Read this", m: { blocks }, s: { v: "a", version: 2 } }));
}

const open = (href: string) => openPage(network.address + href);
const openProfile = () => open(`authorn?address=${personCalled(STRANGER, network).address}`);
const cardIn = (page: Page) => page.locator(`[id="${POST}"]`);

test.each<[string, () => Promise<void>]>([
  [
    "a linked page's title of tags that are left when others go",
    async () => {
      const title = Array.from({ length: 2000 }, (_, at) => `<<i>b x=${at}>`).join("") + "<<i>p>a".repeat(3000);
      network.proxy.faults.next("urlPreview", { data: { og: { title: `<<i>p>${title}` } } }, Infinity);
      share({ u: "https://heap.example/" });
      const page = await openProfile();
      await cardIn(page).getByText("<p><b x=0>").waitFor();
    },
  ],
  [
    "a paragraph whose formats would be opened again and again",
    async () => {
      const formats = Array.from({ length: 990 }, (_, at) => `<b x=${at}>`).join("");
      article("paragraph", { text: `<p>${formats}${"<p>a".repeat(1000)}` });
      const page = await open(`post?s=${POST}`);
      await page.locator(".article_body").getByText("The end").waitFor();
      expect(await page.locator(".article_body b").count()).toBe(20);
    },
  ],
  [
    "a list of thousands of items",
    async () => {
      article("list", { items: Array.from({ length: 17_000 }, () => "a") });
      const page = await open(`post?s=${POST}`);
      await page.locator(".article_body > p").waitFor();
      // Two are the blocks themselves
      expect(await page.locator(".article_body li").count()).toBe(1998);
    },
  ],
  [
    "an article's film with an endless address",
    async () => {
      article("embed", { service: "youtube", embed: `${"a".repeat(LONG)}!` });
      const page = await open(`post?s=${POST}`);
      await page.locator(".article_body").getByText("The end").waitFor();
    },
  ],
  [
    "an embedded drawing, which can repeat itself without end",
    async () => {
      share({ i: [`data:image/svg+xml;base64,${btoa("<svg xmlns='http://www.w3.org/2000/svg'/>")}`] });
      const page = await openProfile();
      await cardIn(page).waitFor();
      expect(await cardIn(page).locator('img[src^="data:"]').count()).toBe(0);
    },
  ],
  [
    "thousands of tags",
    async () => {
      share({ t: Array.from({ length: 7000 }, (_, at) => `t${at}`) });
      const page = await openProfile();
      await cardIn(page).waitFor();
      expect(await cardIn(page).locator(".hashtag").count()).toBe(100);
    },
  ],
  [
    "a text of nothing but emoji",
    async () => {
      share({ m: "👍".repeat(LONG) });
      const page = await open(`post?s=${POST}`);
      await expect.poll(() => page.locator(".post-text .emoji").count()).toBe(1000);
    },
  ],
  [
    "a profile's site of dots",
    async () => {
      write("userInfo", { n: STRANGER, l: "en", s: `a:${".".repeat(LONG)}` });
      const page = await openProfile();
      await page.getByText("a:...").waitFor();
    },
  ],
  [
    "a comment of blanks",
    async () => {
      const msg = JSON.stringify({ message: `Blanks${" ".repeat(LONG)}last`, url: "", images: [], info: "" });
      write("comment", { postid: filmsIn(network)[0]?.txid, parentid: "", answerid: "", msg });
      const page = await open("");
      // Among the latest comments, beside the feed
      await page
        .getByRole("complementary")
        .getByText(/^Blanks/)
        .waitFor();
    },
  ],
  [
    "a link to a search for thousands of words",
    async () => {
      write("share", compact("en", { m: "Found", t: ["t7"] }), "b".repeat(64));
      const words = Array.from({ length: 60_000 }, (_, at) => `t${at}`).join("%20");
      article("linkTool", { link: `${network.address}index?sst=${words}` });
      const page = await open(`post?s=${POST}`);
      // A card may have taken its place already
      await page.locator(".article_link").dispatchEvent("click");
      await page.waitForURL(/sst=/);
      await expect.poll(() => page.evaluate(() => CSS.highlights.get("found")?.size)).toBe(1);
    },
  ],
  ...[
    ["variables", '#EXT-X-DEFINE:NAME="a",VALUE="b"'],
    ["an endless line", `#${"a".repeat(50_000)}`],
  ].map(([name, line]): [string, () => Promise<void>] => [
    `a playlist with ${name}`,
    async () => {
      const page = await open(`post?s=${filmsIn(network)[0]?.txid}`);
      let isChanged = false;
      await changeAnswers(page, "**/*.m3u8", (answer) => {
        isChanged = true;
        return answer.replace("\n", `\n${line}\n`);
      });
      await page.getByRole("button", { name: "Play the video" }).first().click();
      await page.getByRole("button", { name: "Try again" }).waitFor();
      // A broken line would bring that button, too
      expect(isChanged).toBe(true);
    },
  ]),
])("the page answers after %s", (_, meet) => meet());

test("who had to end a page with a stranger's picture in it reads on without such pictures, but with those of video servers", async () => {
  const digits = "0123456789abcdef".repeat(2);
  share({ i: ["127.0.0.8", "127.0.0.9"].map((host) => `http://${host}:1/images/${digits}/${digits}-original.jpg`) });
  network.proxy.faults.next("peertube/allservers", { data: { 0: ["127.0.0.8:1"] } }, Infinity);
  const page = await openProfile();
  const address = page.url();
  const picture = (one: Page, host = "127.0.0.9") => cardIn(one).locator(`img[src*="${host}"]`);
  await picture(page).waitFor();
  const readAfter = async (seconds: number) => {
    const next = await page.context().newPage();
    await next.addInitScript((later) => {
      const { now } = Date;
      Date.now = () => now() + later * 1000;
    }, seconds);
    await next.goto(address);
    await cardIn(next).waitFor();
    return next;
  };
  // Left in the ordinary way
  await page.goto("about:blank");
  const second = await readAfter(20);
  await picture(second).waitFor();
  await second.goto("chrome://crash").catch(() => {});
  const last = await readAfter(40);
  await picture(last, "127.0.0.8").waitFor({ state: "attached" });
  expect(await picture(last).count()).toBe(0);
});
