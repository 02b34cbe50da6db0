/**
 * What the pages and the worker of this address say to each other: messages, and questions with an answer. Everybody who opens a channel of the
 * same name hears all others, but not themselves.
 */
import { tell } from "../page/listeners";

/** Knows what comes under the name that it listens to. */
type Listener = (data: never) => void;

interface Message {
  readonly name: string;
  readonly data?: unknown;
}

interface Request {
  readonly id: string;
  readonly data: unknown;
}

export class Broadcaster {
  readonly #channel: Pick<BroadcastChannel, "postMessage">;
  readonly #listeners = new Map<string, Map<string, Listener>>();
  /** By name: the id of its next listener. No id is used twice, so a late `remove` never hits another listener. */
  readonly #next = new Map<string, number>();

  constructor(name: string) {
    this.#channel = openChannel(name, ({ name: said, data }) => {
      const listeners = this.#listeners.get(said);
      if (listeners) tell(listeners, data as never);
    });
  }

  on(name: string, listener: Listener): number {
    const id = this.#next.get(name) ?? 0;
    this.#next.set(name, id + 1);
    const listeners = this.#listeners.get(name) ?? new Map<string, Listener>();
    this.#listeners.set(name, listeners.set(String(id), listener));
    return id;
  }

  once(name: string, listener: Listener): number {
    const id = this.on(name, (data) => {
      this.remove(name, id);
      listener(data);
    });
    return id;
  }

  remove(name: string, id: number): void {
    const listeners = this.#listeners.get(name);
    listeners?.delete(String(id));
    if (listeners?.size === 0) this.#listeners.delete(name);
  }

  removeAllNamed(name: string): void {
    this.#listeners.delete(name);
  }

  removeAllListeners(): void {
    this.#listeners.clear();
  }

  send(name: string, data?: unknown): void {
    // oxlint-disable-next-line unicorn/require-post-message-target-origin -- It never leaves this one
    this.#channel.postMessage({ name, data });
  }

  handle(name: string, answer: (data: unknown) => unknown): void {
    this.on(name, this.#answering(name, answer));
  }

  handleOnce(name: string, answer: (data: unknown) => unknown): void {
    this.once(name, this.#answering(name, answer));
  }

  /** The first answer. Nobody has to give one, so whoever can't wait for ever sets an end to it. */
  invoke(name: string, data?: unknown): Promise<unknown> {
    return new Promise((resolve) => {
      const id = generateId();
      const reply = replyTo(name, id);
      this.once(reply, (answer) => {
        this.#next.delete(reply);
        resolve(answer);
      });
      this.send(name, { id, data } satisfies Request);
    });
  }

  /** If `answer` fails, nothing is sent back. */
  #answering(name: string, answer: (data: unknown) => unknown): Listener {
    return (request) => {
      const { id, data } = request as Request;
      Promise.resolve(data)
        .then(answer)
        .then((result) => this.send(replyTo(name, id), result))
        .catch(reportError);
    };
  }
}

export function generateId(): string {
  return (1 + Math.random()).toString(36).slice(2);
}

function replyTo(name: string, id: string): string {
  return `${name}_result[${id}]`;
}

function openChannel(name: string, hear: (message: Message) => void): Pick<BroadcastChannel, "postMessage"> {
  if (typeof BroadcastChannel === "undefined") {
    const warn = () => reportError(new Error(`Nobody hears what is said on "${name}"`));
    warn();
    return { postMessage: warn };
  }
  const channel = new BroadcastChannel(name);
  channel.addEventListener("message", ({ data }) => hear(data as Message));
  return channel;
}
