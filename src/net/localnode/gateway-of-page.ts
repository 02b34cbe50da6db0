/** Gives the gateway what this page has. Its code, and that of the pool behind it, comes with the first question to it. */
import { CodedError } from "../../base/coded-error";
import type { Configuration, PageFlags } from "../../page/configuration";
import type { DeviceStorage } from "../../page/device-storage";
import type { Logger } from "../../page/logger";
import type { Shell, ShellPlugins } from "../../page/shell";
import { sendByRoad } from "../native-request";
import type { ProxyList } from "../proxy-list";
import { LocalNodeProxy } from "./gateway";
import { returnToServers } from "./gateway-return";
import { poolOfPage } from "./pool-of-page";
import { LocalNodePeertube } from "./video-servers";

export interface PageOfGateway {
  readonly api: ProxyList;
  readonly meta: Pick<Configuration, "network" | "test" | "videoServers">;
  readonly shell: Pick<Shell, "kind" | "ios" | "plugins">;
  readonly deviceStorage: DeviceStorage;
  readonly Logger: Logger;
}

export function gatewayOfPage({
  api,
  meta,
  shell,
  deviceStorage: storage,
  Logger: log,
}: PageOfGateway): LocalNodeProxy {
  const { network, test, videoServers: list } = meta;
  const { localNodeCorsRelay: relay } = globalThis as PageFlags;
  const get = (address: string, milliseconds: number) => getJson(address, milliseconds, shell.plugins);
  return new LocalNodeProxy({
    pool: poolOfPage({ seeds: network.nodes ?? [], test, shell, relay }),
    servers: new LocalNodePeertube({ list, test, storage, get, now: Date.now, random: Math.random }),
    test,
    android: shell.kind === "phone" && !shell.ios,
    fixed: api.get.fixednode,
    isCurrent: () => api.get.current()?.localnodes === true,
    now: Date.now,
    missed: (path) => log.error({ err: "LOCALNODES", code: path, level: "diagnostics" }),
    ended: returnToServers({ list: api, storage, isSeen: () => !document.hidden }),
  });
}

async function getJson(address: string, milliseconds: number, { http, tor }: ShellPlugins): Promise<unknown> {
  const signal = AbortSignal.timeout(milliseconds);
  const headers = { Accept: "application/json" };
  if (!http) {
    const answer = await fetch(address, { headers, signal });
    if (!answer.ok) throw new CodedError(answer.status);
    return answer.json();
  }
  const request = { url: address, method: "GET", headers, data: {}, signal };
  const answer = await sendByRoad(http, tor, request, milliseconds);
  if (answer.status < 200 || answer.status > 299) throw new CodedError(answer.status);
  return answer.read();
}
