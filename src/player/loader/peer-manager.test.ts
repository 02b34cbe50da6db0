import { createHash } from "node:crypto";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { SegmentsMemoryStorage, type Segment } from "../segment-store";
import type { LoaderSettings, SegmentsMap } from "./contract";
import { PlayedNetwork, TRACKER, type Stranger } from "./peer-lines-testing";
import { P2PMediaManager } from "./peer-manager";

const FILM = "https://video.example/hls/a/master.m3u8";
const STREAM = `${FILM}+V0`;
const LARGE = 2 * 65_535 + 100;

let network: PlayedNetwork;

beforeEach(() => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "performance"] });
  vi.stubGlobal("reportError", expect.unreachable);
  network = new PlayedNetwork();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const pass = (milliseconds = 50) => vi.advanceTimersByTimeAsync(milliseconds);

function segment(sequence: number, size = LARGE, film = FILM): Segment & { readonly data: ArrayBuffer } {
  const data = Uint8Array.from({ length: size }, (_, place) => (place * 7 + sequence) % 251).buffer;
  const about = { url: film, masterManifestUri: film, masterSwarmId: film, priority: 2, streamId: "V0" };
  return { ...about, id: `${film}+V0+${sequence}`, sequence: String(sequence), range: `bytes=0-${size - 1}`, data };
}

/** Large ones would fill the report of a test that fails. */
const digest = (data: ArrayBuffer) => createHash("sha1").update(new Uint8Array(data)).digest("hex");

function inShort(told: unknown): unknown {
  if (told instanceof ArrayBuffer) return digest(told);
  return typeof told === "object" && told !== null && "sequence" in told ? told.sequence : told;
}

const mapOf = (...sequences: readonly (number | string)[]): SegmentsMap => ({
  [STREAM]: [sequences.join("|"), sequences.map(() => 0)],
});

/** Somebody who watches the film. */
async function viewer(options: Partial<LoaderSettings> = {}, kept: readonly Segment[] = []) {
  const store = new SegmentsMemoryStorage({ cachedSegmentExpiration: Infinity, cachedSegmentsCount: 100 });
  for (const one of kept) await store.storeSegment(one);
  const manager = new P2PMediaManager(network.world, store, {
    useP2P: true,
    trackerAnnounce: [TRACKER],
    rtcConfig: {},
    peerRequestsPerAnnounce: 10,
    p2pSegmentDownloadTimeout: 60_000,
    webRtcMaxMessageSize: 65_535,
    ...options,
  });
  const news: (readonly unknown[])[] = [];
  for (const name of ["peer-connected", "peer-closed", "segment-size", "segment-loaded", "segment-error"] as const)
    manager.on(name, (...told: readonly unknown[]) => news.push([name, ...told.map(inShort)]));
  manager.setStreamSwarmId(STREAM, FILM);
  await pass();
  return { manager, news, told: (name: string) => news.filter(([one]) => one === name) };
}

const swarm = () => network.announcements[0]?.info_hash ?? "";

test("viewers find each other under the film's name, and one gets a segment of the other", async () => {
  const piece = segment(11);
  const one = await viewer({}, [piece]);
  const uploaded = vi.fn();
  one.manager.on("bytes-uploaded", uploaded);
  const other = await viewer();
  expect(Buffer.from(swarm(), "latin1").toString("hex")).toBe("541e80d47638000e0cac4b4d40c12f4cb95d4b7d");
  expect(network.announcements[0]?.peer_id).toMatch(/^-WW0006-[A-Za-z\d]{12}$/);
  const id = one.manager.getPeerId();
  expect(other.told("peer-connected")).toEqual([["peer-connected", { id }]]);
  // Offers that nobody has taken are closed after a minute
  await pass(61_000);
  expect(network.openLines).toBe(2);

  one.manager.sendSegmentsMap(other.manager.getPeerId(), { ...mapOf(11, 12), [`${FILM}x+V0`]: ["5", [0]] });
  await pass();
  expect([...other.manager.getOverallSegmentsMap()]).toEqual([11, 12].map((sequence) => [`${STREAM}+${sequence}`, 0]));
  expect(other.manager.download(segment(13))).toBe(false);
  expect(other.manager.download(piece)).toBe(true);
  expect(other.manager.download(piece)).toBe(false);
  await pass();
  expect(other.told("segment-loaded")).toEqual([["segment-loaded", "11", digest(piece.data), id]]);
  expect(uploaded).toHaveBeenCalledWith(piece, LARGE, other.manager.getPeerId());
  expect(other.manager.getActiveDownloadsCount()).toBe(0);

  one.manager.destroy();
  await pass();
  expect(other.told("peer-closed")).toEqual([["peer-closed", id]]);
  expect(other.manager.getPeers().size).toBe(0);
  expect(network.announcements.at(-1)).toMatchObject({ event: "stopped" });
});

test("a segment goes out as a header and pieces of 65535 bytes; only those of this film do", async () => {
  const kept = [segment(1), segment(2), segment(1, 10, "https://video.example/hls/other")];
  await viewer({}, kept);
  const stranger = await network.stranger(swarm(), "s".repeat(20));
  await pass();
  const ask = (id: string) => stranger.send(JSON.stringify({ c: 3, i: id }));
  const lengths = () => stranger.heard.splice(0).map((data) => (typeof data === "string" ? data : data.length));
  ask(`${STREAM}+1`);
  // The same within five seconds counts as one
  ask(`${STREAM}+1`);
  await pass();
  expect(lengths()).toEqual([`{"c":0,"i":"${STREAM}+1","s":${LARGE}}`, 65_535, 65_535, 100]);
  for (const { id } of kept.slice(2)) ask(id);
  ask(`${STREAM}+9`);
  await pass();
  expect(lengths()).toEqual([`{"c":1,"i":"${kept[2]?.id}"}`, `{"c":1,"i":"${STREAM}+9"}`]);
  await pass(5000);
  ask(`${STREAM}+1`);
  await pass();
  expect(lengths()).toHaveLength(4);
});

test("on a slow line a segment arrives as a whole: maps wait, and of several requests the last is answered", async () => {
  network.bytesAtATime = 10_000;
  const size = 20 * 1024 * 1024;
  const { manager } = await viewer({}, [segment(1, size), segment(2, 10), segment(3, 10)]);
  const stranger = await network.stranger(swarm(), "s".repeat(20));
  await pass();
  for (const sequence of [1, 2, 3]) {
    stranger.send(JSON.stringify({ c: 3, i: `${STREAM}+${sequence}` }));
    await pass(20);
    manager.sendSegmentsMapToAll(mapOf(sequence));
  }
  expect(stranger.channel.readyState).toBe("open");
  await pass(5000);
  const [first, ...rest] = stranger.heard;
  expect(first).toBe(`{"c":0,"i":"${STREAM}+1","s":${size}}`);
  const end = rest.findIndex((data) => typeof data === "string");
  expect(rest.slice(0, end).reduce((sum, { length }) => sum + length, 0)).toBe(size);
  expect(rest.slice(end)).toEqual([
    JSON.stringify({ c: 2, m: mapOf(3) }),
    `{"c":0,"i":"${STREAM}+3","s":10}`,
    new Uint8Array(segment(3, 10).data),
  ]);
});

/** What strangers do once they are asked for a segment, and how it ends. Nothing: its time is over. */
const liars: Readonly<Record<string, readonly [acts: (one: Stranger, header: object) => void, error?: string]>> = {
  "sends nothing": [() => {}],
  "sends empty messages": [
    (one, header) => {
      one.send(JSON.stringify(header));
      for (let time = 0; time < 20; time++)
        setTimeout(() => one.isClosed() || one.send(new ArrayBuffer(0)), time * 500);
    },
  ],
  "sends a byte now and then": [
    (one, header) => {
      one.send(JSON.stringify(header));
      for (let time = 0; time < 20; time++)
        setTimeout(() => one.isClosed() || one.send(new ArrayBuffer(1)), time * 500);
    },
  ],
  "announces 4 GB": [
    (one, header) => one.send(JSON.stringify({ ...header, s: 4e9 })),
    "Wrong size announced for segment",
  ],
  "sends more than it has announced": [
    (one, header) => {
      one.send(JSON.stringify(header));
      one.send(new ArrayBuffer(LARGE + 1));
    },
    "Too many bytes received for segment",
  ],
  "says something else half way": [
    (one, header) => {
      one.send(JSON.stringify(header));
      one.send(new ArrayBuffer(9));
      one.send(JSON.stringify({ c: 2, m: {} }));
    },
    "Segment download is interrupted by a command",
  ],
  "sends rubbish": [
    (one, header) => {
      one.send(JSON.stringify(header));
      one.send(new ArrayBuffer(LARGE));
    },
    "Wrong digest",
  ],
};

test.each(Object.entries(liars))("a stranger who %s is dropped, and others are asked", async (_, [act, error]) => {
  const piece = segment(1);
  const segmentValidator = async ({ data }: { readonly data: ArrayBuffer }) => {
    if (new Uint8Array(data)[1] !== new Uint8Array(piece.data)[1]) throw new Error("Wrong digest");
  };
  const { manager, told } = await viewer({ segmentValidator });
  const liar = await network.stranger(swarm(), "l".repeat(20));
  await pass();
  liar.send(JSON.stringify({ c: 2, m: mapOf(1) }));
  await pass();
  expect(manager.download(piece)).toBe(true);
  await pass();
  expect(liar.heard).toEqual([`{"c":3,"i":"${piece.id}"}`]);
  act(liar, { c: 0, i: piece.id, s: LARGE });
  await pass(5100);
  expect(liar.isClosed()).toBe(true);
  expect(manager.getActiveDownloadsCount()).toBe(0);
  expect(told("peer-closed")).toHaveLength(1);
  expect(told("segment-error").map(([, , failure]) => (failure as Error).message)).toEqual(error ? [error] : []);

  const honest = await viewer({}, [piece]);
  honest.manager.sendSegmentsMapToAll(mapOf(1));
  await pass();
  expect(manager.download(piece)).toBe(true);
  await pass();
  expect(told("segment-loaded")).toHaveLength(1);
});

test("a segment that is no longer wanted may still come, however long that takes; then the same peer sends the next", async () => {
  const { manager, told } = await viewer();
  const stranger = await network.stranger(swarm(), "s".repeat(20));
  await pass();
  stranger.send(JSON.stringify({ c: 2, m: mapOf(1, 2, 3) }));
  await pass();
  const send = async (from: Segment & { readonly data: ArrayBuffer }) => {
    stranger.send(JSON.stringify({ c: 0, i: from.id, s: LARGE }));
    await pass();
    for (const [start, end] of [
      [0, 65_535],
      [65_535, 131_070],
      [131_070, LARGE],
    ] as const) {
      stranger.send(from.data.slice(start, end));
      await pass(4000);
    }
  };
  manager.download(segment(1));
  await pass();
  expect(manager.abort(segment(1))).toBeUndefined();
  manager.download(segment(2));
  await send(segment(1));
  expect(told("segment-loaded")).toEqual([]);
  await send(segment(2));
  expect(told("segment-loaded")).toEqual([["segment-loaded", "2", digest(segment(2).data), expect.any(String)]]);

  manager.download(segment(3));
  await pass();
  stranger.send(JSON.stringify({ c: 0, i: segment(3).id, s: LARGE }));
  stranger.send(segment(3).data.slice(0, 65_535));
  await pass();
  expect(manager.abort(segment(3))?.map(digest)).toEqual([digest(segment(3).data.slice(0, 65_535))]);
  // Some don't send the rest of it
  stranger.send(JSON.stringify({ c: 2, m: {} }));
  await pass(10_000);
  expect(told("peer-closed")).toEqual([]);
});

test("where only the other end knows a segment's size, large ones come, and impossible ones don't", async () => {
  const piece = segment(1, 3_000_000);
  const one = await viewer({}, [piece]);
  const { manager, told } = await viewer();
  one.manager.sendSegmentsMapToAll(mapOf(1));
  await pass();
  manager.download({ ...piece, range: undefined });
  await pass(200);
  expect(told("segment-loaded")).toEqual([["segment-loaded", "1", digest(piece.data), one.manager.getPeerId()]]);

  one.manager.destroy();
  const liar = await network.stranger(swarm(), "l".repeat(20));
  await pass();
  liar.send(JSON.stringify({ c: 2, m: mapOf(2) }));
  await pass();
  manager.download({ ...segment(2), range: undefined });
  liar.send(JSON.stringify({ c: 0, i: segment(2).id, s: 4e9 }));
  await pass();
  expect(told("segment-error")).toHaveLength(1);
  expect(liar.isClosed()).toBe(true);
});

test.each<readonly [name: string, map: unknown]>([
  ["no record", 5],
  ["a value without statuses", { ...mapOf(1), other: "1" }],
  ["a status too few", { [STREAM]: ["1|2", [0]] }],
  ["an unknown status", { [STREAM]: ["1|2", [0, 2]] }],
])("a map with a mistake is an empty one: %s", async (_, map) => {
  const { manager } = await viewer();
  const stranger = await network.stranger(swarm(), "s".repeat(20));
  await pass();
  const updated = vi.fn();
  manager.on("peer-data-updated", updated);
  for (const said of [mapOf(1), mapOf(1), map, mapOf(1)]) stranger.send(JSON.stringify({ c: 2, m: said }));
  await pass();
  expect(updated).toHaveBeenCalledTimes(3);
  expect(manager.getOverallSegmentsMap().size).toBe(1);
});

test("strangers open thirty lines at most, and a tracker gets an announce every thirty seconds at most", async () => {
  network.interval = 0.001;
  const { manager } = await viewer();
  const film = swarm();
  const crowd = await Promise.all(
    Array.from({ length: 40 }, (_, place) => network.stranger(film, String(place).padStart(20, "x"))),
  );
  await pass();
  expect(manager.getPeers().size).toBe(30);
  for (const { channel } of crowd) channel.close();
  for (let second = 0; second < 100; second++) {
    network.tell({ interval: 0.001, complete: 0, incomplete: 9 });
    await pass(1000);
  }
  const own = network.announcements.filter(({ peer_id, answer }) => peer_id.startsWith("-WW") && !answer);
  expect(own).toHaveLength(4);
  // Changing the quality and changing it back brings no announce before its time either
  manager.setStreamSwarmId(`${FILM}+V1`, FILM);
  await pass(100);
  const before = network.announcements.length;
  manager.setStreamSwarmId(STREAM, FILM);
  manager.setStreamSwarmId(`${FILM}+V1`, FILM);
  await pass(100);
  expect(network.announcements.slice(before).filter(({ event }) => event !== "stopped")).toEqual([]);
  await pass(30_000);
  expect(network.announcements.slice(before).filter(({ event }) => event !== "stopped")).toHaveLength(1);
});

test("who knows two trackers has one line to each viewer, also where nothing helps to find ways and trackers restart", async () => {
  network.findsWays = false;
  const trackers = { trackerAnnounce: [TRACKER, "wss://other.example"] };
  const viewers = [await viewer(trackers), await viewer(trackers), await viewer(trackers)];
  await pass(5000);
  const connected = () => viewers.map(({ manager, told }) => [manager.getPeers().size, told("peer-closed").length]);
  expect(connected().flat()).toEqual([2, 0, 2, 0, 2, 0]);
  network.loseViewers();
  await pass(130_000);
  expect(connected().flat()).toEqual([2, 0, 2, 0, 2, 0]);
  expect(network.openLines).toBe(6);
  const late = await viewer(trackers);
  await pass(5000);
  expect(late.manager.getPeers().size).toBe(3);
});

test("without peers nobody is told anything", async () => {
  const { manager } = await viewer({ useP2P: false });
  expect([manager.getPeerId(), manager.download(segment(1)), network.announcements]).toEqual(["", false, []]);
});
