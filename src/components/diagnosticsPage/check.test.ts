/** What the check of a video server says of it, step by step. */
import { afterEach, expect, test, vi } from "vitest";
import { CodedError } from "../../base/coded-error";
import { checkServer, hasErrors } from "./check";

afterEach(() => void vi.unstubAllGlobals());

const film = { uuid: "a", streamingPlaylists: [{ playlistUrl: "https://video.example/a.m3u8" }] };
const page = "<!doctype html><title>Welcome</title>";

test.each([
  ["a film that plays", { data: [film] }, film, "#EXTM3U\n", { gotVideos: true }],
  // Every address answers, and none with a film
  ["a page in place of a playlist", { data: [film] }, film, page, { gotVideos: false, error: "garbage" }],
  ["a film without a playlist", { data: [film] }, { url: "https://video.example/w/a" }, "", { gotVideos: false }],
  ["no list", {}, {}, "", { gotVideos: false }],
  ["an empty list", { data: [] }, {}, "", undefined],
])("%s", async (_, latest, found, playlist, videos) => {
  vi.stubGlobal("fetch", async () => new Response(playlist));
  const report = await checkServer(
    {
      serverStatistics: async () => ({}),
      latestVideos: async () => latest,
      getDirectVideoInfo: async () => found,
    },
    "video.example",
  );
  expect({ videos: report.videos }).toMatchObject({ videos });
  expect([report.reachability?.reachable, hasErrors(report)]).toEqual([true, videos?.gotVideos === false]);
});

test("whoever can't be reached isn't asked for films", async () => {
  const latestVideos = vi.fn(async () => ({}));
  const fails = () => Promise.reject(new CodedError("network"));
  const report = await checkServer({ serverStatistics: fails, latestVideos, getDirectVideoInfo: latestVideos }, "a");
  expect(report).toMatchObject({ reachability: { reachable: false, error: "network" }, videos: { gotVideos: false } });
  expect(latestVideos).not.toHaveBeenCalled();
});
