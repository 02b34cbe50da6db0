/** A server listens at other ports as soon as it has taken them. Whoever has sent them there has to follow it. */
import { waitPromise } from "../../../base/wait";
import { Administration } from "../../../net/administration";
import type { Api } from "../../../net/api";
import type { Proxy16 } from "../../../net/proxy";

export interface Ports {
  readonly https: number;
  readonly wss: number;
}

/** Milliseconds in which it may begin to listen there. */
const MOVING = 1000;

/** Looks for it at the new ports, then at those before. What answers is kept; otherwise all stays as it was. */
export async function followToPorts(
  api: Pick<Api, "unlisted">,
  proxy: Proxy16,
  before: Ports,
  next: Ports,
): Promise<void> {
  const answers = async (ports: Ports) => {
    const there = api.unlisted({ ...proxy.export(), port: ports.https, wss: ports.wss });
    return (await there.api.ping().catch(() => undefined)) && there;
  };
  let there = await answers(next);
  if (!there) {
    await waitPromise(MOVING);
    there = await answers(next);
  }
  if (!there) {
    if (await answers(before)) move(proxy, before);
    return;
  }
  // A ping says nothing of the sockets, which may have stayed where they were
  const settings = await new Administration(there).settings().catch(() => undefined);
  move(proxy, { https: next.https, wss: settings?.wss === before.wss ? before.wss : next.wss });
}

/** The server may have told it by itself meanwhile. */
function move(proxy: Proxy16, ports: Ports): void {
  if (proxy.port !== ports.https || proxy.wss !== ports.wss) proxy.changed({ ports });
}
