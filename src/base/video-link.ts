/** Which links are videos, of which service, and where their thumbnails are. */

/** Sub-domains belong to them. */
const HOSTS = {
  youtube: "youtube.com",
  youtubeShort: "youtu.be",
  vimeoPlayer: "player.vimeo.com",
  vimeo: "vimeo.com",
  bitchute: "bitchute.com",
  brighteon: "brighteon.com",
};
const THUMBNAILS = { youtube: "https://img.youtube.com/vi/", vimeo: "https://vumbnail.com/" };

const UUID = /^[\da-f]{8}-[\da-f]{4}-[1-5][\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/i;

export interface VideoLink {
  /** Null for what is no video link. */
  readonly type: "peertube" | "youtube" | "vimeo" | "bitchute" | "brighteon" | "ipfs" | null;
  readonly url: string;
  readonly id: string | null;
  /** These two only for PeerTube. */
  readonly host_name: string | null;
  readonly subType: "peertubeStream" | "common" | null;
}

/** An address that cannot be read, or lacks what its service needs, gives a description without any field. */
export function parseVideo(url: string | null | undefined): Partial<VideoLink> {
  if (!url) return {};
  const address = url.replace(/^peertube:/i, "http:");
  if (!URL.canParse(address)) return {};
  const read = new URL(address);
  const path = read.pathname.slice(1);
  const [first = "", second = null] = path.split("/");
  const isOn = (host: string) => read.hostname === host || read.hostname.endsWith(`.${host}`);
  const video = (type: VideoLink["type"], id: string | null, place = url): VideoLink => ({
    type,
    url: place,
    id: id || null,
    host_name: null,
    subType: null,
  });

  if (address !== url) {
    const stream = path.includes("stream");
    return {
      ...video("peertube", stream ? first : path, address),
      host_name: read.host,
      subType: stream ? "peertubeStream" : "common",
    };
  }
  if (isOn(HOSTS.youtube)) {
    const id = path.includes("watch") ? read.searchParams.get("v") : path.includes("shorts") ? second : null;
    return video("youtube", id, id ? `https://${HOSTS.youtubeShort}/${encodeURIComponent(id)}` : url);
  }
  if (isOn(HOSTS.youtubeShort)) return video("youtube", path);
  if (isOn(HOSTS.vimeoPlayer)) return video("vimeo", second);
  if (isOn(HOSTS.vimeo)) return /^\d+$/.test(path) ? video("vimeo", path) : video(null, null);
  if (isOn(HOSTS.bitchute)) return video("bitchute", second);
  if (isOn(HOSTS.brighteon)) {
    // Stored links are those of the player
    const id = path.replace(/^embed\//, "");
    return UUID.test(id) ? video("brighteon", id) : {};
  }
  if (read.pathname.includes("/ipfs/")) {
    const id = /ipfs\/([\dA-Z[\\\]^_`a-z]+)/.exec(read.pathname)?.[1];
    return id && read.searchParams.get("type") === "video" ? video("ipfs", id) : {};
  }
  return video(null, null);
}

/** The same video under one address, however people write it: so it is stored, compared and embedded. */
export function parseUrl(link: string | null | undefined): Partial<VideoLink> {
  const secure = (link ?? "").replace("http:", "https:").replace("http//", "https://");
  const video = parseVideo(secure);
  return video.type ? { ...video, ...canonical(secure, video) } : video;
}

function canonical(link: string, { type, id, host_name }: Partial<VideoLink>): Partial<VideoLink> {
  if (type === "peertube") return { url: `peertube://${host_name}/${id}` };
  const { pathname, searchParams } = new URL(link);
  const last = pathname.split("/").findLast(Boolean) ?? "";
  const isPlayer = link.includes("player");
  if (type === "youtube" && !link.includes("@") && link.includes("watch")) {
    const watched = searchParams.get("v");
    if (watched) return { url: `https://${HOSTS.youtubeShort}/${encodeURIComponent(watched)}`, id: watched };
  }
  if (type === "vimeo" && !isPlayer && /\d/.test(last))
    return { url: `https://${HOSTS.vimeoPlayer}/video/${last}?portrait=0`, id: last };
  if (type === "bitchute" && !isPlayer) {
    if (last.length > 1 && !link.includes("?"))
      return { url: `https://www.${HOSTS.bitchute}/video/${last}/`, id: last };
    return { url: link.replace(/\/$/, "") };
  }
  if (type === "brighteon" && !isPlayer && !link.includes("embed"))
    return { url: `https://www.${HOSTS.brighteon}/embed/${id}` };
  return { url: link };
}

/** The thumbnail's address; null for PeerTube, whose servers have to be asked, nothing where there is none. */
export function videoImage(url: string | Partial<VideoLink>): string | null | undefined {
  const { type, id } = typeof url === "string" ? parseVideo(url) : url;
  if (type === "peertube") return null;
  if (!id) return undefined;
  if (type === "youtube") return `${THUMBNAILS.youtube}${encodeURIComponent(id)}/mqdefault.jpg`;
  return type === "vimeo" ? `${THUMBNAILS.vimeo}${encodeURIComponent(id)}.jpg` : undefined;
}

/** Whether the address looks like that of a picture. */
export function checkUrlForImage(url: string): boolean {
  return /\.(?:jpe?g|gif|png)/i.test(url.split("?", 1)[0] ?? "");
}
