/** A server listens at other ports as soon as it has taken them. The application has to follow it there. */
import { waitPromise } from "../../../base/wait";
import { Administration } from "../../../net/administration";
import type { Api } from "../../../net/api";
import type { Proxy16 } from "../../../net/proxy";

export interface Ports {
  readonly https: number;
  readonly wss: number;
}

/** Milliseconds that the server has to begin listening there. */
const MOVING = 1000;

/**
 * Looks for the server at its new ports, then at the old ones, and notes where it answers. If it answers nowhere, all
 * stays as it was.
 */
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

/** The server may have told its new ports by itself meanwhile. */
function move(proxy: Proxy16, ports: Ports): void {
  if (proxy.port !== ports.https || proxy.wss !== ports.wss) proxy.changed({ ports });
}
