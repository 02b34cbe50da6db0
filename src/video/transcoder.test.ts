import { expect, test } from "vitest";
import { preCheck } from "../base/film-probe";
import type { DesktopChannels } from "../page/desktop-channels";
import DesktopTranscoder from "./transcoder.service";
import { uploadMade } from "./transcoding";

/** The desktop's process: it notes what it is told, and answers as `answers` says. */
class FakeDesktop implements DesktopChannels {
  readonly told: string[] = [];
  readonly #listeners = new Map<string, Set<(message: never) => void>>();

  constructor(readonly answers: Readonly<Record<string, readonly (readonly [channel: string, message?: unknown])[]>>) {}

  send(channel: string, message: unknown): void {
    this.told.push(`${channel.replace("Transcoder:", "")} ${JSON.stringify(message) ?? ""}`.trim());
    for (const [name, answer] of this.answers[channel.replace("Transcoder:", "")] ?? [])
      queueMicrotask(() => this.#listeners.get(`Transcoder:${name}`)?.forEach((listener) => listener(answer as never)));
  }

  listen(channel: string, listener: (message: never) => void): () => void {
    const listeners = this.#listeners.get(channel) ?? new Set();
    this.#listeners.set(channel, listeners.add(listener));
    return () => listeners.delete(listener);
  }

  pathOf = async ({ name }: File): Promise<string> => `/films/${name}`;

  get size(): number {
    return [...this.#listeners.values()].reduce((sum, { size }) => sum + size, 0);
  }
}

const ready = { Binaries: [["Binaries:Progress", 50], ["Binaries:Finished"]] } as const;
const probe = { width: 1920, height: 1080, videoBitrate: 9000, frameRate: 30 };
const film = new File(["a long film"], "tide.mp4", { type: "video/mp4", lastModified: 1 });

function run(desktop: FakeDesktop, work = new AbortController()) {
  const seen: string[] = [];
  const shell = { kind: "desktop", ios: false, television: false, ready: Promise.resolve(), plugins: {} } as const;
  const progress = (stage: string, done: number) => void seen.push(`${stage} ${done}`);
  const made = new DesktopTranscoder({ shell: { ...shell, channels: desktop } }).run(film, {
    preCheck,
    progress,
    signal: work.signal,
  });
  return { made, seen };
}

test("a large film is made smaller and read piece by piece; nothing of it stays once it has arrived", async () => {
  const desktop = new FakeDesktop({
    ...ready,
    Probe: [["Probe:Result", probe]],
    Transcode: [
      ["Transcode:Progress", 40],
      ["Transcode:Result", 6],
    ],
    "Transcode:Chunk": [["Transcode:Chunk[2:6]:Result", new Uint8Array([1, 2, 3, 4])]],
    "Transcode:Stop": [["Transcode:Stopped"]],
  });
  const { made, seen } = run(desktop);
  const smaller = await made;
  expect([smaller?.resultSize, (await smaller?.getChunk(2, 6))?.size]).toEqual([6, 4]);
  expect(seen).toEqual(["binaries 0.5", "processing 0", "processing 0.4"]);
  await smaller?.close();
  expect(desktop.told.slice(1)).toEqual([
    "Binaries",
    'Probe "/films/tide.mp4"',
    'Transcode "/films/tide.mp4"',
    'Transcode:Chunk {"from":2,"to":6}',
    "Transcode:Stop",
    "CloseTask true",
  ]);
  expect(desktop.size).toBe(0);
});

test("a small film goes as it is, as does one that the computer can't make smaller; who stops it stops the computer, too", async () => {
  const small = new FakeDesktop({
    ...ready,
    Probe: [["Probe:Result", { ...probe, width: 320, height: 180, videoBitrate: 90, frameRate: 10 }]],
  });
  expect(await run(small).made).toBeUndefined();
  expect(small.told.at(-1)).toBe("CloseTask false");
  const busy = new FakeDesktop({ Binaries: [["Binaries:Error", "TRANSCODER_BUSY"]] });
  await expect(run(busy).made).rejects.toMatchObject({ code: "TRANSCODER_BUSY" });

  const slow = new FakeDesktop({
    ...ready,
    Probe: [["Probe:Result", probe]],
    "Transcode:Stop": [["Transcode:Stopped"]],
  });
  const work = new AbortController();
  const { made } = run(slow, work);
  await expect.poll(() => slow.told.at(-1)).toContain("Transcode ");
  work.abort();
  await expect(made).rejects.toMatchObject({ code: "closed" });
  expect(slow.told.slice(-2)).toEqual(["Transcode:Stop", "CloseTask true"]);
});

test("the film goes as it was chosen when what was made of it can't be read any more, and only then", async () => {
  const sent: string[] = [];
  const upload = async ({ size }: { readonly size: number }, read?: (from: number, to: number) => Promise<Blob>) => {
    sent.push(`${size}`);
    await read?.(0, 6);
    if (size === 5) throw new Error("The server doesn't want it");
    return "link";
  };
  const made = (resultSize: number, getChunk: () => Promise<Blob>) => ({ resultSize, getChunk, close: async () => {} });
  const lost = made(6, () => Promise.reject(new Error("No such file")));
  const whole = made(5, async () => new Blob());
  await expect(uploadMade(film, lost, upload, new AbortController())).resolves.toBe("link");
  await expect(uploadMade(film, whole, upload, new AbortController())).rejects.toThrow("doesn't want it");
  expect(sent).toEqual(["6", `${film.size}`, "5"]);
});
