/** The frame in which a video of another site plays. */
import { parseUrl } from "../base/video-link";
import { PLAYERS } from "./outside-player";

export function outsidePlayer(link: string, holder: HTMLElement): void {
  const { type, id } = parseUrl(link);
  const player = PLAYERS[type ?? ""];
  if (player && id) holder.append(outsideFrame(`${player}${encodeURIComponent(id)}?autoplay=1`));
}

export function outsideFrame(address: string): HTMLIFrameElement {
  const frame = document.createElement("iframe");
  // The player keeps its own site's origin, so it reaches nothing of ours
  frame.sandbox.add("allow-scripts", "allow-same-origin", "allow-presentation", "allow-popups");
  frame.allow = "autoplay; fullscreen; encrypted-media; picture-in-picture";
  frame.referrerPolicy = "strict-origin-when-cross-origin";
  frame.src = address;
  return frame;
}
