/**
 * By which road an address is reached: directly, through Tor, or not at all. Whatever leaves the application for strangers asks here, so that
 * nobody who wants Tor for everything is seen because something failed.
 */
import type { ShellPlugins } from "../page/shell";

export type Road = "direct" | "tor" | "none";
/** As the person has set it; "unknown" while the shell doesn't say. */
export type TorMode = "never" | "auto" | "always" | "unknown";

/** That of the phone. The desktop's own Tor is asked in the same words (`desktop-tor.ts`). */
type TorPlugin = ShellPlugins["tor"];

/** The worker asks a page whether an address needs Tor. Pages tell it how Tor is set: when they join, when that changes, and when it has begun. */
export const TOR_QUESTION = "AltTransportActive";
export const TOR_MODE = "tor-mode";
export const WORKER_BEGUN = "worker-begun";
/**
 * If a worker ends while a request is under way, the browser gives the request to the next one, even a payment that has
 * arrived. So pages remember what is on its way: the worker asks them whether it may send something to an address, and
 * says when that is answered.
 */
export const MAY_SEND = "may-send";
export const ANSWERED = "answered";
/** With the value "tor" on answers that came to the desktop through Tor. */
export const TOR_HEADER = "#corvella-proxy-transport";

/** Where the phone's Tor takes requests. */
const TOR_PROXY = "http://localhost:8181/";
/** Milliseconds for the plugin's answer. */
const PATIENCE = 1500;
/** Sites of films and pictures that turn Tor away. */
const WITHOUT_TOR = [
  "youtube.com",
  "imgur.com",
  "jsdelivr.net",
  "vimeo.com",
  "vimeocdn.com",
  "bitchute.com",
  "photos.brighteon.com",
];

export function torMode(tor: TorPlugin): TorMode {
  const mode = tor?.settings()?.torMode?.toLowerCase();
  return mode === "never" || mode === "auto" || mode === "always" ? mode : "unknown";
}

/**
 * The plugin knows which addresses go through Tor. If it fails, "always" lets nothing out; otherwise a request that Tor
 * can't carry now goes directly.
 */
export async function roadTo(address: string, tor: TorPlugin): Promise<Road> {
  if (!tor) return "direct";
  const late = new Promise<undefined>((resolve) => setTimeout(resolve, PATIENCE));
  const answer = await Promise.race([tor.isUseWithTor?.(address), late]).catch(() => undefined);
  // Not before: the desktop's plugin learns the mode by the question above, and people may change it meanwhile
  const isAlways = torMode(tor) === "always";
  if (!answer) return isAlways ? "none" : "direct";
  if (answer.redirect !== true) return "direct";
  const isRunning = (tor.settings()?.torState ?? "RUNNING").toUpperCase() === "RUNNING";
  return isRunning || isAlways ? "tor" : "direct";
}

/** Whether the address belongs to a host, or to one below it, that people reach directly whatever they have set. */
export function isNeverThroughTor(address: string, whitelistHosts: readonly string[] = WITHOUT_TOR): boolean {
  const { hostname } = new URL(address);
  return whitelistHosts.some((host) => hostname === host || hostname.endsWith(`.${host}`));
}

/** The same address by way of the phone's Tor. */
export function throughTor(address: string): string {
  return TOR_PROXY + encodeURIComponent(address);
}
