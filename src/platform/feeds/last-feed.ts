/** Back to the feed that a person has looked at last; the home screen notes its name. */
import type { DeviceStorage } from "../../page/device-storage";

const STORED = "lentakey";
const ROOT = "index";
const LAYOUTS = ["video", "read", "audio"];

export function noteFeed(storage: DeviceStorage, section: string): void {
  storage.setItem(STORED, section);
}

export function lastFeed(storage: DeviceStorage): string {
  return storage.getItem(STORED) || ROOT;
}

export function feedHref(section: string): string {
  if (section === ROOT) return ROOT;
  return LAYOUTS.includes(section) ? `${ROOT}?${section}=1` : `${ROOT}?r=${encodeURIComponent(section)}`;
}
