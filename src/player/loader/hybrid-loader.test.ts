import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { SegmentsMemoryStorage } from "../segment-store";
import type { LoaderSettings } from "./contract";
import { Engine } from "./engine";
import { after, ask, dice, digests, FILM, FilmServer, Town, Watcher, worldOf } from "./engine-testing";

/** As the player chooses them for films. */
const SETTINGS: Partial<LoaderSettings> = {
  requiredSegmentsPriority: 3,
  simultaneousHttpDownloads: 1,
  httpFailedSegmentTimeout: 1000,
  httpDownloadMaxPriority: 9,
  httpDownloadProbability: 0.06,
  httpDownloadProbabilitySkipIfNoPeers: true,
  p2pDownloadMaxPriority: 50,
  cachedSegmentsCount: 90,
  cachedSegmentExpiration: 600_000,
  trackerAnnounce: ["wss://tracker.example"],
  // On a quick line half the film could be here before the digests are
  segmentValidator: Object.assign(digests.bind(undefined), { begin: () => after(1000) }),
};
/** Two and a half minutes. */
const PIECES = 75;

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

interface Evening {
  readonly server?: FilmServer;
  readonly viewers?: number;
  readonly liars?: number;
  /** Seconds between one viewer and the next. */
  readonly apart?: number;
}

function evening({ server = new FilmServer(PIECES), viewers = 10, liars = 0, apart = 2 }: Evening) {
  server.time = 20;
  const random = dice(1);
  const town = new Town(random);
  const watchers = Array.from({ length: viewers }, (_, place) => {
    const engine = new Engine(
      worldOf(server, random),
      { loader: SETTINGS, segments: { forwardSegmentCount: 50, swarmId: FILM } },
      town.connect(place >= viewers - liars),
    );
    return new Watcher(engine, PIECES);
  });
  for (const [place, watcher] of watchers.entries()) void after(place * apart * 1000).then(() => watcher.watch());
  return { server, watchers };
}

test.each([
  { name: "one after the other", apart: 2 },
  { name: "with liars among them, who promise everything and send nothing", apart: 1, liars: 3 },
])("ten people watch a film, and its server sends it at most twice: $name", async ({ name: _, ...how }) => {
  const { server, watchers } = evening(how);
  await vi.advanceTimersByTimeAsync(172_000);
  expect(watchers.map(({ position, stalled }) => [position, stalled])).toEqual(watchers.map(() => [150, 0]));
  expect(server.sent).toBeLessThan(2 * server.size);
});

test.each(["silent", "unreachable", "broken", "stalls", "whole"] as const)(
  "a server that is %s in the middle: alone the film goes on for half a minute, beside others as far as they have it",
  async (fault) => {
    const alone = evening({ viewers: 1 });
    const together = evening({ viewers: 2, apart: 12 });
    const watchers = [...alone.watchers, ...together.watchers];
    await vi.advanceTimersByTimeAsync(50_000);
    alone.server.fault = together.server.fault = fault;
    await vi.advanceTimersByTimeAsync(60_000);
    expect(watchers.map(({ position }) => position)).toEqual([80, 80, 80]);
    alone.server.fault = together.server.fault = "none";
    await vi.advanceTimersByTimeAsync(90_000);
    expect(watchers.map(({ position }) => position)).toEqual([150, 150, 150]);
  },
);

/** One viewer, whose ways to others are listed. */
async function joining(settings: Partial<LoaderSettings>, town = new Town(dice(1))) {
  const server = new FilmServer(PIECES);
  const loader = { ...SETTINGS, ...settings };
  const engine = new Engine(worldOf(server), { loader, segments: { swarmId: FILM } }, town.connect(false));
  void new Watcher(engine, PIECES).watch();
  return { engine, town, server };
}

test("other viewers hear of this one when the film's digests are there, and only as long as they may", async () => {
  const { engine, town } = await joining({});
  await vi.advanceTimersByTimeAsync(900);
  expect(town.managers.size).toBe(0);
  await vi.advanceTimersByTimeAsync(2000);
  expect(town.managers.size).toBe(1);
  engine.usePeers(false);
  expect(town.managers.size).toBe(0);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(town.managers.size).toBe(0);
  engine.usePeers(true);
  expect(town.managers.size).toBe(1);
  await engine.destroy();
  expect(town.managers.size).toBe(0);

  for (const without of [{ useP2P: false }, { trackerAnnounce: [] }, { segmentValidator: undefined }]) {
    const alone = await joining(without);
    await vi.advanceTimersByTimeAsync(10_000);
    expect([alone.town.managers.size, alone.server.sent > 10_000]).toEqual([0, true]);
  }
});

test("who lets others know of a film that has come from the device is found, though nothing more has to come", async () => {
  const town = new Town(dice(1));
  const segmentsStorage = new SegmentsMemoryStorage({ cachedSegmentExpiration: Infinity, cachedSegmentsCount: 90 });
  const watch = async (useP2P: boolean) => {
    const loader = { ...SETTINGS, segmentsStorage, useP2P };
    const engine = new Engine(worldOf(new FilmServer(4)), { loader, segments: { swarmId: FILM } }, town.connect(false));
    for (const file of ["master.m3u8", "0.m3u8"]) await ask(engine, file).answer;
    for (const place of [0, 1, 2, 3]) await ask(engine, "0.mp4", place).answer;
    return engine;
  };
  const first = watch(true);
  await vi.advanceTimersByTimeAsync(10_000);
  town.managers.clear();
  await first;
  const again = watch(false);
  await vi.advanceTimersByTimeAsync(10_000);
  const engine = await again;
  expect(town.managers.size).toBe(0);
  engine.usePeers(true);
  await vi.advanceTimersByTimeAsync(2000);
  expect(town.managers.size).toBe(1);
});

test("a new viewer hears twice which pieces are here: the first time may be lost", async () => {
  const { town } = await joining({});
  await vi.advanceTimersByTimeAsync(5000);
  const told = [...town.managers].map((manager) => vi.spyOn(manager, "sendSegmentsMap"));
  await joining({}, town);
  await vi.advanceTimersByTimeAsync(5000);
  expect(told.map(({ mock }) => mock.calls.length)).toEqual([2]);
});

test("where viewers come first, the server is asked after a few seconds", async () => {
  const { server } = await joining({ httpDownloadInitialTimeout: 10_000, httpDownloadInitialTimeoutPerSegment: 4000 });
  await vi.advanceTimersByTimeAsync(4000);
  expect(server.sent).toBe(0);
  await vi.advanceTimersByTimeAsync(2000);
  expect(server.sent).toBeGreaterThan(0);
});

test("when the picture stands still its server is asked for what the other viewers don't have, however much is buffered", async () => {
  const server = new FilmServer(PIECES);
  const town = new Town(dice(1));
  const [ahead, fast] = [0, 1].map(
    () => new Engine(worldOf(server), { loader: SETTINGS, segments: { swarmId: FILM } }, town.connect(false)),
  );
  if (!ahead || !fast) throw new Error("There are two");
  const came: string[] = [];
  const watch = async (engine: Engine, name: string, last: number) => {
    for (const file of ["master.m3u8", "0.m3u8"]) await ask(engine, file).answer;
    for (let place = 0; place <= last; place++) {
      await ask(engine, "0.mp4", place).answer;
      came.push(`${name} ${place}`);
    }
  };
  void watch(ahead, "ahead", 9);
  await vi.advanceTimersByTimeAsync(20_000);
  void watch(fast, "fast", 15);
  await vi.advanceTimersByTimeAsync(60_000);
  // The viewer ahead has no more pieces than these
  const before = came.at(-1);
  fast.segmentManager.stalled(0);
  await vi.advanceTimersByTimeAsync(5000);
  expect([before, came.at(-1)]).toEqual(["fast 9", "fast 15"]);
});
