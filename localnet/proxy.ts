/** A proxy server with a node behind it, as far as the application's start asks for them. */
import { createServer, type IncomingMessage, type Server, type ServerResponse } from "node:http";
import { setTimeout } from "node:timers/promises";
import type { NodeMethods, ProxyAnswer, ProxyPaths } from "../src/net/wire";

type Answers = { readonly [Path in keyof ProxyPaths]?: () => ProxyPaths[Path]["answer"] };
type Methods = { readonly [Method in keyof NodeMethods]?: () => NodeMethods[Method]["answer"] };

const BLOCK_SECONDS = 60;
const FIRST_BLOCK = { height: 3_900_000, time: Date.UTC(2026, 0, 1) / 1000 };

export class Proxy {
  readonly #server: Server;
  /** Requests by path, for tests to read. */
  readonly requests = new Map<string, number>();
  /** Milliseconds that every answer comes late. */
  delay = 0;

  readonly #answers: Answers = {
    ping: () => ({ session: "local", height: this.#block().height, node: "127.0.0.1:38081" }),
    peertubeserversList: () => ({ archivedPeertubeServers: [] }),
  };
  readonly #methods: Methods = {
    getnodeinfo: () => ({ version: "0.22.0", chain: "main", time: seconds(), lastblock: this.#block() }),
  };

  constructor() {
    this.#server = createServer((request, response) => void this.#handle(request, response));
  }

  async listen(port = 0): Promise<number> {
    await new Promise<void>((resolve, reject) => {
      this.#server.once("error", reject).listen(port, "127.0.0.1", resolve);
    });
    const address = this.#server.address();
    return typeof address === "object" && address ? address.port : port;
  }

  async close(): Promise<void> {
    this.#server.closeAllConnections();
    await new Promise((resolve) => this.#server.close(resolve));
  }

  #block(): { height: number; hash: string } {
    const height = FIRST_BLOCK.height + Math.floor((seconds() - FIRST_BLOCK.time) / BLOCK_SECONDS);
    return { height, hash: height.toString(16).padStart(64, "0") };
  }

  async #handle(request: IncomingMessage, response: ServerResponse): Promise<void> {
    response.setHeader("access-control-allow-origin", "*");
    response.setHeader("access-control-allow-headers", "accept, content-type");
    if (request.method === "OPTIONS") return void response.writeHead(204).end();
    for await (const _ of request);
    if (this.delay > 0) await setTimeout(this.delay);
    const path = (request.url ?? "/").slice(1);
    this.requests.set(path, (this.requests.get(path) ?? 0) + 1);
    const answer = this.#find(path);
    const body: ProxyAnswer<unknown> = answer ? { data: answer() } : { error: { code: -32601, message: "Unknown" } };
    response.writeHead(answer ? 200 : 404, { "content-type": "application/json" }).end(JSON.stringify(body));
  }

  #find(path: string): (() => unknown) | undefined {
    const method = /^rpc(?:-ex)?\/(\w+)$/.exec(path)?.[1];
    const table: Readonly<Record<string, () => unknown>> = method === undefined ? this.#answers : this.#methods;
    const name = method ?? path;
    return Object.hasOwn(table, name) ? table[name] : undefined;
  }
}

function seconds(): number {
  return Math.floor(Date.now() / 1000);
}
