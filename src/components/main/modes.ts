/** How the address of the home screen names its feeds. */
import type { Parameters } from "../../frame/href";
import type { DeviceStorage } from "../../page/device-storage";

/** What the screen shows, read from its address. */
export interface View {
  /** The feed's own mode. */
  readonly r: string;
  readonly layout: "video" | "read" | "audio" | undefined;
  readonly ss: string;
  readonly sst: readonly string[];
}

const BETWEEN_TAGS = /[,.!?;:() \r\n]+/;

export function viewOf({ r = "", video, read, audio, ss = "", sst = "" }: Parameters, television: boolean): View {
  const layout = television || video ? "video" : audio ? "audio" : read ? "read" : undefined;
  return { r: r || "common", layout, ss, sst: [...new Set(sst.split(BETWEEN_TAGS).filter(Boolean))] };
}

export function sectionOf({ layout, r }: View): string {
  return layout ?? (r === "common" ? "index" : r);
}

/** Two addresses that show the same. */
export function isSame(one: View, other: View): boolean {
  return JSON.stringify(one) === JSON.stringify(other);
}

const TOP_VIDEOS = "topvideos";

/** Whether the network had top videos the last time: only then their strip has a place, for it must not move the posts below it. */
export function hasTopVideos(storage: Pick<DeviceStorage, "getItem">): boolean {
  return storage.getItem(TOP_VIDEOS) === "1";
}

export function noteTopVideos(storage: Pick<DeviceStorage, "setItem">, areThere: boolean): void {
  storage.setItem(TOP_VIDEOS, areThere ? "1" : "0");
}
