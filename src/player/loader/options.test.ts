import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Scope } from "../../base/scope";
import type { NetworkInfo } from "../network-info";
import type { Segment } from "../segment-store";
import type { LoaderNews, LoaderWorld } from "./contract";
import { Emitter } from "./emitter";
import { HlsOptionsBuilder, type StreamedFilm } from "./options";
import { countSegments } from "./statistics";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

const STUN = ["a", "b", "c", "d"].map((name) => ({ urls: `stun:${name}.example:443` }));
const FILM: StreamedFilm = {
  playlistUrl: "https://film.example/a/master.m3u8",
  segmentsSha256Url: "https://film.example/a/sha256.json",
  redundancyBaseUrls: ["https://copy.example/a"],
  trackerAnnounce: ["wss://film.example/tracker", "ws://film.example/tracker", "https://film.example/announce"],
  p2pEnabled: true,
  isLive: false,
  latencyMode: 1,
};

function optionsOf(film: Partial<StreamedFilm> = {}, isCellular = false) {
  const store = { isStore: true };
  const [segmentsStorage, assetsStorage] = [store, store] as never[];
  const relays = [{ urls: ["turn:relay.example"], username: "a", credential: "b" }, ...STUN];
  const world = { random: Math.random } as LoaderWorld;
  const page = { world, relays, isCellular, segmentsStorage, assetsStorage, log: () => {} };
  return new HlsOptionsBuilder({ ...FILM, ...film }, page).getPluginOptions();
}

test("films are tuned for quiet watching, live streams for being there; strangers come in only as far as they can be checked", () => {
  const { loader, segments, redundancyUrlManager } = optionsOf();
  expect(loader).toMatchObject({ useP2P: true, consumeOnly: false, trackerAnnounce: ["wss://film.example/tracker"] });
  expect(loader.segmentsStorage).toBeDefined();
  expect(segments).toMatchObject({ forwardSegmentCount: 50, swarmId: FILM.playlistUrl });
  expect(redundancyUrlManager.countBaseUrls()).toBe(1);
  const servers = loader.rtcConfig?.iceServers ?? [];
  expect(new Set(servers)).toHaveLength(3);
  expect(STUN).toEqual(expect.arrayContaining(servers));

  const live = optionsOf({ isLive: true });
  expect(live.segments).toMatchObject({ forwardSegmentCount: 20, assetsStorage: undefined });
  expect(live.loader).toMatchObject({ useP2P: true, segmentsStorage: undefined, requiredSegmentsPriority: 1 });
  expect(optionsOf({ isLive: true, latencyMode: 3 }).loader.useP2P).toBe(false);

  const unchecked = optionsOf({ segmentsSha256Url: undefined });
  expect(unchecked.loader).toMatchObject({ useP2P: false, segmentValidator: undefined });
  expect(unchecked.redundancyUrlManager.countBaseUrls()).toBe(0);
  expect(optionsOf({ playlistUrl: "http://film.example/a.m3u8" }).loader.trackerAnnounce).toHaveLength(2);
  expect(optionsOf({}, true).loader.consumeOnly).toBe(true);
  expect(optionsOf({ p2pEnabled: false }).loader.useP2P).toBe(false);
});

test("once a second it is told what came from servers and what from viewers", () => {
  const loader = new (class extends Emitter<LoaderNews> {
    tell = this.raise.bind(this);
  })();
  const told: NetworkInfo[] = [];
  const life = new Scope();
  const hls = { bandwidthEstimate: 800 };
  countSegments({ loader, hls, servers: 3, usesPeers: () => true }, life, (info) => told.push(info));
  const segment = {} as Segment;
  loader.tell("peer_connect", { id: "a" });
  loader.tell("piece_bytes_downloaded", "http", segment, 100);
  loader.tell("piece_bytes_downloaded", "p2p", segment, 10, "a");
  loader.tell("piece_bytes_downloaded", "p2p", segment, 10, "a");
  loader.tell("piece_bytes_uploaded", "p2p", segment, 5, "a");
  vi.advanceTimersByTime(1000);
  loader.tell("peer_close", "a");
  vi.advanceTimersByTime(1000);
  const nothing = { downloadSpeed: 0, uploadSpeed: 0, downloaded: 0, uploaded: 0 };
  const common = { source: "p2p-hls", bandwidthEstimate: 100 };
  const p2p = { downloaded: 20, uploaded: 5, isOn: true };
  expect(told).toEqual([
    {
      ...common,
      http: { ...nothing, downloadSpeed: 100, downloaded: 100 },
      p2p: { ...p2p, downloadSpeed: 20, uploadSpeed: 5, numPeers: 4 },
    },
    { ...common, http: { ...nothing, downloaded: 100 }, p2p: { ...nothing, ...p2p, numPeers: 3 } },
  ]);
  life.close();
  expect(vi.getTimerCount()).toBe(0);
});
