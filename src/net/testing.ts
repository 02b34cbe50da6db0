/** For tests: small proxy servers that answer as they are told, and the client with everything that it is handed. */
import { createServer, type IncomingMessage, type Server, type ServerResponse } from "node:http";
import { onTestFinished, vi } from "vitest";
import type { ProxyAddress } from "../page/configuration";
import { Api, type ApiHost } from "./api";
import type { System16 } from "./bridges";

/** "lost" closes the line without a word; a promise comes late, of one in `body` the head comes at once. */
type Told = object | "lost" | Promise<object>;
type Script = Readonly<Record<string, Told | ((body: never) => Told)>>;

export class SmallProxy implements ProxyAddress {
  readonly host = "127.0.0.1";
  port = 0;
  readonly wss = 1;
  readonly ssl = false;
  /** Paths and bodies as they came. */
  readonly requests: { readonly path: string; readonly text: string }[] = [];
  readonly #server: Server;

  constructor(script: Script) {
    this.#server = createServer((request, response) => void this.#answer(script, request, response));
  }

  get id(): string {
    return `${this.host}:${this.port}:${this.wss}`;
  }

  /** The paths asked since the last question. */
  asked(): readonly string[] {
    return this.requests.splice(0).map(({ path }) => path);
  }

  async listen(): Promise<this> {
    await new Promise<void>((resolve) => this.#server.listen(this.port, this.host, resolve));
    this.port = (this.#server.address() as { port: number }).port;
    return this;
  }

  close(): void {
    this.#server.closeAllConnections();
    this.#server.close();
  }

  async #answer(script: Script, request: IncomingMessage, response: ServerResponse): Promise<void> {
    const chunks: Buffer[] = [];
    for await (const chunk of request) chunks.push(chunk as Buffer);
    const text = Buffer.concat(chunks).toString();
    const path = (request.url ?? "").slice(1);
    this.requests.push({ path, text });
    const told = script[path] ?? { status: 404, error: "unknown" };
    const answer = await (typeof told === "function" ? told(JSON.parse(text) as never) : told);
    if (answer === "lost") return void request.socket.destroy();
    const { status = 200, html, body, ...reply } = answer as { status?: number; html?: string; body?: Promise<object> };
    response.writeHead(status).flushHeaders();
    response.end(html ?? JSON.stringify((await body) ?? reply));
  }
}

export async function startProxy(script: Script = {}): Promise<SmallProxy> {
  const ping = { data: { session: "s1", height: 7, node: "n1" } };
  const proxy = await new SmallProxy({ ping, "nodes/select": { data: { node: { key: "n1" } } }, ...script }).listen();
  onTestFinished(() => proxy.close());
  return proxy;
}

export function quietBridge(): System16 {
  return {
    request: vi.fn(() => Promise.reject(new Error("No shell"))),
    rpc: vi.fn(() => Promise.resolve({})),
    fetch: vi.fn(() => Promise.resolve({})),
    listen: vi.fn(),
    stop: vi.fn(),
    tick: vi.fn(),
    clbks: { tick: new Map() },
    wssdummy: { send: vi.fn(), close: vi.fn(), listen: vi.fn() },
  };
}

export function makeHost(given: Partial<ApiHost> = {}) {
  const stored = new Map<string, string>();
  const usual = {
    fetch,
    signer: { signedIn: () => false, signature: vi.fn() },
    plugins: {},
    mobile: false,
    desktop: false,
    proxies: [],
    stored,
    storage: {
      getItem: (key: string) => stored.get(key) ?? null,
      setItem: (key: string, value: string) => void stored.set(key, value),
    },
    system16: quietBridge,
    reconnect: vi.fn(),
    e: () => "Local Node Proxy",
    connection: { success: vi.fn(), error: vi.fn() },
    random: () => 0,
    busy: vi.fn(),
    setArchivedVideoServers: vi.fn(),
  };
  return { ...usual, ...given } as ApiHost & typeof usual;
}

export async function startApi(host: ApiHost): Promise<Api> {
  const api = new Api(host);
  await new Promise<void>((resolve) => void api.initIf(resolve));
  return api;
}

/** A promise that the test settles. */
export function signal<Value = void>(): { readonly wait: Promise<Value>; readonly give: (value: Value) => void } {
  let give: (value: Value) => void = () => {};
  const wait = new Promise<Value>((resolve) => (give = resolve));
  return { wait, give };
}
