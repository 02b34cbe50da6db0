/** The notification socket of a proxy: takes signed subscriptions and tells people what concerns them. */
import type { IncomingMessage } from "node:http";
import type { Duplex } from "node:stream";
import { WebSocketServer, type WebSocket } from "ws";
import type { SocketMessage } from "../../src/net/wire";
import type { Act, World } from "../contract";
import { countNews, noticesOf, type Notice } from "./notices";
import { signer } from "./signature";

export class Subscribers {
  readonly #server = new WebSocketServer({ noServer: true });
  /** The addresses that each socket listens for. */
  readonly #sockets = new Map<WebSocket, Set<string>>();
  readonly #world: World;
  readonly #session: string;
  #block: Act[] = [];

  constructor(world: World, session: string) {
    this.#world = world;
    this.#session = session;
    world.chain.listeners.act.add((act, height) => {
      if (height !== undefined) this.#block.push(act);
      if (this.#sockets.size > 0) for (const notice of noticesOf(act, height, world)) this.tell(notice);
    });
    world.chain.listeners.block.add((height) => {
      const acts = this.#block;
      this.#block = [];
      this.#tellBlock(height, acts);
    });
  }

  /** Takes a connection that asks to become a socket. */
  accept(request: IncomingMessage, connection: Duplex, head: Buffer): void {
    this.#server.handleUpgrade(request, connection, head, (socket) => {
      const addresses = new Set<string>();
      this.#sockets.set(socket, addresses);
      socket.on("close", () => this.#sockets.delete(socket));
      // A broken frame ends the one line, not the network
      socket.on("error", () => socket.terminate());
      socket.on("message", (data: Buffer) => {
        const answer = this.#hear(data.toString(), addresses);
        if (answer) send(socket, answer);
      });
    });
  }

  /** Sends a message to everybody who listens for its address; one without address goes to all. */
  tell(message: Notice): void {
    const { addr } = message;
    for (const [socket, addresses] of this.#sockets)
      if (typeof addr !== "string" || addresses.has(addr)) send(socket, message);
  }

  /** Breaks all connections, as a bad line does. */
  drop(): void {
    for (const socket of this.#sockets.keys()) socket.terminate();
  }

  #hear(text: string, addresses: Set<string>): SocketMessage | undefined {
    try {
      const { msg, addr, action, signature, address } = JSON.parse(text) as Readonly<Record<string, unknown>>;
      if (msg === "unsubscribe") addresses.delete(String(addr));
      // Requests for a proxy's log have an action; there is none here
      if (msg !== undefined || action !== undefined) return undefined;
      const person = signer(signature, this.#session);
      if (address !== person) return { msg: "connectionfailed" };
      addresses.add(person);
      return { msg: "registered", addr: person };
    } catch {
      return { msg: "connectionfailed" };
    }
  }

  #tellBlock(height: number, acts: readonly Act[]): void {
    const { clock, records } = this.#world;
    for (const [socket, addresses] of this.#sockets) {
      const followed = [...addresses].flatMap(
        (address) => (records.answer("getusersubscribes", [address])?.data ?? []) as readonly string[],
      );
      send(socket, { msg: "new block", height, time: clock(), ...countNews(acts, followed) });
    }
  }
}

function send(socket: WebSocket, message: SocketMessage): void {
  socket.send(JSON.stringify(message));
}
