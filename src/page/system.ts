/** What the shell around the page and the browser say about the system and the connection. */
import type { Shell } from "./shell";

export function isios(): boolean {
  if (announcedShell()?.ios) return true;
  if (/^(iPad|iPhone|iPod)( Simulator)?$/.test(navigator.platform)) return true;
  return navigator.userAgent.includes("Mac") && "ontouchend" in document;
}

export function istelevision(): boolean {
  const shell = announcedShell();
  return shell?.kind === "phone" && shell.television === true;
}

/** The phone's application on a system other than iOS. */
export function isAndroidShell(): boolean {
  return announcedShell()?.kind === "phone" && !isios();
}

interface NetworkInformation {
  readonly type?: string;
  /** Mbit/s. */
  readonly downlinkMax?: number;
  /** MB/s; older browsers. */
  readonly bandwidth?: number;
}

/** Mbit/s that a kind of connection can be expected to give. */
const SPEEDS: ReadonlyMap<string | undefined, number> = new Map([
  ["none", 0],
  ["2g", 0.134],
  ["bluetooth", 2],
  ["cellular", 2],
  ["3g", 8.95],
  ["4g", 100],
  ["ethernet", 550],
  ["wifi", 600],
]);

/** An estimate in Mbit/s, or false when the browser gives no hint. */
export function connectionSpeed(network = networkInformation()): number | false {
  if (!network) return false;
  if ("downlinkMax" in network) return Number.isFinite(network.downlinkMax) && (network.downlinkMax || false);
  if ("bandwidth" in network) return (Number(network.bandwidth) || 0) * 8 || false;
  return SPEEDS.get(network.type) ?? false;
}

/** The kind of connection: "WIFI", "4G", "NONE" … in the phone's application, the browser's own word elsewhere. */
export function checkConnection(): string {
  const type = announcedShell()?.plugins?.network?.type();
  if (type === undefined) return networkInformation()?.type ?? "";
  return type === "cellular" ? "CELL" : type.toUpperCase();
}

function networkInformation(): NetworkInformation | undefined {
  return (navigator as Navigator & { connection?: NetworkInformation }).connection;
}

/**
 * What the phone's or the desktop's shell says about itself. It puts this on the page before the page's scripts run.
 */
export function announcedShell(): Partial<Shell> | undefined {
  return (globalThis as { corvellaShell?: Partial<Shell> }).corvellaShell;
}
