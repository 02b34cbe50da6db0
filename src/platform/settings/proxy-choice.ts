/**
 * The person lets the application use another proxy. Tor belongs to the one on their own computer: it ends and begins with its use, and the
 * desktop's shell hears how its own requests shall go out.
 */
import type { Application } from "../../frame/application";
import type { Proxy16 } from "../../net/proxy";
import { forgetFailedPictures } from "../../ui/pictures";

type App = Pick<Application, "api" | "shell" | "user">;

/** False when it doesn't answer: then all stays as it was. */
export async function useProxy(app: App, proxy: Proxy16): Promise<boolean> {
  const { api } = app;
  try {
    await proxy.api.ping();
    const before = api.get.current();
    // A chosen gateway isn't left when servers answer again
    if (proxy.localnodes) await api.set.current(proxy.id, true, true);
    // Without a node it is used all the same, and finds one by itself
    else await api.set.currentwithnode(proxy.id, true).catch(() => {});
    if (api.get.current() !== proxy) return false;
    void takeTorAlong(app, before, proxy).catch(() => {});
    return true;
  } catch {
    return false;
  }
}

/** Why no server answered, if that may be Tor: with it on for everything, questions to them go through it, too. */
export async function isBlockedByTor({ api }: Pick<App, "api">): Promise<boolean> {
  const current = api.get.current();
  if (!isOfThisComputer(current)) return false;
  const { info } = await current.get.info().catch(() => ({ info: undefined }));
  return info?.tor?.enabled3 === "always";
}

/** Only the proxy on this computer has to do with how the desktop's shell reaches the network. Call it once the proxy has accepted the mode. */
export function tellTorMode({ shell }: Pick<App, "shell">, proxy: Proxy16, torMode: string): void {
  if (isOfThisComputer(proxy) && torMode) tellShell(shell, torMode, true);
}

function tellShell({ channels }: App["shell"], torMode: string, direct: boolean): void {
  channels?.send("electron-toggle-proxy", { torMode, direct });
  // They may find another way now
  forgetFailedPictures();
}

async function takeTorAlong(app: App, before: Proxy16 | undefined, proxy: Proxy16): Promise<void> {
  const { api, shell, user } = app;
  if (before === proxy) return;
  if (isOfThisComputer(before) && !proxy.direct) {
    tellShell(shell, "neveruse", false);
    await before.system.request("tor.stop", { persistence: false });
  }
  // Nobody else may start it, and without it the shell would send its requests nowhere
  if (!isOfThisComputer(proxy) || user.getstate() !== 1) return;
  const { info } = await proxy.get.info();
  const mode = info.tor?.enabled3;
  // Meanwhile they may have chosen yet another one
  if (!mode || api.get.current() !== proxy) return;
  tellTorMode(app, proxy, mode);
  await proxy.system.request("tor.start", { persistence: false });
}

function isOfThisComputer(proxy: Proxy16 | undefined): proxy is Proxy16 {
  return proxy?.direct === true && !proxy.localnodes;
}
