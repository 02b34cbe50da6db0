/** A film in an article, as drafts hold it. */
import { parseVideo } from "../../../base/video-link";
import { PLAYERS } from "../../../cards/outside-player";

/** All of it comes from the one address that its writer sees. Nothing if that is no film of these services. */
export function filmAt(link: string) {
  const { type, id } = parseVideo(link);
  if ((type !== "youtube" && type !== "vimeo") || !id) return undefined;
  return { service: type, source: link, embed: `${PLAYERS[type]}${encodeURIComponent(id)}`, caption: "" };
}
