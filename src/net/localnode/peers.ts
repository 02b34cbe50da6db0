/** Reads what a node says of its peers. It may say anything: only hosts that the whole network can reach become nodes, and not too many. */
import { isPrivateHost } from "../../base/private-hosts";
import { shuffled } from "../../base/random";

/** Of one list. Nobody shall fill the pool with nodes of theirs. */
const MOST = 30;
/** Each device means itself by them. */
const OWN = new Set(["localhost", "127.0.0.1", "0.0.0.0"]);

/**
 * A host as nodes are named, or nothing if it is none. `mayBePrivate`: where the seeds have private addresses themselves. A page on the real
 * network never knocks at its neighbours'.
 */
export function hostOf(text: unknown, mayBePrivate: boolean): string | undefined {
  if (typeof text !== "string") return undefined;
  const host = text.trim().toLowerCase();
  if (OWN.has(host) || host.endsWith(".i2p") || !URL.canParse(`http://${host}:1/`)) return undefined;
  // A path, a user or a number in disguise would lead somewhere else
  if (new URL(`http://${host}:1/`).hostname !== host) return undefined;
  return mayBePrivate || !isPrivateHost(host) ? host : undefined;
}

/** Different hosts from the answer to "getpeerinfo". The ports in it are those of the nodes' own talk. */
export function hostsIn(answer: unknown, mayBePrivate: boolean, random: () => number): readonly string[] {
  const rows = Array.isArray(answer) ? (answer as readonly ({ readonly addr?: unknown } | null)[]) : [];
  const hosts = new Set<string>();
  // An endless list must not take endless time
  for (const row of shuffled(rows.slice(0, 1000), random)) {
    const address = typeof row?.addr === "string" ? row.addr : "";
    const host = address.includes(".i2p") ? undefined : hostOf(address.replace(/:[^:]*$/, ""), mayBePrivate);
    if (host !== undefined) hosts.add(host);
    if (hosts.size === MOST) break;
  }
  return [...hosts];
}
