/** Somebody who talks to proxies in tests: asks over HTTP, signs, and listens on the socket. */
import { secp256k1 } from "@noble/curves/secp256k1.js";
import { sha256 } from "@noble/hashes/sha2.js";
import { bytesToHex, utf8ToBytes } from "@noble/hashes/utils.js";
import { WebSocket } from "ws";
import type { AddressSignature } from "../../src/net/wire/proxy";
import type { SocketMessage } from "../../src/net/wire/socket";
import { addressOfKey } from "../chain/scripts";
import type { ProxyServer } from "./server";

interface Answer {
  readonly status: number;
  readonly body: unknown;
}

export class Visitor {
  readonly address: string;
  readonly privateKey: Uint8Array;
  readonly #publicKey: Uint8Array;
  readonly #proxy: ProxyServer;

  constructor(proxy: ProxyServer, name: string) {
    this.#proxy = proxy;
    this.privateKey = sha256(utf8ToBytes(name));
    this.#publicKey = secp256k1.getPublicKey(this.privateKey);
    this.address = addressOfKey(this.#publicKey);
  }

  async ask(path: string, data: unknown = {}): Promise<Answer> {
    const { host, port } = this.#proxy.record();
    const response = await fetch(`http://${host}:${port}/${path}`, { method: "POST", body: JSON.stringify(data) });
    const text = await response.text();
    return { status: response.status, body: text && (JSON.parse(text) as unknown) };
  }

  call(method: string, ...parameters: readonly unknown[]): Promise<Answer> {
    return this.ask(`rpc/${method}`, { method, parameters });
  }

  /** Asks with a signature. */
  prove(path: string, data: Readonly<Record<string, unknown>> = {}): Promise<Answer> {
    return this.ask(path, { ...data, signature: this.sign() });
  }

  sign({ context = "diduruvirerove", date = new Date(), exp = 360 } = {}): AddressSignature {
    const nonce = `date=${date.toISOString()},exp=${exp},s=${Buffer.from(context).toString("hex")}`;
    const signature = bytesToHex(secp256k1.sign(sha256(utf8ToBytes(nonce)), this.privateKey, { prehash: false }));
    return { nonce, signature, pubkey: bytesToHex(this.#publicKey), address: this.address, v: 1 };
  }

  /** Opens a socket and subscribes. Answers what it hears, in order. */
  async listen(subscription: Readonly<Record<string, unknown>> = {}): Promise<Ear> {
    const { host, wss } = this.#proxy.record();
    const ear = new Ear(new WebSocket(`ws://${host}:${wss}`));
    await ear.opened;
    const common = { signature: this.sign(), address: this.address, device: "test", block: 0, node: null };
    ear.send({ ...common, ...subscription });
    return ear;
  }
}

export class Ear {
  readonly opened: Promise<unknown>;
  readonly closed: Promise<unknown>;
  readonly #socket: WebSocket;
  readonly #heard: unknown[] = [];
  /** What the proxy says of itself, now and then. */
  readonly ticks: unknown[] = [];
  #wake = (): void => {};

  constructor(socket: WebSocket) {
    this.#socket = socket;
    this.opened = new Promise((resolve) => socket.once("open", resolve));
    this.closed = new Promise((resolve) => socket.once("close", resolve));
    socket.on("message", (data: Buffer) => {
      const message = JSON.parse(data.toString()) as SocketMessage;
      const isTick = "type" in message && message.type === "proxy-message-tick";
      (isTick ? this.ticks : this.#heard).push(message);
      this.#wake();
    });
  }

  async next(): Promise<unknown> {
    while (this.#heard.length === 0) await new Promise<void>((resolve) => (this.#wake = resolve));
    return this.#heard.shift();
  }

  send(message: unknown): void {
    this.#socket.send(JSON.stringify(message));
  }
}
