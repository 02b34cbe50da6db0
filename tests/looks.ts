/** Every screen that is built, in the states that its `looks.ts` names: no script errors, nothing that shuts anybody out. */
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import type { LoadRecord } from "../src/frame/load-record";
import type { LocalWorld, Look, Looks } from "../src/frame/looks";
import type { ScreenId } from "../src/frame/screen-ids";
import { expectAccessible, expectStillAccessible } from "./accessible";
import { newPage, started, wordsOn } from "./browser";
import { openNetwork, personCalled, signIn } from "./network";

const found = import.meta.glob<Looks<ScreenId>>("../src/components/*/looks.ts", { eager: true, import: "default" });
const STATES = Object.entries(found).flatMap(([path, states]) =>
  Object.entries(states).map(([name, look]) => ({ screen: path.split("/").at(-2), name, look })),
);
/** Screens that name none. */
export const WITHOUT_LOOKS = Object.keys(import.meta.glob("../src/components/*/index.ts")).filter(
  (path) => !found[path.replace("index.ts", "looks.ts")],
);

/** Each layout has a file of its own, so that both are looked at side by side. */
export function checkLooks(layout: "wide" | "touch"): void {
  let network: Network;
  let seats: Seats;
  beforeAll(async () => {
    network = await openNetwork("samples");
    seats = new Seats(layout, network);
  });
  afterAll(async () => {
    await seats.close();
    await network.close();
  });

  const states = STATES.filter(({ look }) => (look.on ?? layout) === layout);
  test.concurrent.each(states)("$screen: $name", async ({ look }) => {
    const seat = await seats.take(look);
    const { page, problems } = seat;
    await showLook(page, look, network);
    await expectAccessible(page);
    for (const theme of ["black", "gray"] as const) {
      await page.evaluate((name) => window.app.sdk.theme.set(name), theme);
      // The smallest phone
      if (layout === "touch") await page.setViewportSize({ width: 320, height: 600 });
      await expectStillAccessible(page);
    }
    expect(problems, "script errors on the page").toEqual([]);
    await seats.leave(seat);
  });
}

interface Seat {
  readonly as: string | undefined;
  readonly page: Page;
  readonly problems: string[];
  /** What is stored on the device of somebody who has just signed in. */
  readonly stored: string;
}

/** Pages where somebody is signed in, which takes longer than most looks. Whoever is done leaves theirs to the next. */
class Seats {
  readonly #free = new Set<Seat>();
  readonly #pages = new Set<Page>();
  readonly #isTouch: boolean;
  readonly #network: Network;

  constructor(layout: "wide" | "touch", network: Network) {
    this.#isTouch = layout === "touch";
    this.#network = network;
  }

  async take({ as, open }: Look): Promise<Seat> {
    const free = [...this.#free].find((seat) => seat.as === as);
    if (free) this.#free.delete(free);
    const { page, problems } = free ?? (await this.#openPage());
    // Looks that open another screen begin on a nearly empty page: otherwise each would check the home page's posts
    // again
    await page.goto(this.#network.address + (open ? "page404" : ""));
    await started(page);
    if (!free && as !== undefined) await signIn(page, as, this.#network);
    const read = () => JSON.stringify([localStorage, sessionStorage]);
    return { as, page, problems, stored: free?.stored ?? (await page.evaluate(read)) };
  }

  /** Leaves a page to the next test. Nothing of the application runs there until then. */
  async leave(seat: Seat): Promise<void> {
    await this.#restore(seat);
    this.#free.add(seat);
  }

  async close(): Promise<void> {
    for (const page of this.#pages) await page.context().close();
  }

  async #openPage(): Promise<Pick<Seat, "page" | "problems">> {
    const opened = await newPage({ touch: this.#isTouch, reducedMotion: "reduce" });
    this.#pages.add(opened.page);
    // Many pages work side by side, so each takes longer
    opened.page.setDefaultTimeout(60_000);
    await opened.page.addInitScript(() => (window.hasRealScreens = true));
    return opened;
  }

  async #restore({ page, stored }: Seat): Promise<void> {
    await page.unrouteAll();
    // A file of the same site in which nothing of the application runs: it would change what is stored
    await page.goto(`${this.#network.address}config.js`);
    await page.evaluate((texts) => {
      const [local, session] = JSON.parse(texts) as readonly Readonly<Record<string, string>>[];
      for (const storage of [localStorage, sessionStorage]) {
        storage.clear();
        Object.assign(storage, storage === localStorage ? local : session);
      }
    }, stored);
    if (this.#isTouch) await page.setViewportSize({ width: 390, height: 844 });
  }
}

async function showLook(page: Page, { open, isYesterday, steps, shows }: Look, network: Network): Promise<void> {
  if (isYesterday)
    await page.evaluate(() => {
      const { platform } = window.app;
      const time = platform.currentTime() - 24 * 60 * 60;
      platform.currentTime = () => time;
    });
  if (open) await load(page, typeof open === "function" ? open(worldOf(network)) : open);
  try {
    await steps?.(page);
    await page.getByText(shows).filter({ visible: true }).first().waitFor();
  } catch (cause) {
    throw new Error(`"${shows}" didn't show. In its place there stood:\n${await wordsOn(page)}`, { cause });
  }
}

export const load = (page: Page, record: LoadRecord) =>
  page.evaluate(async (json) => {
    await window.app.nav.api.load(JSON.parse(json)).catch(() => {});
  }, JSON.stringify(record));

export function worldOf(network: Network): LocalWorld {
  const madeBy = (name: string, method: string): readonly string[] => {
    const asked = [0, "", 100, "", [], [], [], [], [], "", personCalled(name, network).address, ""];
    const { data } = network.world.records.answer(method, asked) ?? {};
    const { contents } = data as { readonly contents: readonly { readonly txid: string }[] };
    return contents.map(({ txid }) => txid);
  };
  return {
    address: (name) => personCalled(name, network).address,
    posts: (name) => madeBy(name, "getprofilefeed"),
    collections: (name) => madeBy(name, "getprofilecollections"),
  };
}
