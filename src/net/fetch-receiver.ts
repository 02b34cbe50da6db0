/** The worker's end of the fetch bridge: asks as `fetch` does. */
import { CodedError } from "../base/coded-error";
import { generateId } from "./broadcaster";
import { openFetchChannel, type AnswerHead, type CarriedRequest, type FetchMessage } from "./fetch-bridge";

export type BridgeFetch = (request: Request, settings?: RequestInit) => Promise<Response>;

/** Their answers have no body. */
export const NullBytesStatuses = new Set([101, 103, 204, 205, 304]);
const SETTINGS = [
  ...(["method", "redirect", "cache", "credentials", "mode", "referrer", "referrerPolicy", "integrity"] as const),
  ...(["keepalive", "destination"] as const),
];

export class FetchReceiver {
  readonly #exchanges = new Map<string, Exchange>();
  readonly #channel;

  private constructor(channel: string) {
    this.#channel = openFetchChannel(channel, (message) => {
      if (message.name !== "Begin") return this.#exchanges.get(message.id)?.hear(message);
      // A new page passes requests on from now. It doesn't know those that went to the one before, and answers this
      // with an error, which ends them
      for (const id of this.#exchanges.keys()) this.#channel.send({ name: "Taken", id, data: 0 });
    });
  }

  static init(channel: string): BridgeFetch {
    const receiver = new FetchReceiver(channel);
    return (request, settings) => receiver.#fetch(request, settings);
  }

  async #fetch(request: Request, settings: RequestInit = {}): Promise<Response> {
    const signal = settings.signal ?? request.signal;
    const data = await carried(request, settings);
    signal.throwIfAborted();
    const id = generateId();
    const exchange = new Exchange(
      (message) => this.#channel.send({ ...message, id }),
      () => {
        this.#exchanges.delete(id);
        signal.removeEventListener("abort", giveUp);
      },
    );
    const giveUp = () => exchange.end(signal.reason as Error);
    signal.addEventListener("abort", giveUp);
    this.#exchanges.set(id, exchange);
    this.#channel.send({ name: "Request", id, data });
    return exchange.answer;
  }
}

async function carried(request: Request, settings: RequestInit): Promise<CarriedRequest> {
  const { headers = request.headers, body, signal: _, ...others } = settings;
  const bytes = await (body === undefined ? request : new Response(body)).arrayBuffer();
  return {
    ...(Object.fromEntries(SETTINGS.map((name) => [name, request[name]])) as { readonly method: string }),
    ...others,
    url: request.url,
    headers: Object.fromEntries(new Headers(headers)),
    ...(bytes.byteLength > 0 && { body: new Uint8Array(bytes) }),
  };
}

type Said = { readonly name: "Abort" } | { readonly name: "Taken"; readonly data: number };

class Exchange {
  readonly #say: (message: Said) => void;
  readonly #release: () => void;
  /** Bytes that have come, and that nobody has read yet. */
  readonly #waiting: Uint8Array[] = [];
  #isOver = false;
  #failure: Error | undefined;
  #wake = () => {};
  #resolve: (answer: Response) => void = () => {};
  #reject: (error: Error) => void = () => {};
  readonly answer = new Promise<Response>((resolve, reject) => {
    this.#resolve = resolve;
    this.#reject = reject;
  });

  constructor(say: (message: Said) => void, release: () => void) {
    this.#say = say;
    this.#release = release;
  }

  hear(message: FetchMessage): void {
    if (message.name === "InitialData") this.#begin(message.data);
    else if (message.name === "Data") this.#waiting.push(message.data);
    else if (message.name === "End") this.#finish();
    else if (message.name === "Error") this.#finish(new CodedError("network"));
    this.#wake();
  }

  /** From this side, so the other one has to hear of it. */
  end(reason: Error): void {
    if (this.#isOver) return;
    this.#say({ name: "Abort" });
    this.#waiting.length = 0;
    this.#finish(reason);
    this.#wake();
  }

  #finish(failure?: Error): void {
    this.#isOver = true;
    this.#failure = failure;
    if (failure) this.#reject(failure);
    this.#release();
  }

  #begin({ url, status, headers }: AnswerHead): void {
    const isEmpty = NullBytesStatuses.has(status);
    // Asked for a piece only when somebody reads: what isn't read shall wait at its server
    const body = new ReadableStream<Uint8Array<ArrayBuffer>>(
      { pull: (reader) => this.#give(reader), cancel: () => this.end(new CodedError("closed")) },
      { highWaterMark: 0 },
    );
    try {
      const answer = new Response(isEmpty ? null : body, { status, headers });
      // A constructed answer has no address
      Object.defineProperty(answer, "url", { value: url });
      if (isEmpty) this.#finish();
      this.#resolve(answer);
    } catch (error) {
      this.end(error as Error);
    }
  }

  async #give(reader: ReadableStreamDefaultController<Uint8Array>): Promise<void> {
    while (this.#waiting.length === 0 && !this.#isOver) await new Promise<void>((wake) => (this.#wake = wake));
    const bytes = this.#waiting.shift();
    if (bytes) {
      reader.enqueue(bytes);
      if (!this.#isOver) this.#say({ name: "Taken", data: bytes.length });
    } else if (this.#failure) reader.error(this.#failure);
    else reader.close();
  }
}
