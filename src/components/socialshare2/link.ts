/**
 * Links as people pass them on: without what belongs to the sender's own page, and with who has sent them if they want
 * that.
 */

/** Parameters that only say which windows stood over the page. */
const OWN = ["mpost", "msocialshare2"];

/** `ref`: who has sent the link. Without it the link's own referrer stays; `false` takes that away. */
export function linkToShare(link: string, ref: string | undefined | false): string {
  const plain = withoutParameters(link, ref === undefined ? OWN : [...OWN, "ref"]);
  if (!ref) return plain;
  const [, address = "", place = ""] = /^([^#]*)(.*)$/s.exec(plain) ?? [];
  return `${address}${address.includes("?") ? "&" : "?"}ref=${encodeURIComponent(ref)}${place}`;
}

/** All other parameters stay as they are written: the link may lead to any site. */
export function withoutParameters(link: string, names: readonly string[]): string {
  const [, path = "", query, place = ""] = /^([^?#]*)(?:\?([^#]*))?(.*)$/s.exec(link) ?? [];
  const left = query?.split("&").filter((piece) => piece && !names.includes(piece.split("=", 1)[0] ?? ""));
  return path + (left && left.length > 0 ? `?${left.join("&")}` : "") + place;
}
