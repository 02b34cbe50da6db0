/** Videos of other sites play in the page that each site offers for that, shut off from everything here. */
import { parseUrl } from "../base/video-link";

/** Only these can ever stand in a frame; the id is all that comes from the post. */
export const PLAYERS: Readonly<Partial<Record<string, string>>> = {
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
