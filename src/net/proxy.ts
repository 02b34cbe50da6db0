/**
 * One proxy of any kind: a remote server, the one on this computer, or the gateway that talks to nodes itself. It knows how
 * the proxy is doing, which node it should ask, and tries another of its nodes when one fails.
 */
import { Shared } from "../base/async";
import { CodedError, codeOf } from "../base/coded-error";
import { isHost } from "../base/hosts";
import { waitPromise } from "../base/wait";
import { tell } from "../page/listeners";
import type { LocalNodeProxy, System16, WssDummy } from "./bridges";
import {
  isEmptyRecord,
  isOutcomeUnknown,
  isOver,
  isSend,
  isUnanswered,
  NetworkFailure,
  NODE_TROUBLE,
  TIMED_OUT,
  TOO_LATE,
} from "./failures";
import type { ProxyList } from "./proxy-list";
import { ProxyRequest, type RequestHost, type RequestOptions } from "./proxy-request";
import { schemeOf } from "./scheme";
import type { NodeMethods, NodeOptions } from "./wire/node";
import type { NodeAddress, NodeKey, ProxyInfoRecord, ProxyPaths } from "./wire/proxy";
import type { ProxySettings } from "./wire/socket";

export interface ProxyHost extends RequestHost {
  /** The line to a proxy's administration. Without `proxy` it asks the desktop's shell where its own proxy is. */
  system16(proxy: Proxy16 | undefined, direct: boolean): System16;
  /** Opens the gateway; absent where it is off. */
  readonly localNodeProxy?: (() => LocalNodeProxy | Promise<LocalNodeProxy>) | undefined;
  /** The notification socket connects again, if there is one. */
  reconnect(): void;
  e(key: "localNodeProxy"): string;
}

/** As configured, as stored, or as a person typed it. */
export interface ProxyRecord {
  readonly host?: string;
  readonly port?: number | string;
  readonly wss?: number | string;
  readonly direct?: boolean;
  readonly localnodes?: boolean;
  /** Added by the person. */
  readonly user?: boolean;
  /** Only on this computer: `false` talks without a certificate. */
  readonly ssl?: boolean;
}

export interface ProxyNode extends NodeAddress {
  readonly id: string;
}

export type Method = keyof NodeMethods;
export type Path = keyof ProxyPaths;
export type CallParameters<Name extends Method> = NodeMethods[Name]["parameters"];
export type MethodAnswer<Name extends Method> = NodeMethods[Name]["answer"];
export type PathAnswer<Name extends Path> = ProxyPaths[Name]["answer"];
export type PathData<Name extends Path> = ProxyPaths[Name]["data"];

const PING_TIMEOUT = 4000;
/** Milliseconds for which a ping's result holds. */
const HEALTHY = 120_000;
const FAILED = 30_000;
const NODE_CHANGES = 2;
const FORCED_NODE_FAILED = 700;
/** The lightest question to a node, and for how long a proxy that answers pings may leave it open. */
const LIGHTEST = "getnodeinfo";
const PATIENCE = 8000;
/**
 * If these answer nothing, somebody seems to have no account, posts or coins. So that is believed only of a server that
 * has an answer to `LIGHTEST`.
 */
export const VITAL: readonly Method[] = [
  LIGHTEST,
  "gethierarchicalstrip",
  "gethistoricalstrip",
  "getsubscribesfeed",
  "getuserstate",
  "getuserprofile",
  "getprofilefeed",
  "txunspent",
  "getfromtotransactions",
  "getaddresstransactions",
];
/** Of the hosts that a proxy names as archived: how many count, and the letters of one with its port. */
const ARCHIVED = { most: 2000, longest: 260 };
const isShortText = (host: unknown) => typeof host === "string" && host.length <= ARCHIVED.longest;

export class Proxy16 {
  host: string;
  port: number;
  wss: number;
  id: string;
  /** Reached without a server; the last resort. */
  readonly direct: boolean;
  readonly localnodes: boolean;
  readonly user: boolean;
  readonly #ssl: boolean | undefined;
  readonly system: System16;
  /** Talks to nodes for the gateway; loaded with the first question. */
  localNodeProxy: LocalNodeProxy | undefined;

  /** The node that the proxy is asked to use. */
  current: (NodeKey & { readonly host?: string }) | undefined;
  enabled = true;
  /** The highest block that it has reported. */
  currentBlock = 0;
  /** Named by the server; signatures that are made for it contain it. */
  session = "";
  lastinfo: Partial<ProxyInfoRecord> = {};
  /** It has answered once; stays. */
  successping = false;
  /** The last ping failed, or the proxy answers nothing but pings. */
  pingerror = false;
  #pingHolds = 0;
  /** How many questions to nodes in a row it has left without an answer. */
  #unanswered = 0;

  readonly clbks = {
    /** The server reported its state, and whether it differs from the last one. */
    tick: new Map<string, (state: unknown, changed: boolean) => void>(),
    changed: new Map<string, (settings: ProxySettings) => void>(),
    changednode: new Map<string, () => void>(),
  };

  readonly #host: ProxyHost;
  readonly #list: ProxyList;
  readonly #request: ProxyRequest;
  readonly #shared = new Shared<unknown>();
  #nodes: ProxyNode[] = [];
  #videoServers: readonly string[] | undefined;
  #lastTick = "";

  constructor(meta: ProxyRecord, host: ProxyHost, list: ProxyList) {
    this.host = meta.host ?? "";
    this.port = Number(meta.port) || 0;
    this.wss = Number(meta.wss) || 0;
    this.id = proxyId(this);
    this.direct = meta.direct === true;
    this.localnodes = meta.localnodes === true;
    this.user = meta.user === true;
    this.#ssl = meta.ssl;
    this.#host = host;
    this.#list = list;
    this.#request = new ProxyRequest(host, this);
    this.system = host.system16(this, this.direct && !this.localnodes);
  }

  init(): void {
    this.system.listen();
    this.system.clbks.tick.set("proxy", (_, state) => this.#tick(state));
    const fixed = this.#list.get.fixednode();
    if (fixed) this.current = { key: fixed };
  }

  destroy(): void {
    this.system.stop();
    this.localNodeProxy?.destroy();
    this.localNodeProxy = undefined;
    this.#nodes = [];
  }

  /** Stands in for the notification socket where the proxy has none. */
  get wssdummy(): WssDummy {
    return (this.localNodeProxy ?? this.system).wssdummy;
  }

  readonly url = {
    https: (): string => `${this.#plain ? "http" : "https"}://${this.host}:${this.port}`,
    wss: (): string => `${this.#plain ? "ws" : "wss"}://${this.host}:${this.wss}`,
  };

  valid(): boolean {
    return isHost(this.host) && this.port !== 0 && this.wss !== 0;
  }

  /** As it is kept among the person's own proxies. */
  export(): ProxyRecord {
    const { host, port, wss, user } = this;
    return { host, port, wss, user, ...(this.#plain && { ssl: false }) };
  }

  /**
   * Asks a node method, up to twice more through other nodes. A transaction that may have arrived is never reported as
   * refused: the refusal of its repetition becomes a time-out. After `until`, milliseconds since 1970, it asks no more.
   */
  async rpc<Name extends Method>(
    method: Name,
    parameters?: CallParameters<Name>,
    options: NodeOptions = {},
    until?: number,
  ): Promise<MethodAnswer<Name>> {
    const isForced = options.fnode !== undefined;
    let isUnknown = false;
    for (let changes = 0; ; changes++) {
      const node = options.fnode ?? this.current?.key ?? options.node;
      const unanswered = this.#unanswered;
      try {
        // Before each attempt: a device may sleep through one, and would ask the next node long after `until`
        if (isOver(until)) throw new CodedError(TOO_LATE);
        const answer = await this.#ask(method, parameters ?? [], { ...options, node }, until);
        this.#unanswered = 0;
        return answer as MethodAnswer<Name>;
      } catch (error) {
        isUnknown ||= isOutcomeUnknown(method, error);
        const mayChange = !isForced && changes < NODE_CHANGES && this.#isNodeTrouble(error);
        if (mayChange && node !== undefined && (await this.#leave(node))) continue;
        this.#doubt(error, method, unanswered);
        const failure = isForced ? new CodedError(FORCED_NODE_FAILED, { cause: error }) : error;
        throw isUnknown && !isOutcomeUnknown(method, failure) ? new CodedError(TIMED_OUT, { cause: error }) : failure;
      }
    }
  }

  async fetch<Name extends Path>(
    path: Name,
    data?: PathData<Name>,
    options: RequestOptions = {},
  ): Promise<PathAnswer<Name>> {
    return (await this.#fetch(path, data ?? {}, options)) as PathAnswer<Name>;
  }

  /** The same, signed by whoever is signed in. */
  fetchauth<Name extends Path>(path: Name, data?: PathData<Name>, options?: RequestOptions): Promise<PathAnswer<Name>> {
    return this.fetch(path, data, { ...options, auth: true });
  }

  readonly api = {
    ping: (): Promise<PathAnswer<"ping">> =>
      this.#shared.run(`ping ${this.id}`, () => this.#ping()) as Promise<PathAnswer<"ping">>,

    /** Whether the proxy works, by its last ping while that is fresh. Never fails. */
    actualping: async (): Promise<boolean> => {
      if (this.#isPingFresh) return !this.pingerror;
      if (this.#unanswered > 1) return this.api.serves();
      return this.api.ping().then(
        () => true,
        () => false,
      );
    },

    /** Whether it answers more than pings: some proxies don't any more. Asks a node through it. Never fails. */
    serves: (): Promise<boolean> => this.#shared.run(`serves ${this.id}`, () => this.#serves()) as Promise<boolean>,

    /** Hosts of archived video servers; nothing until the proxy knows some. */
    peertubeserversList: async (): Promise<readonly string[] | undefined> => {
      if (!this.#videoServers) {
        const { archivedPeertubeServers: hosts } = (await this.#shared.run("peertubeserversList", () =>
          this.fetch("peertubeserversList"),
        )) as Partial<PathAnswer<"peertubeserversList">>;
        const named = Array.isArray(hosts) ? hosts.slice(0, ARCHIVED.most).filter(isShortText) : [];
        if (named.length > 0) this.#videoServers = named;
      }
      return this.#videoServers;
    },

    nodes: {
      /** Lets the proxy choose a node, or tells it the one that the person fixed. */
      select: async (): Promise<PathAnswer<"nodes/select">> => {
        const { id } = this;
        const answer = await this.fetch("nodes/select", { fixed: this.#list.get.fixednode() ?? "" });
        if (id === this.id) this.current = answer.node;
        return answer;
      },

      /** Asks for a better node than this one. Never fails. */
      canchange: (node = ""): Promise<boolean> =>
        this.#shared.run(`canchange ${node}`, async () => {
          try {
            return this.changeNode((await this.fetch("nodes/canchange", { node })).node);
          } catch {
            return false;
          }
        }) as Promise<boolean>,

      get: async (): Promise<PathAnswer<"nodes/get">> => {
        const answer = await this.fetch("nodes/get");
        this.api.nodes.addlist(Object.values(answer.nodes ?? {}));
        return answer;
      },

      add: (entry: ReportedNode): void => {
        const { host = "", port = 0, wss, sws = 0 } = entry.node ?? entry;
        const address = { host, port, wss: wss ?? sws };
        const id = proxyId(address);
        if (!this.api.nodes.find(id)) this.#nodes.push({ ...address, id });
      },

      addlist: (entries: readonly ReportedNode[]): void => entries.forEach(this.api.nodes.add),

      find: (id: string): ProxyNode | undefined => this.#nodes.find((node) => node.id === id),
    },
  };

  readonly get = {
    nodes: (): readonly ProxyNode[] => this.#nodes,

    name: (): string => {
      if (this.localnodes) return this.#host.e("localNodeProxy");
      return this.direct ? "Desktop proxy" : this.url.https();
    },

    info: async (): Promise<PathAnswer<"info">> => {
      const { id } = this;
      const answer = await this.fetchauth("info");
      if (id === this.id) this.lastinfo = answer.info ?? {};
      return answer;
    },

    stats: (): Promise<PathAnswer<"stats">> => this.fetchauth("stats"),
  };

  hasHexCaptcha(): boolean {
    return this.lastinfo.captcha?.hexCaptcha === true;
  }

  async refreshNodes(): Promise<void> {
    await this.api.nodes.select().catch(() => {});
  }

  /** True when it was another node. */
  changeNode(node: NodeKey | undefined): boolean {
    if (!node?.key || node.key === this.current?.key) return false;
    this.current = node;
    // The socket goes to the current proxy, and names its node
    if (this.#list.get.current() === this) this.#host.reconnect();
    tell(this.clbks.changednode);
    return true;
  }

  /** Takes new settings, from the server or from the person. True when the notification socket has to connect again. */
  changed(settings: ProxySettings): boolean {
    const { host, ports, enabled, ssl } = settings;
    let isMoved = false;
    if (ports || host) {
      const old = this.id;
      if (ports?.https) this.port = ports.https;
      if (ports?.wss) this.wss = ports.wss;
      if (host) this.host = host;
      isMoved = Boolean(ports?.wss || host);
      this.id = proxyId(this);
      if (this.id !== old) this.#forget();
      this.#list.editinsaved(old, this);
      if (this.#list.get.currentstring() === old) void this.#list.set.current(this.id, isMoved);
    }
    if (enabled !== undefined) this.enabled = enabled;
    tell(this.clbks.changed, settings);
    return isMoved || ssl !== undefined;
  }

  /**
   * At the new address another server may answer. A signature with the old `session` would let it act for the person at
   * the old address.
   */
  #forget(): void {
    const fixed = this.#list.get.fixednode();
    this.session = "";
    this.successping = false;
    this.pingerror = false;
    this.#pingHolds = 0;
    this.#unanswered = 0;
    this.currentBlock = 0;
    this.current = fixed ? { key: fixed } : undefined;
    this.lastinfo = {};
  }

  get #plain(): boolean {
    return schemeOf({ host: this.host, ssl: this.#ssl }) === "http";
  }

  get #isPingFresh(): boolean {
    const left = this.#pingHolds - Date.now();
    // A clock that was set back would let a failure hold for as long
    return left >= 0 && left <= (this.pingerror ? FAILED : HEALTHY);
  }

  async #ask(
    method: Method,
    parameters: readonly unknown[],
    options: NodeOptions,
    until: number | undefined,
  ): Promise<unknown> {
    if (this.localnodes) return (await this.#gateway()).rpc(method, parameters, options, until);
    if (this.direct) return this.system.rpc(method, parameters, options);
    const answer = await this.#askServer(method, parameters, options);
    if (!isEmptyRecord(answer) || !VITAL.includes(method)) return answer;
    await this.#askServer(LIGHTEST, [], { node: options.node });
    // The server is well, but perhaps only since a moment ago: then the empty answer was part of its trouble
    return this.#askServer(method, parameters, options);
  }

  /** Callers would take a server's own trouble for a node's "no", so it counts as silence. */
  async #askServer(method: Method, parameters: readonly unknown[], options: NodeOptions): Promise<unknown> {
    const answer = await this.#request.rpc(this.url.https(), method, parameters, options).catch((error: unknown) => {
      const code = codeOf(error);
      const isOwn = typeof code === "string" || (typeof code === "number" && code >= 500 && code < 600);
      throw isOwn && !isSend(method) ? new NetworkFailure(error) : error;
    });
    // Lists without entries come like this, too, but a node always has something to say of itself
    if (method === LIGHTEST && isEmptyRecord(answer)) throw new NetworkFailure();
    return answer;
  }

  async #fetch(path: Path, data: object, options: RequestOptions): Promise<unknown> {
    if (this.localnodes) return (await this.#gateway()).fetch(path, data);
    if (this.direct) return this.system.fetch(path, data);
    // Its first answer names the session that signatures are made for
    if (options.auth && !this.successping && this.#host.signer.signedIn()) await this.api.ping().catch(() => {});
    return this.#request.fetch(this.url.https(), path, data, options);
  }

  async #gateway(): Promise<LocalNodeProxy> {
    if (this.localNodeProxy) return this.localNodeProxy;
    return this.#shared.run("gateway", async () => {
      const gateway = await Promise.resolve(this.#host.localNodeProxy?.()).catch(() => undefined);
      if (!gateway) throw new CodedError("localnodeproxy");
      this.localNodeProxy = gateway;
      // Only now there is something that tells of blocks
      if (this.#list.get.current() === this) this.#host.reconnect();
      return gateway;
    }) as Promise<LocalNodeProxy>;
  }

  async #ping(): Promise<PathAnswer<"ping">> {
    const { id } = this;
    try {
      const answer = await this.fetch("ping", {}, { timeout: PING_TIMEOUT, onlyAsks: true });
      // The proxy has moved meanwhile: this session is of the server before
      if (id !== this.id) return answer;
      this.#pingHolds = Date.now() + HEALTHY;
      this.successping = true;
      this.pingerror = false;
      this.session = answer.session ?? "";
      if (answer.height > this.currentBlock) this.currentBlock = answer.height;
      if (!this.current && answer.node && !this.#list.get.fixednode()) this.current = { key: answer.node };
      return answer;
    } catch (error) {
      if (id === this.id) this.#fail();
      throw error;
    }
  }

  async #serves(): Promise<boolean> {
    const { id } = this;
    try {
      await this.api.ping();
    } catch {
      return false;
    }
    // Any other question that is answered meanwhile sets this to 0: that proves the same
    this.#unanswered ||= 1;
    const asked = this.#ask(LIGHTEST, [], { node: this.current?.key }, undefined).then(
      () => true,
      (error: unknown) => !isUnanswered(error) && !NODE_TROUBLE.includes(codeOf(error)),
    );
    const isServing = (await Promise.race([asked, waitPromise(PATIENCE)])) === true || this.#unanswered === 0;
    if (id !== this.id) return isServing;
    if (isServing) this.#unanswered = 0;
    else this.#fail();
    return isServing;
  }

  #fail(): void {
    this.#pingHolds = Date.now() + FAILED;
    this.pingerror = true;
  }

  /** True when there is another node to ask. Of several calls that failed together one may have found it already. */
  async #leave(node: string): Promise<boolean> {
    if (!this.current || this.current.key === node) await this.api.nodes.canchange(node);
    return this.current !== undefined && this.current.key !== node;
  }

  #isNodeTrouble(error: unknown): boolean {
    const code = codeOf(error);
    return NODE_TROUBLE.includes(code) || (code === TIMED_OUT && this.#isPingFresh);
  }

  /**
   * After a call without an answer the last good ping doesn't count any more: the next `actualping` asks again.
   * `before`: what `#unanswered` was when the call began, so that calls that fail together count as one.
   */
  #doubt(error: unknown, method: Method, before: number): void {
    const isGone = error instanceof NetworkFailure || codeOf(error) === TIMED_OUT;
    if (!isGone) {
      // A "no" is an answer, too
      if (!isUnanswered(error)) this.#unanswered = 0;
      return;
    }
    this.#unanswered = Math.min(this.#unanswered, before) + 1;
    if (this.pingerror) return;
    this.#pingHolds = 0;
    // Only the lightest question tells that the proxy is down: some others always fail
    if (this.#unanswered > 1 && method === LIGHTEST) this.#fail();
  }

  #tick(state: unknown): void {
    if (!state || this.clbks.tick.size === 0) return;
    const text = JSON.stringify(state).toLowerCase();
    const isChanged = text !== this.#lastTick;
    this.#lastTick = text;
    tell(this.clbks.tick, state, isChanged);
  }
}

/** Proxies tell addresses; the gateway wraps them and names the socket's port in its own way. */
type ReportedNode = Partial<NodeAddress> & { readonly sws?: number; readonly node?: ReportedNode };

export function proxyId({ host = "", port = 0, wss = 0 }: ProxyRecord): string {
  return `${host}:${port}:${wss}`;
}
