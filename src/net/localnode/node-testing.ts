/** For tests: nodes that really answer, and a pool that reaches them as the phone's shell would. */
import { onTestFinished } from "vitest";
import { WebSocket } from "ws";
import type { Character } from "../../../localnet/nodes/cast";
import { NetworkNode } from "../../../localnet/proxy/node";
import { Nodes } from "../../../localnet/proxy/nodes";
import { startSmallWorld } from "../../../localnet/proxy/small-world";
import type { World } from "../../../localnet/contract";
import type { NativeHttp } from "../../page/shell";
import { LocalNodeManager, type PoolHost } from "./pool";
import type { KeptNode, LocalNodeStore } from "./store";
import { LocalNodeTransport } from "./transport";

/** The phone's own client. */
export const phoneHttp: NativeHttp = {
  send: async (url, { method, headers, data, signal }) => {
    const answer = await fetch(url, { method: method.toUpperCase(), headers, body: JSON.stringify(data), signal });
    return { status: answer.status, data: await answer.text() };
  },
};

export function storeInMemory(nodes: readonly Partial<KeptNode>[] = []) {
  const kept = new Map(nodes.map((node) => [node.key ?? "", node]));
  const store: LocalNodeStore = {
    loadAll: () => Promise.resolve([...kept.values()]),
    put: (node) => Promise.resolve(void kept.set(node.key, node)),
    remove: (key) => Promise.resolve(void kept.delete(key)),
    close: () => {},
  };
  return { ...store, kept };
}

let block = 45_000 + Math.floor(Math.random() * 5000);

/** Nodes of these characters, in their order, in a world of their own. */
export async function openNodes(characters: readonly Character[], world: World = startSmallWorld({ clock })) {
  block += 1;
  const own = block;
  const nodes = characters.map((character, place) => new NetworkNode(place, own, character));
  const all = new Nodes(nodes);
  await Promise.all(nodes.map((node) => node.open(world, all)));
  onTestFinished(async () => {
    await Promise.all(nodes.map((node) => node.close()));
  });
  return { world, nodes };
}

/** A pool that begins with these nodes. */
export function makePool(seeds: readonly { readonly host: string }[], given: Partial<PoolHost> = {}): LocalNodeManager {
  const pool = new LocalNodeManager({
    seeds: seeds.map(({ host }) => ({ host })),
    test: false,
    transport: new LocalNodeTransport({ fetch, http: phoneHttp }),
    store: storeInMemory(),
    now: Date.now,
    random: Math.random,
    isOnline: () => true,
    onReturn: () => () => {},
    mayOpenSocket: () => true,
    // Without a listener this one throws
    openSocket: (address) => new WebSocket(address).on("error", () => {}) as unknown as globalThis.WebSocket,
    ...given,
  });
  onTestFinished(() => pool.destroy());
  return pool;
}

function clock(): number {
  return Math.floor(Date.now() / 1000);
}
