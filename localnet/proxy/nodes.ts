/** The nodes behind a proxy. All of them know the one chain; a test may let some fall silent. */
import type { ForkRecord, NodeAddress } from "../../src/net/wire/proxy";
import { Refusal, type World } from "../contract";
import type { Character } from "../nodes/cast";
import { lastBlocks, worldOf } from "../nodes/own-worlds";
import { NetworkNode } from "./node";

export type KnownNode = Pick<NetworkNode, "character" | "host" | "isDead" | "key" | "name" | "port" | "wss">;

/** How many of the latest blocks charts of forks show, and how many of these the forked node has for itself alone. */
const SHOWN = 100;
const FORKED = 30;
/** Nodes that the proxy only asks once an administrator adds them. One's name tries to harm whoever shows it. */
const STRANGERS = [
  ["well", "Lighthouse"],
  ["well", "\u202Eedon\u202C <img src=x onerror=alert(1)>\n#1"],
  ["forked", "Reef"],
] as const;
/** Nodes that are left out when blocks are compared: they answer nothing, or lies. */
const UNHEARD: ReadonlySet<Character> = new Set(["dead", "endless", "lying"]);

export class Nodes {
  readonly #nodes: readonly NetworkNode[];
  readonly #strangers: readonly KnownNode[];
  /** The nodes that people have listed for everybody. */
  readonly #listed: () => readonly KnownNode[];
  readonly #admitted: () => readonly string[];

  constructor(
    nodes: readonly NetworkNode[],
    listed: () => readonly KnownNode[] = () => [],
    admitted: () => readonly string[] = () => [],
  ) {
    this.#nodes = nodes;
    this.#listed = listed;
    this.#admitted = admitted;
    this.#strangers = STRANGERS.map(([character, name], place) => new NetworkNode(200 + place, 0, character, name));
  }

  /** Nodes that might be asked, too, when an administrator wants it. */
  get candidates(): readonly KnownNode[] {
    const known = new Set(this.#nodes.map(({ key }) => key));
    return [...this.#listed(), ...this.#strangers].filter(({ key }) => !known.has(key));
  }

  /** The nodes that the proxy asks. */
  get all(): readonly KnownNode[] {
    const admitted = this.#admitted();
    return admitted.length === 0
      ? this.#nodes
      : [...this.#nodes, ...this.candidates.filter(({ key }) => admitted.includes(key))];
  }

  /** Which blocks they hold; a fork is a branch of the latest ones. */
  forks(world: World): ForkRecord {
    const links = (character: Character) =>
      lastBlocks(worldOf(character, world), SHOWN)
        .map(({ height, hash }) => ({ height: String(height), blockhash: hash }))
        .toReversed();
    const common = links("well");
    const own = { forked: [...common.slice(0, -FORKED), ...links("forked").slice(-FORKED)], lagging: links("lagging") };
    const chainOf = (character: Character) => own[character as keyof typeof own] ?? common;
    const watched = this.all.some(({ character }) => character === "forked")
      ? this.all
      : [...this.all, ...this.candidates];
    const heard = watched.filter(({ character, isDead }) => !isDead && !UNHEARD.has(character));
    return {
      chains: Object.fromEntries(heard.map(({ key, character }) => [key, chainOf(character)])),
      commonHeight: world.chain.height,
      commonchain: common,
    };
  }

  list(): readonly NodeAddress[] {
    return this.all.map(({ host, port, wss }) => ({ host, port, wss }));
  }

  /** The wanted node, dead or not, or else the first that answers. */
  select(key?: string): KnownNode | undefined {
    return this.all.find((node) => node.key === key) ?? this.all.find(({ isDead }) => !isDead);
  }

  /** Another node in place of one that failed. */
  replace(key: string): KnownNode | undefined {
    const failed = this.all.findIndex((node) => node.key === key);
    const others = [...this.all.slice(failed + 1), ...this.all.slice(0, Math.max(failed, 0))];
    return others.find(({ isDead }) => !isDead);
  }

  /** The node that takes a call. Fails as a proxy does whose node gives no answer. */
  reach(key?: string): KnownNode {
    const node = this.select(key);
    if (!node || node.isDead) throw new Refusal(408, "The node gives no answer");
    return node;
  }
}
