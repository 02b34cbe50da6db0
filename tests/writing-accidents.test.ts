/**
 * Random histories of somebody who writes posts while everything goes wrong: whatever was typed stands in exactly one place in the end, in a
 * draft or in one post of whoever typed it.
 *
 *     HISTORIES=50 SEED=1 npm test -- --project browser tests/writing-accidents     as long as you like
 */
import type { BrowserContext, Page } from "playwright-core";
import { expect, test } from "vitest";
import type { Act, Person } from "../localnet/contract";
import type { Network } from "../localnet/network";
import type { Fault } from "../localnet/proxy/faults";
import type { Action } from "../src/queue/action";
import { newPage, smallPicture } from "./browser";
import { openNetwork } from "./network";

const HISTORIES = Number(process.env["HISTORIES"] ?? 1);
const SEED = Number(process.env["SEED"] ?? 1);
const STEPS = Number(process.env["STEPS"] ?? 8);
const FAULTS: readonly Fault[] = [
  { refuse: 2 },
  { refuse: 29 },
  { accept: true, refuse: -26 },
  { accept: true, lose: true },
  { lose: true },
  { late: 1500 },
];

/** What the queue keeps of an account. */
interface Queued {
  readonly actions: { readonly value: readonly Pick<Action, "transaction" | "rejected" | "rejectWait" | "ttxids">[] };
}

/** What the device keeps of what somebody writes. */
interface Stored {
  readonly currentShare_v1?: { readonly images: readonly string[] };
}

/** What a person sees where they write. */
interface Shown {
  readonly text: string;
  readonly pictures: number;
}

class History {
  readonly log: string[] = [];
  readonly #network: Network;
  readonly #context: BrowserContext;
  readonly #writer: Person;
  #seed: number;
  #windows: Page[];
  /** Everything that was typed, and the draft that it belongs to. */
  readonly #marks: string[] = [];
  readonly #name: string;
  /** What the draft has to hold. */
  #draft: string[] = [];
  #pictures = 0;
  /** The last post was interrupted: nobody knows yet whether it has gone. */
  #isUnclear = false;
  #isFull = false;
  readonly #acts = new Map<string, Act>();

  constructor(network: Network, page: Page, writer: Person, seed: number) {
    this.#network = network;
    this.#context = page.context();
    this.#windows = [page];
    this.#writer = writer;
    this.#seed = seed * 7919;
    this.#name = `s${seed}m`;
    network.world.chain.listeners.act.add((act) => void this.#acts.set(act.txid, act));
  }

  #random(): number {
    this.#seed = (this.#seed * 48_271) % 2_147_483_647;
    return this.#seed / 2_147_483_647;
  }

  #draw<Item>(items: readonly Item[]): Item {
    return items[Math.floor(this.#random() * items.length)] as Item;
  }

  readonly #steps: Readonly<Record<string, (page: Page) => Promise<void>>> = {
    type: (page) => this.#type(page, ""),
    tag: (page) => this.#type(page, "#"),
    link: (page) => this.#type(page, "https://example.com/"),
    picture: async (page) => {
      await this.#open(page);
      if (this.#pictures > 3) return;
      const chooser = page.waitForEvent("filechooser");
      await page.getByRole("button", { name: "Add pictures" }).last().click();
      this.#pictures += 1;
      await (await chooser).setFiles(smallPicture());
      await expect.poll(async () => (await this.#read(page)).pictures).toBe(this.#pictures);
    },
    poll: async (page) => {
      await this.#open(page);
      if ((await page.getByRole("button", { name: "Remove the poll" }).count()) > 0) return;
      await page.getByRole("button", { name: "Add a poll" }).click();
      const mark = this.#mark();
      await page.getByRole("textbox", { name: "Question" }).fill(mark);
      await page.getByRole("button", { name: "Create" }).click();
      this.#draft.push(mark);
    },
    reload: (page) => this.#kill(page),
    window: async () => {
      if (this.#windows.length > 1 || this.#isFull) return;
      const page = await this.#context.newPage();
      page.setDefaultTimeout(60_000);
      await page.goto(this.#network.address);
      this.#windows.push(page);
    },
    close: async (page) => {
      if (this.#windows.length < 2 || this.#isFull) return;
      await page.close();
      this.#windows = this.#windows.filter((other) => other !== page);
    },
    // Windows that can't store anything don't know of each other's words
    full: async (page) => {
      if (this.#windows.length > 1) return;
      await page.evaluate((isFull) => {
        for (let size = 2 ** 22; size >= 1; size /= 2) {
          if (isFull) localStorage.removeItem(`filler${size}`);
          else
            try {
              localStorage.setItem(`filler${size}`, "x".repeat(size));
            } catch {
              // A smaller one may fit
            }
        }
      }, this.#isFull);
      this.#isFull = !this.#isFull;
      if (this.#isFull) return;
      // As soon as there is room again, nobody has to type another letter for it
      await expect
        .poll(async () => {
          const stored = await page.evaluate(() => localStorage.getItem("corvellashare") ?? "{}");
          const { currentShare_v1: draft } = JSON.parse(stored) as Stored;
          return { lost: this.#draft.filter((mark) => !stored.includes(mark)), pictures: draft?.images.length ?? 0 };
        })
        .toEqual({ lost: [], pictures: this.#pictures });
    },
    post: (page) => this.#post(page),
    "post in trouble": async (page) => {
      const fault = this.#draw(FAULTS);
      this.log.push(JSON.stringify(fault));
      this.#network.proxy.faults.next("sendrawtransactionwithmessage", fault);
      await this.#post(page);
    },
    "post and reload": async (page) => {
      if (this.#isFull) return;
      await this.#open(page);
      await this.#press(page);
      await page.waitForTimeout(this.#random() * 1200);
      this.#isUnclear = true;
      await this.#kill(page);
    },
    "post without connection": async (page) => {
      await this.#open(page);
      await this.#context.setOffline(true);
      await this.#press(page);
      await page.waitForTimeout(500);
      await this.#context.setOffline(false);
      await this.#settle(page);
    },
  };

  async play(): Promise<void> {
    for (let count = 0; count < STEPS; count++) {
      const names = Object.keys(this.#steps);
      const name = count === 0 ? "type" : this.#draw(names);
      const page = this.#draw(this.#windows);
      this.log.push(`${this.#windows.indexOf(page)} ${name}`);
      await this.#steps[name]?.(page);
    }
    if (this.#isFull) await this.#steps["full"]?.(this.#windows[0] as Page);
  }

  #mark(): string {
    const mark = `${this.#name}${this.#marks.length}z`;
    this.#marks.push(mark);
    return mark;
  }

  async #open(page: Page): Promise<void> {
    await expect
      .poll(async () => {
        const closed = page.locator(".write-closed");
        if ((await closed.count()) > 0) await closed.click({ timeout: 1000 }).catch(() => {});
        return page.locator(".write-post:not([inert])").count();
      })
      .toBe(1);
  }

  async #type(page: Page, before: string): Promise<void> {
    await this.#open(page);
    const mark = this.#mark();
    await page.getByRole("textbox", { name: "What's new?" }).press("ControlOrMeta+End");
    await page.keyboard.insertText(` ${this.#draft.length === 0 ? "#" : before}${mark} waits for nobody but the fog `);
    this.#draft.push(mark);
  }

  async #read(page: Page): Promise<Shown> {
    return page.locator(".write-post").evaluate((el) => ({
      text: [el.textContent, ...[...el.querySelectorAll("textarea")].map(({ value }) => value)].join(" "),
      pictures: el.querySelectorAll(".thumb").length,
    }));
  }

  /** The draft is back, whole. */
  async #kill(page: Page): Promise<void> {
    if (this.#isFull) return;
    await page.reload();
    await this.#open(page);
    if (this.#isUnclear) return this.#settle(page);
    await expect
      .poll(async () => {
        const { text, pictures } = await this.#read(page);
        return { lost: this.#draft.filter((mark) => !text.includes(mark)), pictures };
      })
      .toEqual({ lost: [], pictures: this.#pictures });
  }

  async #press(page: Page): Promise<void> {
    await page.getByRole("textbox", { name: "What's new?" }).press("ControlOrMeta+Enter");
    // Until it is drawn it looks as if nothing were being sent
    await page.evaluate(() => new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve))));
  }

  async #post(page: Page): Promise<void> {
    await this.#open(page);
    await this.#press(page);
    await this.#settle(page);
  }

  /** Either it has gone, whole, or it is still there, whole. */
  async #settle(page: Page): Promise<void> {
    await page.locator(".write-closed, .write-post:not([inert])").first().waitFor();
    await this.#open(page);
    const { text, pictures } = await this.#read(page);
    this.#isUnclear = false;
    const there = this.#draft.filter((mark) => text.includes(mark));
    this.log.push(there.length > 0 ? "stays" : "gone");
    if (there.length === 0 && this.#draft.length > 0) {
      expect(pictures).toBe(0);
      this.#draft = [];
      this.#pictures = 0;
    } else expect([there, pictures]).toEqual([this.#draft, this.#pictures]);
  }

  /** Where each mark is in the end: once the queue has nothing under way any more, however slow the machine is. */
  async judge(): Promise<void> {
    const [page] = this.#windows as [Page];
    const wrong = async () => {
      this.#network.world.chain.mine();
      const stored = await page.evaluate(() => localStorage.getItem("corvellashare") ?? "");
      return this.#marks.flatMap((mark) => {
        const acts = [...this.#acts.values()].filter(({ record }) => JSON.stringify(record).includes(mark));
        const places = [...acts.map(({ author }) => author), ...(stored.includes(mark) ? ["draft"] : [])];
        return places.length === 1 && ["draft", this.#writer.address].includes(places[0] ?? "")
          ? []
          : [{ mark, places }];
      });
    };
    const isUnderWay = async () => {
      const queue = await page.evaluate(() => localStorage.getItem("actions_v0") ?? "{}");
      const acts = Object.values(JSON.parse(queue) as Record<string, Queued>).flatMap(({ actions }) => actions.value);
      // Refused, too, it is under way as long as an earlier attempt may turn up
      return acts.some(
        ({ transaction, rejected, rejectWait, ttxids }) =>
          !transaction && (rejected === null || rejectWait || ttxids.length > 0),
      );
    };
    const { clock } = this.#context;
    await clock.install();
    const begin = Date.now();
    for (let minutes = 3, rounds = 5; rounds > 0 && (await wrong()).length > 0; minutes += 3) {
      // Timers stay as they are: those of requests would cut off whatever is slower than a round, each time
      await clock.setSystemTime(begin + minutes * 60_000);
      await page.waitForTimeout(3500);
      rounds = (await isUnderWay()) ? 5 : rounds - 1;
    }
    const found = await wrong();
    if (found.length > 0) throw new Error(JSON.stringify(found));
  }
}

test("whatever happens, each typed word is in a draft or in one post", async () => {
  const network = await openNetwork("product");
  const wrong: string[] = [];
  for (let seed = SEED; seed < SEED + HISTORIES; seed++) {
    const { page, problems } = await newPage();
    await page.goto(`${network.address}authorization`);
    const writer = network.world.people.find(({ name }) => name === "Nora Vance");
    if (!writer) throw new Error("Nobody writes");
    await page.getByLabel("Your Private Login Key").fill(writer.phrase ?? "");
    await page.getByRole("button", { name: "Sign In", exact: true }).click();
    const history = new History(network, page, writer, seed);
    try {
      await history.play();
      await history.judge();
      // Of an answer that was lost browsers say that the server forbids it
      const failures = problems.filter((problem) => !problem.includes("CORS"));
      if (failures.length > 0) throw new Error(failures.join("; "));
    } catch (error) {
      wrong.push(`SEED=${seed}: ${history.log.join(", ")}\n${String(error).slice(0, 1500)}`);
    }
    await page.context().close();
  }
  await network.close();
  expect(wrong).toEqual([]);
}, 3_600_000);
