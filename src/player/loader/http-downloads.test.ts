import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { Segment } from "../segment-store";
import { BandwidthApproximator } from "./bandwidth";
import type { LoaderSettings } from "./contract";
import { dice, worldOf } from "./engine-testing";
import { HttpMediaManager } from "./http-downloads";
import { loaderSettings } from "./hybrid-loader-settings";
import { RedundancyUrlManager } from "./redundancy";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const OWN = "https://film.example/a/1.ts";

function piece(more: Partial<Segment> = {}): Segment {
  return { id: "1", url: OWN, masterSwarmId: "", masterManifestUri: "", sequence: "1", priority: 5, ...more };
}

async function download(
  answer: (url: string, range: string | null) => Response | Promise<Response>,
  segment: Segment,
  settings: Partial<LoaderSettings> = {},
  pieces: readonly ArrayBuffer[] = [],
) {
  const asked: string[] = [];
  const fetch = async (input: unknown, { headers }: RequestInit = {}) => {
    const range = new Headers(headers).get("range");
    asked.push(`${String(input)} ${range ?? ""}`.trim());
    return answer(String(input), range);
  };
  const manager = new HttpMediaManager(worldOf({ fetch }), loaderSettings(settings));
  const end: { data?: number[]; error?: string } = {};
  const run = async (given?: readonly ArrayBuffer[]) => {
    manager.download(segment, given);
    while (manager.isDownloading(segment)) await vi.advanceTimersByTimeAsync(100);
  };
  manager.on("segment-loaded", (_, data) => (end.data = [...new Uint8Array(data)]));
  manager.on("segment-error", (_, error) => (end.error = (error as Error).message));
  await run(pieces);
  return { manager, asked, end, run };
}

const bytes = (...values: number[]) => Uint8Array.from(values);

test("what a peer has sent already isn't asked for again, if the server can go on from there", async () => {
  const begun = [bytes(1, 2).buffer, bytes(3).buffer];
  const rest = (status: number) => () => new Response(bytes(4, 5), { status });
  const going = { httpUseRanges: true };
  expect(await download(rest(206), piece(), going, begun)).toMatchObject({
    asked: [`${OWN} bytes=3-`],
    end: { data: [1, 2, 3, 4, 5] },
  });
  expect((await download(rest(200), piece(), going, begun)).end.data).toEqual([4, 5]);
  expect((await download(rest(200), piece(), {}, begun)).asked).toEqual([OWN]);
  // A piece that is a part of a file is fetched whole
  const part = piece({ range: "bytes=100-101" });
  expect((await download(rest(206), part, going, begun)).asked).toEqual([`${OWN} bytes=100-101`]);
});

test.each([
  ["more than it was asked for", 3, 206],
  ["less", 1, 206],
  ["the whole file", 2, 200],
])("a server that sends %s has failed for a while", async (_, length, status) => {
  const { manager, end } = await download(
    () => new Response(new Uint8Array(length), { status }),
    piece({ range: "bytes=0-1" }),
  );
  expect(end.error).toBeDefined();
  expect(manager.isFailed(piece())).toBe(true);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(manager.isFailed(piece())).toBe(false);
});

test("endless files end", async () => {
  const megabyte = new Uint8Array(1024 * 1024);
  let sent = 0;
  const endless = new ReadableStream({
    pull: (stream) => {
      sent += 1;
      stream.enqueue(megabyte);
    },
  });
  const { end } = await download(() => new Response(endless), piece());
  expect(end.error).toBe("The server sends too much");
  expect(sent).toBeLessThan(40);
});

test("a mirror that fails, lies or keeps silent costs only a moment: the film's own server has the piece", async () => {
  const segmentValidator = async ({ data }: { data: ArrayBuffer }) => {
    if (new Uint8Array(data)[0] !== 1) throw new Error("wrong piece");
  };
  const mirror = "https://mirror.example/b";
  const segmentUrlBuilder = () => `${mirror}/1.ts`;
  const silent = () => new Promise<Response>(() => {});
  for (const answer of [() => new Response("", { status: 404 }), () => new Response(bytes(9)), silent]) {
    const { manager, asked, end, run } = await download(
      (url) => (url.startsWith(mirror) ? answer() : new Response(bytes(1))),
      piece(),
      { segmentValidator, segmentUrlBuilder },
    );
    expect(end.error).toBeDefined();
    expect(manager.isFailed(piece())).toBe(false);
    await run();
    expect([asked, end.data]).toEqual([[`${mirror}/1.ts`, OWN], [1]]);
  }
  // Without digests no copy is fetched: nobody could check it
  expect((await download(() => new Response(bytes(1)), piece(), { segmentUrlBuilder })).asked).toEqual([OWN]);
});

test("downloads are spread over the film's servers; each piece stays with one until that has failed", () => {
  const manager = new RedundancyUrlManager(["https://one.example/x", "https://two.example/y/"], dice(1));
  const urls = Array.from({ length: 3000 }, (_, place) => manager.buildUrl(OWN, String(place)));
  const served = (start: string) => urls.filter((url) => url === `${start}/1.ts`).length;
  for (const start of ["https://film.example/a", "https://one.example/x", "https://two.example/y"])
    expect(Math.abs(served(start) - 1000)).toBeLessThan(120);
  expect(urls.map((_, place) => manager.buildUrl(OWN, String(place)))).toEqual(urls);
  manager.removeBySegmentUrl("https://two.example/y/7.ts?a=/b");
  expect(manager.countBaseUrls()).toBe(1);
  const later = urls.map((_, place) => manager.buildUrl(OWN, String(place)));
  expect(later.some((url) => url.startsWith("https://two"))).toBe(false);
  expect(later.filter((url, place) => url !== urls[place]).length).toBe(served("https://two.example/y"));
});

test("the estimate is the best four seconds of the last eighty", () => {
  const line = new BandwidthApproximator();
  expect(line.getBandwidth(5000)).toBe(0);
  for (let time = 10_000; time <= 14_000; time += 1000) line.addBytes(4000, time);
  expect(line.getBandwidth(14_000)).toBe(5);
  for (let time = 20_000; time <= 94_000; time += 1000) line.addBytes(800, time);
  expect(line.getBandwidth(94_000)).toBe(5);
  expect(line.getBandwidth(94_001)).toBe(1);
});
