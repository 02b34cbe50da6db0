/** The socket between our pages and the desktop's process. Every other page and program of the computer could knock here, too. */
import { randomBytes, timingSafeEqual } from "node:crypto";
import type { IncomingMessage } from "node:http";
import type { Duplex } from "node:stream";
import { WebSocketServer, type WebSocket } from "ws";
import type { Line } from "./shell-line";
import { LARGEST, packFrame, readFrame } from "./socket-frames";

export const SOCKET_PATH = "/desktop";
const COOKIE = "corvella-desktop";

export class PageSockets {
  readonly #server = new WebSocketServer({ noServer: true, maxPayload: LARGEST });
  readonly #origin: URL;
  /** Another one for each start. */
  readonly #token = randomBytes(32).toString("base64url");
  readonly #serve: (line: Line) => () => void;

  /** `serve` takes each page and answers what to do when it has gone. */
  constructor(origin: string, serve: (line: Line) => () => void) {
    this.#origin = new URL(origin);
    this.#serve = serve;
  }

  /** What the browser has to hold, and to give to nobody but this address. */
  get cookie() {
    const { href, port } = this.#origin;
    const place = { url: href, sourcePort: Number(port) };
    return { name: COOKIE, value: this.#token, ...place, httpOnly: true, sameSite: "Strict" } as const;
  }

  accept(request: IncomingMessage, connection: Duplex, head: Buffer): void {
    if (!this.#isOurs(request)) {
      // If the other end has gone meanwhile, writing to it fails, which mustn't end this process
      connection.on("error", () => {});
      return void connection.end("HTTP/1.1 403 Forbidden\r\nConnection: close\r\n\r\n");
    }
    this.#server.handleUpgrade(request, connection, head, (socket) => this.#join(socket));
  }

  close(): void {
    for (const socket of this.#server.clients) socket.terminate();
  }

  #isOurs({ headers }: IncomingMessage): boolean {
    // Pages at other ports of this host may bring the cookie as well
    if (headers.origin !== this.#origin.origin || headers.host !== this.#origin.host) return false;
    const cookies = headers.cookie?.split("; ") ?? [];
    return cookies.some((cookie) => isSame(cookie, `${COOKIE}=${this.#token}`));
  }

  #join(socket: WebSocket): void {
    const leave = this.#serve({
      send: (frame) => {
        if (socket.readyState === socket.OPEN) socket.send(packFrame(frame));
      },
      onFrame: (listener) => {
        socket.on("message", (data: Buffer, isBinary) => {
          if (!isBinary) return socket.terminate();
          let frame: unknown;
          try {
            frame = readFrame(data);
          } catch {
            return socket.terminate();
          }
          listener(frame);
        });
      },
    });
    socket.on("error", () => socket.terminate());
    socket.on("close", leave);
  }
}

function isSame(one: string, other: string): boolean {
  const [first, second] = [Buffer.from(one), Buffer.from(other)];
  return first.length === second.length && timingSafeEqual(first, second);
}
