/**
 * Where the two programs are that make films smaller: those of the computer, or else what `encoder.json` in the data folder names for its
 * system, each with its address and the SHA-256 of its bytes. Without a digest nothing is loaded, and nothing else is ever started.
 */
import { createHash } from "node:crypto";
import { access, chmod, constants, mkdir, readFile } from "node:fs/promises";
import { delimiter, isAbsolute, join } from "node:path";
import { CodedError } from "../src/base/coded-error";
import type { Programs } from "./encoder";
import { writeWhole } from "./saved-files";

const NAMES = ["ffmpeg", "ffprobe"] as const;
const ENDING = process.platform === "win32" ? ".exe" : "";
/** Bytes. Whatever is larger is none of these programs. */
const LARGEST = 512 * 1024 ** 2;

interface Source {
  readonly address: string;
  readonly sha256: string;
}

export class BinariesDownloader {
  readonly #settings: string;
  /** For the programs that were downloaded. */
  readonly folder: string;
  #downloaded: Programs | undefined;

  constructor(dataFolder: string) {
    this.#settings = join(dataFolder, "encoder.json");
    this.folder = join(dataFolder, "ffbinaries");
  }

  /** `progress` gets percents. Fails with "BINARIES_NOT_INSTALLED" when there are none, and none can be had. */
  async download(signal: AbortSignal, progress: (percent: number) => void): Promise<Programs> {
    // Somebody may have taken them away meanwhile
    const isThere = this.#downloaded && (await Promise.all(Object.values(this.#downloaded).map(canStart)));
    if (this.#downloaded && isThere?.every(Boolean)) return this.#downloaded;
    const [ffmpeg, ffprobe] = await Promise.all(NAMES.map(installed));
    this.#downloaded = ffmpeg && ffprobe ? { ffmpeg, ffprobe } : await this.#load(signal, progress);
    return this.#downloaded;
  }

  async #load(signal: AbortSignal, progress: (percent: number) => void): Promise<Programs> {
    const sources = await this.#sources();
    await mkdir(this.folder, { recursive: true });
    const paths: string[] = [];
    for (const [index, name] of NAMES.entries()) {
      const path = join(this.folder, `${name}${ENDING}`);
      const isWhole = (await readFile(path).then(digestOf, () => "")) === sources[name].sha256;
      const report = (done: number) => progress(((index + done) / NAMES.length) * 100);
      if (!isWhole) await writeWhole(path, checked(sources[name], signal, report));
      await chmod(path, 0o700);
      paths.push(path);
    }
    const [ffmpeg = "", ffprobe = ""] = paths;
    return { ffmpeg, ffprobe };
  }

  async #sources(): Promise<Readonly<Record<(typeof NAMES)[number], Source>>> {
    try {
      const settings = JSON.parse(await readFile(this.#settings, "utf8")) as Readonly<Record<string, object>>;
      const sources = settings[`${process.platform}-${process.arch}`] as Readonly<Record<string, Partial<Source>>>;
      const read = (name: string): Source => {
        const { address = "", sha256 = "" } = sources[name] ?? {};
        if (!/^https?:$/.test(new URL(address).protocol) || !/^[\da-f]{64}$/.test(sha256)) throw new TypeError(name);
        return { address, sha256 };
      };
      return { ffmpeg: read("ffmpeg"), ffprobe: read("ffprobe") };
    } catch (cause) {
      throw new CodedError("BINARIES_NOT_INSTALLED", { cause });
    }
  }
}

/** The program's bytes. Fails at their end when they aren't those that were meant, so that they never get their name. */
async function* checked(
  { address, sha256 }: Source,
  signal: AbortSignal,
  progress: (done: number) => void,
): AsyncGenerator<Uint8Array> {
  const response = await fetch(address, { signal });
  if (!response.ok || !response.body) throw new CodedError(response.status);
  const length = Number(response.headers.get("content-length"));
  const digest = createHash("sha256");
  let loaded = 0;
  for await (const bytes of response.body as unknown as AsyncIterable<Uint8Array>) {
    digest.update(bytes);
    loaded += bytes.length;
    if (loaded > LARGEST) throw new CodedError("size");
    if (length >= loaded) progress(loaded / length);
    yield bytes;
  }
  if (digest.digest("hex") !== sha256) throw new CodedError("digest");
}

function digestOf(bytes: Uint8Array): string {
  return createHash("sha256").update(bytes).digest("hex");
}

/** By its whole path: by its name alone some systems start what lies in the folder that they are in. */
async function installed(name: string): Promise<string | undefined> {
  for (const folder of (process.env["PATH"] ?? "").split(delimiter).filter(isAbsolute)) {
    const path = join(folder, `${name}${ENDING}`);
    if (await canStart(path)) return path;
  }
  return undefined;
}

function canStart(path: string): Promise<boolean> {
  return access(path, constants.X_OK).then(
    () => true,
    () => false,
  );
}
