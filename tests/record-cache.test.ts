import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { openPage, stopClock } from "./browser";
import type { RecordCachePage } from "./pages/record-cache";

type CacheWindow = Window & RecordCachePage;

const YEAR = 365 * 24 * 60 * 60;
const START = 1_767_000_000;

/** Seconds after the start. */
const at = (page: Page, seconds: number) => page.clock.setFixedTime((START + seconds) * 1000);

async function open(): Promise<Page> {
  const page = await openPage("record-cache");
  await page.waitForFunction(() => "ResoursesDB" in window);
  await at(page, 0);
  return page;
}

/** What a cache answers, or why it doesn't. */
const read = (
  page: Page,
  options: { grace?: number; id?: string; getold?: boolean; version?: number; store?: string },
) =>
  page.evaluate(async ({ grace = 0, id = "a", getold = false, version = 1, store = "one" }) => {
    const { ResoursesDB, codeOf } = window as unknown as CacheWindow;
    const cache = new ResoursesDB("test", version, ["one", "two"], { grace });
    try {
      return (await cache.get(store, id, getold)).data;
    } catch (error) {
      return codeOf(error);
    } finally {
      (await cache.getdb().catch(() => undefined))?.close();
    }
  }, options);

const write = (page: Page, message: unknown, id = "a") =>
  page.evaluate(
    async ([value, key]) => {
      const cache = new (window as unknown as CacheWindow).ResoursesDB("test", 1, ["one", "two"]);
      const dbs = await Promise.all([cache.getdb(), cache.getdb(), cache.set("one", 60, key, value)]);
      dbs[0].close();
      return dbs[0] === dbs[1];
    },
    [message, id] as const,
  );

test("records live for their time, and a year longer where people are offline", async () => {
  const page = await open();
  expect(await write(page, { text: "Hello" }), "one connection for all").toBe(true);
  await write(page, "", "empty");
  expect(await read(page, {})).toEqual({ text: "Hello" });
  expect(await read(page, { id: "empty" })).toBe("Message property does not exist");
  expect(await read(page, { id: "none" })).toBe("Data does not exist");
  expect(await read(page, { store: "three" })).toBe("network");
  await at(page, 59);
  expect(await read(page, {})).toEqual({ text: "Hello" });

  await at(page, 60);
  expect(await read(page, { grace: YEAR })).toBe("Data does not exist");
  expect(await read(page, { grace: YEAR, getold: true })).toEqual({ text: "Hello" });
  expect(await read(page, {})).toBe("delete");
  expect(await read(page, { getold: true })).toBe("Data does not exist");
  await write(page, "again");
  await at(page, YEAR + 121);
  expect(await read(page, { grace: YEAR })).toBe("delete");
});

test("what a clock has kept that was a day ahead isn't fresh once it is set right", async () => {
  const page = await open();
  await write(page, "tomorrow's");
  await at(page, -24 * 60 * 60);
  expect([await read(page, {}), await read(page, { getold: true })]).toEqual(["Data does not exist", "tomorrow's"]);
});

test("a newer version begins anew, and the window with the old one lets it", async () => {
  const page = await open();
  await write(page, "old");
  const outcome = await page.evaluate(async () => {
    const { ResoursesDB, codeOf } = window as unknown as CacheWindow;
    const old = new ResoursesDB("test", 1, ["one"]);
    await old.getdb();
    const young = new ResoursesDB("test", 2, ["one", "more"]);
    await young.set("more", 60, "b", "new");
    return Promise.all([old, young].map((cache) => cache.get("one", "a").then(({ data }) => data, codeOf)));
  });
  expect(outcome).toEqual(["ZCryptoStorage error initiating IndexedDB", "Data does not exist"]);
});

test("what has expired is swept out some seconds after the start", async () => {
  const page = await open();
  await write(page, "old");
  await stopClock(page);
  const left = () =>
    page.evaluate(async () => {
      const shared = window as unknown as CacheWindow & { cache?: InstanceType<RecordCachePage["ResoursesDB"]> };
      shared.cache ??= new shared.ResoursesDB("test", 1, ["one", "two"]);
      const asked = (await shared.cache.getdb()).transaction("one").objectStore("one").count();
      return new Promise((resolve) => asked.addEventListener("success", () => resolve(asked.result)));
    });
  expect(await left()).toBe(1);
  await page.clock.fastForward(14_000);
  expect(await left()).toBe(1);
  await page.clock.fastForward(26_001);
  await expect.poll(left).toBe(0);
});

test("without a database the records are one text, written a little later", async () => {
  const page = await open();
  await stopClock(page);
  const visit = (version: number) =>
    page.evaluate(async (number) => {
      const { KeyValueCache, codeOf } = window as unknown as CacheWindow;
      const forbidden = () => {
        throw new TypeError("No storage");
      };
      const cache = new KeyValueCache("test", number, [forbidden, () => localStorage]);
      const before = await cache.get("one", "a").then(({ data }) => data, codeOf);
      await cache.set("one", 60, "a", { text: "Hello" });
      return before;
    }, version);
  expect(await visit(1)).toBe("empty3");
  await page.clock.fastForward(4000);
  expect(await visit(1)).toBe("empty3");
  await page.clock.fastForward(5000);
  expect(await visit(1)).toEqual({ text: "Hello" });
  expect(await visit(2)).toBe("empty3");
  await page.clock.fastForward(60_000);
  expect(await visit(2)).toBe("empty3");
});
