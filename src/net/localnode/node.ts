/** A node as the pool knows it: where it listens, what it has said of itself, how its calls went, and its line for new blocks. */
import { codeOf, CodedError } from "../../base/coded-error";
import { callNode, type NodeCall } from "./calls";
import type { NodeRecord, PoolNode } from "./contract";
import type { Block, Claim } from "./heights";
import { Rating } from "./rating";
import type { NodeAddress } from "./seeds";
import { LocalNodeWss } from "./sockets";
import type { KeptNode } from "./store";
import type { LocalNodeTransport } from "./transport";

export interface NodeHost {
  readonly transport: Pick<LocalNodeTransport, "send">;
  readonly now: () => number;
  /** Fails where nodes can't tell of blocks. */
  readonly openSocket: (address: string) => WebSocket;
  /** Whether a call that nobody answers is the node's fault, not this device's. */
  readonly isOnline: () => boolean;
  hear(node: LocalNode, block: Block): void;
}

type Known = Partial<Omit<KeptNode, "host">>;

/** One question about its health may take so long. */
const HEALTH_TIMEOUT = 12_000;
/** How many blocks it is asked for: enough to know whether it has left the chain. */
const BLOCKS = 10;
/** The pool itself refuses methods with it. */
const REFUSED_HERE = -32_601;
/** It has not answered in time. */
const TIMED_OUT = 408;
/** After so many calls without an answer it is looked at anew. */
const SILENT = 2;
/** Characters. */
const LONGEST = 100;
/** Milliseconds until a node that can't be used is asked again; each time twice as many. */
const PAUSES = { first: 5000, longest: 300_000 };

export class LocalNode implements PoolNode {
  readonly key: string;
  readonly host: string;
  readonly name: string;
  /** A seed: never forgotten. */
  readonly stable: boolean;
  readonly #ports: NodeAddress;
  readonly #known: Known;
  readonly #host: NodeHost;
  readonly #statistic: Rating;
  #socket: LocalNodeWss | undefined;
  #version: string | null;
  #vcode: unknown;
  bchain: string | null;
  height = 0;
  /** It is on the right chain, high enough. */
  canuse = false;
  /** It agrees with most, too. */
  allowRpc = false;
  /** Milliseconds since 1970 since when it is in use. */
  initedTime: number | undefined;
  /** Calls in a row that it has not answered. */
  #silence = 0;
  #pause = 0;
  #nextLook = 0;
  /** When it has last told its height, and when the application has last asked it for something. */
  toldAt = 0;
  calledAt = -Infinity;

  constructor(address: NodeAddress & Known, host: NodeHost) {
    this.key = address.key ?? `${address.host}:${address.port}`;
    this.host = address.host;
    this.name = address.name ?? "Tessarine Node";
    this.stable = address.stable === true;
    this.#ports = address;
    this.#known = address;
    this.#host = host;
    this.#statistic = new Rating(host.now);
    this.#version = address.version ?? null;
    this.#vcode = address.vcode;
    this.bchain = address.bchain ?? null;
  }

  get inited(): boolean {
    return this.initedTime !== undefined;
  }

  get isUsable(): boolean {
    return this.inited && this.canuse && this.allowRpc && this.#silence < SILENT;
  }

  /** The last call had no answer. */
  get isSilent(): boolean {
    return this.#silence > 0;
  }

  get rating(): number {
    return this.inited ? this.#statistic.value(this.height, this.hasSocket) : 0;
  }

  /** Answers well lately and isn't being punished. */
  get isWorking(): boolean {
    return this.isUsable && this.#statistic.isWorking && this.#statistic.penalty === undefined;
  }

  /** It tells of blocks. */
  get hasSocket(): boolean {
    return this.#socket?.isOpen === true;
  }

  call(
    method: string,
    parameters: readonly unknown[] = [],
    { until }: { readonly until?: number } = {},
  ): Promise<unknown> {
    this.calledAt = this.#host.now();
    return this.#call({ method, parameters, until });
  }

  async #call(call: NodeCall): Promise<unknown> {
    const began = this.#host.now();
    try {
      const answer = await callNode(this.#host.transport, this, call);
      this.#note(200, began);
      return answer;
    } catch (error) {
      const code = codeOf(error);
      // Other codes say that nothing was sent
      if (typeof code === "number" && code !== REFUSED_HERE) this.#note(code, began);
      // A status comes from a server in front of the node. Callers would take it for the node's own "no"
      throw isStatus(code) && code !== TIMED_OUT ? new CodedError(-1, { cause: error }) : (error as CodedError);
    }
  }

  get port(): number {
    return this.#ports.port;
  }

  /**
   * Asks for its height, its clock and its latest blocks. Fails when it gives no answer that can be read. `hear` has the first two before the blocks
   * come.
   */
  async ask(hear: (claim: Claim) => void = () => {}): Promise<Claim> {
    const timeout = HEALTH_TIMEOUT;
    const state = this.#call({ method: "getnodeinfo", timeout }).then((info) => {
      const claim = this.#take(info);
      hear(claim);
      return claim;
    });
    // Not all nodes know this method
    const last = callNode(this.#host.transport, this, { method: "getlastblocks", parameters: [BLOCKS], timeout });
    const [claim, answer] = await Promise.all([state, last.catch(() => [])]);
    const blocks = readBlocks(answer);
    // A node that doesn't tell its blocks is judged by those that it has told before
    return { ...claim, ...(blocks.length > 0 && { blocks }) };
  }

  /** What it says of its peers. */
  peers(): Promise<unknown> {
    return this.#call({ method: "getpeerinfo" });
  }

  /** From now on it is called, and tells of blocks. */
  use(): void {
    this.initedTime ??= this.#host.now();
    const { openSocket, now } = this.#host;
    if (this.#socket) return;
    const address = `ws://${this.host}:${this.#ports.ws}/ws`;
    this.#socket = new LocalNodeWss(address, { openSocket, now, hear: (message) => this.#hear(message) });
  }

  /** Stays known, and can be used again. */
  forget(): void {
    this.#socket?.close();
    this.#socket = undefined;
    this.#statistic.forgive();
    this.initedTime = undefined;
    this.canuse = false;
    this.allowRpc = false;
  }

  refreshSocket(atOnce?: boolean): void {
    this.#socket?.refresh(atOnce);
  }

  /** Until `refreshSocket` is told to connect at once. */
  closeSocket(): void {
    this.#socket?.close();
  }

  /** Whether it is time to look at it again. */
  isDue(): boolean {
    const left = this.#nextLook - this.#host.now();
    // More than the whole pause: the clock was set back
    return left <= 0 || left > this.#pause;
  }

  /** Each look at a node that can't be used makes the next pause longer. */
  wait(): void {
    this.#pause = Math.min(PAUSES.longest, 2 * this.#pause || PAUSES.first);
    this.#nextLook = this.#host.now() + this.#pause;
  }

  /** The network is back, or the node is well: pauses begin anew. */
  hurry(): void {
    this.#pause = 0;
    this.#nextLook = 0;
  }

  export(): NodeRecord &
    KeptNode & { readonly canuse: boolean; readonly backward: boolean; readonly service: boolean } {
    const { host, name, key, stable, bchain, allowRpc, height, hasSocket } = this;
    const { port, sport, ws, sws } = this.#ports;
    const hasAnswered = this.#statistic.summaries.allTime.success > 0 && height > 0;
    return {
      host,
      port,
      sport,
      ws,
      sws,
      name,
      addedby: this.#known.addedby ?? "",
      key,
      testing: false,
      stable,
      canuse: this.canuse || hasAnswered,
      local: false,
      peer: !stable && this.#known.peer !== false,
      bchain,
      version: this.#version,
      vcode: this.#vcode ?? 1,
      allowRpc,
      backward: false,
      height,
      service: hasSocket,
    };
  }

  /** As screens of administration show it. `probability`: how likely it is to be chosen. */
  report(probability: number): { readonly node: NodeRecord } {
    const { allTime, recent } = this.#statistic.summaries;
    return {
      node: this.export(),
      statistic: allTime,
      slice: recent,
      penalty: this.#statistic.penalty,
      status: { fork: false, difference: 0 },
      rating: this.rating,
      users: 0,
      probability,
      pending: 0,
      pendingpercent: 0,
      pendingpercentdifference: 0,
    } as { readonly node: NodeRecord };
  }

  #note(code: number, began: number): void {
    const { now, isOnline } = this.#host;
    const isSilent = code === -1 || isStatus(code);
    this.#silence = isSilent ? this.#silence + 1 : 0;
    // Nobody is blamed for this device's own trouble
    if (!isSilent || isOnline()) this.#statistic.add(code, Math.max(0, now() - began));
  }

  #take(answer: unknown): Claim {
    const info = fields(answer);
    const last = fields(info["lastblock"]);
    const height = positive(last["height"]) || positive(info["height"]);
    const hash = words(last["hash"]) || words(info["bestblockhash"]);
    const time = positive(info["time"]);
    this.#version = words(info["version"]) || this.#version;
    this.bchain = words(info["bchain"]) || words(info["chain"]) || this.bchain;
    const { vcode } = info as { readonly vcode?: unknown };
    if (vcode !== undefined) this.#vcode = typeof vcode === "number" ? vcode : words(vcode) || null;
    this.height = height;
    this.toldAt = this.#host.now();
    return { height, hash, ...(time > 0 && { time }) };
  }

  #hear(message: Readonly<Record<string, unknown>>): void {
    const height = positive(message["height"]);
    const hash = words(message["hash"]) || words(message["blockhash"]);
    if (message["msg"] !== "new block" || !height || !hash || !message["time"]) return;
    this.height = height;
    this.toldAt = this.#host.now();
    this.#host.hear(this, { height, hash });
  }
}

/** The statuses in which a server in front of the node speaks. */
function isStatus(code: unknown): boolean {
  return typeof code === "number" && code >= 400 && code < 600;
}

function readBlocks(answer: unknown): readonly Block[] {
  const rows: readonly unknown[] = Array.isArray(answer) ? answer.slice(0, BLOCKS) : [];
  return rows.map(fields).flatMap((row) => {
    const block = { height: positive(row["height"]), hash: words(row["hash"]) };
    return block.height > 0 && block.hash !== "" ? block : [];
  });
}

function fields(value: unknown): Readonly<Record<string, unknown>> {
  return Object(value) as Record<string, unknown>;
}

/** 0 for everything that is no number above it. */
function positive(value: unknown): number {
  return Number.isFinite(value) ? Math.max(0, value as number) : 0;
}

/** Hashes, names and versions are short. Whatever is longer would fill the device, where well nodes are remembered. */
function words(value: unknown): string {
  return typeof value === "string" && value.length <= LONGEST ? value : "";
}
