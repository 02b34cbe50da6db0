/** On phones that get the application outside the stores: offers a newer release, unless the person said "later" to it. */
import { compareReleases } from "../../base/release";
import type { DeviceStorage } from "../../page/device-storage";

const SKIPPED = "updateNotifier";
const WEEK = 7 * 24 * 60 * 60 * 1000;

/** Whether this release is to be offered now. What the person skipped longer ago is forgotten. */
export function shouldOffer(version: string, storage: DeviceStorage, now = Date.now()): boolean {
  const skipped = readSkipped(storage);
  if (!skipped) return true;
  if (compareReleases(skipped.version, version) >= 0 || skipped.notified + WEEK > now) return false;
  storage.removeItem(SKIPPED);
  return true;
}

/** The person has said "later". */
export function putOff(version: string, storage: DeviceStorage, now = Date.now()): void {
  storage.setItem(SKIPPED, JSON.stringify({ notified: now, version }));
}

function readSkipped(storage: DeviceStorage): { version: string; notified: number } | undefined {
  try {
    const { version, notified } = JSON.parse(storage.getItem(SKIPPED) ?? "{}") as Record<string, unknown>;
    return typeof version === "string" ? { version, notified: Number(notified) || 0 } : undefined;
  } catch {
    return undefined;
  }
}
