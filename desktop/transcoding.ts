/**
 * Makes films smaller for pages before they upload them, one at a time. The smaller film goes to its page piece by piece; when an upload is
 * chosen again within some hours, it is still there.
 */
import { randomUUID } from "node:crypto";
import { mkdir, open, readdir, rename, rm, stat, statfs, type FileHandle } from "node:fs/promises";
import { cpus, totalmem } from "node:os";
import { join } from "node:path";
import { CodedError, codeOf } from "../src/base/coded-error";
import type { PageChannels } from "../src/page/desktop-channels";
import { encode, inspect, type Film, type Programs } from "./encoder";
import { BinariesDownloader } from "./encoder-programs";
import type { DesktopHost } from "./index";
import { PART } from "./saved-files";

type TranscodingHost = Pick<DesktopHost, "folder" | "isChosen">;

/** What the encoder needs of a computer: processors, GB of memory, and that many times the space of what it works on. */
const REQUIREMENTS = { cores: 4, memory: 4, space: 1.5 };
/** Bytes that the programs take. */
const PROGRAMS = 100 * 1024 ** 2;
/** Bytes of a piece. A page may ask for any, and gets a copy of it. */
const LARGEST = 16 * 1024 ** 2;
/** Milliseconds for which a film waits for its upload to go on; servers don't wait longer either. */
const LASTS = 12 * 60 * 60 * 1000;
const CLOSED = "TRANSCODE_CHUNK_FILE_MISSING";

export const FOLDER = "transcoding";

export interface Machine {
  readonly cores: number;
  /** Bytes. */
  readonly memory: number;
}

export const thisMachine: Machine = { cores: cpus().length, memory: totalmem() };

/** `spaceBase`: bytes that will be worked on in the folder. */
export async function checkRequirements(
  { cores, memory }: Machine,
  spaceBase: number,
  folder: string,
): Promise<boolean> {
  if (cores < REQUIREMENTS.cores || Math.round(memory / 1024 ** 3) < REQUIREMENTS.memory) return false;
  await mkdir(folder, { recursive: true });
  const { bavail, bsize } = await statfs(folder);
  return bavail * bsize > REQUIREMENTS.space * spaceBase;
}

export class Bridge {
  readonly #host: TranscodingHost;
  readonly machine: Machine;
  readonly #binaries: BinariesDownloader;
  readonly folder: string;
  /** From its start until its page closes it; meanwhile other pages are refused. */
  #task: { readonly page: PageChannels; readonly work: BridgeTask } | undefined;
  /** Settles when nothing is left of what was given up. */
  #tidied: Promise<unknown>;

  constructor(host: TranscodingHost, machine = thisMachine) {
    this.#host = host;
    this.machine = machine;
    this.#binaries = new BinariesDownloader(host.folder);
    this.folder = join(host.folder, FOLDER);
    this.#tidied = this.#tidy();
  }

  /** Answers a page until the returned function is called. */
  serve(page: PageChannels): () => void {
    const own = () => (this.#task?.page === page ? this.#task.work : undefined);
    const end = (isPurged: boolean) => {
      const work = own();
      if (!work) return;
      this.#task = undefined;
      const closed = work.close(isPurged);
      this.#tidied = this.#tidied.then(() => closed);
    };
    /**
     * Runs a step of the page's task, and tells how it went. A step that fails ends the task. Once the page has closed
     * its task it hears nothing more of it: its next one would take the answer for its own.
     */
    const answer = async (
      step: string,
      run: (work: BridgeTask) => Promise<unknown>,
      result: "Result" | "Finished" = "Result",
    ) => {
      const work = own();
      try {
        if (!work) throw new CodedError(CLOSED);
        const words = await run(work);
        if (!work.isOver) page.send(`Transcoder:${step}:${result}`, words);
      } catch (error) {
        if (work?.isOver) return;
        end(false);
        page.send(`Transcoder:${step}:Error`, codeOf(error, "TRANSCODE_FFMPEG_ERROR"));
      }
    };
    const give = async (from: number, to: number) => {
      const piece = `Transcoder:Transcode:Chunk[${from}:${to}]` as const;
      const work = own();
      try {
        if (!work) throw new CodedError(CLOSED);
        const bytes = await work.read(from, to);
        if (own() === work) page.send(`${piece}:Result`, bytes);
      } catch (error) {
        if (own() !== work) return;
        // The smaller film is removed: whoever chooses the film again shall not get a damaged one
        if (work && !work.isOver) end(true);
        page.send(`${piece}:Error`, codeOf(error));
      }
    };
    const report = (step: string) => (percent: number) => page.send(`Transcoder:${step}:Progress`, percent);

    const ends = [
      page.listen("Transcoder:InitTask", (id) => {
        end(false);
        if (this.#task) return page.send("Transcoder:Binaries:Error", "TRANSCODER_BUSY");
        this.#task = { page, work: new BridgeTask(this, this.#host, id) };
        void answer("Binaries", (work) => this.#prepare(work, report("Binaries")), "Finished");
      }),
      page.listen("Transcoder:Probe", (path) => void answer("Probe", async (work) => (await work.look(path)).probe)),
      page.listen("Transcoder:Transcode", (path) => {
        const start = () => page.send("Transcoder:Transcode:Start", undefined);
        void answer("Transcode", (work) => work.transcode(path, start, report("Transcode")));
      }),
      page.listen("Transcoder:Transcode:Chunk", (range) => {
        const { from, to } = (range ?? {}) as { readonly from?: unknown; readonly to?: unknown };
        if (typeof from === "number" && typeof to === "number") void give(from, to);
      }),
      page.listen("Transcoder:Transcode:Stop", () => {
        own()?.stop();
        page.send("Transcoder:Transcode:Stopped", undefined);
      }),
      page.listen("Transcoder:CloseTask", (isPurged) => end(isPurged === true)),
    ];
    return () => {
      for (const leave of ends) leave();
      end(false);
    };
  }

  async #prepare(work: BridgeTask, progress: (percent: number) => void): Promise<void> {
    await this.#tidied;
    await this.#tidy();
    if (!(await checkRequirements(this.machine, PROGRAMS, this.#host.folder)))
      throw new CodedError("BINARIES_REQUIREMENTS");
    work.programs = await this.#binaries.download(work.signal, progress);
  }

  /** Removes films that were cut off half way, and those for which nobody has come back. */
  async #tidy(): Promise<void> {
    for (const name of await readdir(this.folder).catch(() => [])) {
      const path = join(this.folder, name);
      const isOld = async () => (await stat(path)).mtimeMs + LASTS < Date.now();
      if (name.endsWith(PART) || (await isOld().catch(() => false))) await rm(path, { force: true }).catch(() => {});
    }
  }
}

/** One for all pages of a shell: they share the processors. */
const bridges = new WeakMap<object, Bridge>();

export function serveTranscoding(page: PageChannels, host: TranscodingHost): () => void {
  const bridge = bridges.get(host) ?? new Bridge(host);
  bridges.set(host, bridge);
  return bridge.serve(page);
}

class BridgeTask {
  readonly #bridge: Bridge;
  readonly #host: TranscodingHost;
  /** Where the smaller film lies, once it is whole. */
  readonly #output: string;
  readonly #life = new AbortController();
  programs: Programs | undefined;
  #path: string | undefined;
  #film: Promise<Film> | undefined;
  #isEncoding = false;
  #file: Promise<FileHandle> | undefined;

  constructor(bridge: Bridge, host: TranscodingHost, id: unknown) {
    this.#bridge = bridge;
    this.#host = host;
    // A file has the same id whenever it is chosen, so its smaller film is found again. But the page may send anything,
    // and this becomes a file's name
    const name = typeof id === "string" && /^[1-9A-HJ-NP-Za-km-z]{32,44}$/.test(id) ? id : randomUUID();
    this.#output = join(bridge.folder, `transcoding-${name}.temp.mp4`);
  }

  get signal(): AbortSignal {
    return this.#life.signal;
  }

  get isOver(): boolean {
    return this.signal.aborted;
  }

  async look(path: unknown): Promise<Film> {
    try {
      this.#film ??= inspect(this.#programs, this.#chosen(path), this.signal);
      return await this.#film;
    } catch (error) {
      throw codeOf(error) === "ENOENT" ? new CodedError("PROBE_BINARIES_DISAPPEARED", { cause: error }) : error;
    }
  }

  /** Settles with the size of the smaller film in bytes. */
  async transcode(path: unknown, started: () => void, progress: (percent: number) => void): Promise<number> {
    const input = this.#chosen(path);
    if (this.#isEncoding) throw new CodedError("TRANSCODER_BUSY");
    this.#isEncoding = true;
    const { size } = await stat(input);
    if (!(await checkRequirements(this.#bridge.machine, size, this.#bridge.folder)))
      throw new CodedError("TRANSCODE_REQUIREMENTS");
    const earlier = await stat(this.#output).catch(() => undefined);
    if (earlier) return earlier.size;
    const film = await this.look(input);
    const part = `${this.#output}.${randomUUID()}${PART}`;
    try {
      started();
      await encode(this.#programs, input, part, film, this.signal, progress);
      progress(100);
      const result = await sizeOnDisk(part);
      if (result > size) throw new CodedError("TRANSCODE_SUBOPTIMAL_RESULT");
      this.signal.throwIfAborted();
      await rename(part, this.#output);
      return result;
    } catch (error) {
      await rm(part, { force: true });
      throw String(codeOf(error)).startsWith("TRANSCODE_")
        ? error
        : new CodedError("TRANSCODE_FFMPEG_ERROR", { cause: error });
    }
  }

  /** From the first byte up to the last, which isn't part of it. */
  async read(from: number, to: number): Promise<Uint8Array> {
    if (this.isOver) throw new CodedError(CLOSED);
    const length = to - from;
    if (![from, to].every(Number.isSafeInteger) || from < 0 || length <= 0 || length > LARGEST)
      throw new CodedError("TRANSCODE_CHUNK_READ");
    try {
      this.#file ??= open(this.#output);
      const bytes = new Uint8Array(length);
      const { bytesRead } = await (await this.#file).read(bytes, 0, length, from);
      if (bytesRead !== length) throw new RangeError("The film is shorter");
      return bytes;
    } catch (cause) {
      throw new CodedError(this.isOver ? CLOSED : "TRANSCODE_CHUNK_READ", { cause });
    }
  }

  stop(): void {
    this.#life.abort();
  }

  async close(isPurged: boolean): Promise<void> {
    this.stop();
    await this.#file?.then((file) => file.close()).catch(() => {});
    if (isPurged) await rm(this.#output, { force: true }).catch(() => {});
  }

  get #programs(): Programs {
    if (!this.programs) throw new CodedError("BINARIES_NOT_INSTALLED");
    return this.programs;
  }

  #chosen(path: unknown): string {
    if (typeof path !== "string" || !this.#host.isChosen(path)) throw new CodedError("FILE_NOT_CHOSEN");
    this.#path ??= path;
    if (path !== this.#path) throw new CodedError("TRANSCODER_BUSY");
    return path;
  }
}

/** The size of a file, once its bytes are on the disk: a computer that loses its power after this finds them again. */
async function sizeOnDisk(path: string): Promise<number> {
  const file = await open(path, "r+");
  try {
    await file.sync();
    return (await file.stat()).size;
  } finally {
    await file.close();
  }
}
