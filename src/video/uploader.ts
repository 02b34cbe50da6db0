/**
 * Brings one file to one video server in pieces, over any line: a piece that doesn't arrive is sent again until it does, and a file that is
 * chosen again within twelve hours, also after a reload, goes on where it stopped. `sdk.peertubeHandler.uploader` makes it.
 */
import { base58 } from "@scure/base";
import { sha256 } from "@noble/hashes/sha2.js";
import { utf8ToBytes } from "@noble/hashes/utils.js";
import { CodedError } from "../base/coded-error";
import { makeid } from "../base/ids";
import { Scope } from "../base/scope";
import type { DeviceStorage } from "../page/device-storage";
import { fieldsOf } from "../page/device-record";
import type { Sending } from "../page/sending";
import { text, texts } from "../payloads/reading";
import { statusOf } from "./requests";

/** What was chosen, or what the desktop has made of it: then only `chunkRequestor` can read it. */
export interface VideoFile {
  readonly name: string;
  readonly size: number;
  readonly type: string;
  readonly lastModified: number;
}

/** What an upload needs of its server. */
export interface UploadServer {
  readonly host: string;
  /** Answers the new upload's id; nothing when the server has one of that name already, whose id it doesn't tell. */
  start(file: VideoFile, name: string, title: string, signal: AbortSignal): Promise<string | undefined>;
  /** Fails with "network" or a status. */
  proceed(chunk: Chunk, watch: Watch): Promise<Progress>;
  cancel(uploadId: string): Promise<void>;
  /** Ids of the account's newest videos with that title. */
  called(title: string): Promise<readonly string[]>;
  link(id: string, isAudio: boolean): string;
}

export interface Chunk {
  readonly uploadId: string;
  readonly data: Blob;
  readonly position: number;
  readonly size: number;
}

type Watch = Required<Pick<Sending, "progress" | "signal">>;

export type Progress =
  | { readonly responseType: "resume_upload"; readonly received?: number | undefined }
  | { readonly responseType: "upload_end"; readonly videoLink: string }
  | { readonly responseType: "not_found" };

export interface UploadHooks {
  /** Gets the part that has arrived, 0 to 1. */
  loadProgress?(done: number): void;
  /** The line is gone, and comes back by itself; or it has come back. */
  waiting?(isWaiting: boolean): void;
  /** Bytes of the next piece, a multiple of 256. */
  chunkScalingCalculator?(): number;
  chunkRequestor?(start: number, end: number): Promise<Blob>;
}

export interface UploadPlace {
  readonly storage: DeviceStorage;
  readonly address: string;
  /** The server for a new upload, or the one that has a part of it already. */
  server(host?: string): Promise<UploadServer>;
}

interface Resumed {
  readonly uploadHost: string;
  readonly uploadId: string;
  readonly resumeFrom: number;
  readonly lastOperation: number;
  readonly title: string;
  /** Videos with the same title that were there before it. */
  readonly others: readonly string[];
  /** The last piece has been sent, so it may be whole although nobody has said so. */
  readonly isSent: boolean;
}

const FIRST_CHUNK = 256;
const PREFIX = "resumable_";
/** Milliseconds. */
const LASTS = 12 * 60 * 60 * 1000;
const PAUSE = 2000;
/** Letters that servers take as a video's name. */
const MOST_NAME = 120;
/** An upload begins anew so many times: a server that forgets the file again and again never gets it. */
const MOST_STARTS = 3;
/** After so many tries without an answer another server is thought of. */
const MOST_SILENT = 15;
/** Failures that pass: the server wasn't heard, or was asked too often. */
const LINE = new Set<string | number>(["network", 429]);
/**
 * While pieces are sent these pass, too: the server is busy or not ready for this piece. It says 423 as long as it
 * waits for the rest of one that was cut off.
 */
const PASSING = new Set<string | number>([...LINE, 403, 409, 422, 423, 503]);

export class VideoUploader {
  readonly #file: VideoFile;
  readonly #hooks: UploadHooks;
  readonly #place: UploadPlace;
  readonly #life = new Scope();
  /** An id that is made of the file, and what follows the first dot of its name. */
  readonly #name: readonly [id: string, ending: string];
  #key = "";
  #server: UploadServer | undefined;
  #uploadId = "";
  /** An earlier try has begun the upload, and its server hasn't been heard since. */
  #isResumed = false;
  /** Bytes that the server has confirmed. */
  #arrived = 0;
  /** The last piece was sent, and may have arrived. */
  #isSent = false;
  /** The server has answered the last piece with 422: it can't read the file. Some can a moment later. */
  #isUnreadable = false;
  #isDropped = false;

  constructor(file: VideoFile, hooks: UploadHooks, place: UploadPlace) {
    this.#file = file;
    this.#hooks = hooks;
    this.#place = place;
    this.#name = [`video_${getUniqueFileId(file)}`, /\..*$/s.exec(file.name)?.[0] ?? ""];
  }

  /** Answers the video's link. Fails with "cancel" once it was ended from here. */
  async uploadChunked(): Promise<string> {
    forgetOld(this.#place.storage);
    try {
      for (let tries = MOST_STARTS; tries > 0; tries--) {
        const link = await this.#run().catch((error: unknown) => {
          // An earlier try's server doesn't go on with the upload. What it has is lost, but the file can be sent again
          if (this.#life.closed || !this.#isResumed || !isFinal(error)) throw error;
        });
        if (link) return link;
        this.#forget();
      }
      throw new CodedError("uploaderror");
    } catch (error) {
      if (this.#life.closed) throw new CodedError("cancel", { cause: error });
      throw error;
    }
  }

  /** The person doesn't want it any more: the server drops what it has. */
  async cancel(): Promise<void> {
    if (this.#life.closed) return;
    this.#isDropped = true;
    this.#life.close();
    this.#forget();
    if (this.#uploadId) await this.#server?.cancel(this.#uploadId);
  }

  /** Stops. The file goes on from here when it is chosen again. */
  destroy(): void {
    this.#life.close();
  }

  /** Answers nothing when it has to begin anew: the server has forgotten it, or never said that it was whole. */
  async #run(): Promise<string | undefined> {
    const { signal } = this.#life;
    const { size } = this.#file;
    const name = this.#file.name.slice(0, MOST_NAME);
    const found = this.#find();
    this.#isResumed = found !== undefined;
    this.#isSent = found?.isSent ?? false;
    const server = (this.#server = await this.#place.server(found?.uploadHost));
    this.#key = `${PREFIX}${server.host}_${this.#place.address}_${this.#name.join("")}`;
    const others = found?.others ?? (await server.called(name).catch(() => []));
    this.#uploadId = found?.uploadId ?? (await this.#start(name));
    let position = (this.#arrived = found?.resumeFrom ?? 0);
    let length = FIRST_CHUNK;
    if (!found) this.#keep(position, others);
    while (position < size) {
      signal.throwIfAborted();
      const end = Math.min(position + length, size);
      const data = await this.#read(position, end);
      // Noted before the last piece goes out: the page may close before its answer comes
      if (end === size) this.#keep(position, others, true);
      const answer = await this.#send(data, position);
      this.#isResumed = false;
      if (answer.responseType === "upload_end") {
        this.#forget();
        return answer.videoLink;
      }
      if (answer.responseType === "not_found") {
        if (!this.#isUnreadable) break;
        // The server has dropped a file that it can't read, and would do so again
        this.#forget();
        throw new CodedError(415);
      }
      // A piece that was cut off may have arrived in part
      position = Math.min(end, Math.max(answer.received ?? end, position));
      this.#keep(position, others);
      this.#hooks.loadProgress?.(position / size);
      length = this.#hooks.chunkScalingCalculator?.() ?? FIRST_CHUNK;
    }
    // The server doesn't know the upload any more. If all of it was sent, it may be done, and only the answer was lost.
    // Then there is a video of that name that wasn't there before
    const mayBeWhole = this.#isSent || position === size;
    const fresh = mayBeWhole && (await server.called(name).catch(() => [])).find((id) => !others.includes(id));
    if (!fresh) return undefined;
    this.#forget();
    return server.link(fresh, this.#file.type.startsWith("audio/"));
  }

  /** Answers the new upload's id. */
  async #start(title: string): Promise<string> {
    const { signal } = this.#life;
    const [id, ending] = this.#name;
    const ask = (more: () => string) =>
      this.#insist(LINE, (server) => server.start(this.#file, `${id}${more()}${ending}`, title, signal));
    // Without an id the server knows the name: the answer to an earlier start was lost, and that upload can't be found
    // any more. So this one gets another name
    const uploadId = (await ask(() => "")) ?? (await ask(() => `_${makeid()}`));
    if (!uploadId) throw new CodedError("uploaderror");
    return uploadId;
  }

  async #read(start: number, end: number): Promise<Blob> {
    const { chunkRequestor } = this.#hooks;
    if (chunkRequestor) return this.#life.wait(chunkRequestor(start, end));
    const file: unknown = this.#file;
    if (!(file instanceof Blob)) throw new CodedError("videonotselected");
    return file.slice(start, end);
  }

  #send(data: Blob, position: number): Promise<Progress> {
    const { signal } = this.#life;
    const { size } = this.#file;
    const progress = (done: number) => this.#hooks.loadProgress?.((position + done * data.size) / size);
    return this.#insist(PASSING, async (server) => {
      // A file that was moved or changed fails just as a broken line does, but no connection brings it back. In Firefox
      // such a request never ends
      await data
        .slice(0, 1)
        .arrayBuffer()
        .catch((cause: unknown) => {
          throw new CodedError("videonotselected", { cause });
        });
      try {
        return await server.proceed({ uploadId: this.#uploadId, data, position, size }, { progress, signal });
      } catch (error) {
        const isLast = position + data.size === size;
        if (isLast && statusOf(error) === "network") this.#isSent = true;
        if (isLast && statusOf(error) === 422) this.#isUnreadable = true;
        throw error;
      }
    });
  }

  /** Asks until it gets through. Failures that no repetition can change are passed on. */
  async #insist<Answer>(
    passing: ReadonlySet<string | number>,
    ask: (server: UploadServer) => Promise<Answer>,
  ): Promise<Answer> {
    const { signal } = this.#life;
    let isWaiting = false;
    for (let silent = 1; ; silent++) {
      signal.throwIfAborted();
      try {
        if (!this.#server) throw new CodedError("host");
        const answer = await ask(this.#server);
        if (isWaiting) this.#hooks.waiting?.(false);
        return answer;
      } catch (error) {
        const status = statusOf(error);
        if (signal.aborted || !passing.has(status)) throw error;
        if (status !== "network") silent = 0;
        else if (silent % MOST_SILENT === 0 && (await this.#isLeftBehind()))
          throw new CodedError("host", { cause: error });
        // A server that was asked too often listens again in a moment. Any other stop may last, and people shall see why
        const isCut = status !== 429;
        if (isCut !== isWaiting) this.#hooks.waiting?.(isCut);
        isWaiting = isCut;
        this.#hooks.loadProgress?.(this.#arrived / this.#file.size);
        await this.#pause();
      }
    }
  }

  /** Whether the network sends new uploads to another server by now, and that one answers. */
  async #isLeftBehind(): Promise<boolean> {
    if (!this.#isResumed) return false;
    try {
      const active = await this.#place.server();
      if (active.host === this.#server?.host) return false;
      await active.called("");
      return true;
    } catch {
      return false;
    }
  }

  /** Shorter when the connection returns. */
  #pause(): Promise<void> {
    const pause = this.#life.child();
    return new Promise((resolve) => {
      pause.own(resolve);
      pause.timeout(() => pause.close(), PAUSE);
      pause.listen(window, "online", () => pause.close());
    });
  }

  #find(): Resumed | undefined {
    const { storage, address } = this.#place;
    const ending = `_${address}_${this.#name.join("")}`;
    const key = keysIn(storage).find((one) => one.endsWith(ending));
    return key === undefined ? undefined : resumed(storage.getItem(key));
  }

  #keep(resumeFrom: number, others: readonly string[], isSent = false): void {
    this.#arrived = resumeFrom;
    if (this.#isDropped) return;
    const { host: uploadHost = "" } = this.#server ?? {};
    const { name: title } = this.#file;
    const now = { uploadHost, uploadId: this.#uploadId, resumeFrom, lastOperation: Date.now() };
    const record: Resumed = { ...now, title, others, isSent };
    this.#place.storage.setItem(this.#key, JSON.stringify(record));
  }

  #forget(): void {
    if (this.#key) this.#place.storage.removeItem(this.#key);
  }
}

/**
 * Whether it fails however often it is tried: the server has left the network, doesn't let the account in any more, or
 * doesn't want this upload.
 */
function isFinal(error: unknown): boolean {
  const status = statusOf(error);
  return status === "host" || status === "tessarineAuth" || (Number(status) >= 400 && Number(status) < 500);
}

/** The same for the same file, whenever it is chosen. */
export function getUniqueFileId({ lastModified, name, size, type }: VideoFile): string {
  return base58.encode(sha256(utf8ToBytes(JSON.stringify({ lastModified, name, size, type }))));
}

/** Names of the person's files that go on when they are chosen again. */
export function unfinishedUploads(storage: DeviceStorage, address: string): readonly string[] {
  const own = keysIn(storage).filter((key) => key.includes(`_${address}_`));
  return own.flatMap((key) => resumed(storage.getItem(key))?.title || []);
}

function keysIn(storage: DeviceStorage): readonly string[] {
  return storage.keys().filter((key) => key.startsWith(PREFIX));
}

function forgetOld(storage: DeviceStorage): void {
  for (const key of keysIn(storage)) if (!resumed(storage.getItem(key))) storage.removeItem(key);
}

/** Nothing once its server has surely dropped it. */
function resumed(stored: string | null): Resumed | undefined {
  const { uploadHost, uploadId, resumeFrom, lastOperation, title, others, isSent } = fieldsOf(stored) ?? {};
  if (!text(uploadId) || Number(lastOperation) + LASTS < Date.now()) return undefined;
  return {
    uploadHost: text(uploadHost),
    uploadId: text(uploadId),
    resumeFrom: Number(resumeFrom) || 0,
    lastOperation: Number(lastOperation),
    title: text(title),
    others: texts(others),
    isSent: isSent === true,
  };
}
