/**
 * The ports at which a proxy is reached. New ones are open before whoever has asked for them gets the answer; the old ones close after it, as
 * servers do that start anew.
 */
import type { Server as WebServer } from "node:http";
import { createServer, type Server, type Socket } from "node:net";
import { listen } from "../../desktop/listening";

export interface Ports {
  readonly https: number;
  readonly wss: number;
}

interface Door {
  readonly server: Server;
  readonly connections: Set<Socket>;
}

export class Doors {
  readonly #server: WebServer;
  readonly #doors = new Map<number, Door>();
  ports: Ports = { https: 0, wss: 0 };
  /** Somebody from outside may come in. */
  isOpen = false;

  /** The server never listens itself: all its connections come from here. */
  constructor(server: WebServer) {
    this.#server = server;
  }

  /** 0 takes any free port, for both. When one is taken all stays as it was. */
  async open({ https, wss }: Ports): Promise<void> {
    const before = new Set(this.#doors.keys());
    try {
      const first = await this.#add(https);
      this.ports = { https: first, wss: wss === https ? first : await this.#add(wss) };
      this.isOpen = true;
    } catch (error) {
      for (const port of this.#doors.keys()) if (!before.has(port)) await this.#remove(port);
      throw error;
    }
  }

  /** Nobody else may come in; those who are in still get their answers. The ports are for the next time. */
  shut(ports: Ports = this.ports): void {
    this.ports = ports;
    this.isOpen = false;
  }

  /** Ports that are still open, though the proxy has moved to others or lets nobody in any more. */
  get old(): readonly number[] {
    const { https, wss } = this.ports;
    return [...this.#doors.keys()].filter((port) => !this.isOpen || (port !== https && port !== wss));
  }

  async closeOld(): Promise<void> {
    await Promise.all(this.old.map((port) => this.#remove(port)));
  }

  async #add(wanted: number): Promise<number> {
    if (this.#doors.has(wanted)) return wanted;
    const connections = new Set<Socket>();
    const server = createServer({ allowHalfOpen: true, noDelay: true }, (connection) => {
      connections.add(connection);
      connection.once("close", () => connections.delete(connection));
      this.#server.emit("connection", connection);
    });
    const port = await listen(server, wanted);
    this.#doors.set(port, { server, connections });
    return port;
  }

  async #remove(port: number): Promise<void> {
    const door = this.#doors.get(port);
    this.#doors.delete(port);
    for (const connection of door?.connections ?? []) connection.destroy();
    await new Promise((resolve) => (door ? door.server.close(resolve) : resolve(undefined)));
  }
}
