/**
 * Switches to another proxy when the person asks for it. Tor belongs to the proxy on their own computer, so it starts
 * and stops with the use of that one, and the desktop's shell is told how its own requests shall go out.
 */
import type { Application } from "../../frame/application";
import type { Proxy16 } from "../../net/proxy";
import { forgetFailedPictures } from "../../ui/pictures";

type App = Pick<Application, "api" | "shell" | "user">;

/** Answers false when the proxy doesn't answer: then all stays as it was. */
export async function useProxy(app: App, proxy: Proxy16): Promise<boolean> {
  const { api } = app;
  try {
    await proxy.api.ping();
    const before = api.get.current();
    // Marked as chosen, or the page would leave its own gateway as soon as servers answer again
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

/** Whether Tor may be why no server answers: if it is on for everything, questions to servers go through it, too. */
export async function isBlockedByTor({ api }: Pick<App, "api">): Promise<boolean> {
  const current = api.get.current();
  if (!isOfThisComputer(current)) return false;
  const { info } = await current.get.info().catch(() => ({ info: undefined }));
  return info?.tor?.enabled3 === "always";
}

/**
 * Tells the desktop's shell in which way Tor is used, if this is the proxy on this computer: others don't concern the
 * shell. Call it once the proxy has accepted the mode.
 */
export function tellTorMode({ shell }: Pick<App, "shell">, proxy: Proxy16, torMode: string): void {
  if (isOfThisComputer(proxy) && torMode) tellShell(shell, torMode, true);
}

function tellShell({ channels }: App["shell"], torMode: string, direct: boolean): void {
  channels?.send("electron-toggle-proxy", { torMode, direct });
  // Pictures that couldn't be loaded may find another way now
  forgetFailedPictures();
}

async function takeTorAlong(app: App, before: Proxy16 | undefined, proxy: Proxy16): Promise<void> {
  const { api, shell, user } = app;
  if (before === proxy) return;
  if (isOfThisComputer(before) && !proxy.direct) {
    tellShell(shell, "neveruse", false);
    await before.system.request("tor.stop", { persistence: false });
  }
  // Only signed-in people may start Tor. The shell isn't told to use it otherwise, as its requests would go nowhere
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
