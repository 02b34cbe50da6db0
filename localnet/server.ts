/**
 * What every server of the local network does alike: it answers other sites' requests, counts them, comes back at its former
 * port, and goes wrong where a test orders it.
 */
import { createServer, type IncomingHttpHeaders, type IncomingMessage, type ServerResponse } from "node:http";
import { buffer } from "node:stream/consumers";
import { setTimeout } from "node:timers/promises";
import { close, listen } from "../desktop/listening";
import type { Fault, Faults } from "./proxy/faults";

export interface Question {
  readonly method: string;
  /** Without the first slash and the query. */
  readonly path: string;
  readonly query: URLSearchParams;
  readonly headers: IncomingHttpHeaders;
  readonly body: Buffer;
}

export interface Reply {
  readonly status: number;
  readonly headers?: Readonly<Record<string, string>>;
  /** Bytes and texts go as they are, all else as JSON. */
  readonly body?: unknown;
  /** Bytes a second, where the line is slow. */
  readonly pace?: number;
  /** What is only done when the answer has left, or got lost. */
  readonly after?: (() => void) | undefined;
}

/** Milliseconds between two parts of a slow answer. */
const STEP = 50;

/** The form in a question's body, in either of the two ways in which pages send them. */
export function formOf({ headers, body }: Question): Promise<FormData> {
  return new Response(Uint8Array.from(body), { headers: { "content-type": headers["content-type"] ?? "" } }).formData();
}

export abstract class LocalServer {
  abstract readonly faults: Pick<Faults, "take" | "forget">;
  /** Requests by path, for tests to read. */
  readonly requests = new Map<string, number>();
  /** Milliseconds that every answer comes late. */
  delay = 0;
  /** What pages of other sites may send. */
  protected readonly allowedHeaders: string = "accept, content-type";
  protected readonly server = createServer((request, response) => {
    // Fails only when the other side has hung up
    this.#handle(request, response).catch(() => response.destroy());
  });
  #port = 0;

  protected abstract answer(question: Question): Reply | Promise<Reply>;
  /** How this server says no. */
  protected abstract refuse(no: number | string): Reply;

  /** The name by which tests order a fault for this question. */
  protected callOf({ path }: Question): string {
    return path.replace(/^rpc(-ex)?\//, "");
  }

  get port(): number {
    return this.#port;
  }

  /** Starts, also after `close`, then at its former port. */
  async listen(port = this.#port, host?: string): Promise<void> {
    this.#port = await listen(this.server, port, host);
  }

  close(): Promise<void> {
    return close(this.server);
  }

  async #handle(request: IncomingMessage, response: ServerResponse): Promise<void> {
    response.setHeader("access-control-allow-origin", "*");
    response.setHeader("access-control-expose-headers", "*");
    const { method = "GET", headers, url = "/" } = request;
    if (method === "OPTIONS")
      return void response
        .writeHead(204, {
          "access-control-allow-headers": this.allowedHeaders,
          "access-control-allow-methods": "*",
          "access-control-max-age": "7200",
        })
        .end();
    const [path = "", query] = url.slice(1).split("?", 2);
    const question = { method, path, query: new URLSearchParams(query), headers, body: await buffer(request) };
    this.requests.set(path, (this.requests.get(path) ?? 0) + 1);
    const { reply, after, fault } = await this.reply(question);
    if (after) response.once("close", after);
    if (fault?.lose) lose(response);
    else await send(response, reply, fault?.slowBody);
  }

  /** The true answer, or the wrong one that was ordered. */
  protected async reply(question: Question): Promise<Pick<Reply, "after"> & { readonly reply?: Reply; fault?: Fault }> {
    const fault = this.faults.take(this.callOf(question));
    const wrong = fault && this.#wrongReply(fault);
    const isRefused = wrong !== undefined || fault?.lose;
    const reply = fault?.accept || !isRefused ? await this.answer(question) : undefined;
    await wait(this.delay + (fault?.late ?? 0));
    return { reply: wrong ?? reply, after: reply?.after, fault };
  }

  /** Nothing when the fault lets the true answer through. */
  #wrongReply({ refuse: no, status, garbage, ...rest }: Fault): Reply | undefined {
    if (no !== undefined) return this.refuse(no);
    if (status !== undefined) return { status };
    if (garbage) return { status: 200, body: "<!doctype html><title>Welcome</title>" };
    return "data" in rest ? { status: 200, body: { data: rest.data } } : undefined;
  }
}

async function send(response: ServerResponse, reply: Reply = { status: 500 }, slowBody = 0): Promise<void> {
  const { status, headers, body, pace } = reply;
  const isPlain = typeof body === "string" || body instanceof Uint8Array;
  const type = body !== undefined && { "content-type": isPlain ? "text/html" : "application/json" };
  response.writeHead(status, { ...type, ...headers });
  const content = Buffer.from(isPlain ? body : (JSON.stringify(body) ?? ""));
  if (pace) return sendSlowly(response, content, pace);
  if (slowBody > 0) response.write(content.subarray(0, 1));
  await wait(slowBody);
  response.end(slowBody > 0 ? content.subarray(1) : content);
}

async function sendSlowly(response: ServerResponse, content: Buffer, pace: number): Promise<void> {
  const length = Math.ceil((pace * STEP) / 1000);
  for (let start = 0; start < content.length && !response.destroyed; start += length) {
    response.write(content.subarray(start, start + length));
    await wait(STEP);
  }
  response.end();
}

/** Hangs up. A connection that has shown no sign of an answer would make browsers ask a second time by themselves. */
function lose(response: ServerResponse): void {
  response.writeProcessing();
  response.socket?.end();
}

async function wait(milliseconds: number): Promise<void> {
  if (milliseconds > 0) await setTimeout(milliseconds, undefined, { ref: false });
}
