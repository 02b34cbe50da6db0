/**
 * The line between the desktop's shell and the proxy that plays the one on its computer. What pages say and hear on their channels travels over
 * it as it is, a line for each page.
 */
import type { IncomingMessage } from "node:http";
import type { Duplex } from "node:stream";
import { WebSocketServer, type WebSocket } from "ws";
import type { ProxyServer } from "./server";

type Channel = "proxy-message" | "proxy-message-tick" | "wssdummy";

interface Question {
  readonly id?: unknown;
  readonly action?: unknown;
  readonly path?: unknown;
  readonly data?: unknown;
  /** `data` is a text for the notification socket, and no question to the proxy. */
  readonly wss?: boolean;
}

export class OwnLine {
  readonly #server = new WebSocketServer({ noServer: true });
  readonly #proxy: ProxyServer;

  constructor(proxy: ProxyServer) {
    this.#proxy = proxy;
    proxy.watch();
  }

  accept(request: IncomingMessage, connection: Duplex, head: Buffer): void {
    // Browsers name the origin of a page that connects. The desktop's shell is no page, and no page may come in here
    if (request.headers.origin !== undefined) return void connection.destroy();
    this.#server.handleUpgrade(request, connection, head, (line) => this.#join(line));
  }

  close(): void {
    for (const line of this.#server.clients) line.terminate();
  }

  #join(line: WebSocket): void {
    const { subscribers, ticks } = this.#proxy;
    const tell = (channel: Channel, message: unknown) => {
      if (line.readyState === line.OPEN) line.send(JSON.stringify([channel, message]));
    };
    const tick = (data: object) => tell("proxy-message-tick", { data });
    const ear = { send: (text: string) => tell("wssdummy", text), end: () => {} };
    ticks.add(tick);
    line.on("message", (text: Buffer) => {
      const question = read(text);
      if (!question) return line.terminate();
      const { id, data, wss, ...call } = question;
      if (wss) return subscribers.hear(ear, String(data));
      void this.#answer(call, data).then((answer) => answer && tell("proxy-message", { id, ...answer }));
    });
    line.on("error", () => line.terminate());
    line.on("close", () => {
      ticks.delete(tick);
      subscribers.leave(ear);
    });
  }

  #answer({ action, path }: Question, data: unknown): ReturnType<ProxyServer["ask"]> {
    const record = (data ?? {}) as Readonly<Record<string, unknown>>;
    if (typeof action === "string") {
      const { signature, ...asked } = record;
      return this.#proxy.ask("manage", { action, data: asked, signature });
    }
    const { method, options } = record as { readonly method?: string; readonly options?: { readonly ex?: boolean } };
    if (path === "/rpc/*") return this.#proxy.ask(`rpc${options?.ex ? "-ex" : ""}/${method}`, record);
    return this.#proxy.ask(String(path).replace(/^\//, ""), record);
  }
}

function read(text: Buffer): Question | undefined {
  try {
    return (JSON.parse(text.toString()) as Question | null) ?? undefined;
  } catch {
    return undefined;
  }
}
