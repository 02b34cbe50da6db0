/**
 * A proxy server: what stands between the application and the network's nodes. Takes node calls and paths as HTTP requests
 * and keeps the notification socket on the same port, unless its administrators have chosen another one.
 */
import { createHash, randomBytes } from "node:crypto";
import type { NodeCall } from "../../src/net/wire/node";
import type { ProxyAnswer } from "../../src/net/wire/proxy";
import { Refusal, type World } from "../contract";
import { LocalServer, type Question, type Reply } from "../server";
import { ProxyAdministration } from "./administration";
import { Captchas, type CaptchaKind } from "./captchas";
import { Denial } from "./denial";
import { Doors } from "./doors";
import { Faults } from "./faults";
import { FirstCoins } from "./first-coins";
import { Memory } from "./memory";
import { NodeCalls } from "./node-methods";
import type { NetworkNode } from "./node";
import { Nodes } from "./nodes";
import { OwnNode } from "./own-node";
import { Paths } from "./paths";
import { isOfRegistry, Registry } from "./registry";
import { report, type Reported } from "./report";
import { Subscribers } from "./subscribers";
import { VideoServers } from "./videos";

export interface ProxyOptions {
  readonly world: World;
  readonly nodes: readonly NetworkNode[];
  readonly captchas?: CaptchaKind;
  /** Address of the folder of pictures. */
  readonly pictures: string;
  readonly videoHosts?: readonly string[];
  /** Video servers that take nothing new, as long as they are there. */
  readonly olderVideoHosts?: () => readonly string[];
  /** Hosts of video servers that are closed. Their pictures have moved. */
  readonly closedHosts?: readonly string[];
  /** Addresses of those who may administer it at first; "everybody" who is signed in, on a computer of their own. */
  readonly admins?: readonly string[] | "everybody";
  /** File in which the proxy keeps over restarts what its administrators have changed. */
  readonly memory?: string | undefined;
}

/** Milliseconds between the proxy's reports to those who listen. */
const TICK = 4000;
/** The usual ports of a proxy on somebody's own computer, which lets nobody in at first. */
const OWN_PORTS = { https: 8899, wss: 8099 };

export class ProxyServer extends LocalServer {
  readonly faults = new Faults();
  /** Those who listen on the socket. */
  readonly subscribers: Subscribers;
  /** What its administrators have changed. */
  readonly memory: Memory;
  readonly ownNode: OwnNode;
  /** Nodes that people have listed here for everybody. */
  readonly registry: Registry;
  /** Called with each report. */
  readonly ticks = new Set<(data: { readonly settings: object; readonly state: object }) => void>();
  readonly #nodes: Nodes;
  readonly #calls: NodeCalls;
  readonly #paths: Paths;
  readonly #doors = new Doors(this.server);
  readonly #administration: ProxyAdministration;
  readonly #reported: Reported;
  #ticking: NodeJS.Timeout | undefined;
  #soon: NodeJS.Immediate | undefined;

  constructor(options: ProxyOptions) {
    super();
    const { world, nodes, captchas: kind = "told", pictures, videoHosts, olderVideoHosts, closedHosts = [] } = options;
    const hasEverybody = options.admins === "everybody";
    const admins = options.admins === "everybody" ? [] : (options.admins ?? []);
    const session = randomBytes(8).toString("hex");
    this.memory = new Memory(options.memory, { admins, hexCaptcha: kind === "hexagons" });
    const { memory } = this;
    const captchas = new Captchas(kind);
    const coins = new FirstCoins(world.chain, captchas, memory);
    this.registry = new Registry(session, memory);
    this.#nodes = new Nodes(
      nodes,
      () => this.registry.candidates,
      () => memory.now.admitted,
    );
    const videoServers = new VideoServers(world, videoHosts, olderVideoHosts);
    this.#calls = new NodeCalls(world, this.#nodes, videoServers);
    this.ownNode = new OwnNode(world.chain, memory);
    this.subscribers = new Subscribers(world, session, () => this.#nodes.select()?.key);
    const state = { memory, coins, nodes: this.#nodes, ownNode: this.ownNode, hasEverybody };
    this.#administration = new ProxyAdministration({
      ...state,
      doors: this.#doors,
      hangUp: () => this.subscribers.drop(),
    });
    this.#reported = {
      ...state,
      videoServers,
      isOpen: () => this.#doors.isOpen,
      listeners: () => this.subscribers.size,
      height: () => world.chain.height,
    };
    this.#paths = new Paths({
      world,
      nodes: this.#nodes,
      captchas,
      coins,
      session,
      pictures,
      videoServers,
      closedHosts,
      administration: this.#administration,
      reported: this.#reported,
    });
    if (hasEverybody) this.#doors.shut(OWN_PORTS);
    this.server.on("upgrade", (request, connection, head) => this.subscribers.accept(request, connection, head));
    // A moment later: first whoever has changed something gets their answer
    memory.listeners.add(() => (this.#soon ??= setImmediate(() => this.#tick())));
  }

  override get port(): number {
    return this.#doors.ports.https;
  }

  /** How the application's configuration names this proxy. */
  record(): { host: string; port: number; wss: number; ssl: false } {
    const { https, wss } = this.#doors.ports;
    return { host: "localhost", port: https, wss, ssl: false };
  }

  override async listen(port?: number): Promise<void> {
    await this.#doors.open(port === undefined ? this.#doors.ports : { https: port, wss: port });
    this.watch();
  }

  /** At the port that was free the first time, if it still is: people have added it to their lists. */
  async listenAsBefore(): Promise<void> {
    const { port } = this.memory.now;
    await this.listen(port).catch(() => this.listen(0));
    if (this.port !== port) this.memory.change({ port: this.port });
  }

  /** Begins to tell how it is doing. */
  watch(): void {
    this.#ticking ??= setInterval(() => this.#tick(), TICK).unref();
  }

  override async close(): Promise<void> {
    clearInterval(this.#ticking);
    this.#ticking = undefined;
    this.subscribers.drop();
    this.#doors.shut();
    await this.#doors.closeOld();
  }

  /** For questions that come over another line than a port, as the desktop's do. Nothing when the answer gets lost. */
  async ask(path: string, data: object): Promise<ProxyAnswer<unknown> | undefined> {
    const body = Buffer.from(JSON.stringify(data));
    const { reply, after, fault } = await this.reply({
      method: "POST",
      path,
      query: new URLSearchParams(),
      headers: {},
      body,
    });
    after?.();
    if (fault?.lose) return undefined;
    const { status = 500, body: answer } = reply ?? {};
    if (typeof answer === "object" && answer) return answer as ProxyAnswer<unknown>;
    return status === 200 ? { data: answer } : { error: { code: status } };
  }

  protected async answer(question: Question): Promise<Reply> {
    const { path, query, body } = question;
    if (isOfRegistry(path)) return this.registry.answer(path, question);
    try {
      const data = {
        ...Object.fromEntries(query),
        ...(JSON.parse(body.toString() || "{}") as Readonly<Record<string, unknown>>),
      };
      const [, ex, method] = /^rpc(-ex)?\/(\w+)$/.exec(path) ?? [];
      if (method !== undefined) return { status: 200, body: this.#call(method, ex !== undefined, data) };
      const { https, wss } = this.#doors.ports;
      const answer = await this.#paths.answer(path, data);
      // `old` isn't enough: the port that one of the two has left may still be the other's, and then stays open
      const { old, ports } = this.#doors;
      const hasMoved = old.length > 0 || ports.https !== https || ports.wss !== wss;
      // Only after this command's own answer: if another one leaves earlier, the old port mustn't close yet
      const after = hasMoved && this.callOf(question) === "set.server.settings" ? () => void this.#move() : undefined;
      return answer ? { status: 200, body: answer, after } : { status: 404, body: { error: "notimplemented" } };
    } catch (error) {
      return refusal(error);
    }
  }

  protected refuse(no: number | string): Reply {
    return refusal(typeof no === "string" ? new Denial(no) : new Refusal(no));
  }

  protected override callOf(question: Question): string {
    const [, command] = question.path === "manage" ? (/"action":"([\w.]+)"/.exec(question.body.toString()) ?? []) : [];
    return command ?? super.callOf(question);
  }

  /** Tells all who listen where the proxy is now. Then their lines end, with the old ports. */
  async #move(): Promise<void> {
    const { ports, isOpen: enabled } = this.#doors;
    this.subscribers.tellAll({ type: "proxy-settings-changed", data: { ports, enabled } });
    await this.#doors.closeOld();
  }

  #tick(): void {
    this.#soon = undefined;
    if (this.subscribers.size === 0 && this.ticks.size === 0) return;
    const state = report(this.#reported);
    const { settings } = this.#administration;
    this.subscribers.tick(state, settings, (address) => this.#administration.mayChange(address));
    for (const listener of this.ticks) listener({ settings, state });
  }

  #call(method: string, ex: boolean, body: Readonly<Record<string, unknown>>): ProxyAnswer<unknown> {
    const { parameters = [], method: named, cachehash, options = {} } = body as Partial<NodeCall>;
    if (named !== method || !Array.isArray(parameters)) throw new Refusal(400, "The call does not fit its address");
    if (cachehash !== undefined && cachehash !== hashOf(parameters)) throw new Refusal(400, "Wrong cachehash");
    const node = this.#nodes.reach(options.fnode ?? options.node);
    if (ex) return { data: orNothing(this.#calls.answerMore(method, parameters)) };
    const data = orNothing(this.#calls.answer(method, parameters));
    return { data, ...(method.startsWith("sendrawtransaction") && { node: node.key }) };
  }
}

/** Where a node has nothing to tell, proxies may send no list at all. Whoever reads answers has to be ready for it, so here they always do. */
function orNothing(answer: unknown): unknown {
  return Array.isArray(answer) && answer.length === 0 ? null : answer;
}

/** Of each character of the parameters' text only the low byte counts. */
function hashOf(parameters: readonly unknown[]): string {
  return createHash("md5").update(JSON.stringify(parameters), "latin1").digest("hex");
}

function refusal(error: unknown): Reply {
  // Somebody has closed a dialog of the proxy's
  if (error instanceof Denial && error.message === "cancel") return { status: 403, body: { error: { cancel: true } } };
  if (error instanceof Denial) return { status: 403, body: { error: error.message } };
  if (!(error instanceof Refusal)) return { status: 400, body: { error: String(error) } };
  const { code, message } = error;
  // Never the code itself: after a 408 browsers would ask a second time by themselves
  return code === 261 ? { status: 261 } : { status: 500, body: { error: { code, message } } };
}
