// @vitest-environment happy-dom
/** Uploads with bad luck: what an earlier try has left behind keeps nobody from bringing their video. */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { testApplication } from "../app/testing";
import { codeOf } from "../base/coded-error";
import { openDeviceStorage } from "../page/device-storage";
import { ServerRefusal } from "./requests";
import { getUniqueFileId, VideoUploader, type UploadServer } from "./uploader";

const UPLOADS = "api/v1/videos/upload-resumable";
const film = (content = "film ".repeat(200)) =>
  new File([content], "video.mp4", { type: "video/mp4", lastModified: 7 });

/** A line that comes back ends the pause before the next try. */
let hurry: ReturnType<typeof setInterval>;
beforeEach(() => {
  hurry = setInterval(() => window.dispatchEvent(new Event("online")), 20);
});
afterEach(() => clearInterval(hurry));

async function open() {
  const { app, network } = await testApplication({ as: "Nora Vance" });
  const { video } = network.hosts;
  const before = video.studio.videos.length;
  const upload = async (file = film()) => (await app.sdk.peertubeHandler.uploader(file)).uploadChunked();
  /** Links of the videos that have arrived meanwhile. */
  const links = () => video.studio.videos.slice(before).map(({ record }) => `peertube://${video.host}/${record.uuid}`);
  /** An earlier visit has sent a part of the film. */
  const leave = (uploadHost: string, more = {}) => {
    const key = `resumable_${uploadHost}_${app.user.address.value}_video_${getUniqueFileId(film())}.mp4`;
    const record = { uploadHost, uploadId: "gone", resumeFrom: 256, lastOperation: Date.now(), title: "video.mp4" };
    app.deviceStorage.setItem(key, JSON.stringify({ ...record, others: [], ...more }));
  };
  return { app, leave, links, upload, video };
}

test("an upload that can't go on where it was begins anew on the account's server", async () => {
  const { app, leave, links, upload, video } = await open();
  const refused = () => video.faults.next(UPLOADS, { status: 410 });
  // Nothing answers there
  const dead = "localhost:1";
  for (const [host, prepare] of [
    [video.host, refused],
    ["left.example", () => {}],
    [dead, () => (app.sdk.videos.archivedServers = [dead])],
  ] as const) {
    leave(host);
    prepare();
    expect(await upload()).toBe(links().at(-1));
    expect(JSON.stringify(localStorage)).not.toContain("resumable_");
  }
  expect(links()).toHaveLength(3);
});

test("a forgotten upload isn't taken for another video of its name, unless all of it had been sent", async () => {
  const { leave, links, upload, video } = await open();
  const other = await upload(film("another film"));
  leave(video.host);
  const own = await upload();
  expect([other, own]).toEqual(links());
  leave(video.host, { isSent: true, others: [other.split("/").at(-1)] });
  expect(await upload()).toBe(own);
  expect(links()).toHaveLength(2);
});

test("lost answers to a start and to an import cost no second try, and make no second video", async () => {
  const { app, links, upload, video } = await open();
  video.faults.next(UPLOADS, { lose: true, accept: true });
  expect([await upload()]).toEqual(links());
  const address = "https://films.example/tide.mp4";
  video.faults.next("api/v1/videos/imports", { lose: true, accept: true });
  await expect(app.sdk.peertubeHandler.import(address)).rejects.toMatchObject({ code: "network" });
  expect(await app.sdk.peertubeHandler.import(address)).toBe(links()[1]);
  expect(links()).toHaveLength(2);
});

test("a piece gets through whose earlier half still holds its server up; a file that the server drops unread is sent once", async () => {
  const send = async (...refusals: readonly number[]) => {
    const left = [...refusals];
    const starts = vi.fn<UploadServer["start"]>(() => Promise.resolve("upload"));
    const server: UploadServer = {
      host: "film.example",
      start: starts,
      called: () => Promise.resolve([]),
      cancel: () => Promise.resolve(),
      link: (id) => id,
      proceed: ({ position, data, size }) => {
        const status = left.shift();
        if (status === 404) return Promise.resolve({ responseType: "not_found" });
        if (status) return Promise.reject(new ServerRefusal("film.example", { status, text: "" }));
        const isWhole = position + data.size === size;
        return Promise.resolve(
          isWhole ? { responseType: "upload_end", videoLink: "link" } : { responseType: "resume_upload" },
        );
      },
    };
    const storage = openDeviceStorage(() => localStorage);
    const place = { storage, address: "somebody", server: () => Promise.resolve(server) };
    const end = await new VideoUploader(film(), {}, place).uploadChunked().catch(codeOf);
    return [end, starts.mock.calls.length, JSON.stringify(localStorage).includes("resumable_")];
  };
  expect(await send(0, 423, 423)).toEqual(["link", 1, false]);
  expect(await send(0, 0, 0, 422)).toEqual(["link", 1, false]);
  expect(await send(0, 0, 0, 422, 404)).toEqual([415, 1, false]);
});
