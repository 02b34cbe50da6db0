/** What the splash says while the application starts: its name, how the network is coming along, and Tor where there is one. */
import type { Localization } from "../localization/localization";
import type { LocalNodeProxy } from "../net/bridges";
import type { Proxy16 } from "../net/proxy";
import type { ProxyInfoRecord } from "../net/wire/proxy";
import type { Configuration } from "../page/configuration";
import type { Shell } from "../page/shell";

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

type TorText = "splashTorStarting" | "splashTorConnected" | "splashTorFailed";

const NETWORK_TEXTS = {
  connecting: "splashNetConnecting",
  finding: "splashNetFinding",
  connected: "splashNetConnected",
  failed: "splashNetFailed",
} as const;

export class SplashStatus {
  readonly #host: StatusHost;
  /** What the desktop's proxy said last; it stays while the next answer is on its way. */
  #desktopTor: TorText | undefined;
  #isAsking = false;

  constructor(host: StatusHost) {
    this.#host = host;
  }

  /** The lines as they are now. */
  read(): StatusLines {
    const { meta, localization, splashNetState, api } = this.#host;
    const { e } = localization;
    const proxy = attempt(() => api.get.current());
    const state = splashNetState ?? (proxy ? pingOf(proxy) : "connecting");
    const tor = this.#tor(proxy);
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

  #tor(proxy: ProxyInfo | undefined): TorText | undefined {
    const { kind, ios, plugins } = this.#host.shell;
    if (kind === "phone" && !ios) return phoneTor(attempt(() => plugins.tor?.settings()));
    if (kind !== "desktop" || !proxy?.direct || proxy.localnodes) this.#desktopTor = undefined;
    else if (!this.#isAsking) void this.#askDesktop(proxy);
    return this.#desktopTor;
  }

  async #askDesktop(proxy: ProxyInfo): Promise<void> {
    this.#isAsking = true;
    try {
      this.#desktopTor = desktopTor((await proxy.get?.info())?.info?.tor);
    } catch {
      // The line keeps what it said
    } finally {
      this.#isAsking = false;
    }
  }
}

function pingOf({ successping, pingerror }: ProxyInfo): NetworkState {
  if (successping) return "connected";
  return pingerror ? "failed" : "finding";
}

function phoneTor(
  settings: { readonly torMode?: string; readonly torState?: string } | undefined,
): TorText | undefined {
  if (!settings || settings.torMode?.toUpperCase() === "NEVER") return undefined;
  const state = settings.torState?.toUpperCase();
  if (state === "RUNNING") return "splashTorConnected";
  return state === "FAILED" ? "splashTorFailed" : "splashTorStarting";
}

function desktopTor({ enabled3 = "", state }: Partial<NonNullable<ProxyInfoRecord["tor"]>> = {}): TorText | undefined {
  if (enabled3 === "neveruse") return undefined;
  if (state?.status === "started") return "splashTorConnected";
  if (state?.status === "failed") return "splashTorFailed";
  const isStarting = ["running", "stopped"].includes(state?.status ?? "") || ["auto", "always"].includes(enabled3);
  return isStarting ? "splashTorStarting" : undefined;
}

/** Something that is not ready yet must not hold up the other lines. */
function attempt<Value>(read: () => Value): Value | undefined {
  try {
    return read();
  } catch {
    return undefined;
  }
}
