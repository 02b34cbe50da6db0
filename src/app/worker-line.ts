/**
 * Joins the page with the service worker, which sends the page's requests and asks it which of them go through Tor.
 * Only the desktop's and the phone's shell load this.
 */
import { Broadcaster } from "../net/broadcaster";
import { FetchRetranslator } from "../net/fetch-retranslator";
import {
  ANSWERED,
  isNeverThroughTor,
  MAY_SEND,
  roadTo,
  TOR_MODE,
  TOR_QUESTION,
  torMode,
  WORKER_BEGUN,
  type TorMode,
} from "../net/road";
import type { ShellPlugins } from "../page/shell";
import type { CorvellaApplication } from "./application";
import { registerWorker } from "./request-worker";

/**
 * A policy under which the page loads nothing from strangers. Frames and sockets stay allowed: they can't go through
 * Tor in any case.
 */
const NO_STRANGERS = "default-src 'self' 'unsafe-inline' data: blob: ws: wss:; frame-src *";

/** Milliseconds in which browsers repeat what a worker was sending when it ended. */
const REPEATED = 3000;

/** Settles when the first screen may load its pictures. */
export async function joinWorker(app: CorvellaApplication, tor: ShellPlugins["tor"]): Promise<void> {
  const { meta, sdk, shell, scope } = app;
  const channel = new Broadcaster("ServiceWorker");
  sdk.broadcaster.init(channel);
  if (shell.channels) scope.own(FetchRetranslator.init("ExtendedFetch", shell.channels));

  const modeNow = () => (tor ? torMode(tor) : "never");
  let told: TorMode;
  const tellMode = () => {
    told = modeNow();
    // While the mode isn't known yet, the worker goes by the one that it remembers
    channel.send(TOR_MODE, told === "unknown" ? undefined : told);
  };
  channel.on(WORKER_BEGUN, tellMode);
  channel.handle(TOR_QUESTION, async (asked) => {
    const address = String(asked);
    if (isNeverThroughTor(address, meta.whitelistHosts)) return false;
    const road = await roadTo(address, tor);
    const mode = modeNow();
    if (mode !== told) tellMode();
    // The worker goes by the mode that it remembers
    if (road === "direct" && mode === "unknown") return undefined;
    // "none" counts as Tor, too: without it this address may not be asked
    return road !== "direct";
  });
  tellMode();
  rememberSent(channel);
  await stayBehindTor(app, tor);
}

/**
 * Tells the worker whether it may send a request. When a worker ends, browsers repeat what it was sending, and a
 * payment may have arrived. `sent`: addresses to which something is on its way; `lost`: those of the worker that has
 * just ended.
 */
function rememberSent(channel: Broadcaster): void {
  let current = "";
  let sent: string[] = [];
  let lost: string[] = [];
  const take = (from: string[], address: string) => {
    const place = from.indexOf(address);
    return place !== -1 && from.splice(place, 1).length > 0;
  };
  channel.handle(MAY_SEND, (asked) => {
    const [life, address] = asked as readonly [string, string];
    if (life !== current) {
      current = life;
      const left = (lost = sent);
      sent = [];
      // The browser repeats them at once, if at all
      setTimeout(() => left.splice(0), REPEATED);
    }
    if (take(lost, address)) return false;
    sent.push(address);
    return true;
  });
  channel.on(ANSWERED, (address: string) => void take(sent, address));
}

/**
 * Before the first screen: without the worker its pictures and films would go past Tor. A page has none at the very first start, and when somebody
 * has reloaded it past the worker. Should none come, and all has to go through Tor, the page loads nothing from strangers.
 */
async function stayBehindTor(app: CorvellaApplication, tor: ShellPlugins["tor"]): Promise<void> {
  const { serviceWorker } = navigator as Partial<Navigator>;
  if (!tor || serviceWorker?.controller) return;
  // The desktop's Tor tells its mode only when it is asked for a way
  await roadTo(location.href, tor);
  if (torMode(tor) !== "always") return;
  await registerWorker(app);
  if (serviceWorker?.controller) return;
  const policy = document.createElement("meta");
  policy.httpEquiv = "Content-Security-Policy";
  policy.content = NO_STRANGERS;
  document.head.append(policy);
}
