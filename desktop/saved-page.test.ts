// @vitest-environment happy-dom
import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test, vi } from "vitest";
import { testApplication } from "../src/app/testing";
import type { pShare } from "../src/payloads/shown-post";
import { saveVideo } from "../src/platform/posts/saving-posts";
import { pictureAddress } from "../src/ui/pictures";
import { SavedOnDesktop } from "../src/video/saved-on-desktop";
import { servePage } from "./index";
import { joinedChannels, quietHost } from "./testing";

test("what somebody saves is there at the next start, with its pictures and its film", async () => {
  const folder = await mkdtemp(join(tmpdir(), "saved-"));
  onTestFinished(() => rm(folder, { recursive: true, force: true }));
  const start = () => {
    const { page, process } = joinedChannels();
    servePage(process, quietHost({ folder }));
    return testApplication({ shell: { kind: "desktop", channels: page } });
  };
  const { app, network, close } = await start();
  const saved = app.sdk.localshares;
  const first = async (isWanted: (post: pShare) => boolean, type?: "video") => {
    const { posts } = await app.sdk.node.shares.historical({ count: 60, ...(type && { type }) });
    const post = posts.find(isWanted);
    if (!post) throw new Error("There is no such post");
    return post;
  };
  const film = await first(({ url }) => url.startsWith("peertube://localhost"), "video");
  const pictures = await first(({ images, url }) => images.length > 1 && !url);

  const { uuid, streamingPlaylists } = await saved.details(film);
  const address = streamingPlaylists?.[0]?.files?.find(({ resolution }) => resolution.id === 180)?.fileDownloadUrl;
  const pieces = new URL(address ?? "").pathname.slice(1) as `hls/${string}`;
  const breakOff = async () => {
    const { faults } = network.hosts.pictures;
    faults.next(pieces, { late: 1 }, 3);
    faults.next(pieces, { lose: true });
    await expect(saved.saveShare(film, { resolutionId: 180 })).rejects.toMatchObject({ code: "network" });
    expect([await saved.status(film.txid), await saved.pausedQuality(film.txid)]).toEqual(["paused", 180]);
  };

  await breakOff();
  await saved.deleteAll();
  expect(await saved.status(film.txid)).toBe("cansave");
  await breakOff();
  await saved.saveShare(film);
  expect([await saved.status(film.txid), await saved.film(film.txid, uuid)]).toEqual(["saved", undefined]);
  await saved.deleteShare(film.txid);

  await breakOff();
  // It goes on, and stops again before the process has begun
  saved.changed.set("test", (txid, state) => state === "saving" && void saved.pause(txid));
  await expect(saved.saveShare(film, { resolutionId: 180 })).rejects.toMatchObject({ code: "paused" });
  expect(await saved.status(film.txid)).toBe("paused");
  saved.changed.set("test", (txid, state) => {
    if (state !== "saving") return;
    void saved.pause(txid);
    // Another press takes the pause back, and nobody is asked for a quality
    void saveVideo(app, film);
  });
  await saved.saveShare(film, { resolutionId: 180 });
  saved.changed.delete("test");
  await saved.saveShare(pictures);
  close();

  const { app: next } = await start();
  const { localshares, node } = next.sdk;
  const { posts } = await node.shares.getsavedbyids({ txids: await localshares.getShareIds() });
  expect(posts.map(({ txid }) => txid)).toEqual([pictures.txid, film.txid]);
  // The post keeps its pictures' addresses: whoever changes it publishes them again
  expect(posts[0]?.images).toEqual(pictures.images);
  expect(pictures.images.map((image) => pictureAddress(image).slice(0, 11))).toEqual(
    pictures.images.map(() => "data:image/"),
  );
  expect(Number(posts[0]?.downloadedDate)).toBeGreaterThanOrEqual(Number(posts[1]?.downloadedDate));
  expect(next.zsdk.share.videos.get(film.url)?.previewPath).toMatch(/^data:image/);
  expect(await localshares.film(film.txid, uuid)).toHaveProperty("segmentLoading");

  // Other viewers may get its pieces
  const [video] = await localshares.getAllVideos();
  const { internal } = await next.sdk.videotransport.stores();
  const map = await internal.getSegmentsMap(video?.masterSwarmId ?? "");
  const [id = ""] = map.keys();
  expect((await internal.getSegment(id, video?.masterSwarmId ?? ""))?.data?.byteLength).toBe(1221);
  expect([map.size, (await internal.getSegmentsMap("another")).size]).toEqual([13, 0]);
});

test("with all through Tor the process asks nobody for what somebody keeps", async () => {
  const { page, process } = joinedChannels();
  const load = vi.fn(async () => [] as never);
  process.answer("saveShareImages", load);
  process.answer("saveShareVideo", load);
  let mode = "auto";
  const own = { direct: true, get: { info: async () => ({ info: { tor: { enabled3: mode } } }) } };
  const api = { initIf: async () => {}, get: { current: () => own, direct: () => own } };
  const place = new SavedOnDesktop(page, api as never);
  const save = async () => {
    const both = [place.writeImages("a", []), place.writeVideo("a", {} as never, 180, () => {})];
    return (await Promise.allSettled(both)).map(({ status }) => status);
  };
  expect([await save(), load.mock.calls.length]).toEqual([["fulfilled", "fulfilled"], 2]);
  mode = "always";
  expect([await save(), load.mock.calls.length]).toEqual([["rejected", "rejected"], 2]);
});
