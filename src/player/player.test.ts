// @vitest-environment happy-dom
/** What can be said of the player without a film; `tests/player.test.ts` plays real ones. */
import { expect, test, vi } from "vitest";
import { getAutoPlayValue } from "./autoplay";
import { EmbedHttpClient } from "./credentials";
import { hlsConfig, levelLabel } from "./hls-options";
import { AUTO, Resolutions } from "./resolutions";
import { secondsToTime } from "./stats-card";
import { StoredValues } from "./stored";
import { peertubeglobalcache, STATE, VideoFetcher } from "./video-records";

test("strict browsers let films start by themselves only after the first one", () => {
  const browser = (userAgent: string, platform = "", maxTouchPoints = 0) => ({ userAgent, platform, maxTouchPoints });
  const safari = browser("Mozilla/5.0 (Macintosh) AppleWebKit/605.1.15 Version/17.4 Safari/605.1.15");
  const chrome = browser("Mozilla/5.0 (X11; Linux) AppleWebKit/537.36 Chrome/156.0 Safari/537.36");
  const cases = [
    [safari, false, true],
    [browser("", "iPhone"), false, true],
    [browser("", "MacIntel", 5), false, true],
    [chrome, true, true],
  ] as const;
  for (const [one, before, after] of cases)
    expect([getAutoPlayValue(true, false, one), getAutoPlayValue(true, true, one)]).toEqual([before, after]);
  expect(getAutoPlayValue(false, true, chrome)).toBe(false);
});

test("qualities stand tallest first; the engine isn't told what it has done itself", () => {
  const chosen = vi.fn<(id: number) => void>();
  const changed = vi.fn<() => void>();
  const entry = (id: number, height?: number) => ({
    id,
    height,
    label: `${height}`,
    selected: id === AUTO,
    selectCallback: () => chosen(id),
  });
  const list = new Resolutions(changed);
  list.add([entry(AUTO), entry(0, 360), entry(1, 1080), entry(2, 720)]);
  expect(list.getResolutions().map(({ id }) => id)).toEqual([1, 2, 0, AUTO]);
  list.select({ id: AUTO, autoResolutionChosenId: 2, byEngine: true });
  expect(list.getAutoResolutionChosen()?.height).toBe(720);
  list.select({ id: 0 });
  list.select({ id: 0, autoResolutionChosenId: AUTO, byEngine: true });
  expect(chosen.mock.calls).toEqual([[0]]);
  expect(list.getSelected()?.height).toBe(360);
  list.add([entry(AUTO), entry(0, 360)]);
  expect(list.getResolutions()).toHaveLength(2);
});

test("levels are called as their server calls them, lengths as people say them", () => {
  const label = levelLabel([
    { resolution: { id: 720, label: "720p" }, fps: 60 },
    { resolution: { id: 360, label: "360p" }, fps: 25 },
  ]);
  const level = (width: number, height: number, bitrate = 0) => label({ width, height, bitrate });
  expect([level(1280, 720), level(360, 640), level(854, 480), level(0, 0, 96_000), level(0, 0)]).toEqual([
    "720p60",
    "360p",
    "480p",
    "96kbps",
    "0",
  ]);
  expect([0, 59, 60, 3600, 3725].map(secondsToTime)).toEqual(["0s", "59s", "1m", "1h", "1h2m5s"]);
  expect(hlsConfig({ isLive: false, latencyMode: 1, bandwidth: 125_000 }).abrEwmaDefaultEstimate).toBe(1_000_000);
});

test("places are remembered for the newest 300 videos, whatever was stored before", () => {
  const values = new Map([["player_video-watch-history", "{damaged"]]);
  const stored = new StoredValues({
    getItem: (name) => values.get(name) ?? null,
    setItem: (name, value) => values.set(name, value),
  });
  vi.useFakeTimers({ now: 0 });
  for (let index = 0; index < 305; index++) {
    vi.setSystemTime(index * 1000);
    stored.keepPlace(`video ${index}`, 12);
  }
  vi.useRealTimers();
  expect([stored.place("video 4"), stored.place("video 5"), stored.place("video 304")]).toEqual([0, 12, 12]);
  // Seen to its end it begins anew
  expect(stored.place("video 304", 12.5)).toBe(0);
  expect(stored.number("volume", 0, 1)).toBeUndefined();
  stored.set("volume", "loud");
  expect(stored.number("volume", 0, 1)).toBeUndefined();
});

test("a server is asked anew about what could not be played when it was told", async () => {
  const published = { uuid: "pier", duration: 90, state: { id: STATE.published }, streamingPlaylists: [] };
  const fetch = vi.fn(async () => Response.json(published));
  const videos = new VideoFetcher(Object.assign(new EmbedHttpClient(), { fetch }));
  const { signal } = new AbortController();
  for (const id of [STATE.processed, STATE.fetched, STATE.waiting, STATE.ended]) {
    peertubeglobalcache.set("pier", { ...published, host: "", state: { id } });
    expect((await videos.loadVideoCache("pier", "https://films.example", signal)).state.id).toBe(STATE.published);
  }
  await videos.loadVideoCache("pier", "https://films.example", signal);
  expect(fetch).toHaveBeenCalledTimes(4);
});
