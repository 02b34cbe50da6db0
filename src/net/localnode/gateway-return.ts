/** Brings people back to a proxy who came to the gateway because none answered: without one there are no prices, previews, push messages and sign-up. */
import type { DeviceStorage } from "../../page/device-storage";
import { NetworkFailure } from "../failures";
import type { ProxyList } from "../proxy-list";

/** Milliseconds. */
const PAUSE = 30_000;

export interface Return {
  readonly list: Pick<ProxyList, "get" | "set">;
  readonly storage: Pick<DeviceStorage, "getItem">;
  /** Whether anybody looks at the page. */
  isSeen(): boolean;
}

/** Looks at once and every half minute, for as long as somebody is there. Who has chosen the gateway stays. Answers how to stop. */
export function returnToServers({ list, storage, isSeen }: Return): () => void {
  const isHere = () => list.get.current()?.localnodes === true && !storage.getItem("chosenproxy");
  const look = async () => {
    if (!isHere() || !isSeen()) return;
    const servers = list.get.proxies().filter(({ direct }) => !direct);
    const answering = servers.map(async (server) => {
      // The node that it asked before may have gone meanwhile
      await server.refreshNodes();
      if (!(await server.api.serves())) throw new NetworkFailure();
      return server.id;
    });
    const found = await Promise.any(answering).catch(() => undefined);
    if (found !== undefined && isHere()) await list.set.currentwithnode(found, true).catch(() => {});
  };
  void look();
  const timer = setInterval(() => void look(), PAUSE);
  return () => clearInterval(timer);
}
