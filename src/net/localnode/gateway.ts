/**
 * Answers as a proxy would where there is none: node methods go to the nodes themselves, and of what proxies do beside that it does what the application
 * can't go without. No screen and no service notices the difference.
 */
import { CodedError } from "../../base/coded-error";
import { waitPromise } from "../../base/wait";
import type { LocalNodeProxy as Gateway, WssDummy } from "../bridges";
import { isSend } from "../failures";
import { txidnodestorage } from "../proxy-request";
import type { NodeOptions } from "../wire/node";
import { pathFor } from "./allowlist";
import { LocalNodeCache } from "./cache";
import { failure, refuseMethod } from "./calls";
import type { NodePool, PoolNode } from "./contract";
import { enrich, isEnriched } from "./enriching";
import { answerPath } from "./paths";
import type { LocalNodePeertube } from "./video-servers";

export interface GatewayHost {
  readonly pool: NodePool;
  readonly servers: LocalNodePeertube;
  readonly test: boolean;
  readonly android?: boolean;
  /** Key of the node that the person wants to be asked. */
  fixed(): string | undefined;
  /** The application goes through it, not through a proxy. */
  isCurrent?(): boolean;
  now(): number;
  /** Somebody wanted what only proxies do. */
  missed?(path: string): void;
  /** Nobody needs it any more. */
  ended?(): void;
}

/** In pings: takes the place of the session that a proxy would name. */
const SESSION = "localnodes";
/** Paths that need the pool of nodes, and so start it. */
const OF_NODES = /^\/?(?:ping$|nodes\/)/;
/** Milliseconds without a question after which the pool rests, if a proxy serves. */
const IDLE = 300_000;
/** Milliseconds after which another node is asked the same. */
const SILENCE = 4000;

export class LocalNodeProxy implements Gateway {
  readonly #host: GatewayHost;
  #cache: LocalNodeCache;
  #started: Promise<void> | undefined;
  #askedAt = 0;
  #watch: ReturnType<typeof setInterval> | undefined;
  #isClosed = false;
  #current: PoolNode | undefined;
  /** Nodes that are late with an answer right now. */
  readonly #late = new Set<PoolNode>();
  #stopHearing = () => {};

  constructor(host: GatewayHost) {
    this.#host = host;
    this.#cache = this.#emptyCache();
  }

  get current(): PoolNode | undefined {
    return this.#current;
  }

  init(): Promise<void> {
    return (this.#started ??= this.#start());
  }

  destroy(): void {
    this.#isClosed = true;
    this.#rest();
    this.#host.ended?.();
  }

  async rpc(
    method: string,
    parameters: readonly unknown[] = [],
    options: NodeOptions = {},
    until?: number,
  ): Promise<unknown> {
    if (!pathFor(method)) throw refuseMethod();
    if (options.ex && isEnriched(method)) {
      const ask = (name: string, values: readonly unknown[]) =>
        this.rpc(name, values, { ...options, ex: false }, until);
      return enrich(method, parameters, ask, this.#host.servers);
    }
    const limit = until === undefined ? {} : { until };
    const isForced = options.fnode !== undefined;
    const node = await this.#choose(options.node, limit, isForced);
    const isInfo = method === "getnodeinfo";
    const key = isInfo ? node.key : JSON.stringify(parameters);
    const asking = (one: PoolNode) => one.call(method, parameters, limit);
    // No other node is asked beside this one if the caller or the person wants this very node, nor for a transaction,
    // which may still arrive
    const isBound = isForced || isSend(method) || node.key === this.#host.fixed();
    const ask = () => (isBound ? asking(node) : this.#unlessSilent(node, asking));
    const answer = await this.#cache.wrap(method, key, ask, options.updateRPCCache);
    if (isSend(method) && typeof answer === "string") txidnodestorage.set(answer, node.key);
    if (!isInfo) return answer || {};
    await this.#host.pool.learnTime();
    return this.#agreed(answer);
  }

  async fetch(path: string, data: object): Promise<unknown> {
    if (OF_NODES.test(path)) this.#open();
    return answerPath(
      {
        ...this.#host,
        ping: () => this.#ping(),
        select: (fixed) => this.#select(fixed),
        change: (failed) => this.#change(failed),
      },
      path,
      data as Readonly<Record<string, unknown>>,
    );
  }

  voices(most: number): readonly string[] {
    return this.#host.pool.several(most).map(({ key }) => key);
  }

  /** Nodes tell of blocks and of nothing else; whoever hears of one asks what it has brought. */
  readonly wssdummy: WssDummy = {
    send() {},
    close: () => this.#listen(),
    listen: (receive) => this.#listen((height) => receive(JSON.stringify({ msg: "new block", height }))),
  };

  #hear: (height: number) => void = () => {};

  #listen(hear: (height: number) => void = () => {}): void {
    this.#hear = hear;
  }

  #start(): Promise<void> {
    const { pool, isCurrent, now } = this.#host;
    // Lines to nodes and looks at them cost battery and data
    this.#watch = setInterval(() => {
      if (isCurrent?.() === false && now() - this.#askedAt > IDLE) this.#rest();
    }, IDLE / 5);
    this.#stopHearing = pool.onBlock((height) => {
      this.#cache.block(height);
      this.#hear(height);
    });
    return pool.init();
  }

  /** Stops the pool until somebody asks again. */
  #rest(): void {
    clearInterval(this.#watch);
    this.#stopHearing();
    this.#started = undefined;
    this.#current = undefined;
    // Its answers go: nobody hears any more of the blocks that make them outdated
    this.#cache = this.#emptyCache();
    this.#host.pool.destroy();
  }

  #emptyCache(): LocalNodeCache {
    return new LocalNodeCache({ now: this.#host.now, android: this.#host.android === true });
  }

  /** Starts the pool unless it runs. */
  #open(): void {
    if (this.#isClosed) throw failure(-1, "nomanager");
    this.#askedAt = this.#host.now();
    // Since the last question the person may have fixed another node, or none
    this.#host.pool.fix(this.#host.fixed());
    this.init().catch(() => {});
  }

  /** The wanted node if it is well or the person's own choice, else the one of before, else the pool's. */
  async #choose(wanted: string | undefined, limit: { readonly until?: number }, isForced: boolean): Promise<PoolNode> {
    this.#open();
    const { pool, fixed } = this.#host;
    const node = wanted === undefined ? undefined : pool.find(wanted);
    if (node && (node.key === fixed() || (isForced && node.isUsable))) return node;
    const well = [node, this.#current].find((one) => one?.isUsable && !this.#late.has(one));
    if (well) return well;
    const best = await pool.best(limit);
    return (this.#late.has(best) && this.#beside(best.key)) || best;
  }

  /** Some nodes fall silent and leave the line open: then another one is asked, too, and the first answer counts. */
  async #unlessSilent(node: PoolNode, ask: (node: PoolNode) => Promise<unknown>): Promise<unknown> {
    const asked = ask(node);
    const settled = asked.then(
      () => true,
      () => true,
    );
    if (await Promise.race([settled, waitPromise(SILENCE)])) return asked;
    this.#late.add(node);
    void settled.then(() => this.#late.delete(node));
    const other = this.#beside(node.key);
    return other ? Promise.any([asked, ask(other)]).catch(() => asked) : asked;
  }

  /** The best of the others. */
  #beside(known: string): PoolNode | undefined {
    const others = this.#host.pool.several(Infinity).filter(({ key, host }) => key !== known && host !== known);
    return others.find((node) => !this.#late.has(node)) ?? others[0];
  }

  /** Height and time are what most nodes say: transactions carry them, and notices are asked for by them. */
  #agreed(answer: unknown): object {
    const { common } = this.#host.pool;
    const info = Object(answer) as { readonly lastblock?: object };
    if (!common) return info;
    const { height, hash, time } = common;
    return { ...info, time, lastblock: { ...info.lastblock, height, hash } };
  }

  async #ping(): Promise<object> {
    const { pool } = this.#host;
    const node = await pool.best().catch(() => undefined);
    // One that the person has fixed is the best before anybody has answered, and even when nobody does
    if (node && !pool.works) await this.init().catch(() => {});
    if (!node || !(pool.works || node.rating > 0)) throw failure(-1, "nolocalnodes");
    const canuse = pool.several(Infinity).length;
    return { session: SESSION, height: pool.common?.height ?? 0, node: node.key, ...(canuse > 0 && { canuse }) };
  }

  async #select(fixed: string): Promise<object> {
    const { pool } = this.#host;
    pool.fix(fixed || undefined);
    const node = (fixed ? pool.find(fixed) : undefined) ?? (await pool.best().catch(() => undefined));
    if (!node) throw new CodedError("cantselect");
    return this.#take(node);
  }

  async #change(failed: string): Promise<object> {
    const { pool } = this.#host;
    if (pool.find(failed)) {
      const other = this.#beside(failed);
      return other ? this.#take(other) : {};
    }
    // Whoever has no node yet gets one by chance: the best of all would soon be the slowest
    const node = pool.works ? await pool.best().catch(() => undefined) : undefined;
    if (!node) throw new CodedError("none");
    return this.#take(node);
  }

  #take(node: PoolNode): object {
    this.#current = node;
    return { node: node.export() };
  }
}
