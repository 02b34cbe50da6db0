/** Videos of other sites play in the page that each site offers for that, shut off from everything here. */
import { parseUrl } from "../base/video-link";

/** Only these can ever stand in a frame; the id is all that comes from the post. */
const PLAYERS: Readonly<Partial<Record<string, string>>> = {
  youtube: "https://www.youtube.com/embed/",
  vimeo: "https://player.vimeo.com/video/",
  bitchute: "https://www.bitchute.com/embed/",
  brighteon: "https://www.brighteon.com/embed/",
};

/** Whether there is a player for the link at all. */
export function hasPlayer(link: string): boolean {
  const { type, id, host_name } = parseUrl(link);
  return Boolean(id && (type === "peertube" ? host_name : type && PLAYERS[type]));
}

export function outsidePlayer(link: string, holder: HTMLElement): void {
  const { type, id } = parseUrl(link);
  const player = PLAYERS[type ?? ""];
  if (!player || !id) return;
  const frame = document.createElement("iframe");
  // Its own origin, so it reaches nothing of ours
  frame.sandbox.add("allow-scripts", "allow-same-origin", "allow-presentation", "allow-popups");
  frame.allow = "autoplay; fullscreen; encrypted-media; picture-in-picture";
  frame.referrerPolicy = "strict-origin-when-cross-origin";
  frame.src = `${player}${encodeURIComponent(id)}?autoplay=1`;
  holder.append(frame);
}
