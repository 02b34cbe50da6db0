/** What joins the page with the worker that asks for it. Only the desktop's and the phone's shell load this. */
import { Broadcaster } from "../net/broadcaster";
import { FetchRetranslator } from "../net/fetch-retranslator";
import { isNeverThroughTor, roadTo, TOR_MODE, TOR_QUESTION, torMode, WORKER_BEGUN, type TorMode } from "../net/road";
import type { ShellPlugins } from "../page/shell";
import type { CorvellaApplication } from "./application";

export function joinWorker({ meta, sdk, shell, scope }: CorvellaApplication, tor: ShellPlugins["tor"]): void {
  const channel = new Broadcaster("ServiceWorker");
  sdk.broadcaster.init(channel);
  if (shell.channels) scope.own(FetchRetranslator.init("ExtendedFetch", shell.channels));

  const modeNow = () => (tor ? torMode(tor) : "never");
  let told: TorMode;
  const tellMode = () => {
    told = modeNow();
    // What nobody knows yet takes nothing back: the worker remembers how it was
    channel.send(TOR_MODE, told === "unknown" ? undefined : told);
  };
  channel.on(WORKER_BEGUN, tellMode);
  channel.handle(TOR_QUESTION, async (asked) => {
    const address = String(asked);
    if (isNeverThroughTor(address, meta.whitelistHosts)) return false;
    const road = await roadTo(address, tor);
    const mode = modeNow();
    if (mode !== told) tellMode();
    // The worker knows how it was
    if (road === "direct" && mode === "unknown") return undefined;
    // One that may not be reached now needs Tor as well
    return road !== "direct";
  });
  tellMode();
}
