/**
 * Has the desktop's own process make a video smaller before it travels. The upload window asks for it, one file at a time: the process's
 * messages don't say to which they belong.
 */
import type { Probe } from "../base/film-probe";
import type { OnDemand } from "../base/on-demand";
import { CodedError } from "../base/coded-error";
import { Scope } from "../base/scope";
import type { Application } from "../frame/application";
import type { DesktopChannels } from "../page/desktop-channels";
import type { Transcoded, TranscodingWatch } from "./transcoding";
import { getUniqueFileId } from "./uploader";

declare module "../page/desktop-channels" {
  interface Channels {
    "Transcoder:InitTask": { told: string };
    "Transcoder:Binaries": { told: undefined };
    /** Where the film lies. */
    "Transcoder:Probe": { told: string };
    "Transcoder:Transcode": { told: string };
    "Transcoder:Transcode:Chunk": { told: { readonly from: number; readonly to: number } };
    "Transcoder:Transcode:Stop": { told: undefined };
    /** Whether what was made goes, too. */
    "Transcoder:CloseTask": { told: boolean };
    "Transcoder:Transcode:Start": { heard: undefined };
    /** Percents. */
    [progress: `Transcoder:${string}:Progress`]: { heard: number };
    [result: `Transcoder:${string}:Result`]: { heard: unknown };
    [finished: `Transcoder:${string}:Finished`]: { heard: undefined };
    [stopped: `Transcoder:${string}:Stopped`]: { heard: undefined };
    [error: `Transcoder:${string}:Error`]: { heard: unknown };
  }
}

declare module "../frame/services" {
  interface PlatformSdk {
    readonly transcoder: OnDemand<DesktopTranscoder>;
  }
}

/** Milliseconds in which the process has to hand over a piece, and to end. */
const PIECE = 30_000;
const END = 7000;

export default class DesktopTranscoder {
  readonly #shell: Application["shell"];

  constructor({ shell }: Pick<Application, "shell">) {
    this.#shell = shell;
  }

  /** Nothing when the file goes as it was chosen. Fails with the process's code when it couldn't be made smaller. */
  async run(file: File, { preCheck, progress, signal }: TranscodingWatch): Promise<Transcoded | undefined> {
    const { channels } = this.#shell;
    const path = await channels?.pathOf?.(file);
    if (!channels || !path) return undefined;
    signal.throwIfAborted();
    const task = new Task(channels);
    const cancel = () => void task.close(true).catch(() => {});
    signal.addEventListener("abort", cancel, { once: true });
    try {
      const id = getUniqueFileId(file);
      const prepare = () => {
        channels.send("Transcoder:InitTask", id);
        channels.send("Transcoder:Binaries", undefined);
      };
      await task.ask("Binaries", prepare, "Finished", (done) => progress("binaries", done));
      const probe = (await task.ask("Probe", () => channels.send("Transcoder:Probe", path))) as Probe;
      if (preCheck(probe)) {
        void task.close(false).catch(() => {});
        return undefined;
      }
      progress("processing", 0);
      const begin = () => channels.send("Transcoder:Transcode", path);
      const size = await task.ask("Transcode", begin, "Result", (done) => progress("processing", done));
      // When the upload is broken off, what was made stays for when the same film is chosen again
      const keep = () => void task.close(false).catch(() => {});
      signal.addEventListener("abort", keep, { once: true });
      return {
        resultSize: Number(size),
        getChunk: (from, to) => task.read(from, to),
        close() {
          signal.removeEventListener("abort", keep);
          return task.close(true);
        },
      };
    } finally {
      signal.removeEventListener("abort", cancel);
    }
  }
}

class Task {
  readonly #channels: DesktopChannels;
  readonly #life = new Scope();

  constructor(channels: DesktopChannels) {
    this.#channels = channels;
  }

  /** Says something and waits for the answer to this step. */
  async ask(
    step: string,
    say: () => void,
    answer: "Result" | "Finished" | "Stopped" = "Result",
    progress?: (done: number) => void,
    patience?: number,
  ): Promise<unknown> {
    const life = this.#life.child();
    const answered = new Promise((resolve, reject) => {
      const fail = (cause: unknown) =>
        reject(new CodedError(typeof cause === "string" ? cause : "transcoder", { cause }));
      if (progress)
        life.own(this.#channels.listen(`Transcoder:${step}:Progress`, (percent) => progress(percent / 100)));
      life.own(this.#channels.listen(`Transcoder:${step}:${answer}`, resolve));
      life.own(this.#channels.listen(`Transcoder:${step}:Error`, fail));
      life.own(this.#channels.listen("line-closed", () => fail("desktop")));
      if (patience) life.timeout(() => reject(new CodedError("timeout")), patience);
    });
    try {
      say();
      return await life.wait(answered);
    } finally {
      life.close();
    }
  }

  /** From the first byte up to the last, which isn't part of it. */
  async read(from: number, to: number): Promise<Blob> {
    const piece = `Transcode:Chunk[${from}:${to}]`;
    const ask = () => this.#channels.send("Transcoder:Transcode:Chunk", { from, to });
    const bytes = await this.ask(piece, ask, "Result", undefined, PIECE);
    return new Blob([bytes as ArrayBuffer]);
  }

  /** `purge`: what was made so far goes, too. Fails when nothing was being made. */
  async close(purge: boolean): Promise<void> {
    this.#life.close();
    const end = new Task(this.#channels);
    const stop = () => {
      this.#channels.send("Transcoder:Transcode:Stop", undefined);
      this.#channels.send("Transcoder:CloseTask", purge);
    };
    await end.ask("Transcode", stop, "Stopped", undefined, END);
  }
}
