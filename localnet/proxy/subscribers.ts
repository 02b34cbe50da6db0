/** The notification socket of a proxy: takes signed subscriptions and tells people what concerns them. */
import type { IncomingMessage } from "node:http";
import type { Duplex } from "node:stream";
import { WebSocketServer } from "ws";
import type { SocketMessage } from "../../src/net/wire/socket";
import type { Act, World } from "../contract";
import { listenerAt, newsOf, noticesOf } from "./notices";
import { signer } from "./signature";

/** Somebody who listens: at a socket, or by another line. */
export interface Ear {
  send(text: string): void;
  end(): void;
}

export class Subscribers {
  readonly #server = new WebSocketServer({ noServer: true });
  /** The addresses that each listens for. */
  readonly #ears = new Map<Ear, Set<string>>();
  readonly #world: World;
  readonly #session: string;
  readonly #node: () => string | undefined;
  /** For tests: the socket stays open and hears everything, but says nothing. */
  isSilent = false;
  #block: Act[] = [];

  /** `node` answers the key of the node from which the proxy has its news. */
  constructor(world: World, session: string, node: () => string | undefined) {
    this.#world = world;
    this.#session = session;
    this.#node = node;
    world.chain.listeners.act.add((act, height) => {
      if (height !== undefined) this.#block.push(act);
      for (const address of new Set([...this.#ears.values()].flatMap((addresses) => [...addresses])))
        for (const notice of noticesOf(act, height, listenerAt(address, world), world, this.#node())) this.tell(notice);
    });
    world.chain.listeners.block.add((height) => {
      const acts = this.#block;
      this.#block = [];
      this.#tellBlock(height, acts);
    });
  }

  /** How many listeners have proved who they are. */
  get size(): number {
    return [...this.#ears.values()].filter((addresses) => addresses.size > 0).length;
  }

  /** Takes a connection that asks to become a socket. */
  accept(request: IncomingMessage, connection: Duplex, head: Buffer): void {
    this.#server.handleUpgrade(request, connection, head, (socket) => {
      const ear = { send: (text: string) => socket.send(text), end: () => socket.terminate() };
      socket.on("close", () => this.leave(ear));
      // A broken frame ends the one line, not the network
      socket.on("error", () => socket.terminate());
      socket.on("message", (data: Buffer) => this.hear(ear, data.toString()));
      this.#ears.set(ear, new Set());
    });
  }

  /** What a listener says. */
  hear(ear: Ear, text: string): void {
    const addresses = this.#ears.get(ear) ?? new Set();
    this.#ears.set(ear, addresses);
    const answer = this.#answer(text, addresses);
    if (answer) this.#send(ear, answer);
  }

  leave(ear: Ear): void {
    this.#ears.delete(ear);
  }

  /** How the proxy is doing, for everybody; its settings, for those who may change them. */
  tick(state: object, settings: object, mayChange: (address: string) => boolean): void {
    for (const [ear, addresses] of this.#ears)
      if (addresses.size > 0) {
        const data = { settings: [...addresses].some(mayChange) ? settings : {}, state };
        this.#send(ear, { type: "proxy-message-tick", data });
      }
  }

  /** Sends a message to everybody who listens for its address; one without address goes to all. */
  tell(message: SocketMessage): void {
    const addr = "addr" in message ? message.addr : undefined;
    this.tellAll(message, (addresses) => addr === undefined || addresses.has(addr));
  }

  /** Sends a message to all who listen, or only to those whom it concerns. */
  tellAll(message: SocketMessage, concerns: (addresses: ReadonlySet<string>) => boolean = () => true): void {
    for (const [ear, addresses] of this.#ears) if (concerns(addresses)) this.#send(ear, message);
  }

  /** Breaks all connections, as a bad line does. */
  drop(): void {
    for (const ear of this.#ears.keys()) ear.end();
  }

  #answer(text: string, addresses: Set<string>): SocketMessage | undefined {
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
    for (const [ear, addresses] of this.#ears) {
      const listeners = [...addresses].map((address) => listenerAt(address, world));
      this.#send(ear, { msg: "new block", height, time: world.clock(), ...newsOf(acts, listeners, world) });
    }
  }

  #send(ear: Ear, message: SocketMessage): void {
    if (!this.isSilent) ear.send(JSON.stringify(message));
  }
}
