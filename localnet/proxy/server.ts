/**
 * A proxy server: what stands between the application and the network's nodes. Takes node calls and paths as HTTP requests
 * and keeps the notification socket on the same port.
 */
import { createHash, randomBytes } from "node:crypto";
import type { NodeCall } from "../../src/net/wire/node";
import type { ProxyAnswer } from "../../src/net/wire/proxy";
import { Refusal, type World } from "../contract";
import { LocalServer, type Question, type Reply } from "../server";
import { Captchas, type CaptchaKind } from "./captchas";
import { Denial } from "./denial";
import { Faults } from "./faults";
import { FirstCoins } from "./first-coins";
import { NodeCalls } from "./node-methods";
import type { NetworkNode } from "./node";
import { Nodes } from "./nodes";
import { Paths } from "./paths";
import { isOfRegistry, Registry } from "./registry";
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
}

export class ProxyServer extends LocalServer {
  readonly faults = new Faults();
  /** Those who listen on the socket. */
  readonly subscribers: Subscribers;
  readonly #nodes: Nodes;
  readonly #calls: NodeCalls;
  readonly #paths: Paths;
  /** Nodes that people have listed here for everybody. */
  readonly registry: Registry;

  constructor(options: ProxyOptions) {
    super();
    const { world, nodes, captchas: kind = "told", pictures, videoHosts, olderVideoHosts, closedHosts = [] } = options;
    const session = randomBytes(8).toString("hex");
    const captchas = new Captchas(kind);
    const coins = new FirstCoins(world.chain, captchas);
    this.#nodes = new Nodes(nodes);
    const videoServers = new VideoServers(world, videoHosts, olderVideoHosts);
    this.#calls = new NodeCalls(world, this.#nodes, videoServers);
    this.registry = new Registry(session);
    this.#paths = new Paths({
      world,
      nodes: this.#nodes,
      captchas,
      coins,
      session,
      pictures,
      videoServers,
      closedHosts,
    });
    this.subscribers = new Subscribers(world, session, () => this.#nodes.select()?.key);
    this.server.on("upgrade", (request, connection, head) => this.subscribers.accept(request, connection, head));
  }

  /** How the application's configuration names this proxy. */
  record(): { host: string; port: number; wss: number; ssl: false } {
    return { host: "localhost", port: this.port, wss: this.port, ssl: false };
  }

  override async close(): Promise<void> {
    this.subscribers.drop();
    await super.close();
  }

  protected answer(question: Question): Reply | Promise<Reply> {
    const { path, query, body } = question;
    if (isOfRegistry(path)) return this.registry.answer(path, question);
    try {
      const data = {
        ...Object.fromEntries(query),
        ...(JSON.parse(body.toString() || "{}") as Readonly<Record<string, unknown>>),
      };
      const [, ex, method] = /^rpc(-ex)?\/(\w+)$/.exec(path) ?? [];
      if (method !== undefined) return { status: 200, body: this.#call(method, ex !== undefined, data) };
      const answer = this.#paths.answer(path, data);
      return answer ? { status: 200, body: answer } : { status: 404, body: { error: "notimplemented" } };
    } catch (error) {
      return refusal(error);
    }
  }

  protected refuse(no: number | string): Reply {
    return refusal(typeof no === "string" ? new Denial(no) : new Refusal(no));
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
  if (error instanceof Denial) return { status: 403, body: { error: error.message } };
  if (!(error instanceof Refusal)) return { status: 400, body: { error: String(error) } };
  const { code, message } = error;
  // Never the code itself: after a 408 browsers would ask a second time by themselves
  return code === 261 ? { status: 261 } : { status: 500, body: { error: { code, message } } };
}
