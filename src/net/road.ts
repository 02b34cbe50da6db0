/**
 * By which road an address is reached: directly, through Tor, or not at all. Whatever leaves the application for strangers asks here, so that
 * nobody who wants Tor for everything is seen because something failed.
 */
import type { ShellPlugins } from "../page/shell";

export type Road = "direct" | "tor" | "none";
/** As the person has set it; "unknown" while the shell doesn't say. */
export type TorMode = "never" | "auto" | "always" | "unknown";

type TorPlugin = ShellPlugins["tor"];

/** Where the phone's Tor takes requests. */
const TOR_PROXY = "http://localhost:8181/";
/** Milliseconds for the plugin's answer. */
const PATIENCE = 1500;

export function torMode(tor: TorPlugin): TorMode {
  const mode = tor?.settings()?.torMode?.toLowerCase();
  return mode === "never" || mode === "auto" || mode === "always" ? mode : "unknown";
}

/** The plugin knows which addresses go through Tor. If it fails, "always" lets nothing out. */
export async function roadTo(address: string, tor: TorPlugin): Promise<Road> {
  if (!tor) return "direct";
  const withoutAnswer: Road = torMode(tor) === "always" ? "none" : "direct";
  if (!tor.isUseWithTor) return withoutAnswer;
  const late = new Promise<undefined>((resolve) => setTimeout(resolve, PATIENCE));
  const answer = await Promise.race([tor.isUseWithTor(address), late]).catch(() => undefined);
  if (!answer) return withoutAnswer;
  return answer.redirect === true ? "tor" : "direct";
}

/** The same address by way of the phone's Tor. */
export function throughTor(address: string): string {
  return TOR_PROXY + encodeURIComponent(address);
}
