import { chmod, mkdir, mkdtemp, readdir, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { delimiter, join } from "node:path";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { WebSocket } from "ws";
import { servePage } from "./index";
import { pageEnd, processEnd, type Line } from "./shell-line";
import { Site } from "./site";
import { PageSockets, SOCKET_PATH } from "./socket";
import { packFrame, readFrame } from "./socket-frames";
import { quietHost } from "./testing";

const SECRET = "what nobody outside may read";
const POST = "ab".repeat(32);

/** Holds a secret file, a program that nobody may start, and the process's own folder. */
let outside = "";
let site: Site;
let sockets: PageSockets;
let port = 0;
let pages = 0;
const failures: unknown[] = [];

beforeAll(async () => {
  outside = await mkdtemp(join(tmpdir(), "desktop-"));
  const programs = join(outside, "programs");
  await mkdir(programs);
  await writeFile(join(outside, "secret.txt"), SECRET);
  await writeFile(join(outside, "secret.mp4"), SECRET);
  for (const name of ["ffmpeg", "ffprobe"]) {
    await writeFile(join(programs, name), `#!/bin/sh\necho "$@" >> "${outside}/started"\n`);
    await chmod(join(programs, name), 0o755);
  }
  vi.stubEnv("PATH", `${programs}${delimiter}${process.env["PATH"] ?? ""}`);
  vi.stubGlobal("reportError", (error: unknown) => failures.push(error));
  site = await Site.read(undefined, {});
  port = await site.listen(0);
  const host = quietHost({ folder: join(outside, "own") });
  sockets = new PageSockets(`http://corvella.localhost:${port}`, (line) => {
    pages += 1;
    const leave = servePage(
      processEnd(line, (error) => failures.push(error)),
      host,
    );
    return () => {
      pages -= 1;
      leave();
    };
  });
  site.sockets(SOCKET_PATH, (...asked) => sockets.accept(...asked));
});

afterAll(async () => {
  vi.unstubAllGlobals();
  vi.unstubAllEnvs();
  sockets.close();
  await site.close();
  await rm(outside, { recursive: true, force: true });
});

function connect(headers: Readonly<Record<string, string>> = {}): WebSocket {
  const { name, value } = sockets.cookie;
  const host = `corvella.localhost:${port}`;
  const ours = { host, origin: `http://${host}`, cookie: `theme=dark; ${name}=${value}` };
  return new WebSocket(`ws://127.0.0.1:${port}${SOCKET_PATH}`, { headers: { ...ours, ...headers } });
}

async function openSocket(): Promise<WebSocket> {
  const socket = connect();
  await new Promise((resolve, reject) => socket.once("open", resolve).once("error", reject));
  return socket;
}

test("only our page in our browser gets a connection", async () => {
  const { name, value } = sockets.cookie;
  const strangers: readonly Readonly<Record<string, string>>[] = [
    { origin: "http://corvella.localhost:1" },
    { origin: `http://localhost:${port}` },
    { origin: `http://app.corvella.localhost:${port}` },
    { origin: `https://corvella.localhost:${port}` },
    { origin: "null" },
    { origin: "" },
    { host: `rebound.example:${port}` },
    { cookie: "" },
    { cookie: `${name}=` },
    { cookie: `${name}=${value.slice(1)}` },
    { cookie: `x${name}=${value}` },
    { cookie: `other=${value}` },
  ];
  const outcomes = strangers.map(
    (headers) =>
      new Promise((resolve) =>
        connect(headers)
          .once("open", () => resolve(headers))
          .once("error", ({ message }) => resolve(message)),
      ),
  );
  expect(await Promise.all(outcomes)).toEqual(strangers.map(() => "Unexpected server response: 403"));
  (await openSocket()).terminate();
});

test("words that aren't ours end their own connection and nothing else", async () => {
  const good = await openSocket();
  const nonsense = [
    "text",
    Buffer.alloc(0),
    Buffer.from("ffffffff", "hex"),
    Buffer.from('\0\0\0\x0f{"mark":"","a":1}'),
  ];
  for (const words of nonsense) {
    const socket = await openSocket();
    socket.send(words);
    await new Promise((resolve) => socket.once("close", resolve));
  }
  for (const frame of [[], { kind: "question" }, { kind: "answer", id: 1 }, { kind: "message", channel: "__proto__" }])
    good.send(packFrame(frame));
  const page = pageEnd(lineOf(good));
  await expect(page.ask("constructor" as "getShareList")).rejects.toMatchObject({ code: "desktop" });
  good.terminate();
  await vi.waitFor(() => expect(pages).toBe(0), 30_000);
  expect(failures).toEqual([]);
});

test("a frame arrives as it was, bytes and what is left out included", () => {
  const frame = {
    values: ["a", undefined, { bytes: Buffer.from([1, 2]), list: [new Uint8Array([3]), new Uint8Array()] }, null],
    gone: undefined,
  };
  expect(readFrame(packFrame(frame))).toEqual({
    values: ["a", undefined, { bytes: new Uint8Array([1, 2]), list: [new Uint8Array([3]), new Uint8Array()] }, null],
  });
});

test("nothing that a page says reaches a file outside, another scheme or a program", async () => {
  const socket = await openSocket();
  const heard: Buffer[] = [];
  socket.on("message", (words: Buffer) => heard.push(words));
  const page = pageEnd(lineOf(socket));
  const ask = page.ask as (channel: string, ...values: readonly unknown[]) => Promise<unknown>;
  const tell = page.send as (channel: string, message: unknown) => void;
  const before = await contentsOf(outside);

  const secret = join(outside, "secret.txt");
  const film = join(outside, "secret.mp4");
  const paths = [
    secret,
    `file://${secret}`,
    "../../secret.txt",
    "../..",
    "..",
    "",
    ".",
    `${POST}/../../..`,
    `${POST}\0`,
    null,
    {},
  ];
  const schemes = [`file://${secret}`, `data:image/png;base64,${btoa(SECRET)}`, `blob:${secret}`, secret, "//", 7];
  const attempts: Promise<unknown>[] = [];
  for (const path of paths) {
    for (const channel of ["getShareData", "getVideoData", "getVideoDownloadProgress", "deleteShareWithVideo"])
      attempts.push(ask(channel, path), ask(channel, POST, path));
    attempts.push(
      ask("getVideoSegment", path, "secret.mp4"),
      ask("getVideoSegment", join(outside, "own/posts", POST, "videos/a"), path),
      ask("saveShareData", { id: path, share: {}, user: {} }),
      ask("saveShareImages", path, ["http://127.0.0.1:1/a.png"]),
      ask("saveShareVideo", path, { uuid: "a" }, 720),
      ask("saveShareVideo", POST, { uuid: path }, 720),
      ask("CorvellaFsFetch : GetFile", path, "http://a/b/c.m3u8"),
      ask("CorvellaFsFetch : GetFile", POST, `http://a/${JSON.stringify(path)}/secret.mp4`, [0, 9]),
      ask("CorvellaFsFetch : GetFile", POST, `http://a/b/secret.mp4`, [path, 9]),
    );
  }
  for (const address of schemes) {
    const playlists = [{ playlistUrl: address, files: [{ resolution: { id: 720 }, fileUrl: address }] }];
    attempts.push(
      ask("saveShareImages", POST, [address]),
      ask("saveShareVideo", POST, { uuid: "a", streamingPlaylists: playlists, previewPath: address }, 720),
    );
  }
  // Pictures of a record that name files
  attempts.push(ask("saveShareData", { id: POST, share: { i: [secret, "../../../secret.txt"] }, user: {} }));
  await Promise.allSettled(attempts);
  await ask("getShareData", POST);

  const answerTo = (step: string) =>
    new Promise<string>((resolve) => {
      const listen = page.listen as (channel: string, listener: () => void) => void;
      for (const kind of ["Finished", "Result", "Error"]) listen(`Transcoder:${step}:${kind}`, () => resolve(kind));
    });
  for (const path of [film, `file:${film}`, `-i ${film}`, `$(touch ${outside}/started)`]) {
    for (const step of ["Probe", "Transcode"]) {
      const prepared = answerTo("Binaries");
      tell("Transcoder:InitTask", path);
      // A small computer has no encoder at all
      await prepared;
      const answered = answerTo(step);
      tell(`Transcoder:${step}`, path);
      expect(await answered).toBe("Error");
    }
    tell("Transcoder:Transcode:Chunk", { from: -1, to: 2 ** 40 });
    tell("Transcoder:CloseTask", true);
  }
  for (const channel of ["quitAndInstall", "electron-toggle-proxy", "electron-url-changed"]) tell(channel, film);
  tell("electron-notification-show", { title: {}, body: film, image: `file://${film}`, roomid: [] });
  // Everything before it has been heard
  await ask("getShareList");

  const said = Buffer.concat(heard).toString("latin1");
  expect(said).not.toContain(SECRET);
  expect(said).not.toContain(btoa(SECRET).slice(0, -4));
  expect(await contentsOf(outside)).toEqual(before);
  expect(failures).toEqual([]);
  socket.terminate();
});

function lineOf(socket: WebSocket): Line {
  return {
    send: (frame) => socket.send(packFrame(frame)),
    onFrame: (listener) => socket.on("message", (words: Buffer) => listener(readFrame(words))),
  };
}

/** Of all files, without those of the process itself. */
async function contentsOf(folder: string): Promise<readonly string[]> {
  const entries = await readdir(folder, { recursive: true, withFileTypes: true });
  const files = entries.map((entry) => (entry.isFile() ? join(entry.parentPath, entry.name) : ""));
  const others = files.filter((path) => path && !path.startsWith(join(folder, "own"))).toSorted();
  return Promise.all(others.map(async (path) => `${path}: ${await readFile(path, "utf8")}`));
}
