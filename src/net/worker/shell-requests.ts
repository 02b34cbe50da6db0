/**
 * The worker's requests in the shells: directly or through Tor, as the page says, and counted. On the phone Tor's plugin takes them at an address of
 * its own, on the desktop the privileged process does.
 */
import { generateId, type Broadcaster } from "../broadcaster";
import { NullBytesStatuses, type BridgeFetch } from "../fetch-receiver";
import {
  ANSWERED,
  MAY_SEND,
  TOR_HEADER,
  TOR_MODE,
  TOR_QUESTION,
  throughTor,
  WORKER_BEGUN,
  type TorMode,
} from "../road";

export interface ShellRequestsHost {
  readonly fetch: typeof fetch;
  /** The desktop's way through its process. */
  readonly bridge?: BridgeFetch | undefined;
  readonly channel: Pick<Broadcaster, "invoke" | "on" | "once" | "remove" | "send">;
  /** Of the application itself: nobody is asked about its own files, least of all while they are still loading. */
  readonly origin: string;
  /** How Tor was set when the worker ran last. */
  readonly mode: Promise<TorMode | undefined>;
  keepMode(mode: TorMode): void;
}

/** Milliseconds for the page's answer. */
const PATIENCE = 1500;

export class ShellRequests {
  readonly #host: ShellRequestsHost;
  readonly #totals = {
    totalTorBytes: 0,
    torSuccessCount: 0,
    directSuccessCount: 0,
    torFailCount: 0,
    directFailCount: 0,
    torBytes: 0,
    directBytes: 0,
  };
  #mode: TorMode | undefined;
  /** Tells this run of the worker from those before it. */
  readonly #life = generateId();

  constructor(host: ShellRequestsHost) {
    this.#host = host;
    host.channel.on(TOR_MODE, (mode: TorMode | undefined) => {
      if (!mode || mode === this.#mode) return;
      this.#mode = mode;
      host.keepMode(mode);
    });
    host.channel.send(WORKER_BEGUN);
  }

  async ask(request: Request): Promise<Response> {
    if (mayRepeat(request)) return this.#send(request);
    if ((await this.#askPage(MAY_SEND, [this.#life, request.url])) === false)
      throw new TypeError("It may have arrived");
    try {
      return await this.#send(request);
    } finally {
      this.#host.channel.send(ANSWERED, request.url);
    }
  }

  async #send(request: Request): Promise<Response> {
    if (new URL(request.url).origin === this.#host.origin || !(await this.#needsTor(request.url)))
      return this.#directly(request);
    if (this.#host.bridge) return this.#throughTor(request, this.#host.bridge(request));
    try {
      return await this.#throughTor(request, this.#byPlugin(request));
    } catch (error) {
      if (!mayRepeat(request) || request.signal.aborted) throw error;
      // Tor may have failed because it was set anew. The page says how before it answers
      await this.#needsTor(request.url);
      if (await this.#isAlways()) throw error;
      return this.#directly(request);
    }
  }

  /** Should no page say it in time, nothing leaves directly that "always" forbids. */
  async #needsTor(url: string): Promise<boolean> {
    const answer = await this.#askPage(TOR_QUESTION, url);
    return answer === undefined ? this.#isAlways() : Boolean(answer);
  }

  /** Nothing when no page answers in time. */
  async #askPage(question: string, about: unknown): Promise<unknown> {
    const { channel } = this.#host;
    let timer: ReturnType<typeof setTimeout> | undefined;
    let joined = -1;
    const answer = await new Promise<unknown>((resolve) => {
      const ask = () => void channel.invoke(question, about).then(resolve);
      ask();
      // A page that was still loading hasn't heard it
      joined = channel.once(TOR_MODE, ask);
      timer = setTimeout(resolve, PATIENCE);
    });
    clearTimeout(timer);
    channel.remove(TOR_MODE, joined);
    return answer;
  }

  async #isAlways(): Promise<boolean> {
    return (this.#mode ?? (await this.#host.mode)) === "always";
  }

  async #byPlugin(request: Request): Promise<Response> {
    const { url, method, headers, redirect, signal } = request;
    const body = mayRepeat(request) ? undefined : await request.arrayBuffer();
    const { fetch } = this.#host;
    return fetch(throughTor(url), {
      method,
      headers,
      redirect,
      signal,
      mode: "cors",
      credentials: "omit",
      ...(body && { body }),
    });
  }

  async #throughTor(request: Request, asked: Promise<Response>): Promise<Response> {
    const { url } = request;
    const failed = (reason: unknown) => {
      this.#totals.torFailCount += 1;
      this.#report({ status: "failed", url, torUsed: true, reason: String(reason) });
    };
    const answer = await asked.catch((error: unknown) => {
      failed(error);
      throw error;
    });
    // The process may have decided otherwise
    const torUsed = !this.#host.bridge || answer.headers.get(TOR_HEADER) === "tor";
    return counted(answer, failed, (bytesLength) => {
      if (torUsed) {
        this.#totals.torSuccessCount += 1;
        this.#totals.totalTorBytes += bytesLength;
      } else this.#countDirect(bytesLength);
      this.#report({ status: "success", url, torUsed, bytesLength });
    });
  }

  async #directly(request: Request): Promise<Response> {
    const { url } = request;
    const failed = (reason: unknown) => {
      this.#totals.directFailCount += 1;
      this.#report({ status: "failed", url, reason: String(reason) });
    };
    const { fetch } = this.#host;
    const answer = await fetch(request).catch((error: unknown) => {
      failed(error);
      throw error;
    });
    return counted(answer, failed, (bytesLength) => {
      this.#countDirect(bytesLength);
      this.#report({ status: "success", url, bytesLength });
    });
  }

  #countDirect(bytes: number): void {
    this.#totals.directSuccessCount += 1;
    this.#totals.directBytes += bytes;
  }

  #report(outcome: Readonly<Record<string, unknown>>): void {
    this.#host.channel.send("network-stats", { ...outcome, totalStats: { ...this.#totals } });
  }
}

/** Anything else may have arrived, and would come twice. */
function mayRepeat({ method }: Request): boolean {
  return method === "GET" || method === "HEAD";
}

/**
 * The same answer, whose bytes are counted as they pass: films reach their viewers at once, and whoever stops reading stops the request. What nobody
 * may read counts as nothing.
 */
function counted(answer: Response, failed: (reason: unknown) => void, ended: (bytes: number) => void): Response {
  // Browsers give these an empty body, and allow nobody else to
  const reader = NullBytesStatuses.has(answer.status) ? undefined : answer.body?.getReader();
  if (!reader) {
    ended(0);
    return answer;
  }
  let bytes = 0;
  const body = new ReadableStream<Uint8Array<ArrayBuffer>>(
    {
      async pull(out) {
        const { done, value } = await reader.read().catch((error: unknown) => {
          failed(error);
          throw error;
        });
        if (done) {
          out.close();
          ended(bytes);
        } else {
          bytes += value.length;
          out.enqueue(value);
        }
      },
      async cancel(reason) {
        ended(bytes);
        await reader.cancel(reason);
      },
    },
    { highWaterMark: 0 },
  );
  const { status, statusText, headers } = answer;
  return new Response(body, { status, statusText, headers });
}
