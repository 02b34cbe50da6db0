import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { openPage } from "./browser";
import type { KeptFilmsPage } from "./pages/kept-films";

const HOUR = 3_600_000;
const START = 1_767_000_000_000;

type FilmsWindow = Window & KeptFilmsPage;

/** A page's clock begins at any time, and what it stores outlives it. */
async function visit(page: Page, time: number): Promise<void> {
  await page.clock.setFixedTime(START + time);
  await page.reload();
  await page.waitForFunction(() => "IdbSegmentsStorage" in window);
}

/** Stores pieces of films, by film and sequence. */
const store = (page: Page, ...pieces: readonly (readonly [film: string, sequence: number])[]) =>
  page.evaluate(async (all) => {
    const films = new (window as unknown as FilmsWindow).IdbSegmentsStorage();
    for (const [film, sequence] of all) {
      const id = `${film}+V0+${sequence}`;
      const data = Uint8Array.of(sequence).buffer;
      const about = { url: id, masterManifestUri: film, priority: 0, range: "bytes=0-0" };
      await films.storeSegment({ id, masterSwarmId: film, sequence: String(sequence), ...about, data });
    }
  }, pieces);

/** What a player of a later visit finds. */
const found = (page: Page, film: string) =>
  page.evaluate(async (masterSwarmId) => {
    const films = new (window as unknown as FilmsWindow).IdbSegmentsStorage();
    await films.clearDb();
    const ids = [...(await films.getSegmentsMap(masterSwarmId)).keys()];
    const pieces = await Promise.all(ids.map((id) => films.getSegment(id, masterSwarmId)));
    return pieces.map((piece) => new Uint8Array(piece?.data ?? new ArrayBuffer(0))[0]);
  }, film);

test("pieces of films outlive a visit for an hour; each film has its own, and the oldest make room", async () => {
  const page = await openPage("kept-films");
  await visit(page, 0);
  await store(page, ["a", 1], ["b", 9]);
  await visit(page, 0.9 * HOUR);
  expect(await found(page, "a")).toEqual([1]);
  await store(page, ["a", 2]);
  await visit(page, 1.5 * HOUR);
  expect(await found(page, "a")).toEqual([2]);
  expect(await found(page, "b")).toEqual([]);

  await store(page, ...Array.from({ length: 250 }, (_, sequence) => ["c", sequence] as const));
  await page.clock.setFixedTime(START + 1.6 * HOUR);
  await store(page, ...Array.from({ length: 60 }, (_, sequence) => ["d", sequence] as const));
  await visit(page, 1.7 * HOUR);
  expect(await found(page, "d")).toHaveLength(60);
  expect(await found(page, "c")).toHaveLength(241);
  expect(await found(page, "a")).toEqual([]);
});

test("a playlist is asked for again the next day, another file after an hour", async () => {
  const page = await openPage("kept-films");
  await visit(page, 0);
  await page.evaluate(async () => {
    const assets = new (window as unknown as FilmsWindow).IdbAssetsStorage();
    const film = { masterManifestUri: "a", masterSwarmId: "a", responseUri: "a" };
    await assets.storeAsset({ ...film, requestUri: "list", data: "#EXTM3U" });
    await assets.storeAsset({ ...film, requestUri: "start", requestRange: "bytes=0-1", data: new ArrayBuffer(2) });
  });
  const kept = async (time: number) => {
    await visit(page, time);
    return page.evaluate(async () => {
      const assets = new (window as unknown as FilmsWindow).IdbAssetsStorage();
      const [list, start, whole] = await Promise.all([
        assets.getAsset("list", undefined, "a"),
        assets.getAsset("start", "bytes=0-1", "a"),
        assets.getAsset("start", "", "a"),
      ]);
      return [list?.data, start?.responseUri, whole].map((value) => value ?? "nothing");
    });
  };
  expect(await kept(0.9 * HOUR)).toEqual(["#EXTM3U", "a", "nothing"]);
  expect(await kept(23 * HOUR)).toEqual(["#EXTM3U", "nothing", "nothing"]);
  expect(await kept(25 * HOUR)).toEqual(["nothing", "nothing", "nothing"]);
});
