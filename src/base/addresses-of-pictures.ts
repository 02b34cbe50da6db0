/** Which picture addresses may be shown or stored, and where pictures of closed servers are now. */

/** Pictures of this service may be shown beside those of the network's own sites. */
const PICTURE_SERVICE = "imgur.com";
const VIDEO_SERVER_PICTURE = /images\/[\da-f]{32}\/[\da-f]{32}-original\.jpg/;
/** Stands for the site itself in addresses without a host. */
const HERE = "https://here.invalid/";

/**
 * Embedded pictures, those of the site itself and full-size ones of video servers are allowed, all others only on
 * `domains`, their sub-domains included.
 */
export function checkIfAllowedImage(address: string | null | undefined, domains: readonly string[]): boolean {
  if (!address) return false;
  if (address.startsWith("data:") || !URL.canParse(address, HERE)) return true;
  // "https:host/a" names a host only when it is read by itself. Beside a page of the same scheme it would be a path
  // there
  const { hostname, pathname, href } = new URL(address, URL.canParse(address) ? undefined : HERE);
  return href.startsWith(HERE) || VIDEO_SERVER_PICTURE.test(pathname) || isPictureHost(hostname, domains);
}

/** The network's own hosts and the picture service; all others are strangers'. */
export function isPictureHost(hostname: string, domains: readonly string[]): boolean {
  return [PICTURE_SERVICE, ...domains].some((domain) => hostname === domain || hostname.endsWith(`.${domain}`));
}

/** The address if it is allowed, else the empty text. */
export function checkIfAllowedImageApply(address: string | null | undefined, domains: readonly string[]): string {
  return address && checkIfAllowedImage(address, domains) ? address : "";
}

/** `moved` names the present host for hosts that are gone, both with their ports. */
export function replaceArchiveInImage(address: string | null | undefined, moved: ReadonlyMap<string, string>): string {
  return (address ?? "")
    .replace(/^https:\/\/(?=http:\/\/)/i, "")
    .replace(/^(https?:\/\/)([^/?#]+)/i, (all, scheme: string, host: string) => {
      const present = moved.get(host.toLowerCase());
      return present === undefined ? all : scheme + present;
    });
}

/** The file's name in an address. */
export function nameFromScr(src: string): string {
  return src.slice(src.lastIndexOf("/") + 1);
}
