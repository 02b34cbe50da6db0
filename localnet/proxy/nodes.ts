/** The nodes behind proxies. All of them know the one chain; a test may let some fall silent. */
import type { NodeAddress } from "../../src/net/wire/proxy";
import { Refusal } from "../contract";
import type { NetworkNode } from "./node";

export class Nodes {
  readonly #nodes: readonly NetworkNode[];

  constructor(nodes: readonly NetworkNode[]) {
    this.#nodes = nodes;
  }

  list(): readonly NodeAddress[] {
    return this.#nodes.map(({ host, port, wss }) => ({ host, port, wss }));
  }

  /** The wanted node, dead or not, or else the first that answers. */
  select(key?: string): NetworkNode | undefined {
    return this.#nodes.find((node) => node.key === key) ?? this.#nodes.find(({ isDead }) => !isDead);
  }

  /** Another node in place of one that failed. */
  replace(key: string): NetworkNode | undefined {
    const failed = this.#nodes.findIndex((node) => node.key === key);
    const others = [...this.#nodes.slice(failed + 1), ...this.#nodes.slice(0, Math.max(failed, 0))];
    return others.find(({ isDead }) => !isDead);
  }

  /** The node that takes a call. Fails as a proxy does whose node gives no answer. */
  reach(key?: string): NetworkNode {
    const node = this.select(key);
    if (!node || node.isDead) throw new Refusal(408, "The node gives no answer");
    return node;
  }
}
