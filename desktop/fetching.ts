/** Asks servers for a page's worker, and gives it the answers as fast as somebody reads them. */
import { CodedError } from "../src/base/coded-error";
import type { PageChannels } from "../src/page/desktop-channels";

type Settings = Readonly<Record<string, unknown>> & { readonly signal: AbortSignal };
type Answer = Pick<Response, "status" | "headers" | "body">;

export interface FetchOptions {
  fetchFunction(url: string, settings: Settings): Promise<Answer>;
  /** More settings for an address, as the way through Tor. They win over what the page says. */
  prepareOptions?(url: string): Readonly<Record<string, unknown>>;
  prepareResponse?(answer: Answer): Answer;
}

/** Bytes of an answer that may be on their way to their reader. */
const MOST = 8 * 1024 ** 2;

/** This process has no way through Tor. What is meant for it must not go out by another one. */
export function serveFetches(channels: PageChannels): () => void {
  const ends = [
    channels.answer("AltTransportActive", async () => false),
    FetchMainHandler.init(channels, { fetchFunction: () => Promise.reject(new CodedError("tor")) }),
  ];
  return () => {
    for (const end of ends) end();
  };
}

export class FetchMainHandler {
  readonly #channels: PageChannels;
  readonly #options: FetchOptions;
  readonly #exchanges = new Map<string, AbortController>();

  private constructor(channels: PageChannels, options: FetchOptions) {
    this.#channels = channels;
    this.#options = options;
  }

  /** Answers a page until the returned function is called, which gives up all that it has asked. */
  static init(channels: PageChannels, options: FetchOptions): () => void {
    const handler = new FetchMainHandler(channels, options);
    const leave = channels.listen("FetchBridge:Request", (message) => {
      const [id, request]: readonly unknown[] = Array.isArray(message) ? message : [];
      if (typeof id === "string" && /^\w+$/.test(id)) void handler.#answer(id, request);
    });
    return () => {
      leave();
      for (const end of handler.#exchanges.values()) end.abort();
    };
  }

  async #answer(id: string, request: unknown): Promise<void> {
    if (this.#exchanges.has(id)) return;
    const end = new AbortController();
    this.#exchanges.set(id, end);
    const onTheirWay = { bytes: 0, changed: () => {} };
    end.signal.addEventListener("abort", () => onTheirWay.changed());
    const listening = [
      this.#channels.listen(`FetchBridge:${id}:Abort`, () => end.abort()),
      this.#channels.listen(`FetchBridge:${id}:Taken`, (bytes) => {
        onTheirWay.bytes -= Number(bytes);
        onTheirWay.changed();
      }),
    ];
    try {
      const { url, status, headers, body } = await this.#ask(request, end.signal);
      this.#channels.send(`FetchBridge:${id}:InitialData`, { url, status, headers: Object.fromEntries(headers) });
      for await (const bytes of (body ?? []) as AsyncIterable<Uint8Array>) {
        this.#channels.send(`FetchBridge:${id}:Data`, bytes);
        onTheirWay.bytes += bytes.length;
        while (onTheirWay.bytes >= MOST && !end.signal.aborted)
          await new Promise<void>((resolve) => (onTheirWay.changed = resolve));
        end.signal.throwIfAborted();
      }
      this.#channels.send(`FetchBridge:${id}:End`, undefined);
    } catch {
      if (!end.signal.aborted) this.#channels.send(`FetchBridge:${id}:Error`, undefined);
    } finally {
      for (const leave of listening) leave();
      this.#exchanges.delete(id);
    }
  }

  async #ask(request: unknown, signal: AbortSignal): Promise<Answer & { readonly url: string }> {
    const { url, ...settings } = (request ?? {}) as Readonly<Record<string, unknown>>;
    const address = String(url);
    // Some clients read other schemes as well, and with them what lies on this computer
    if (!/^https?:$/.test(new URL(address).protocol)) throw new CodedError("address");
    const { fetchFunction, prepareOptions, prepareResponse } = this.#options;
    const answer = await fetchFunction(address, { ...settings, ...prepareOptions?.(address), signal });
    const { status, headers, body } = prepareResponse?.(answer) ?? answer;
    return { url: address, status, headers, body };
  }
}
