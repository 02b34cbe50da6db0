/** The socket by which a site tells its pages' players that a live stream has begun or ended. */
import type { IncomingMessage } from "node:http";
import type { Duplex } from "node:stream";
import { WebSocketServer, type WebSocket } from "ws";
import type { LiveNews, LiveRequest } from "../../src/net/wire/live-videos";
import type { Studio } from "./studio";

export class LiveChannel {
  readonly #server = new WebSocketServer({ noServer: true });
  /** The streams that each page follows. */
  readonly #followed = new Map<WebSocket, Set<string>>();
  readonly #studio: Studio;

  constructor(studio: Studio) {
    this.#studio = studio;
    studio.listeners.add(this.#tell);
  }

  /** Takes a connection that asks to become a socket. */
  accept(request: IncomingMessage, connection: Duplex, head: Buffer): void {
    this.#server.handleUpgrade(request, connection, head, (socket) => {
      const followed = new Set<string>();
      this.#followed.set(socket, followed);
      socket.on("close", () => this.#followed.delete(socket));
      // A broken frame ends the one line, not the network
      socket.on("error", () => socket.terminate());
      socket.on("message", (data: Buffer) => {
        try {
          const { event, videoId, host } = JSON.parse(data.toString()) as LiveRequest;
          const name = nameOf(videoId, new URL(host).host);
          if (event === "subscribe") followed.add(name);
          else followed.delete(name);
        } catch {
          socket.terminate();
        }
      });
    });
  }

  readonly #tell = (id: number, host: string, state: number): void => {
    const news: LiveNews = { event: "state-change", state };
    for (const [socket, followed] of this.#followed)
      if (followed.has(nameOf(id, host))) socket.send(JSON.stringify(news));
  };

  close(): void {
    this.#studio.listeners.delete(this.#tell);
    for (const socket of this.#followed.keys()) socket.terminate();
  }
}

function nameOf(id: number, host: string): string {
  return `${host}/${id}`;
}
