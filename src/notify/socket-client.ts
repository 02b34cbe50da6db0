/**
 * Keeps one socket open to the current proxy for the signed-in person and hands every message to its listeners once. Missed
 * events and push messages come through the same door.
 */
import { WebSocket as ReconnectingSocket } from "partysocket";
import { CodedError } from "../base/coded-error";
import { Scope } from "../base/scope";
import type { WssDummy } from "../net/bridges";
import type { AddressSignature } from "../net/wire/proxy";
import type { ProxySettings, SocketMessage, SocketRequest } from "../net/wire/socket";
import { ignored, type MessageEntry, type MessageKind, type MessageOf, type MessageTable } from "./messages";
import { keyOf } from "./notice";
import { isUnreached, reportMissed } from "./unreached";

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
  signature(): Promise<AddressSignature>;
}

export interface SocketHost {
  proxy(): SocketProxy | undefined;
  /** The signed-in person; nothing for a visitor. */
  person(): Promise<Subscriber | undefined>;
  readonly device: string;
  block(): number;
  /** The node's time in seconds. */
  now(): number;
  readonly messages: MessageTable;
  /** Whether the stored list had this notice already when the page opened. */
  known(key: string): boolean;
  /** Shows, sounds and keeps a message after its listeners have run. */
  present(message: MessageOf<MessageKind>, loaded: unknown): void | Promise<void>;
  getMissed(initial: boolean): Promise<void>;
  /** The proxy has said that it will tell of everything, or the line is down. */
  line(isHeard: boolean): void;
  /** Hears of each message's end: false when it has to come again. */
  follow(work: Promise<boolean>): void;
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
  readonly #seen = new Map<string, Promise<boolean>>();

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
    void this.#host.getMissed(true).catch(reportMissed);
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
    connection.own(() => {
      this.#send = () => {};
      this.#host.line(false);
    });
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
    wire.addEventListener("close", () => connection.closed || this.#host.line(false));
    this.#send = (text) => wire.send(text);
  }

  async #opened(proxy: SocketProxy, connection: Scope): Promise<void> {
    const person = await this.#host.person();
    if (connection.closed) return;
    const isHeard = person !== undefined && (await this.#subscribe(person, proxy, connection));
    if (connection.closed) return;
    this.#host.line(isHeard);
    await this.#host.getMissed(false).catch(reportMissed);
  }

  /** Answers whether the proxy has acknowledged it. */
  async #subscribe(person: Subscriber, proxy: SocketProxy, connection: Scope): Promise<boolean> {
    const { device, block } = this.#host;
    const { address } = person;
    // Whoever signs out meanwhile can't sign any more
    const signature = await person.signature().catch(() => undefined);
    if (connection.closed || !signature) return false;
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

  /** Lets a message through once. Settles when it is shown and kept, or has ended before that; false: it has to come again. */
  messageHandler(received: SocketMessage | MessageOf<MessageKind>): Promise<boolean> {
    const work = this.#handle(received);
    this.#host.follow(work);
    return work;
  }

  async #handle(received: SocketMessage | MessageOf<MessageKind>): Promise<boolean> {
    const session = this.#session;
    const message = named(received, this.#host.now());
    if (!session || !message || !(await this.#isMine(message))) return true;
    const key = keyOf(message);
    const running = this.#seen.get(key);
    // Whoever brings it again has to know whether the first attempt came to something
    if (running) return running;
    if ("txid" in message && message.txid && this.#host.known(key)) return true;
    const work = this.#show(message, session).catch((error: unknown) => {
      // It may come again once the network is back
      this.#seen.delete(key);
      if (isUnreached(error)) return false;
      // Nodes that don't know something yet say so; it comes again with its block
      if (!(error instanceof CodedError)) reportError(error);
      return true;
    });
    this.#seen.set(key, work);
    return work;
  }

  async #show(message: MessageOf<MessageKind>, session: Scope): Promise<boolean> {
    const entry = this.#entryOf(message);
    const loaded = await entry?.loadMore?.(message);
    if (loaded === ignored || session.closed) return true;
    for (const listener of entry?.clbks.values() ?? []) {
      try {
        listener(message, loaded);
      } catch (error) {
        reportError(error);
      }
    }
    await this.#host.present(message, loaded);
    return true;
  }

  /** `mesType` is the finer kind. It counts if it has an entry of its own, otherwise `msg` does. */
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
 * `mesType` only says what it was for: it becomes `type`, so that all transactions go the same way. Private messages may come without
 * anything that tells one from the next; then the time of their arrival does.
 */
function named(message: SocketMessage | MessageOf<MessageKind>, now: number): MessageOf<MessageKind> | undefined {
  const { mesType, ...rest } = withIds(message) as Names;
  const isBare = "vin" in message && "vout" in message;
  const msg = rest.msg || mesType || (isBare ? "transaction" : "");
  if (!msg) return undefined;
  const complete =
    msg === "transaction"
      ? { ...rest, msg, ...(mesType && { type: mesType }) }
      : { ...(msg === "message" && { time: now }), ...rest, ...(mesType && { mesType }), msg };
  return complete as MessageOf<MessageKind>;
}

/** A comment may come as `commentid` or as `txid`, a post as `txids`. */
function withIds(message: object): object {
  const { msg, txid, txids, commentid } = message as Readonly<Record<string, unknown>>;
  const id = msg === "comment" ? commentid || txid : txid || txids;
  if (!id) return message;
  return { ...message, txid: id, ...(msg === "comment" && { commentid: id }) };
}
