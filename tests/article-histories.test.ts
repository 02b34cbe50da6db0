/**
 * Articles under accidents: somebody types, and the page goes, another window writes, the device is full, the chain refuses. Whatever was typed
 * is there afterwards, and nothing is published twice. `HISTORIES=10 SEED=7` plays more, and others.
 */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { Chance } from "../localnet/people/chance";
import { openPage, takeProblems } from "./browser";
import { openNetwork } from "./network";

const HISTORIES = Number(process.env["HISTORIES"] ?? 1);
const SEED = Number(process.env["SEED"] ?? 1);
const STEPS = 16;
/** After this long the queue asks what became of it. */
const ATTEMPT = 120_000;

test("whatever happens while somebody writes articles, each word is kept, and none is published twice", async () => {
  for (let seed = SEED; seed < SEED + HISTORIES; seed += 1) await play(seed);
}, 600_000);

async function play(seed: number): Promise<void> {
  const network = await openNetwork("product");
  const chance = new Chance(`articles ${seed}`);
  const story = `seed ${seed}:`;
  const steps: string[] = [];
  const first = await openPage(`${network.address}authorization`);
  const writer = new Writer(network, first);
  await writer.signIn();
  for (let step = 0; step < STEPS; step += 1) {
    const name = chance.pick(STEP_NAMES);
    steps.push(name);
    await writer[name]().catch((cause: unknown) => {
      throw new Error(`${story} ${steps.join(", ")}`, { cause });
    });
    expect(await writer.missing(), `${story} ${steps.join(", ")}`).toEqual([]);
  }
  // What a reload has torn from its sending goes out again when that attempt is over
  await writer.page.clock.setSystemTime(Date.now() + ATTEMPT);
  // Drafts change their places while somebody opens them
  const lost = async () => {
    const drafts = await writer.readDrafts();
    network.world.chain.mine();
    const found = `${drafts} ${writer.posts.join(" ")}`;
    return writer.typed.filter((word) => !found.includes(word));
  };
  await expect.poll(lost, { message: `${story} ${steps.join(", ")}`, interval: 500, timeout: 120_000 }).toEqual([]);
  for (const word of writer.typed)
    expect(writer.posts.filter((post) => post.includes(word)).length, `${story} ${word}`).toBeLessThan(2);
  // Without the network its windows would complain
  await first.context().close();
  // The refusals were on purpose
  takeProblems(first);
  await network.close();
}

const STEP_NAMES = [
  "type",
  "addBlock",
  "addPicture",
  "addLink",
  "reload",
  "writeAndPause",
  "kill",
  "begin",
  "goBack",
  "writeElsewhere",
  "changeWindows",
  "fillStorage",
  "publish",
  "publishInVain",
  "publishAndReload",
  "publishAndKill",
] as const;

class Writer {
  readonly #network: Awaited<ReturnType<typeof openNetwork>>;
  page: Page;
  readonly typed: string[] = [];
  /** Stays open, and may still show an article that is written or published elsewhere. */
  #otherWindow: Page | undefined;

  constructor(network: Awaited<ReturnType<typeof openNetwork>>, page: Page) {
    this.#network = network;
    this.page = page;
  }

  get #nora() {
    return this.#network.world.people.find(({ name }) => name === "Nora Vance");
  }

  async signIn(): Promise<void> {
    const { page } = this;
    await page.getByLabel("Your Private Login Key").fill(this.#nora?.phrase ?? "");
    await page.getByRole("button", { name: "Sign In", exact: true }).click();
    await page.locator(".feed article").first().waitFor();
    await this.#openEditor();
  }

  async #openEditor(): Promise<void> {
    await this.page.goto(`${this.#network.address}articlev`);
    await this.#stands();
    await this.#name();
  }

  async #stands(page = this.page): Promise<void> {
    await page.locator(".article-editor[aria-busy=false] .article-text > *").first().waitFor();
  }

  #word(): string {
    const word = `word${this.typed.length}x`;
    this.typed.push(word);
    return word;
  }

  get #caption() {
    return this.page.getByRole("textbox", { name: "Caption", exact: true }).first();
  }

  async #name(): Promise<void> {
    await this.#caption.pressSequentially(this.#word());
  }

  async type(page = this.page): Promise<void> {
    await page.locator(".article-text > p").last().click();
    await page.keyboard.press("ControlOrMeta+End");
    await page.keyboard.type(` ${this.#word()}`);
  }

  async addBlock(): Promise<void> {
    await this.type();
    await this.page.keyboard.press("Enter");
    await this.page.keyboard.type(this.#word());
  }

  async addPicture(): Promise<void> {
    await this.addBlock();
    const pictures = this.page.locator(".article-text figure img");
    const before = await pictures.count();
    await this.page
      .locator(".article-text > p")
      .last()
      .evaluate(async (el, words) => {
        // Each one is another
        const canvas = new OffscreenCanvas(words + 1, 9);
        canvas.getContext("2d")?.fillRect(0, 0, words, 9);
        const clipboardData = new DataTransfer();
        clipboardData.items.add(new File([await canvas.convertToBlob()], "a.png", { type: "image/png" }));
        el.dispatchEvent(new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true }));
      }, this.typed.length);
    await expect.poll(() => pictures.count()).toBe(before + 1);
    await this.page.getByText("Draft saved").waitFor();
    await this.reload();
    // It may still have been on its way
    await expect.poll(() => pictures.count()).toBe(before + 1);
  }

  async reload(): Promise<void> {
    await this.page.reload();
    await this.#stands();
  }

  /** Some letters come while the article goes among the drafts. */
  async writeAndPause(): Promise<void> {
    for (let pause = 900; pause < 1100; pause += 50) {
      await this.type();
      await this.page.waitForTimeout(pause);
    }
    await this.type();
    const words = () => this.page.locator(".article-text > *").allTextContents();
    const before = await words();
    await this.reload();
    expect(await words()).toEqual(before);
  }

  /** The tab is closed in the middle of the address. */
  async addLink(): Promise<void> {
    await this.addBlock();
    await this.page.keyboard.press("Enter");
    await this.page.getByRole("button", { name: "Add", exact: true }).click();
    await this.page.getByRole("menuitem", { name: "Link" }).click();
    const field = this.page.getByPlaceholder("Add link to external site");
    await field.pressSequentially("https://lead.exam");
    await this.#openAnew();
    const again = this.page.getByPlaceholder("Add link to external site");
    expect(await again.inputValue()).toBe("https://lead.exam");
    await again.fill("https://lead.example");
    await again.press("Enter");
    await again.waitFor({ state: "detached" });
  }

  /** The tab is closed in the middle of a word. */
  async kill(): Promise<void> {
    await this.type();
    await this.#openAnew();
  }

  async #openAnew(): Promise<void> {
    const { page } = this;
    const address = page.url();
    this.page = await page.context().newPage();
    await page.close();
    await this.page.goto(address);
    await this.#stands();
  }

  async #openDrafts(): Promise<void> {
    await this.page.getByRole("button", { name: "My Longreads" }).first().click();
    await this.page.getByRole("dialog", { name: "Drafts" }).waitFor();
  }

  async begin(): Promise<void> {
    await this.#openDrafts();
    await this.page.getByRole("button", { name: "Create", exact: true }).click();
    await expect.poll(() => this.#caption.inputValue()).toBe("");
    await this.#name();
  }

  async goBack(): Promise<void> {
    await this.#openDrafts();
    const last = this.page.locator(".draft-open").last();
    const name = await last.locator("bdi").innerText();
    await last.click();
    await expect.poll(() => this.#caption.inputValue()).toBe(name);
  }

  async writeElsewhere(): Promise<void> {
    const other = await this.page.context().newPage();
    await other.goto(this.page.url());
    await this.#stands(other);
    await this.type(other);
    await this.#takeBack(this.page);
    await this.type();
    await this.#takeBack(other);
    await this.type(other);
    await other.close();
    await this.#takeBack(this.page);
  }

  /** Shows all that was written elsewhere right before. */
  async #takeBack(page: Page): Promise<void> {
    await page.getByRole("button", { name: "Write here" }).click();
    await page
      .locator(".article-editor[aria-busy=false] .article-text > p", { hasText: this.typed.at(-1) ?? "" })
      .first()
      .waitFor();
  }

  async changeWindows(): Promise<void> {
    const before = this.page;
    this.page = this.#otherWindow ?? (await before.context().newPage());
    const offer = before.getByRole("button", { name: "Write here" });
    // Nobody turns back before the first window has heard of the second one, unless that shows another article
    if (!this.#otherWindow) {
      await this.page.goto(before.url());
      await offer.waitFor({ timeout: 3000 }).catch(() => {});
    }
    this.#otherWindow = before;
    await this.#stands();
    const take = this.page.getByRole("button", { name: "Write here" });
    if ((await take.count()) > 0) {
      await take.click();
      await take.waitFor({ state: "detached" });
      await this.#stands();
    }
    if ((await this.#caption.inputValue()) === "") await this.#name();
  }

  /** The person is told; as soon as there is room again, all of it is written down. */
  async fillStorage(): Promise<void> {
    const told = this.page.getByText("This device has no room left").first();
    const isTold = () =>
      told.waitFor({ timeout: 3000 }).then(
        () => true,
        () => false,
      );
    // The page may just have let go of something: then there was room for the word
    do {
      await this.page.evaluate(() => {
        for (let size = 1_000_000; size > 0; size = Math.floor(size / 2))
          try {
            for (let part = 0; ; part += 1) localStorage.setItem(`full ${size} ${part}`, "x".repeat(size));
          } catch {
            // Smaller pieces may still fit
          }
      });
      await this.type();
    } while (!(await isTold()));
    await this.page.evaluate(() => {
      for (const key of Object.keys(localStorage)) if (key.startsWith("full ")) localStorage.removeItem(key);
    });
    await this.type();
    await this.page.getByText("Draft saved").waitFor();
  }

  async #press(): Promise<void> {
    await this.type();
    // The list of drafts may still be closing, and names tags, too
    const tag = this.page.locator("[data-tags]").getByText("#letterpress", { exact: true });
    if ((await tag.count()) === 0) {
      const tags = this.page.getByRole("searchbox", { name: "Add topics or tags" }).last();
      await tags.fill("letterpress");
      await tags.press("Enter");
      await tag.first().waitFor();
    }
    await this.page.getByRole("button", { name: "Publish" }).click();
    await this.page.getByRole("button", { name: "Yes" }).click();
  }

  async publish(): Promise<void> {
    do await this.#press();
    while (!(await this.#isOut()) && this.#mayPublish);
    this.#network.world.chain.mine();
    await this.#openEditor();
  }

  /** The network takes only so many articles a day. */
  get #mayPublish(): boolean {
    const { data } = this.#network.world.records.answer("getuserstate", [[this.#nora?.address]]) as {
      data: readonly { article_unspent: number }[];
    };
    return data.some(({ article_unspent: left }) => left > 0);
  }

  /** The draft is still there, and can be published later. */
  async publishInVain(): Promise<void> {
    this.#network.proxy.faults.next("sendrawtransactionwithmessage", { refuse: 2 });
    await this.#press();
    if (await this.#isOut()) await this.#openEditor();
    await this.#stands();
  }

  /** A fault that an interrupted step has left behind comes before those of the next: whoever presses may get the other answer. */
  async #isOut(): Promise<boolean> {
    const feed = this.page.locator(".feed article");
    const refusal = this.page.getByRole("alert").or(this.page.locator(".toast"));
    await refusal.or(feed).first().waitFor();
    const isOut = (await feed.count()) > 0;
    if (!isOut) await refusal.first().waitFor({ state: "detached" });
    return isOut;
  }

  /** Nobody knows how far it got. */
  async publishAndReload(): Promise<void> {
    this.#network.proxy.faults.next("sendrawtransactionwithmessage", { accept: true, lose: true });
    await this.#press();
    await this.page.reload();
    await this.page.goto(`${this.#network.address}index`);
    await this.page.locator(".feed article").first().waitFor();
    await this.#openEditor();
  }

  /** Another window waits for the result, and gets what there is of it when the page goes. */
  async publishAndKill(): Promise<void> {
    this.#network.proxy.faults.next("sendrawtransactionwithmessage", { late: 3000 });
    await this.#press();
    const { page } = this;
    this.page = await page.context().newPage();
    await this.page.goto(page.url());
    await page.close();
    await this.page.getByText("This article is being published").waitFor({ state: "detached" });
    await this.#stands();
    if ((await this.#caption.inputValue()) === "") await this.#name();
  }

  /** Words that a reload right now would lose. */
  async missing(): Promise<readonly string[]> {
    const stored = await this.page.evaluate(() => Object.values(localStorage).join("\n"));
    return this.typed.filter((word) => !stored.includes(word));
  }

  get posts(): readonly string[] {
    const asked = [0, "", 100, "", [], [], [], [], [], "", this.#nora?.address ?? "", ""];
    const { data } = this.#network.world.records.answer("getprofilefeed", asked) as { data: { contents: object[] } };
    return data.contents.map((post) => JSON.stringify(post));
  }

  async readDrafts(): Promise<string> {
    await this.#openDrafts();
    const drafts = this.page.locator(".draft-open");
    const texts: string[] = [];
    const count = await drafts.count();
    await this.page.keyboard.press("Escape");
    for (let place = 0; place < count; place += 1) {
      await this.#openDrafts();
      const name = await drafts
        .nth(place)
        .locator("bdi")
        .innerText({ timeout: 2000 })
        .catch(() => "");
      // One that was torn from its sending may have gone out since
      if (!name) {
        await this.page.keyboard.press("Escape");
        break;
      }
      // The list may have got another order since
      await drafts.filter({ hasText: name }).first().click();
      await expect.poll(() => this.#caption.inputValue()).toBe(name);
      await this.#stands();
      texts.push(name, await this.page.locator(".article-text").innerText());
    }
    return texts.join("\n");
  }
}
