import { mkdtemp, readdir, readFile, rm, truncate, writeFile } from "node:fs/promises";
import { createServer, type IncomingMessage, type ServerResponse } from "node:http";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test, vi } from "vitest";
import { filmReply } from "../localnet/films";
import { codeOf } from "../src/base/coded-error";
import type { VideoRecord } from "../src/net/wire/records";
import type { PlayableVideo } from "../src/player";
import { close, listen } from "./listening";
import { servePage } from "./index";
import { writeWhole } from "./saved-files";
import { joinedChannels, quietHost } from "./testing";

const POST = "ab".repeat(32);
const VIDEO = "01234567-89ab-cdef-0123-456789abcdef";
const FILMS = join(import.meta.dirname, "../localnet/films");
const PICTURE = Buffer.from("\u0089PNG a picture", "latin1");
const record = { id: POST, share: { i: [] as readonly string[] }, user: {}, timestamp: "2026-12-24T12:00:00.000Z" };

type Fault = (request: IncomingMessage, response: ServerResponse) => boolean | Promise<boolean>;

async function openDesktop() {
  const folder = await mkdtemp(join(tmpdir(), "saved-"));
  const asked: string[] = [];
  const server = { fault: (() => false) as Fault, asked };
  const http = createServer((request, response) => {
    asked.push(`${request.url} ${request.headers.range ?? ""}`);
    void (async () => {
      if (await server.fault(request, response)) return;
      const path = (request.url ?? "").slice(1);
      // Servers that don't know what they have say this
      const type = "application/octet-stream";
      if (path.startsWith("images/")) return response.writeHead(200, { "content-type": type }).end(PICTURE);
      const reply = filmReply(
        { method: "GET", path, query: new URLSearchParams(), headers: request.headers, body: PICTURE },
        host,
      );
      const { status = 404, headers, body } = reply ?? {};
      const bytes = typeof body === "string" || Buffer.isBuffer(body) ? body : JSON.stringify(body);
      response.writeHead(status, headers).end(bytes);
    })();
  });
  const port = await listen(http, 0);
  const address = `http://localhost:${port}/`;
  const host = {
    address,
    tracker: "ws://localhost",
    video: (uuid: string) => ({ uuid, from: `localhost:${port}`, thumbnailPath: "/images/film.png" }) as VideoRecord,
  };
  onTestFinished(async () => {
    await close(http);
    await rm(folder, { recursive: true, force: true });
  });
  const video = (await (await fetch(`${address}api/v1/videos/${VIDEO}`)).json()) as PlayableVideo;
  /** The process starts; a second call is the next start. */
  const start = () => {
    const computer = quietHost({ folder });
    const open = () => {
      const { page, process } = joinedChannels();
      const leave = servePage(process, computer);
      return { leave, page, ask: page.ask!.bind(page) };
    };
    return { ...open(), open };
  };
  const files = async () => (await readdir(folder, { recursive: true })).filter((path) => /\.\w+$/.test(path));
  return { folder, server, address, video, start, files };
}

const none = { savedShares: [], pausedShares: [] };
const half = { savedShares: [], pausedShares: [{ shareId: POST, resolutionId: "180" }] };
const whole = { savedShares: [POST], pausedShares: [] };

test("a post is there at the next start with the pictures that came, whatever their servers called them", async () => {
  const { address, folder, start, server } = await openDesktop();
  const { ask } = start();
  server.fault = (request, response) => {
    const isSold = request.url === "/sold/a.png";
    if (isSold) page(response);
    else if (request.url === "/images/broken.png") page(response, 503);
    else if (request.url === "/images/half.png") cut(response);
    else if (request.url === "/images/remarks.png") response.end("<!---->".repeat(34));
    else if (request.url !== "/images/gone.png") return false;
    else response.writeHead(404).end("<title>Not found</title>");
    return true;
  };
  const images = [
    ...["a.png", "other/a.png", "gone.png", "broken.png", "half.png"].map((name) => `${address}images/${name}`),
    // Nobody is there any more, or somebody else
    "http://127.0.0.1:1/a.png",
    `${address}sold/a.png`,
    `${address}images/remarks.png`,
  ];
  const i = await ask("saveShareImages", POST, images);
  expect(await ask("getShareList")).toEqual(none);
  await ask("saveShareData", { ...record, share: { i } });
  const next = start();
  expect(await next.ask("getShareList")).toEqual(whole);
  const shown = `data:image/png;base64,${PICTURE.toString("base64")}`;
  expect((await next.ask("getShareData", POST)).share["i"]).toEqual([shown, shown, ...images.slice(2)]);
  // As earlier releases named them, and one of a server that is gone
  const earlier = [join(folder, "posts", POST, "images", i[0] ?? ""), `https://gone.example/images/${i[0]}`];
  await next.ask("saveShareData", { ...record, share: { i: earlier } });
  expect((await next.ask("getShareData", POST)).share["i"]).toEqual([shown, earlier[1]]);
  await next.ask("deleteShareWithVideo", POST);
  await next.ask("deleteShareWithVideo", POST);
  // Another page was still saving it
  await expect(next.ask("saveShareData", { ...record, share: { i } })).rejects.toMatchObject({ code: "paused" });
  expect(await next.ask("getShareList")).toEqual(none);
});

test("a film stops, goes on where it was, and plays from the disk", async () => {
  const { folder, video, server, start } = await openDesktop();
  const { ask } = start();
  let pieces = 0;
  server.fault = async ({ headers }) => {
    if (headers.range && (pieces += 1) === 5) await ask("setVideoDownloadStatus", POST, "paused");
    return false;
  };
  expect(await ask("saveShareVideo", POST, video, 180)).toBe(false);
  expect(pieces).toBe(5);
  const count = (await readFile(join(FILMS, "180.m3u8"), "utf8")).match(/@/g)?.length ?? 0;
  expect(await ask("getVideoDownloadProgress", POST)).toEqual({ status: "paused", progress: 4 / count });
  expect(await ask("getVideoData", POST, VIDEO)).toBeNull();

  const next = start();
  expect(await next.ask("getShareList")).toEqual(half);
  // Two pages want the film, which comes once
  const other = next.open();
  expect(await Promise.all([next, other].map((page) => page.ask("saveShareVideo", POST, video, 180)))).toEqual([
    true,
    true,
  ]);
  expect(pieces).toBe(count);
  expect(await next.ask("getShareList"), "without a record nobody could read it").toEqual(half);
  await next.ask("saveShareData", record);
  expect(await next.ask("getShareList")).toEqual(whole);

  const film = await next.ask("getVideoData", POST, VIDEO);
  expect(film?.infos.videoDetails.previewPath).toMatch(/^data:image\/png;base64,/);
  const { dir = "", segments = {}, streamSwarmId } = film?.infos ?? {};
  const list = Object.values(segments).map(({ segment }) => segment);
  expect(list.map(({ sequence }) => sequence).slice(0, 3)).toEqual(["-1", "0", "1"]);
  expect(list[0]).toMatchObject({ id: `${streamSwarmId}+-1`, streamId: "V1" });
  const source = await readFile(join(FILMS, "180.mp4"));
  const name = (range = "") => `${range.replace("bytes=", "fragment_")}.mp4`;
  const bytes = await Promise.all(list.map(({ range }) => next.ask("getVideoSegment", dir, name(range))));
  const played = Buffer.concat(bytes.map((part) => part ?? Buffer.of()));
  // Behind the last piece the file has a list of them, which nobody plays
  expect(played.equals(source.subarray(0, source.lastIndexOf("mfra") - 4))).toBe(true);
  for (const [place, file] of [
    [dir, "info.json"],
    [join(dir, ".."), name(list[0]?.range)],
    [folder, "../fragment_0-1.mp4"],
  ] as const)
    expect(await next.ask("getVideoSegment", place, file)).toBeNull();

  // The disk has lost something
  for (const lost of [name(list[3]?.range), "info.json"]) {
    await truncate(join(dir, lost), 10);
    expect(await next.ask("getShareList")).toEqual(half);
    expect(await next.ask("saveShareVideo", POST, video, 180)).toBe(true);
    expect(await next.ask("getShareList")).toEqual(whole);
  }
  expect(pieces).toBe(count + 1);
});

const page = (response: ServerResponse, status = 200) =>
  void response.writeHead(status, { "content-type": "text/html" }).end("<!doctype html><title>Welcome</title>");
const cut = (response: ServerResponse) => {
  response.writeHead(206, { "content-length": "5000" }).write("half");
  setTimeout(() => response.destroy(), 5);
};

test.for<[string, RegExp, (response: ServerResponse) => void, typeof none | typeof half]>([
  ["a page in place of the list of qualities", /master/, page, none],
  ["a page in place of the playlist", /180\.m3u8/, page, none],
  [
    "half a playlist",
    /180\.m3u8/,
    (response) => void response.end('#EXTM3U\n#EXT-X-MAP:URI="a-180-fragmented.mp4",BYTERANGE="10@0"\n'),
    none,
  ],
  ["no picture for now", /images/, (response) => page(response, 503), none],
  ["a page in place of a piece", /mp4/, page, half],
  ["half a piece", /mp4/, cut, half],
  ["the whole film in place of a piece", /mp4/, (response) => void response.end("x".repeat(90_000)), half],
  ["a piece that is too short", /mp4/, (response) => void response.writeHead(206).end("short"), half],
])("what a server gets wrong is never saved, and a second try heals it: %s", async ([, path, fail, left]) => {
  const { video, server, start, files } = await openDesktop();
  const { ask } = start();
  let calls = 0;
  server.fault = ({ url = "" }, response) => {
    // The third, so that some pieces are there
    if (!path.test(url) || (path.source === "mp4" && (calls += 1) !== 3)) return false;
    fail(response);
    return true;
  };
  await expect(ask("saveShareVideo", POST, video, 180)).rejects.toMatchObject({ code: "network" });
  expect(await ask("getShareList")).toEqual(left);
  expect((await files()).filter((name) => left === none || name.endsWith(".part"))).toEqual([]);
  server.fault = () => false;
  expect(await ask("saveShareVideo", POST, video, 180)).toBe(true);
  await ask("saveShareData", record);
  expect(await ask("getShareList")).toEqual(whole);
});

test("a silent server is given up after a while, and at once by a pause; what still comes takes one back", async () => {
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval"] });
  onTestFinished(() => void vi.useRealTimers());
  const { video, server, start } = await openDesktop();
  const { ask } = start();
  /** Answers when the server has fallen silent, in the third piece that it is asked for. */
  const silence = () =>
    new Promise<void>((resolve) => {
      let pieces = 0;
      server.fault = ({ headers }) => {
        const isSilent = headers.range !== undefined && (pieces += 1) === 3;
        if (isSilent) resolve();
        return isSilent;
      };
    });
  const end = vi.fn();
  let silent = silence();
  const left = ask("saveShareVideo", POST, video, 180).catch(codeOf).finally(end);
  await silent;
  vi.advanceTimersByTime(19_000);
  await ask("getShareList");
  expect(end).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1000);
  expect(await left).toBe("network");

  silent = silence();
  const paused = ask("saveShareVideo", POST, video, 180);
  await silent;
  await ask("setVideoDownloadStatus", POST, "paused");
  vi.advanceTimersByTime(1000);
  expect(await paused).toBe(false);
  expect(await ask("getShareList")).toEqual(half);

  // Wanted again just when it ends
  silent = silence();
  const ending = ask("saveShareVideo", POST, video, 180);
  await silent;
  await ask("setVideoDownloadStatus", POST, "paused");
  vi.advanceTimersByTime(1000);
  server.fault = () => false;
  expect(await Promise.all([ending, ask("saveShareVideo", POST, video, 180)])).toEqual([true, true]);
  await ask("deleteShareWithVideo", POST);

  server.fault = async ({ headers }) => {
    if (headers.range)
      for (const status of ["paused", "downloading"] as const) await ask("setVideoDownloadStatus", POST, status);
    return false;
  };
  expect(await ask("saveShareVideo", POST, video, 180)).toBe(true);
});

test("a page that goes leaves no pictures of a post that it hasn't saved", async () => {
  const { address, start, files } = await openDesktop();
  const first = start();
  await first.ask("saveShareImages", POST, [`${address}images/a.png`, `${address}images/b.png`]);
  expect(await files()).toHaveLength(2);
  first.leave();
  await expect.poll(files).toEqual([]);
});

test("what doesn't fit on the disk isn't begun, and what fills it leaves nothing", async () => {
  const { folder, video, server, start, files } = await openDesktop();
  server.fault = ({ url }, response) => {
    if (!url?.endsWith("180.m3u8")) return false;
    response.end(
      '#EXTM3U\n#EXT-X-MAP:URI="a-180-fragmented.mp4",BYTERANGE="10@0"\n#EXT-X-BYTERANGE:9000000000000000@10\n#EXT-X-ENDLIST',
    );
    return true;
  };
  await expect(start().ask("saveShareVideo", POST, video, 180)).rejects.toMatchObject({ code: "storage" });
  expect([await files(), server.asked.filter((asked) => asked.includes("bytes="))]).toEqual([[], []]);

  async function* filling() {
    yield PICTURE;
    throw Object.assign(new Error("No space left on device"), { code: "ENOSPC" });
  }
  await expect(writeWhole(join(folder, "a.png"), filling())).rejects.toMatchObject({ code: "storage" });
  expect(await files()).toEqual([]);
});

test("a film stops with its last page, and with its post", async () => {
  const { video, server, start, files } = await openDesktop();
  const first = start();
  const other = first.open();
  let went = () => {};
  server.fault = ({ headers }) => {
    if (headers.range) went();
    return false;
  };
  went = first.leave;
  void first.ask("saveShareVideo", POST, video, 180);
  expect(await other.ask("getShareList"), "it has only begun").toEqual(half);
  expect(await other.ask("saveShareVideo", POST, video, 180), "the other window still wants it").toBe(true);

  await other.ask("deleteShareWithVideo", POST);
  went = other.leave;
  expect(await other.ask("saveShareVideo", POST, video, 180)).toBe(false);
  const third = first.open();
  expect(await third.ask("getShareList")).toEqual(half);

  let deleted: Promise<unknown> | undefined;
  went = () => void (deleted ??= third.ask("deleteShareWithVideo", POST));
  expect(await third.ask("saveShareVideo", POST, video, 180)).toBe(false);
  await deleted;
  expect(await files()).toEqual([]);
});

test("another quality takes the place of the one before; what a killed process has left goes at the next start", async () => {
  const { folder, video, server, start, files } = await openDesktop();
  const { ask } = start();
  server.fault = async ({ headers }) => {
    if (headers.range) await ask("setVideoDownloadStatus", POST, "paused");
    return false;
  };
  expect(await ask("saveShareVideo", POST, video, 90)).toBe(false);
  server.fault = () => false;
  expect(await ask("saveShareVideo", POST, video, 180)).toBe(true);
  const names = (await files()).filter((name) => name.includes("fragment"));
  expect(names).toHaveLength((await readFile(join(FILMS, "180.m3u8"), "utf8")).match(/@/g)?.length ?? 0);

  const place = join(folder, "posts", POST, "videos", VIDEO);
  await writeFile(join(place, "fragment_9-99.mp4.3.part"), "half");
  await rm(join(place, "playlist.m3u8"));
  expect(await start().ask("getShareList")).toEqual(none);
  expect(await files()).toEqual([]);

  // The post's words are whole without the film
  expect(await ask("saveShareVideo", POST, video, 180)).toBe(true);
  await ask("saveShareData", record);
  await rm(join(place, "playlist.m3u8"));
  expect(await start().ask("getShareList")).toEqual(whole);
  expect(await files()).toEqual([join("posts", POST, "share.json")]);
});

test("the player gets a saved film's files by its server's addresses, and no others", async () => {
  const { video, start } = await openDesktop();
  const { ask, page: channels } = start();
  await ask("saveShareVideo", POST, video, 90);
  const read = async (url: string, range?: readonly [number, number]) => {
    const id = await ask("CorvellaFsFetch : GetFile", POST, url, range);
    const parts: Uint8Array[] = [];
    await new Promise<void>((resolve, reject) => {
      channels.listen(`CorvellaFsFetch : ${id} : Progress`, (bytes) => parts.push(bytes));
      channels.listen(`CorvellaFsFetch : ${id} : Close`, () => resolve());
      channels.listen(`CorvellaFsFetch : ${id} : Error`, reject);
    });
    return Buffer.concat(parts);
  };
  const master = video.streamingPlaylists?.[0]?.playlistUrl ?? "";
  const playlist = String(await read(master));
  expect(playlist).toContain("90-fragmented.mp4");
  const [, length, first] = /BYTERANGE:(\d+)@(\d+)/.exec(playlist) ?? [];
  const range = [Number(first), Number(first) + Number(length) - 1] as const;
  const film = master.replace("master.m3u8", "90-fragmented.mp4");
  expect(
    (await read(film, range)).equals((await readFile(join(FILMS, "90.mp4"))).subarray(range[0], range[1] + 1)),
  ).toBe(true);
  for (const [url, part] of [
    [film, undefined],
    [film, [1, 2]],
    [film.replace(VIDEO, ".."), range],
    ["info.json", undefined],
    [master.replace("master.m3u8", "info.json"), undefined],
  ] as const)
    await expect(ask("CorvellaFsFetch : GetFile", POST, url, part)).rejects.toHaveProperty("code");
});

test("names from the page lead nowhere else", async () => {
  const { folder, video, start, files } = await openDesktop();
  const { ask } = start();
  for (const id of ["", "..", `${POST}/..`, POST.toUpperCase(), `x${POST}`]) {
    await expect(ask("saveShareData", { ...record, id })).rejects.toMatchObject({ code: "id" });
    await expect(ask("deleteShareWithVideo", id)).rejects.toMatchObject({ code: "id" });
    await expect(ask("getShareData", id)).rejects.toMatchObject({ code: "id" });
  }
  for (const uuid of ["", "..", "a/b"])
    await expect(ask("saveShareVideo", POST, { ...video, uuid }, 180)).rejects.toMatchObject({ code: "id" });
  const from = (playlistUrl: string) => ({ ...video, streamingPlaylists: [{ type: 1, playlistUrl }] });
  for (const address of [`file://${folder}/a.m3u8`, "data:text/plain,a-180.m3u8"])
    await expect(ask("saveShareVideo", POST, from(address), 180)).rejects.toMatchObject({ code: "gone" });
  expect(await files()).toEqual([]);
});
