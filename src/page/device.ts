/**
 * What the page runs on, told from the browser; `system.ts` knows more, for what comes after the first screen. A device never changes while the page lives;
 * how the page is laid out does, and is another question: see `layout.ts`.
 */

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

/** The site was started from its icon. Older iPhones and iPads say so in a way of their own. */
export function isInStandaloneMode(): boolean {
  const { standalone } = navigator as Navigator & { standalone?: boolean };
  return standalone === true || matchMedia("(display-mode: standalone)").matches;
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
