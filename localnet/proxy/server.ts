/**
 * A proxy server: what stands between the application and the network's nodes. Takes node calls and paths as HTTP requests,
 * keeps the notification socket on the same port, and goes wrong where a test orders it.
 */
import { createHash, randomBytes } from "node:crypto";
import { createServer, type IncomingMessage, type ServerResponse } from "node:http";
import { text } from "node:stream/consumers";
import { setTimeout } from "node:timers/promises";
import type { NodeCall, ProxyAnswer } from "../../src/net/wire";
import { Refusal, type World } from "../contract";
import { close, listen } from "../listening";
import { Captchas, type CaptchaKind } from "./captchas";
import { Denial } from "./denial";
import { Faults, type Fault } from "./faults";
import { FirstCoins } from "./first-coins";
import { NodeCalls } from "./node-methods";
import { Nodes, type NetworkNode } from "./nodes";
import { Paths } from "./paths";
import { Subscribers } from "./subscribers";

export interface ProxyOptions {
  readonly world: World;
  readonly nodes: readonly NetworkNode[];
  readonly captchas?: CaptchaKind;
  /** Address of the folder of pictures. */
  readonly pictures: string;
}

interface Reply {
  readonly status: number;
  readonly body?: ProxyAnswer<unknown> | string;
}

export class ProxyServer {
  readonly faults = new Faults();
  /** Requests by path, for tests to read. */
  readonly requests = new Map<string, number>();
  /** Milliseconds that every answer comes late. */
  delay = 0;
  /** Those who listen on the socket. */
  readonly subscribers: Subscribers;
  readonly #server = createServer((request, response) => {
    // Fails only when the other side has hung up
    this.#handle(request, response).catch(() => response.destroy());
  });
  readonly #world: World;
  readonly #nodes: Nodes;
  readonly #calls: NodeCalls;
  readonly #paths: Paths;
  #port = 0;

  constructor({ world, nodes, captchas: kind = "told", pictures }: ProxyOptions) {
    const session = randomBytes(8).toString("hex");
    const captchas = new Captchas(kind);
    const coins = new FirstCoins(world.chain, captchas);
    this.#world = world;
    this.#nodes = new Nodes(nodes);
    this.#calls = new NodeCalls(world, this.#nodes);
    this.#paths = new Paths({ world, nodes: this.#nodes, captchas, coins, session, pictures });
    this.subscribers = new Subscribers(world, session);
    this.#server.on("upgrade", (request, connection, head) => this.subscribers.accept(request, connection, head));
  }

  /** How the application's configuration names this proxy. */
  record(): { host: string; port: number; wss: number; ssl: false } {
    return { host: "localhost", port: this.#port, wss: this.#port, ssl: false };
  }

  /** Starts, also after `close`, then at its former port. */
  async listen(port = this.#port): Promise<void> {
    this.#port = await listen(this.#server, port);
  }

  async close(): Promise<void> {
    this.subscribers.drop();
    await close(this.#server);
  }

  async #handle(request: IncomingMessage, response: ServerResponse): Promise<void> {
    response.setHeader("access-control-allow-origin", "*");
    if (request.method === "OPTIONS")
      return void response
        .writeHead(204, { "access-control-allow-headers": "accept, content-type", "access-control-max-age": "7200" })
        .end();
    const path = (request.url ?? "/").slice(1);
    const body = await text(request);
    this.requests.set(path, (this.requests.get(path) ?? 0) + 1);
    const fault = this.faults.take(path.replace(/^rpc(-ex)?\//, ""));
    const wrong = fault && wrongReply(fault);
    const isRefused = wrong !== undefined || fault?.lose;
    const reply = fault?.accept || !isRefused ? this.#reply(path, body) : undefined;
    await wait(this.delay + (fault?.late ?? 0));
    if (fault?.lose) lose(response);
    else await send(response, wrong ?? reply, fault?.slowBody);
  }

  #reply(path: string, body: string): Reply {
    try {
      const data = JSON.parse(body || "{}") as Readonly<Record<string, unknown>>;
      const [, ex, method] = /^rpc(-ex)?\/(\w+)$/.exec(path) ?? [];
      if (method !== undefined) return { status: 200, body: this.#call(method, ex !== undefined, data) };
      const answer = this.#paths.answer(path, data);
      return answer ? { status: 200, body: answer } : { status: 404, body: { error: "notimplemented" } };
    } catch (error) {
      return refuse(error);
    }
  }

  #call(method: string, ex: boolean, body: Readonly<Record<string, unknown>>): ProxyAnswer<unknown> {
    const { parameters = [], method: named, cachehash, options = {} } = body as Partial<NodeCall>;
    if (named !== method || !Array.isArray(parameters)) throw new Refusal(400, "The call does not fit its address");
    if (cachehash !== undefined && cachehash !== hashOf(parameters)) throw new Refusal(400, "Wrong cachehash");
    const node = this.#nodes.reach(options.fnode ?? options.node);
    const data = this.#calls.answer(method, parameters);
    if (ex) return { data: this.#world.records.enrich(data) };
    return { data, ...(method.startsWith("sendrawtransaction") && { node: node.key }) };
  }
}

/** Of each character of the parameters' text only the low byte counts. */
function hashOf(parameters: readonly unknown[]): string {
  return createHash("md5").update(JSON.stringify(parameters), "latin1").digest("hex");
}

function refuse(error: unknown): Reply {
  if (error instanceof Denial) return { status: 403, body: { error: error.message } };
  if (!(error instanceof Refusal)) return { status: 400, body: { error: String(error) } };
  const { code, message } = error;
  // Never the code itself: after a 408 browsers would ask a second time by themselves
  return code === 261 ? { status: 261 } : { status: 500, body: { error: { code, message } } };
}

/** Nothing when the fault lets the true answer through. */
function wrongReply({ refuse: no, status, garbage, ...rest }: Fault): Reply | undefined {
  if (no !== undefined) return refuse(typeof no === "string" ? new Denial(no) : new Refusal(no));
  if (status !== undefined) return { status };
  if (garbage) return { status: 200, body: "<!doctype html><title>Welcome</title>" };
  return "data" in rest ? { status: 200, body: { data: rest.data } } : undefined;
}

async function send(response: ServerResponse, { status, body }: Reply = { status: 500 }, slowBody = 0): Promise<void> {
  const isPage = typeof body === "string";
  response.writeHead(status, body === undefined ? {} : { "content-type": isPage ? "text/html" : "application/json" });
  const content = isPage ? body : (JSON.stringify(body) ?? "");
  if (slowBody > 0) response.write(content.slice(0, 1));
  await wait(slowBody);
  response.end(slowBody > 0 ? content.slice(1) : content);
}

/** Hangs up. A connection that has shown no sign of an answer would make browsers ask a second time by themselves. */
function lose(response: ServerResponse): void {
  response.writeProcessing();
  response.socket?.end();
}

async function wait(milliseconds: number): Promise<void> {
  if (milliseconds > 0) await setTimeout(milliseconds, undefined, { ref: false });
}
