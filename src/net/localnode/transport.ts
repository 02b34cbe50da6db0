/**
 * Carries calls to nodes: through the phone's own client, which knows no rules about other origins, or through a relay beside the page. Knows
 * nothing of the nodes themselves.
 */
import { CodedError } from "../../base/coded-error";
import type { NativeHttp } from "../../page/shell";
import { isOver, TIMED_OUT, TOO_LATE } from "../failures";
import { sendNative } from "../native-request";

export interface NodeCall {
  readonly jsonrpc: "2.0";
  readonly method: string;
  readonly params: readonly unknown[];
  readonly id: number;
}

export interface NodeAnswer {
  readonly status: number;
  /** Undefined when it is not JSON. */
  readonly body: unknown;
}

export interface TransportHost {
  readonly fetch: typeof fetch;
  readonly http?: NativeHttp | undefined;
  /** Base address of the relay, for pages. Without one they reach no node. */
  readonly relay?: string | undefined;
  /**
   * Under which address one is reached now: its own, or one that leads there through Tor. Fails with "localnodeproxy" when it may not be asked at all: then nothing has been sent.
   */
  readonly road?: ((address: string) => Promise<string>) | undefined;
}

/** A stranger's answer may have no end. */
const LONGEST = 20 * 1024 * 1024;
const HEADERS = { Accept: "application/json", "Content-Type": "application/json" };
export const TIMEOUT = 30_000;

/** Nobody knows what became of the call. 408: the time was over; -1: anything else. */
function unknown(code: 408 | -1, cause: unknown): CodedError {
  return new CodedError(code, { cause });
}

export class LocalNodeTransport {
  readonly #host: TransportHost;

  constructor(host: TransportHost) {
    this.#host = host;
  }

  /**
   * Answers whatever the node has said, with any status. `timeout`: milliseconds until the answer begins, and as many again until its end. `until`:
   * milliseconds since 1970, after which nothing is sent.
   */
  async send(
    { host, port }: { readonly host: string; readonly port: number },
    path: "public" | "post",
    call: NodeCall,
    timeout = TIMEOUT,
    until?: number,
  ): Promise<NodeAnswer> {
    const abort = new AbortController();
    const { http, relay, road } = this.#host;
    if (http) {
      const address = `http://${host}:${port}/${path}/`;
      const url = (await road?.(address)) ?? address;
      // The device may have slept while the road was looked for
      if (isOver(until)) throw new CodedError(TOO_LATE);
      return this.#sendNative(http, url, call, timeout, abort);
    }
    if (relay === undefined) throw unknown(-1, { message: "relaydisabled" });
    const headers = { ...HEADERS, "X-Node-Host": host, "X-Node-Port": String(port), "X-Node-TLS": "0" };
    // Browsers open few connections to the relay. Questions about a node's chain give way to what somebody waits for
    const priority = call.method === "getlastblocks" ? "low" : "auto";
    const request = { method: "POST", headers, body: JSON.stringify(call), signal: abort.signal, priority } as const;
    const clock = new Deadline(abort, timeout);
    try {
      const { fetch } = this.#host;
      const answer = await clock.hold(fetch(`${relay}/${path}/${call.method}`, request));
      clock.restart();
      return { status: answer.status, body: parse(await clock.hold(readText(answer))) };
    } catch (cause) {
      throw clock.isOver ? unknown(408, cause) : unknown(-1, cause);
    } finally {
      // Also ends a body that nobody wants any more
      clock.stop();
      abort.abort();
    }
  }

  async #sendNative(
    http: NativeHttp,
    url: string,
    call: NodeCall,
    timeout: number,
    abort: AbortController,
  ): Promise<NodeAnswer> {
    // This client tells only when all has come
    const clock = new Deadline(abort, 2 * timeout);
    try {
      const request = { url, method: "POST", headers: HEADERS, data: call, signal: abort.signal };
      const answer = await clock.hold(sendNative(http, request, 2 * timeout));
      if (answer.status <= 0) throw new TypeError("No answer");
      return { status: answer.status, body: attempt(() => answer.read()) };
    } catch (cause) {
      throw clock.isOver || isTimeout(cause) ? unknown(408, cause) : unknown(-1, cause);
    } finally {
      clock.stop();
    }
  }
}

/** Ends an exchange when its time is over, whether or not the client obeys. */
class Deadline {
  readonly #abort: AbortController;
  readonly #milliseconds: number;
  readonly #end: Promise<never>;
  #giveUp: (reason: unknown) => void = () => {};
  #timer: ReturnType<typeof setTimeout> | undefined;
  isOver = false;

  constructor(abort: AbortController, milliseconds: number) {
    this.#abort = abort;
    this.#milliseconds = milliseconds;
    this.#end = new Promise<never>((_, reject) => (this.#giveUp = reject));
    this.#end.catch(() => {});
    this.restart();
  }

  restart(): void {
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => {
      this.isOver = true;
      this.#abort.abort();
      this.#giveUp(new TypeError("Too late"));
    }, this.#milliseconds);
  }

  stop(): void {
    clearTimeout(this.#timer);
  }

  hold<Value>(work: Promise<Value>): Promise<Value> {
    return Promise.race([work, this.#end]);
  }
}

function isTimeout(cause: unknown): boolean {
  return cause instanceof CodedError && cause.code === TIMED_OUT;
}

async function readText(answer: Response): Promise<string> {
  const reader = answer.body?.getReader();
  if (!reader) return answer.text();
  const decoder = new TextDecoder();
  let text = "";
  let size = 0;
  for (;;) {
    const { done, value } = await reader.read();
    if (done) return text + decoder.decode();
    size += value.length;
    if (size > LONGEST) throw new RangeError("Too long an answer");
    text += decoder.decode(value, { stream: true });
  }
}

function parse(text: string): unknown {
  return text === "" ? {} : attempt(() => JSON.parse(text) as unknown);
}

function attempt(read: () => unknown): unknown {
  try {
    return read();
  } catch {
    return undefined;
  }
}
