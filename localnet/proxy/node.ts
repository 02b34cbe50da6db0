/**
 * A node of the network. Behind proxies it is only a name; once it is open, whoever knows its address asks it directly, and hears of new
 * blocks.
 */
import { createServer } from "node:http";
import { WebSocketServer, type WebSocket } from "ws";
import type { NodeAddress, NodeKey } from "../../src/net/wire/proxy";
import { Refusal, type World } from "../contract";
import { close, listen } from "../../desktop/listening";
import { LocalServer, type Question, type Reply } from "../server";
import type { Character } from "../nodes/cast";
import { lastBlocks, worldOf } from "../nodes/own-worlds";
import { Faults } from "./faults";
import { NodeCalls } from "./node-methods";
import type { Nodes } from "./nodes";

/** Names that owners have given their nodes. */
const NAMES = (
  "Anchorage Birch Cedar Dune Ember Fjord Granite Harbour Isle Juniper Kelp Larch Meadow North Orchard Pebble Quarry Ridge Shoal " +
  "Tundra"
).split(" ");
/**
 * The same for all nodes, since they tell each other's addresses without these ports. So each needs a loopback address
 * of its own.
 */
const PORTS = { port: 38_081, wss: 8087 };
/** How many blocks of addresses there are. */
export const BLOCKS = 200 * 256;
/** Milliseconds that a slow node takes, and that an endless answer does. */
const SLOW = 4000;
const ENDLESS = 86_400_000;
const ANY = "getnodeinfo";
const MOST_BLOCKS = 100;
const SENDING = /^sendrawtransaction/;

interface Call {
  readonly method: string;
  readonly params?: readonly unknown[];
  readonly id?: unknown;
}

export class NetworkNode implements NodeAddress, NodeKey {
  readonly port = PORTS.port;
  readonly wss = PORTS.wss;
  readonly host: string;
  readonly key: string;
  readonly character: Character;
  readonly name: string;
  /** Gives no answers any more. */
  isDead: boolean;
  #server: NodeServer | undefined;

  /** Each network's nodes have a block of loopback addresses for themselves. */
  constructor(place: number, block = 0, character: Character = "well", name = NAMES[place % NAMES.length] ?? "") {
    this.character = character;
    this.name = name;
    this.isDead = character === "dead";
    this.host = `127.${20 + (block >> 8)}.${block & 255}.${place + 2}`;
    this.key = `${this.host}:${this.port}`;
  }

  /** Nothing until it is open. */
  get faults(): Faults | undefined {
    return this.#server?.faults;
  }

  async open(world: World, nodes: Nodes): Promise<void> {
    if (this.character === "dead") return;
    this.#server = new NodeServer(this, worldOf(this.character, world), nodes);
    await this.#server.open();
  }

  async close(): Promise<void> {
    await this.#server?.close();
    this.#server = undefined;
  }
}

class NodeServer extends LocalServer {
  readonly faults = new Faults();
  readonly #node: NetworkNode;
  readonly #world: World;
  readonly #calls: NodeCalls;
  readonly #bell = createServer((_, response) => response.writeHead(404).end());
  readonly #ears = new WebSocketServer({ server: this.#bell, path: "/ws" });
  /** Connections that have sent a first message. Only they hear of new blocks. */
  readonly #listeners = new Set<WebSocket>();

  constructor(node: NetworkNode, world: World, nodes: Nodes) {
    super();
    this.#node = node;
    this.#world = world;
    this.#calls = new NodeCalls(world, nodes);
    if (node.character === "slow") this.delay = SLOW;
    if (node.character === "endless") this.faults.next(ANY, { slowBody: ENDLESS }, Infinity);
    this.#ears.on("connection", (ear) => {
      ear.on("error", () => ear.terminate());
      ear.once("message", () => this.#listeners.add(ear));
      ear.on("close", () => this.#listeners.delete(ear));
    });
  }

  async open(): Promise<void> {
    const { host, port, wss } = this.#node;
    await this.listen(port, host);
    await listen(this.#bell, wss, host);
    this.#world.chain.listeners.block.add(this.#ring);
  }

  override async close(): Promise<void> {
    this.#world.chain.listeners.block.delete(this.#ring);
    for (const ear of this.#ears.clients) ear.terminate();
    await Promise.all([super.close(), close(this.#bell)]);
  }

  readonly #ring = (): void => {
    if (this.#node.isDead) return;
    const { time, lastblock } = this.#world.chain.info();
    const news = JSON.stringify({ msg: "new block", blockhash: lastblock.hash, time, height: lastblock.height });
    for (const ear of this.#listeners) ear.send(news);
  };

  /** Acts and payments are taken at another path than questions. */
  protected answer({ method, path, body }: Question): Reply {
    if (this.#node.isDead) return { status: 503 };
    if (method !== "POST" || !/^(?:public|post)\/$/.test(path)) return { status: 404 };
    let id: unknown = null;
    try {
      const call = JSON.parse(body.toString()) as Call;
      id = call.id ?? null;
      if (SENDING.test(call.method) !== (path === "post/")) throw new Refusal(-32_601, "Method not found");
      return { status: 200, body: { result: this.#result(call), error: null, id } };
    } catch (error) {
      return this.refuse(error instanceof Refusal ? error : new Refusal(-32_700, String(error)), id);
    }
  }

  /** Also answers questions about blocks, which proxies don't hand on. */
  #result({ method, params = [] }: Call): unknown {
    if (method === "getlastblocks") return lastBlocks(this.#world, Math.min(Number(params[0]) || 1, MOST_BLOCKS));
    return this.#calls.answer(method, params);
  }

  protected override callOf({ body }: Question): string {
    if (this.#node.character === "endless") return ANY;
    const [, method = ""] = /"method":"(\w+)"/.exec(body.toString()) ?? [];
    return method;
  }

  protected refuse(no: number | string | Refusal, id: unknown = null): Reply {
    const { code, message } = no instanceof Refusal ? no : new Refusal(Number(no) || -1, String(no));
    return { status: 500, body: { result: null, error: { code, message }, id } };
  }
}
