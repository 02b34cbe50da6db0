/** Gives the pool what this page has: its way to nodes, its clock, and its place to remember them. */
import { CodedError } from "../../base/coded-error";
import type { SeedNode } from "../../page/configuration";
import type { Shell } from "../../page/shell";
import { roadTo, throughTor, torMode } from "../road";
import type { NodePool } from "./contract";
import { LocalNodeManager } from "./pool";
import { storeOnDevice } from "./store";
import { LocalNodeTransport } from "./transport";

export interface PageOfPool {
  readonly seeds: readonly SeedNode[];
  readonly test: boolean;
  readonly shell: Pick<Shell, "plugins">;
  /** Base address of the relay for pages in a browser; by default the usual one of this computer. */
  readonly relay?: string | undefined;
}

const USUAL_RELAY = "http://127.0.0.1:18081";

export function poolOfPage({ seeds, test, shell: { plugins }, relay = USUAL_RELAY }: PageOfPool): NodePool {
  const { http, tor } = plugins;
  const transport = new LocalNodeTransport({
    fetch: (...asked) => fetch(...asked),
    http,
    relay: relay.trim().replace(/\/+$/, "") || USUAL_RELAY,
    road: async (address) => {
      const road = await roadTo(address, tor);
      if (road === "none") throw new CodedError("localnodeproxy");
      return road === "tor" ? throughTor(address) : address;
    },
  });
  // Sockets can't go through Tor
  const mayOpenSocket = () => torMode(tor) !== "always";
  return new LocalNodeManager({
    seeds,
    test,
    transport,
    store: storeOnDevice(),
    now: Date.now,
    random: Math.random,
    // What Tor doesn't carry is no node's fault
    isOnline: () =>
      navigator.onLine &&
      (torMode(tor) !== "always" || (tor?.settings()?.torState ?? "RUNNING").toUpperCase() === "RUNNING"),
    onReturn: (hear) => {
      const hearOfPage = () => document.hidden || hear();
      addEventListener("online", hear);
      document.addEventListener("visibilitychange", hearOfPage);
      return () => {
        removeEventListener("online", hear);
        document.removeEventListener("visibilitychange", hearOfPage);
      };
    },
    mayOpenSocket,
    openSocket: (address) => {
      if (!mayOpenSocket()) throw new CodedError("localnodeproxy");
      return new WebSocket(address);
    },
  });
}
