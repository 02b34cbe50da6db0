/** What the application can do here and now. The application object offers these tests to everybody. */
import type { Shell } from "./shell";

export function isonline({ plugins }: Pick<Shell, "plugins">): boolean {
  return plugins.network?.type() !== "none" && navigator.onLine;
}

export function secure(): boolean {
  return location.protocol !== "http:";
}

/** Posts can be kept on the device together with their pictures and videos. */
export function savesupported({ kind, television, channels }: Shell): boolean {
  return !television && (kind === "phone" || (kind === "desktop" && channels !== undefined));
}

/** Where posts can't be kept whole, the browser's storage can keep at least their words. */
export function savesupportedForBrowser(shell: Shell): boolean {
  return !savesupported(shell) && hasStorage();
}

function hasStorage(): boolean {
  try {
    return Boolean(globalThis.localStorage);
  } catch {
    return false;
  }
}
