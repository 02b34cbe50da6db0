/**
 * Links of videos on the network's own servers: `peertube://HOST/ID`, with "/audio" behind for what has no picture and "/stream" for what is
 * live. Posts hold them, so their form never changes.
 */
const SCHEME = "peertube://";

export interface VideoPlace {
  readonly host: string;
  readonly id: string;
}

export function checklink(link: string): boolean {
  return link.includes(SCHEME);
}

/** Both are empty for other texts. */
export function parselink(link: string): VideoPlace {
  const [host = "", id = ""] = checklink(link) ? link.replace(SCHEME, "").split("/") : [];
  return { host, id };
}

/** The page on `site` that plays a post's film alone, for frames on other sites. The empty text for other links. */
export function playerPage(site: string, txid: string, link: string): string {
  const { host, id } = parselink(link);
  if (!host || !id) return "";
  const query = Object.entries({ s: txid, host, id }).map(([name, value]) => `&${name}=${encodeURIComponent(value)}`);
  return `${site}/embedVideo.php?embed=true${query.join("")}`;
}

export function composeLink(host: string, id: string, isAudio = false, isLive = false): string {
  return `${SCHEME}${host}/${id}${isAudio ? "/audio" : ""}${isLive ? "/stream" : ""}`;
}
