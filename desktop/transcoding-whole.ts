/**
 * The first way in which pages had films made smaller: this process decides whether it is worth it, and hands over the whole film at once. The
 * pages of today use `transcoding.ts`; both have the same encoder.
 */
import { randomUUID } from "node:crypto";
import { mkdir, readFile, rm, stat } from "node:fs/promises";
import { join } from "node:path";
import { CodedError, codeOf } from "../src/base/coded-error";
import { MOST, preCheck } from "../src/base/film-probe";
import type { PageChannels } from "../src/page/desktop-channels";
import { encode, inspect, type Film, type Programs } from "./encoder";
import { BinariesDownloader } from "./encoder-programs";
import type { DesktopHost } from "./index";
import { PART } from "./saved-files";
import { checkRequirements, FOLDER, thisMachine, type Machine } from "./transcoding";

/** Bytes that have to be free for the programs. */
const PROGRAMS = 1024 ** 3;
/** Codes that a page hears as they are. Whatever else fails is an "UNHANDLED_ERROR". */
const NAMED = new Set<unknown>(["ERROR_FILE_ACCESS", "FFBIN_NOT_DOWNLOADED", "VERTICAL_VIDEO_NOT_SUPPORTED"]);

/** Answers "transcode-binaries-request" until the returned function is called. */
export function binariesDownloader(page: PageChannels, dataFolder: string, machine: Machine = thisMachine): () => void {
  const binaries = new BinariesDownloader(dataFolder);
  const end = new AbortController();
  const isFit = checkRequirements(machine, PROGRAMS, dataFolder).catch(() => false);
  const load = async () => {
    try {
      if (!(await isFit)) throw new CodedError("REQUIREMENTS_NOT_MET");
      await binaries.download(end.signal, (percent) => page.send("transcode-binaries-progress", percent));
      page.send("transcode-binaries-progress", 100);
      page.send("transcode-binaries-ready", undefined);
    } catch (error) {
      page.send("transcode-binaries-error", { message: String(codeOf(error, "FFBIN_DOWNLOAD_ERROR")) });
    }
  };
  const leave = page.listen("transcode-binaries-request", () => void load());
  return () => {
    leave();
    end.abort();
  };
}

/** Answers "transcode-video-request" until the returned function is called. One film at a time. */
export function transcodingProcessor(
  page: PageChannels,
  host: Pick<DesktopHost, "folder" | "isChosen">,
  machine: Machine = thisMachine,
): () => void {
  const binaries = new BinariesDownloader(host.folder);
  const folder = join(host.folder, FOLDER);
  let work = new AbortController();
  let last = Promise.resolve();
  let isOver = false;
  const fail = (code: string) => page.send("transcode-video-error", { message: code });

  const run = async (path: unknown) => {
    if (isOver) return;
    const { signal } = (work = new AbortController());
    try {
      if (typeof path !== "string" || !host.isChosen(path)) throw new CodedError("ERROR_FILE_ACCESS");
      const { size } = await stat(path).catch((cause: unknown) => {
        throw new CodedError("ERROR_FILE_ACCESS", { cause });
      });
      if (!(await checkRequirements(machine, size, host.folder))) return fail("REQUIREMENTS_NOT_MET");
      const programs = await binaries
        .download(signal, () => {})
        .catch((cause: unknown) => {
          throw new CodedError("FFBIN_NOT_DOWNLOADED", { cause });
        });
      const film = await worthwhile(programs, path, signal);
      const part = join(folder, `transvideo-${randomUUID()}${PART}`);
      await mkdir(folder, { recursive: true });
      page.send("transcode-video-start", undefined);
      try {
        const progress = (percent: number) => page.send("transcode-video-progress", percent);
        await encode(programs, path, part, { ...film, probe: MOST }, signal, progress);
        page.send("transcode-video-result", { p720: new Uint8Array(await readFile(part)) });
      } catch {
        page.send("transcode-video-progress", 100);
        fail(signal.aborted ? "TRANSCODE_ABORT" : "TRANSCODE_ERROR");
        fail("NO_TRANSCODED");
      } finally {
        await rm(part, { force: true });
      }
    } catch (error) {
      const code = codeOf(error);
      fail(NAMED.has(code) ? String(code) : "UNHANDLED_ERROR");
    }
  };
  const ends = [
    page.listen("transcode-video-request", (path) => void (last = last.then(() => run(path)))),
    page.listen("transcode-video-stop", () => work.abort()),
  ];
  return () => {
    for (const leave of ends) leave();
    isOver = true;
    work.abort();
  };
}

async function worthwhile(programs: Programs, path: string, signal: AbortSignal): Promise<Film> {
  const film = await inspect(programs, path, signal).catch((cause: unknown) => {
    const isSilent = codeOf(cause) === "FFPROBE_MISSING_VIDEO_STREAM";
    throw new CodedError(isSilent ? "NO_VIDEO_STREAM" : "ERROR_FILE_ACCESS", { cause });
  });
  const reason = preCheck(film.probe);
  if (reason) throw new CodedError(reason);
  return film;
}
