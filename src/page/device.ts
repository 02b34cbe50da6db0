/**
 * What the page runs on, told from the browser and from the shell around it. A device never changes while the page lives;
 * how the page is laid out does, and is another question: see `layout.ts`.
 */
import type { Shell } from "./shell";

/** The shorter side of a tablet's screen has at least this many pixels. */
const TABLET_SIDE = 600;

/** The root element's class for this device. The entry page sets it before any other script asks. */
export function deviceClass(
  { userAgent, maxTouchPoints }: Pick<Navigator, "userAgent" | "maxTouchPoints">,
  screen: Pick<Screen, "width" | "height">,
): "mobile" | "tablet" | undefined {
  if (maxTouchPoints === 0 || /Windows|CrOS/.test(userAgent)) return undefined;
  // Size before name: phones and tablets call themselves computers when they ask for the "desktop site"
  if (Math.min(screen.width, screen.height) < TABLET_SIDE) return "mobile";
  return /Android|iPad|Macintosh|Tablet/.test(userAgent) ? "tablet" : undefined;
}

let mobile: boolean | undefined;
let tablet: boolean | undefined;

/** The device is a phone. */
export function isMobile(): boolean {
  return (mobile ??= document.documentElement.classList.contains("mobile"));
}

/** The device is a phone or a tablet. */
export function isTablet(): boolean {
  return (tablet ??= /(^|\s)(mobile|tablet)(\s|$)/.test(document.documentElement.className));
}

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

/** The site was started from its icon on an iPhone's or iPad's home screen. */
export function isInStandaloneMode(): boolean {
  return (navigator as Navigator & { standalone?: boolean }).standalone === true;
}

export type OperatingSystem = "windows" | "macos" | "ios" | "unix" | "linux" | "android";

/** Later ones are more exact: an iPhone also says "Mac", and Android also says "Linux". */
const SYSTEMS: readonly (readonly [word: string, system: OperatingSystem])[] = [
  ["Win", "windows"],
  ["Mac", "macos"],
  ["iPhone", "ios"],
  ["X11", "unix"],
  ["Linux", "linux"],
  ["Android", "android"],
];

export function os(text = navigator.userAgent): OperatingSystem | undefined {
  return SYSTEMS.findLast(([word]) => text.includes(word))?.[1];
}

/** The browser's name as it spells it itself. */
export function GetBrowser({ userAgent, appName } = navigator): string {
  return /(opera|chrome|safari|firefox|msie)\/?\s*\d/i.exec(userAgent)?.[1] ?? appName;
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
