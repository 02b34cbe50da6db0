/** Viewers of a film find each other here, to hand on its pieces among themselves. What they then say to each other never comes by. */
import { createServer } from "node:http";
import { WebSocketServer, type WebSocket } from "ws";
import type { HostFile } from "../hosts";
import { close, listen } from "../../desktop/listening";

declare module "../hosts" {
  interface Hosts {
    readonly tracker: Tracker;
  }
}

/** What viewers say. Ids are 20 bytes, a character for each. */
interface Announcement {
  readonly action?: "announce";
  readonly info_hash?: string;
  readonly peer_id?: string;
  readonly event?: "started" | "completed" | "stopped";
  /** Bytes that the viewer still lacks; whoever lacks none counts as complete. */
  readonly left?: number;
  readonly offers?: readonly { readonly offer_id: string; readonly offer: unknown }[];
  readonly answer?: unknown;
  readonly offer_id?: string;
  readonly to_peer_id?: string;
}

interface Viewer {
  readonly socket: WebSocket;
  readonly isComplete: boolean;
}

/** Seconds until a viewer reports again. */
const INTERVAL = 30;

export class Tracker {
  readonly #server = createServer((_, response) => response.writeHead(404).end());
  readonly #sockets = new WebSocketServer({ server: this.#server });
  /** By film, then by their own id. */
  readonly #films = new Map<string, Map<string, Viewer>>();
  #port = 0;

  constructor() {
    this.#sockets.on("connection", (socket) => {
      // A broken frame ends the one line, not the network
      socket.on("error", () => socket.terminate());
      socket.on("close", () => this.#forget(socket));
      socket.on("message", (data: Buffer) => this.#hear(socket, data.toString()));
    });
  }

  get address(): string {
    return `ws://localhost:${this.#port}/`;
  }

  async listen(port = this.#port): Promise<void> {
    this.#port = await listen(this.#server, port);
  }

  async close(): Promise<void> {
    for (const socket of this.#sockets.clients) socket.terminate();
    await close(this.#server);
  }

  #hear(socket: WebSocket, text: string): void {
    let said: Announcement;
    try {
      said = JSON.parse(text) as Announcement;
    } catch {
      return;
    }
    const { action, info_hash: film, peer_id: id, event, left, offers, answer, offer_id, to_peer_id } = said;
    if (action !== "announce" || !film || !id) return;
    const viewers = this.#films.get(film) ?? new Map<string, Viewer>();
    this.#films.set(film, viewers);
    const tell = (to: WebSocket, words: object) =>
      to.send(JSON.stringify({ action: "announce", info_hash: film, ...words }));
    if (answer !== undefined) {
      const asker = viewers.get(to_peer_id ?? "");
      if (asker) tell(asker.socket, { peer_id: id, answer, offer_id });
      return;
    }
    if (event === "stopped") return void viewers.delete(id);
    viewers.set(id, { socket, isComplete: left === 0 });
    const all = [...viewers.values()];
    const complete = all.filter(({ isComplete }) => isComplete).length;
    tell(socket, { interval: INTERVAL, complete, incomplete: all.length - complete });
    const others = [...viewers].filter(([, other]) => other.socket !== socket);
    for (const [place, { offer, offer_id: offered }] of (offers ?? []).entries()) {
      const [name, other] = others[place] ?? [];
      if (name === undefined || !other) break;
      tell(other.socket, { peer_id: id, offer_id: offered, offer });
      // This viewer goes to the end of the list: otherwise the first ones would get a line to everybody
      viewers.delete(name);
      viewers.set(name, other);
    }
  }

  #forget(gone: WebSocket): void {
    for (const viewers of this.#films.values())
      for (const [id, { socket }] of viewers) if (socket === gone) viewers.delete(id);
  }
}

export default { open: () => new Tracker() } satisfies HostFile<"tracker">;
