import { execFileSync } from "node:child_process";
import { createHash } from "node:crypto";
import { chmod, mkdtemp, readdir, readFile, rm, stat, writeFile } from "node:fs/promises";
import { createServer } from "node:http";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test, vi } from "vitest";
import { codeOf } from "../src/base/coded-error";
import type { Shell } from "../src/page/shell";
import DesktopTranscoder from "../src/video/transcoder.service";
import { preCheck } from "../src/base/film-probe";
import { transcodingFactory } from "../src/video/transcoding-factory";
import { close, listen } from "./listening";
import { joinedChannels } from "./testing";
import { Bridge } from "./transcoding";
import { transcodingProcessor } from "./transcoding-whole";
import { BinariesDownloader } from "./encoder-programs";

const picture = (size: string) => ["-f", "lavfi", "-i", `testsrc=size=${size}:rate=30:duration=1`];
const SOUND = ["-f", "lavfi", "-i", "sine=duration=1", "-c:a", "aac"];
const LARGE = [...picture("1600x900"), ...SOUND, "-c:v", "mpeg4", "-q:v", "1"];
/** Nobody could make it smaller. */
const TIGHT = [...picture("320x180"), "-c:v", "libx264", "-crf", "51"];

async function openComputer() {
  const folder = await mkdtemp(join(tmpdir(), "transcoding-"));
  onTestFinished(() => rm(folder, { recursive: true, force: true }));
  const chosen = new Set<string>();
  const start = () => new Bridge({ folder, isChosen: (path) => chosen.has(path) }, { cores: 4, memory: 4 * 1024 ** 3 });
  const openPage = (bridge: Bridge) => {
    const { page, process } = joinedChannels();
    const stop = bridge.serve(process);
    const leave = () => {
      stop();
      process.send("line-closed", undefined);
    };
    const channels = { ...page, pathOf: async ({ name }: File) => join(folder, name) };
    const shell: Shell = {
      kind: "desktop",
      ios: false,
      television: false,
      ready: Promise.resolve(),
      plugins: {},
      channels,
    };
    const run = (name: string, work = new AbortController()) => {
      const seen: number[] = [];
      const progress = (stage: string, done: number) => {
        if (stage === "processing") seen.push(done);
      };
      const file = new File([], name, { type: "video/mp4", lastModified: 1 });
      const made = new DesktopTranscoder({ shell }).run(file, { preCheck, progress, signal: work.signal });
      return { made, seen };
    };
    return { page, leave, run };
  };
  return {
    folder,
    start,
    openPage,
    choose: (name: string) => void chosen.add(join(folder, name)),
    async film(name: string, ...words: readonly string[]) {
      execFileSync("ffmpeg", ["-v", "error", "-y", ...words, join(folder, name)]);
      chosen.add(join(folder, name));
    },
    left: () => readdir(join(folder, "transcoding")).catch(() => []),
  };
}

/** What the page's process finds first in place of the computer's own programs. */
async function replaceProgram(folder: string, name: string, script: string): Promise<void> {
  await writeFile(join(folder, name), `#!/bin/sh\n${script}\n`);
  await chmod(join(folder, name), 0o755);
  vi.stubEnv("PATH", `${folder}:${process.env["PATH"]}`);
  onTestFinished(() => void vi.unstubAllEnvs());
}

test("a large film gets smaller, goes to its page in pieces, and waits for it until that has all of it", async () => {
  const { film, start, openPage, left, folder } = await openComputer();
  await film("tide.mp4", ...LARGE);
  const work = new AbortController();
  const first = openPage(start());
  const { made, seen } = first.run("tide.mp4", work);
  const smaller = (await made)!;
  expect(smaller.resultSize).toBeLessThan((await stat(join(folder, "tide.mp4"))).size);
  expect([seen[0], seen.at(-1), seen.toSorted((one, other) => one - other)]).toEqual([0, 1, seen]);
  const [output = ""] = await left();
  const whole = await readFile(join(folder, "transcoding", output));
  const pieces = [await smaller.getChunk(0, 256), await smaller.getChunk(256, smaller.resultSize)];
  expect(Buffer.from(await new Blob(pieces).arrayBuffer()).equals(whole)).toBe(true);
  const shape = ["-v", "error", "-of", "csv=p=0", "-show_entries", "stream=codec_name,height,r_frame_rate"];
  expect(execFileSync("ffprobe", [...shape, join(folder, "transcoding", output)], { encoding: "utf8" })).toBe(
    "h264,720,25/1\nmp3,0/0\n",
  );

  // The upload is given up while a piece is read, and the process ends. Both begin again
  const late: unknown[] = [];
  for (const kind of ["Result", "Error"] as const)
    first.page.listen(`Transcoder:Transcode:Chunk[0:9]:${kind}`, (bytes) => late.push(bytes));
  first.page.send("Transcoder:Transcode:Chunk", { from: 0, to: 9 });
  work.abort();
  const again = openPage(start()).run("tide.mp4");
  const same = (await again.made)!;
  expect([again.seen, (await same.getChunk(0, 256)).size, late]).toEqual([[0], 256, []]);
  await same.close();
  await expect.poll(left).toEqual([]);
});

test("what can't be made smaller, isn't whole or isn't a film goes as it was chosen, and leaves nothing that the next try could take", async (context) => {
  context.skip(process.platform === "win32", "Windows starts no scripts");
  const { film, start, openPage, left, folder, choose } = await openComputer();
  await film("large.mp4", ...LARGE);
  await film("tight.mp4", ...TIGHT);
  const part = "#EXTM3U\n#EXT-X-TARGETDURATION:2\n#EXTINF:2,\nlarge.mp4\n#EXT-X-ENDLIST\n";
  for (const name of ["list.mp4", "secret.mp4"]) await writeFile(join(folder, name), part);
  choose("list.mp4");
  const fails = async (name: string, code: unknown, tries = 1) => {
    const { run } = openPage(start());
    for (; tries > 0; tries--) {
      await expect(run(name).made).rejects.toMatchObject({ code });
      await expect.poll(left).toEqual([]);
    }
  };
  await fails("secret.mp4", "FILE_NOT_CHOSEN");
  await fails("list.mp4", "transcoder");
  await fails("tight.mp4", "TRANSCODE_SUBOPTIMAL_RESULT", 2);
  // As on a full disk, where the encoder says that all went well
  const real = execFileSync("which", ["ffmpeg"], { encoding: "utf8" }).trim();
  await replaceProgram(
    folder,
    "ffmpeg",
    `${real} "$@"; for last; do :; done; dd if=/dev/null of="\${last#file:}" bs=20000 seek=1`,
  );
  await fails("large.mp4", "TRANSCODE_FFMPEG_ERROR", 2);
});

test("one page at a time; the encoder ends with the page that wanted it", async (context) => {
  context.skip(process.platform === "win32", "Windows starts no scripts");
  const { film, start, openPage, left, folder } = await openComputer();
  await film("tide.mp4", ...LARGE);
  await replaceProgram(folder, "ffmpeg", `echo $PPID > ${folder}/keeper; echo $$ > ${folder}/id; exec sleep 1000`);
  const bridge = start();
  const [first, second] = [openPage(bridge), openPage(bridge)];
  const encoder = async () => {
    const id = Number(await readFile(join(folder, "id"), "utf8").catch(() => 0));
    try {
      return id > 0 && process.kill(id, 0);
    } catch {
      return false;
    }
  };
  const cutOff = first.run("tide.mp4").made.catch(codeOf);
  await expect.poll(encoder).toBe(true);
  await expect(second.run("tide.mp4").made).rejects.toMatchObject({ code: "TRANSCODER_BUSY" });
  first.leave();
  expect(await cutOff, "a page whose line has broken waits for nobody").toBe("desktop");
  await expect.poll(encoder).toBe(false);

  const work = new AbortController();
  const { made } = second.run("tide.mp4", work);
  await expect.poll(encoder).toBe(true);
  work.abort();
  await expect(made).rejects.toMatchObject({ code: "closed" });
  await expect.poll(encoder).toBe(false);

  // Only the keeper is killed, the process between this one and the encoder
  const last = second.run("tide.mp4").made.catch((error: unknown) => error);
  await expect.poll(encoder).toBe(true);
  process.kill(Number(await readFile(join(folder, "keeper"), "utf8")), "SIGKILL");
  expect(await last).toMatchObject({ code: "TRANSCODE_FFMPEG_ERROR" });
  await expect.poll(encoder).toBe(false);
  expect(await left()).toEqual([]);
});

test("where a computer has no encoder, one is loaded only if it is the one that was meant", async (context) => {
  context.skip(process.platform === "win32", "Windows starts no scripts");
  const { folder } = await openComputer();
  const program = "#!/bin/sh\necho it runs\n";
  const server = createServer((_, response) => response.end(program));
  const address = `http://127.0.0.1:${await listen(server, 0)}/`;
  onTestFinished(() => close(server));
  vi.stubEnv("PATH", "");
  onTestFinished(() => void vi.unstubAllEnvs());
  const load = async (sha256: string | undefined) => {
    const source = { address, sha256 };
    const settings = { [`${process.platform}-${process.arch}`]: { ffmpeg: source, ffprobe: source } };
    await writeFile(join(folder, "encoder.json"), JSON.stringify(settings));
    return new BinariesDownloader(folder).download(new AbortController().signal, () => {});
  };
  const loaded = () => readdir(join(folder, "ffbinaries")).catch(() => []);
  await expect(load(undefined)).rejects.toMatchObject({ code: "BINARIES_NOT_INSTALLED" });
  await expect(load("0".repeat(64))).rejects.toMatchObject({ code: "digest" });
  expect(await loaded()).toEqual([]);
  const { ffprobe } = await load(createHash("sha256").update(program).digest("hex"));
  expect(execFileSync(ffprobe, { encoding: "utf8", env: { PATH: "/bin:/usr/bin" } })).toBe("it runs\n");
});

test("the first way to have films made smaller still answers, with the whole film or with a reason", async () => {
  const { film, folder } = await openComputer();
  await film("tide.mp4", ...LARGE);
  await film("small.mp4", ...picture("320x180"), "-r", "10");
  const { page, process } = joinedChannels();
  const host = { folder, isChosen: (path: string) => path.startsWith(folder) };
  const machine = { cores: 4, memory: 4 * 1024 ** 3 };
  onTestFinished(transcodingProcessor(process, host, machine));
  const { transcode } = transcodingFactory(page);
  const run = (path: string, cancels = false) =>
    transcode(
      path,
      () => {},
      (cancel) => cancels && cancel(),
    );
  await expect(run("/etc/hostname")).rejects.toMatchObject({ code: "ERROR_FILE_ACCESS" });
  await expect(run(join(folder, "small.mp4"))).rejects.toMatchObject({ code: "UNHANDLED_ERROR" });
  await expect(run(join(folder, "tide.mp4"), true)).rejects.toMatchObject({ code: "TRANSCODE_ABORT" });
  const { p720 } = await run(join(folder, "tide.mp4"));
  expect(Buffer.from(p720!).toString("latin1", 4, 8)).toBe("ftyp");
});
