/**
 * Has the desktop's own process make a video smaller before it travels. The upload window asks for it, one file at a time: the process's
 * messages don't say to which they belong.
 */
import type { OnDemand } from "../base/on-demand";
import { CodedError } from "../base/coded-error";
import { Scope } from "../base/scope";
import type { Application } from "../frame/application";
import type { DesktopChannels } from "../page/shell";
import type { Probe, Transcoded, TranscodingWatch } from "./transcoding";
import { getUniqueFileId } from "./uploader";

declare module "../frame/services" {
  interface PlatformSdk {
    readonly transcoder: OnDemand<DesktopTranscoder>;
  }
}

const NAME = "Transcoder:";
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
    const path = channels?.pathOf?.(file);
    if (!channels || !path) return undefined;
    signal.throwIfAborted();
    const task = new Task(channels);
    const cancel = () => void task.close(true).catch(() => {});
    signal.addEventListener("abort", cancel, { once: true });
    try {
      const id = getUniqueFileId(file);
      await task.ask("Binaries", { InitTask: id, Binaries: undefined }, "Finished", (done) =>
        progress("binaries", done),
      );
      const probe = (await task.ask("Probe", { Probe: path })) as Probe;
      if (preCheck(probe)) {
        void task.close(false).catch(() => {});
        return undefined;
      }
      progress("processing", 0);
      const size = await task.ask("Transcode", { Transcode: path }, "Result", (done) => progress("processing", done));
      return {
        resultSize: Number(size),
        getChunk: (from, to) => task.read(from, to),
        close: () => task.close(true),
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

  /** Sends messages, each on the channel of its name, and waits for the answer to them. */
  async ask(
    step: string,
    messages: Readonly<Record<string, unknown>>,
    answer = "Result",
    progress?: (done: number) => void,
    patience?: number,
  ): Promise<unknown> {
    const life = this.#life.child();
    const answered = new Promise((resolve, reject) => {
      const hear = (name: string, listener: (message: unknown) => void) =>
        life.own(this.#channels.listen(`${NAME}${step}:${name}`, listener));
      if (progress) hear("Progress", (percent) => progress(Number(percent) / 100));
      hear(answer, resolve);
      hear("Error", (cause) => reject(new CodedError(typeof cause === "string" ? cause : "transcoder", { cause })));
      if (patience) life.timeout(() => reject(new CodedError("timeout")), patience);
    });
    try {
      for (const [name, message] of Object.entries(messages)) this.#channels.send(NAME + name, message);
      return await life.wait(answered);
    } finally {
      life.close();
    }
  }

  /** From the first byte up to the last, which isn't part of it. */
  async read(from: number, to: number): Promise<Blob> {
    const piece = `Transcode:Chunk[${from}:${to}]`;
    const bytes = await this.ask(piece, { "Transcode:Chunk": { from, to } }, "Result", undefined, PIECE);
    return new Blob([bytes as ArrayBuffer]);
  }

  /** `purge`: what was made so far goes, too. Fails when nothing was being made. */
  async close(purge: boolean): Promise<void> {
    this.#life.close();
    const end = new Task(this.#channels);
    const messages = { "Transcode:Stop": undefined, CloseTask: purge };
    await end.ask("Transcode", messages, "Stopped", undefined, END);
  }
}
