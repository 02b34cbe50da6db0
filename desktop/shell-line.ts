/**
 * The two ends of the channels between a page and the desktop's process, over whatever line a shell has for its frames: a socket, or the
 * one that the shell's makers have built.
 */
import { codeOf } from "../src/base/coded-error";
import type { DesktopChannels, PageChannels } from "../src/page/desktop-channels";

export interface Line {
  send(frame: Frame): void;
  /** What the other end has sent; a page's is a stranger's word. */
  onFrame(listener: (frame: unknown) => void): void;
  /** What was asked before isn't answered any more. A line may open again. */
  onClose?(listener: () => void): void;
}

/** `id` joins a question with its answer. */
export type Frame =
  | { readonly kind: "message"; readonly channel: string; readonly message: unknown }
  | { readonly kind: "question"; readonly channel: string; readonly id: number; readonly values: readonly unknown[] }
  | { readonly kind: "answer"; readonly id: number; readonly value?: unknown; readonly failure?: Failure };

/** An error as it travels, with its code: shells that carry errors by themselves keep only the text. */
interface Failure {
  readonly code: string | number;
  readonly message: string;
}

type Listener = (message: never) => void;
type Answer = (...values: readonly unknown[]) => Promise<unknown>;

/**
 * Channels whose messages wait until the page listens: the link that has started the application, and the bytes of
 * files, whose channels the page doesn't know at first. On any other channel a message that had waited would pass for
 * the answer to the next question.
 */
const WAITING = /^(?:nav-message$|CorvellaFsFetch : )/;
/** Milliseconds for which a message waits for somebody who listens. */
const PATIENCE = 10_000;

interface Question {
  readonly resolve: (value: unknown) => void;
  readonly reject: (error: Error) => void;
}

class Listeners {
  readonly #byChannel = new Map<string, Set<Listener>>();
  readonly #report: (error: unknown) => void;

  constructor(report: (error: unknown) => void) {
    this.#report = report;
  }

  /** Calls a channel's listeners; false when nobody listens. One that throws keeps the message from nobody else. */
  tell(channel: string, message: unknown): boolean {
    const listeners = this.#byChannel.get(channel);
    for (const listener of Array.from(listeners ?? [])) {
      try {
        listener(message as never);
      } catch (error) {
        this.#report(error);
      }
    }
    return listeners !== undefined;
  }

  readonly listen = (channel: string, listener: Listener): (() => void) => {
    const listeners = this.#byChannel.get(channel) ?? new Set();
    this.#byChannel.set(channel, listeners.add(listener));
    return () => {
      listeners.delete(listener);
      if (listeners.size === 0 && this.#byChannel.get(channel) === listeners) this.#byChannel.delete(channel);
    };
  };
}

export function pageEnd(line: Line): Required<Omit<DesktopChannels, "pathOf">> {
  const listeners = new Listeners(reportError);
  const waiting = new Map<number, Question>();
  let asked = 0;
  /** Messages that came before the page listened to their channel, such as a file's first bytes, the earliest first. */
  let early: { readonly channel: string; readonly message: unknown; readonly until: number }[] = [];

  const deliver = () => {
    const now = performance.now();
    early = early.filter(({ channel, message, until }) => now < until && !listeners.tell(channel, message));
  };
  line.onFrame((words) => {
    const frame = words as Frame;
    if (frame.kind === "answer") {
      const question = waiting.get(frame.id);
      waiting.delete(frame.id);
      if (frame.failure)
        question?.reject(Object.assign(new Error(frame.failure.message), { code: frame.failure.code }));
      else question?.resolve(frame.value);
    } else if (
      frame.kind === "message" &&
      !listeners.tell(frame.channel, frame.message) &&
      WAITING.test(frame.channel)
    ) {
      early.push({ channel: frame.channel, message: frame.message, until: performance.now() + PATIENCE });
      setTimeout(deliver, PATIENCE);
    }
  });
  line.onClose?.(() => {
    for (const question of waiting.values()) question.reject(gone());
    waiting.clear();
    listeners.tell("line-closed", undefined);
  });

  return {
    send(channel, message) {
      // The page can do this by itself
      if (channel === "electron-refresh") location.reload();
      else line.send({ kind: "message", channel, message });
    },
    listen(channel, listener) {
      const stop = listeners.listen(channel, listener);
      // Not at once: the caller first adds its other listeners, which hear of the same file
      if (early.length > 0) queueMicrotask(deliver);
      return stop;
    },
    async ask(channel, ...values) {
      const id = ++asked;
      line.send({ kind: "question", channel, id, values });
      return (await new Promise<unknown>((resolve, reject) => waiting.set(id, { resolve, reject }))) as never;
    },
  };
}

function gone(): Error {
  return Object.assign(new Error("The desktop's process is gone"), { code: "desktop" });
}

/** The process's end. Pages may send anything: a failure that comes of it is reported, and ends nothing else. */
export function processEnd(line: Line, report: (error: unknown) => void): PageChannels {
  const listeners = new Listeners(report);
  const answers = new Map<string, Answer>();

  const answer = async (channel: string, id: number, values: readonly unknown[]) => {
    try {
      const run = answers.get(channel);
      if (!run) throw Object.assign(new Error("Nobody answers this"), { code: "desktop" });
      line.send({ kind: "answer", id, value: await run(...values) });
    } catch (error) {
      const message = error instanceof Error ? error.message : String(error);
      line.send({ kind: "answer", id, failure: { code: codeOf(error, "desktop"), message } });
    }
  };
  line.onFrame((words) => {
    const { kind, channel, id, message, values } = (words ?? {}) as Readonly<Record<string, unknown>>;
    if (typeof channel !== "string") return;
    if (kind === "message") listeners.tell(channel, message);
    else if (kind === "question" && typeof id === "number" && Array.isArray(values)) void answer(channel, id, values);
  });

  return {
    send: (channel, message) => line.send({ kind: "message", channel, message }),
    listen: listeners.listen,
    answer(channel, run) {
      answers.set(channel, run);
      return () => {
        if (answers.get(channel) === run) answers.delete(channel);
      };
    },
  };
}
