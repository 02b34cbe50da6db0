/** People's own nodes that a proxy lists for everybody. It takes them as signed forms, and answers in its own way. */
import { Refusal } from "../contract";
import { formOf, type Question, type Reply } from "../server";
import type { ListedNode, Memory } from "./memory";
import type { KnownNode } from "./nodes";
import { signer } from "./signature";

const ACTIONS = ["nodes.create", "nodes.update", "nodes.revoke"] as const;
export type Action = (typeof ACTIONS)[number];

export function isOfRegistry(path: string): path is Action {
  return (ACTIONS as readonly string[]).includes(path);
}

export class Registry {
  /** By their hosts. */
  readonly nodes: Map<string, ListedNode>;
  readonly #session: string;
  readonly #memory: Memory;

  constructor(session: string, memory: Memory) {
    this.#session = session;
    this.#memory = memory;
    this.nodes = new Map(Object.entries(memory.now.listed));
  }

  /** Nobody asks these nodes themselves: the proxy answers in their name, from the one chain. */
  get candidates(): readonly KnownNode[] {
    return [...this.nodes].map(([host, { node }]) => {
      const { port = "0", ws = "0", nodename: name = "" } = node;
      return {
        host,
        port: Number(port),
        wss: Number(ws),
        name,
        key: `${host}:${port}`,
        character: "well",
        isDead: false,
      };
    });
  }

  async answer(action: Action, question: Question): Promise<Reply> {
    const fields = [...(await formOf(question))].flatMap(([name, value]) =>
      typeof value === "string" ? [[name, value] as const] : [],
    );
    const proof = fields.flatMap(([name, value]) => {
      const [, member] = /^signature\[(\w+)\]$/.exec(name) ?? [];
      return member ? [[member, member === "v" ? Number(value) : value]] : [];
    });
    const node = Object.fromEntries(fields.filter(([name]) => !name.startsWith("signature[")));
    try {
      return this.#change(action, node, signer(Object.fromEntries(proof), this.#session));
    } catch (error) {
      if (error instanceof Refusal) return { status: 200, body: { status: "wrong token", data: error.message } };
      throw error;
    }
  }

  #change(action: Action, node: ListedNode["node"], person: string): Reply {
    const { host = "" } = node;
    const known = this.nodes.get(host);
    const mayChange = host !== "" && (action === "nodes.create" ? !known : known?.owner === person);
    if (!mayChange) return { status: 400, body: { status: "error", data: { code: known ? "nodethere" : "nonode" } } };
    if (action === "nodes.revoke") this.nodes.delete(host);
    else this.nodes.set(host, { owner: person, node: { ...known?.node, ...node } });
    this.#memory.change({ listed: Object.fromEntries(this.nodes) });
    return { status: 200, body: { status: "success", data: node } };
  }
}
