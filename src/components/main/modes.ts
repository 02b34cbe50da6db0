/** How the address of the home screen names its feeds. */
import type { Parameters } from "../../frame/href";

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
