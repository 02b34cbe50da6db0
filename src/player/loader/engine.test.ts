import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { SegmentsMemoryStorage, type Asset, type AssetsStorage } from "../segment-store";
import type { LoaderSettings, SegmentValidator } from "./contract";
import { Engine } from "./engine";
import { after, ask, digests, FILM, FilmServer, worldOf, type Answer } from "./engine-testing";
import type { SegmentSettings } from "./segment-manager";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const SETTINGS = { simultaneousHttpDownloads: 1, httpFailedSegmentTimeout: 1000, segmentValidator: digests };

async function engineOf(
  server: FilmServer,
  loader: Partial<LoaderSettings> = {},
  segments: Partial<SegmentSettings> = {},
): Promise<Engine> {
  const nobody = () => {
    throw new Error("Nobody is there");
  };
  const engine = new Engine(worldOf(server), { loader: { ...SETTINGS, ...loader }, segments }, nobody);
  for (const file of ["master.m3u8", "0.m3u8", "1.m3u8"]) await soon(ask(engine, file).answer);
  return engine;
}

/** Time goes on until the answer is there. */
async function soon(answer: Promise<Answer>, most = 100_000): Promise<Answer | undefined> {
  const answers: Answer[] = [];
  void answer.then((given) => answers.push(given));
  for (let time = 0; time <= most && answers.length === 0; time += 50) await vi.advanceTimersByTimeAsync(50);
  return answers[0];
}

test("an aborted piece reports nothing more, and the next one comes", async () => {
  const engine = await engineOf(new FilmServer());
  const first = ask(engine, "0.mp4", 0);
  // Half of it is there
  await vi.advanceTimersByTimeAsync(120);
  first.loader.abort();
  const next = ask(engine, "1.mp4", 0);
  expect(await soon(next.answer)).toMatchObject({ outcome: "success" });
  expect(await soon(first.answer)).toMatchObject({ outcome: "abort" });
});

test("only a server's own download tells what the line bears: from its beginning, also if that was before anybody asked", async () => {
  const server = new FilmServer();
  server.time = 1000;
  const engine = await engineOf(server, { requiredSegmentsPriority: 3 });
  const measured = (answer: Answer | undefined) => {
    const { start = 0, end = 0 } = answer?.stats.loading ?? {};
    return [answer?.stats.bwEstimateSample, Math.round(end - start)];
  };
  expect(measured(await soon(ask(engine, "0.mp4", 0).answer))).toEqual([true, 1000]);
  expect(measured(await soon(ask(engine, "0.mp4", 1).answer))).toEqual([true, 1000]);
  // The next one has begun by itself
  await vi.advanceTimersByTimeAsync(800);
  expect(measured(await soon(ask(engine, "0.mp4", 2).answer))).toEqual([true, 1000]);
  await vi.advanceTimersByTimeAsync(3000);
  expect((await soon(ask(engine, "0.mp4", 3).answer))?.stats.bwEstimateSample).toBe(false);
});

test("sound with a playlist of its own comes beside the picture", async () => {
  const engine = await engineOf(new FilmServer());
  const picture = ask(engine, "1.mp4", 0);
  const sound = ask(engine, "0.mp4", 0, "audio");
  expect(await soon(sound.answer)).toMatchObject({ outcome: "success" });
  expect(await soon(picture.answer)).toMatchObject({ outcome: "success" });
});

test("a jump far ahead is fetched at once, whatever was asked for before it", async () => {
  const server = new FilmServer();
  const engine = await engineOf(server);
  for (let place = 0; place < 10; place++) await soon(ask(engine, "0.mp4", place).answer);
  engine.setPlayingSegmentByCurrentTime(20);
  const started = vi.fn<(...news: readonly unknown[]) => void>();
  engine.on("segment_start_load", (_, { sequence, priority }) => started(sequence, priority));
  await soon(ask(engine, "0.mp4", 10).answer);
  expect(started.mock.calls[0]).toEqual(["10", 0]);
});

test.each([
  ["silent", "timeout", 0],
  ["stalls", "timeout", 0],
  ["unreachable", "error", 0],
  ["broken", "error", 503],
  ["whole", "error", 200],
] as const)("a server that is %s fails the request", async (fault, outcome, code) => {
  const server = new FilmServer();
  const engine = await engineOf(server);
  server.fault = fault;
  expect(await soon(ask(engine, "0.mp4", 0).answer, 11_000)).toMatchObject({ outcome, code });
  server.fault = "none";
  expect(await soon(ask(engine, "0.mp4", 0).answer, 2000)).toMatchObject({ outcome: "success" });
});

test("a film that is seen again asks its server for nothing, but pages with errors aren't kept", async () => {
  const assets = new Map<string, Asset>();
  const assetsStorage: AssetsStorage = {
    storeAsset: async (asset) => void assets.set(`${asset.requestUri} ${asset.requestRange ?? ""}`, asset),
    getAsset: async (uri, range = "") => assets.get(`${uri} ${range}`),
  };
  const server = new FilmServer();
  server.fault = "broken";
  await engineOf(server, {}, { assetsStorage });
  expect(assets.size).toBe(0);
  server.fault = "none";
  const first = await engineOf(server, {}, { assetsStorage });
  // The beginning of the file stands in no playlist
  expect(await soon(ask(first, "0.mp4", 0.5).answer)).toMatchObject({ outcome: "success" });
  const before = server.asked.length;
  const again = await engineOf(server, {}, { assetsStorage });
  expect(await soon(ask(again, "0.mp4", 0.5).answer)).toMatchObject({ outcome: "success" });
  expect(server.asked.length).toBe(before);
});

test("pieces play before there are digests, but are kept only after them", async () => {
  let arrive = () => {};
  let areThere = false;
  const begin = () =>
    new Promise<void>((resolve) => {
      arrive = () => {
        areThere = true;
        resolve();
      };
    });
  const segmentValidator: SegmentValidator = Object.assign(digests.bind(undefined), { begin, knows: () => areThere });
  const engine = await engineOf(new FilmServer(), { segmentValidator });
  for (const place of [0, 1, 2]) expect(await soon(ask(engine, "0.mp4", place).answer)).toBeDefined();
  const kept = async () => (await engine.loader.segmentsStorage.getSegmentsMap(FILM)).size;
  expect(await kept()).toBe(0);
  arrive();
  await vi.advanceTimersByTimeAsync(0);
  expect(await kept()).toBeGreaterThan(2);
});

test("a damaged piece is fetched again; what the server sends twice plays, and is kept from others", async () => {
  const server = new FilmServer();
  const engine = await engineOf(server);
  server.fault = "wrong";
  const piece = ask(engine, "0.mp4", 0);
  await vi.advanceTimersByTimeAsync(100);
  server.fault = "none";
  const answer = await soon(piece.answer);
  expect(new Uint8Array(answer?.data as ArrayBuffer)[0]).toBe(0);
  server.fault = "wrong";
  expect(await soon(ask(engine, "0.mp4", 5).answer)).toMatchObject({ outcome: "success" });
  expect([...(await engine.loader.segmentsStorage.getSegmentsMap(FILM)).keys()]).toEqual([`${FILM}+V0+0`]);
});

test("no piece is fetched twice because a store takes longer to say that it has nothing", async () => {
  const server = new FilmServer();
  const store = new SegmentsMemoryStorage({ cachedSegmentExpiration: Infinity, cachedSegmentsCount: 90 });
  const look = store.getSegment.bind(store);
  vi.spyOn(store, "getSegment").mockImplementation(async (id) => {
    const found = await look(id);
    if (!found) await after(server.time + 100);
    return found;
  });
  const engine = await engineOf(server, { segmentsStorage: store });
  for (let place = 0; place < 5; place++) await soon(ask(engine, "0.mp4", place).answer);
  await vi.advanceTimersByTimeAsync(5000);
  const pieces = server.asked.filter((address) => address.includes("0.mp4"));
  expect(pieces).toEqual([...new Set(pieces)]);
});

test("what was kept of the film before it was made anew isn't taken for the new one", async () => {
  const server = new FilmServer();
  const engine = await engineOf(server);
  const { segmentsStorage } = engine.loader;
  const id = `${FILM}+V0+0`;
  const old = {
    id,
    url: "https://film.example/a/old.mp4",
    masterSwarmId: FILM,
    masterManifestUri: FILM,
    sequence: "0",
  };
  await segmentsStorage.storeSegment({ ...old, range: "bytes=0-999", priority: 0, data: new ArrayBuffer(1000) });
  expect(await soon(ask(engine, "0.mp4", 0).answer, 5000)).toMatchObject({ outcome: "success" });
  expect((await segmentsStorage.getSegment(id, FILM))?.url).toBe("https://film.example/a/0.mp4");
});
