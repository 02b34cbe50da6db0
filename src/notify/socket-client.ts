/**
 * Keeps one socket open to the current proxy for the signed-in person and hands every message to its listeners once. Missed
 * events and push messages come through the same door.
 */
import { WebSocket as ReconnectingSocket } from "partysocket";
import { Scope } from "../base/scope";
import type { WssDummy } from "../net/bridges";
import type { AddressSignature } from "../net/wire/proxy";
import type { ProxySettings, SocketMessage, SocketRequest } from "../net/wire/socket";
import { ignored, type MessageEntry, type MessageKind, type MessageOf, type MessageTable } from "./messages";

/** The proxy that the socket goes to. */
export interface SocketProxy {
  /** A socket's address, or the substitute that a proxy without one brings. */
  socket(): string | WssDummy;
  readonly node: string | undefined;
  /** Listeners for new settings, by key. */
  readonly changed: Map<string, (settings: ProxySettings) => void>;
  applySettings(settings: ProxySettings): void;
  tick(data: { readonly settings: unknown; readonly state: unknown }): void;
}

export interface Subscriber {
  readonly address: string;
  signature(): AddressSignature | Promise<AddressSignature>;
}

export interface SocketHost {
  proxy(): SocketProxy | undefined;
  /** The signed-in person; nothing for a visitor. */
  person(): Promise<Subscriber | undefined>;
  readonly device: string;
  block(): number;
  readonly messages: MessageTable;
  /** The list of notifications: what it holds already came before. */
  known(txid: string): boolean;
  /** Shows, sounds and keeps a message after its listeners have run. */
  present(message: MessageOf<MessageKind>, loaded: unknown): void;
  getMissed(initial: boolean): Promise<void>;
}

interface Names {
  readonly msg?: string;
  readonly mesType?: string;
}

/** Milliseconds: between attempts to reconnect, and until a subscription counts as not acknowledged. */
const RECONNECT = 3000;
const ACKNOWLEDGE = 2000;

export class WSn {
  readonly #host: SocketHost;
  /** From sign-in to sign-out; what arrives later belongs to somebody else. */
  #session: Scope | undefined;
  #connection: Scope | undefined;
  #send: (text: string) => void = () => {};
  readonly #acknowledged = new Map<string, () => void>();
  /** Messages that have passed, by transaction or by what else tells them apart. */
  readonly #seen = new Set<string>();

  constructor(host: SocketHost) {
    this.#host = host;
  }

  get messages(): MessageTable {
    return this.#host.messages;
  }

  /** Begins a signed-in person's session. */
  init(): void {
    this.destroy();
    this.#session = new Scope();
    this.#connect();
    void this.#host.getMissed(true);
  }

  /** To whatever proxy is current now. */
  reconnect(): void {
    if (this.#session) this.#connect();
  }

  destroy(): void {
    this.#session?.close();
    this.#session = undefined;
    this.#seen.clear();
  }

  #connect(): void {
    this.#connection?.close();
    const proxy = this.#host.proxy();
    const connection = this.#session?.child();
    this.#connection = connection;
    if (!proxy || !connection) return;
    // Every change of its settings may have moved the proxy
    connection.register(proxy.changed, "wss", () => this.reconnect());

    const socket = proxy.socket();
    const receive = (text: unknown) => this.#receive(String(text), proxy);
    connection.own(() => (this.#send = () => {}));
    if (typeof socket !== "string") {
      socket.listen(receive);
      connection.own(() => socket.close());
      this.#send = (text) => socket.send(text);
      void this.#opened(proxy, connection);
      return;
    }
    const wire = new ReconnectingSocket(socket, undefined, {
      minReconnectionDelay: RECONNECT,
      maxReconnectionDelay: RECONNECT,
      reconnectionDelayGrowFactor: 1,
      // What was not sent in time is said anew when the line is back
      maxEnqueuedMessages: 0,
    });
    connection.own(() => wire.close());
    wire.addEventListener("message", ({ data }) => connection.closed || receive(data));
    wire.addEventListener("open", () => void this.#opened(proxy, connection));
    this.#send = (text) => wire.send(text);
  }

  async #opened(proxy: SocketProxy, connection: Scope): Promise<void> {
    const person = await this.#host.person();
    if (connection.closed) return;
    if (person) await this.#subscribe(person, proxy, connection);
    if (!connection.closed) await this.#host.getMissed(false);
  }

  /** Answers whether the proxy has acknowledged it. */
  async #subscribe(person: Subscriber, proxy: SocketProxy, connection: Scope): Promise<boolean> {
    const { device, block } = this.#host;
    const { address } = person;
    const signature = await person.signature();
    if (connection.closed) return false;
    return new Promise((resolve) => {
      const waiting = connection.child();
      const settle = (acknowledged: boolean) => {
        resolve(acknowledged);
        waiting.close();
      };
      waiting.register(this.#acknowledged, address, () => settle(true));
      waiting.own(() => resolve(false));
      waiting.timeout(() => settle(false), ACKNOWLEDGE);
      const request: SocketRequest = { signature, address, device, block: block(), node: proxy.node ?? null };
      this.#send(JSON.stringify(request));
    });
  }

  #receive(text: string, proxy: SocketProxy): void {
    const message = read(text);
    if (!message) return;
    if ("type" in message && message.type === "proxy-message-tick") proxy.tick(message.data);
    else if ("type" in message && message.type === "proxy-settings-changed") proxy.applySettings(message.data);
    else if ("msg" in message && message.msg === "registered") this.#acknowledged.get(message.addr)?.();
    else void this.messageHandler(message);
  }

  /** Lets a message through once. Settles when its listeners have run, or when it ends before them. */
  async messageHandler(received: SocketMessage | MessageOf<MessageKind>): Promise<void> {
    const session = this.#session;
    const message = named(received);
    if (!session || !message || !(await this.#isMine(message))) return;
    const key = keyOf(message);
    if (this.#seen.has(key) || ("txid" in message && message.txid && this.#host.known(message.txid))) return;
    // A donation is told by its comment
    if (message.msg === "transaction" && message.donation) return;
    this.#seen.add(key);

    const entry = this.#entryOf(message);
    const loaded = await entry?.loadMore?.(message).catch((error: unknown) => {
      // It may come again once the network is back
      this.#seen.delete(key);
      reportError(error);
      return ignored;
    });
    if (loaded === ignored || session.closed) return;
    for (const listener of entry?.clbks.values() ?? []) {
      try {
        listener(message, loaded);
      } catch (error) {
        reportError(error);
      }
    }
    this.#host.present(message, loaded);
  }

  /** The finer kind counts where somebody cares for it alone. */
  #entryOf({ mesType = "", msg = "" }: Names): MessageEntry | undefined {
    const entries = this.#host.messages as unknown as Readonly<Record<string, MessageEntry>>;
    const kind = [mesType, msg].find((name) => Object.hasOwn(entries, name));
    return kind === undefined ? undefined : entries[kind];
  }

  async #isMine(message: MessageOf<MessageKind>): Promise<boolean> {
    if (!("addr" in message) || !message.addr) return true;
    return (await this.#host.person())?.address === message.addr;
  }
}

function read(text: string): SocketMessage | undefined {
  try {
    const message: unknown = JSON.parse(text || "{}");
    return typeof message === "object" && message !== null ? (message as SocketMessage) : undefined;
  } catch {
    return undefined;
  }
}

/**
 * Messages name their kind in `msg`, in `mesType` or in both, and a bare transaction stands for the message about it. Of a transaction
 * `mesType` only says what it was for: it becomes `type`, so that all transactions go the same way.
 */
function named(message: SocketMessage | MessageOf<MessageKind>): MessageOf<MessageKind> | undefined {
  const { mesType, ...rest } = message as Names;
  const isBare = "vin" in message && "vout" in message;
  const msg = rest.msg || mesType || (isBare ? "transaction" : "");
  if (!msg) return undefined;
  const complete = msg === "transaction" ? { ...rest, msg, ...(mesType && { type: mesType }) } : { ...message, msg };
  return complete as MessageOf<MessageKind>;
}

function keyOf(message: MessageOf<MessageKind>): string {
  const { msg, txid, addrFrom, time, block, height, mesType } = message as Readonly<Record<string, unknown>>;
  return JSON.stringify(txid ? [txid] : [msg, mesType, addrFrom, time, block ?? height]);
}
