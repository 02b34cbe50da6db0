/** The nodes that the pool begins with: those of the configuration, with the usual ports of their network. */
import type { SeedNode } from "../../page/configuration";

export interface NodeAddress {
  readonly host: string;
  /** For calls, then for news of blocks; each also with a certificate. */
  readonly port: number;
  readonly sport: number;
  readonly ws: number;
  readonly sws: number;
}

export const MAIN_PORTS = { port: 38_081, sport: 38_881, ws: 8087, sws: 8887 };
export const TEST_PORTS = { port: 39_091, sport: 39_991, ws: 6067, sws: 6667 };

export function seedsOf(
  nodes: readonly SeedNode[],
  test: boolean,
): readonly (NodeAddress & { readonly name: string })[] {
  const ports = test ? TEST_PORTS : MAIN_PORTS;
  return nodes.filter(({ host }) => host !== "").map((node) => ({ ...ports, name: node.host, ...node }));
}
