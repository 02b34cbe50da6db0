/** What the splash says of Tor, on phones and on the desktop. */
import type { ProxyInfoRecord } from "../net/wire/proxy";
import { attempt, type ProxyInfo, type StatusHost } from "./splash-status";

type TorText = "splashTorStarting" | "splashTorConnected" | "splashTorFailed";

export class TorStatus {
  readonly #shell: StatusHost["shell"];
  /** What the desktop's proxy said last; it stays while the next answer is on its way. */
  #desktopTor: TorText | undefined;
  #isAsking = false;

  constructor(shell: StatusHost["shell"]) {
    this.#shell = shell;
  }

  read(proxy: ProxyInfo | undefined): TorText | undefined {
    const { kind, ios, plugins } = this.#shell;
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
