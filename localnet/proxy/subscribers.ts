/** The notification socket of a proxy: takes signed subscriptions and tells people what concerns them. */
import type { IncomingMessage } from "node:http";
import type { Duplex } from "node:stream";
import { WebSocketServer, type WebSocket } from "ws";
import type { SocketMessage } from "../../src/net/wire/socket";
import type { Act, World } from "../contract";
import { listenerAt, newsOf, noticesOf } from "./notices";
import { signer } from "./signature";

export class Subscribers {
  readonly #server = new WebSocketServer({ noServer: true });
  /** The addresses that each socket listens for. */
  readonly #sockets = new Map<WebSocket, Set<string>>();
  readonly #world: World;
  readonly #session: string;
  readonly #node: () => string | undefined;
  /** Hears everything and says nothing, with the line open. */
  isSilent = false;
  #block: Act[] = [];

  /** `node` names the one that the proxy has its news from. */
  constructor(world: World, session: string, node: () => string | undefined) {
    this.#world = world;
    this.#session = session;
    this.#node = node;
    world.chain.listeners.act.add((act, height) => {
      if (height !== undefined) this.#block.push(act);
      for (const address of new Set([...this.#sockets.values()].flatMap((addresses) => [...addresses])))
        for (const notice of noticesOf(act, height, listenerAt(address, world), world, this.#node())) this.tell(notice);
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
        if (answer) this.#send(socket, answer);
      });
    });
  }

  /** Sends a message to everybody who listens for its address; one without address goes to all. */
  tell(message: SocketMessage): void {
    const addr = "addr" in message ? message.addr : undefined;
    this.tellAll(message, (addresses) => addr === undefined || addresses.has(addr));
  }

  /** Also to those whom it doesn't concern. */
  tellAll(message: SocketMessage, concerns: (addresses: ReadonlySet<string>) => boolean = () => true): void {
    for (const [socket, addresses] of this.#sockets) if (concerns(addresses)) this.#send(socket, message);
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
    const world = this.#world;
    for (const [socket, addresses] of this.#sockets) {
      const listeners = [...addresses].map((address) => listenerAt(address, world));
      this.#send(socket, { msg: "new block", height, time: world.clock(), ...newsOf(acts, listeners, world) });
    }
  }

  #send(socket: WebSocket, message: SocketMessage): void {
    if (!this.isSilent) socket.send(JSON.stringify(message));
  }
}
