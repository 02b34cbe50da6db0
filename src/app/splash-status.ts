/** What the splash says while the application starts: its name, how the network is coming along, and Tor where there is one. */
import type { Localization } from "../localization/localization";
import type { LocalNodeProxy } from "../net/bridges";
import type { Proxy16 } from "../net/proxy";
import type { Configuration } from "../page/configuration";
import type { Shell } from "../page/shell";
import type { TorStatus } from "./splash-tor";

/** How far the platform's start has come in finding a proxy. */
export type NetworkState = "connecting" | "finding" | "connected" | "failed";

/** What the lines say of a proxy. */
export type ProxyInfo = Partial<
  Pick<Proxy16, "host" | "port" | "direct" | "localnodes" | "successping" | "pingerror" | "current">
> & { readonly localNodeProxy?: Pick<LocalNodeProxy, "current">; readonly get?: Pick<Proxy16["get"], "info"> };

/** What the splash reads of the application. */
export interface StatusHost {
  readonly meta: Pick<Configuration, "displayName" | "version">;
  readonly shell: Pick<Shell, "kind" | "ios" | "plugins">;
  readonly localization: Pick<Localization, "e">;
  readonly api: { readonly get: { current(): ProxyInfo | undefined } };
  readonly splashNetState: NetworkState | undefined;
}

export interface StatusLines {
  readonly app: string;
  readonly net: string;
  /** Absent where Tor plays no part. */
  readonly tor: string | undefined;
}

const NETWORK_TEXTS = {
  connecting: "splashNetConnecting",
  finding: "splashNetFinding",
  connected: "splashNetConnected",
  failed: "splashNetFailed",
} as const;

export class SplashStatus {
  readonly #host: StatusHost;
  /** Only the shells have a Tor of their own, so the code for its line is loaded there. */
  #tor: TorStatus | undefined;

  constructor(host: StatusHost) {
    this.#host = host;
    if (host.shell.kind === "web") return;
    void import("./splash-tor").then(
      ({ TorStatus: Status }) => (this.#tor = new Status(host.shell)),
      () => {},
    );
  }

  /** The lines as they are now. */
  read(): StatusLines {
    const { meta, localization, splashNetState, api } = this.#host;
    const { e } = localization;
    const proxy = attempt(() => api.get.current());
    const state = splashNetState ?? (proxy ? pingOf(proxy) : "connecting");
    const tor = this.#tor?.read(proxy);
    return {
      app: `${meta.displayName} ${meta.version}`,
      net: [e(NETWORK_TEXTS[state]), ...this.#describe(proxy)].join(" · "),
      tor: tor && e(tor),
    };
  }

  #describe(proxy: ProxyInfo | undefined): string[] {
    const { e } = this.#host.localization;
    if (proxy?.localnodes) {
      const host = proxy.current?.host || proxy.localNodeProxy?.current?.host;
      return [e("localNodeProxy"), ...(host ? [host] : [])];
    }
    if (proxy?.direct) return [e("torusing_directProxy")];
    if (!proxy?.host) return [];
    return [proxy.port ? `${proxy.host}:${proxy.port}` : proxy.host];
  }
}

function pingOf({ successping, pingerror }: ProxyInfo): NetworkState {
  if (successping) return "connected";
  return pingerror ? "failed" : "finding";
}

/** Something that is not ready yet must not hold up the other lines. */
export function attempt<Value>(read: () => Value): Value | undefined {
  try {
    return read();
  } catch {
    return undefined;
  }
}
