/**
 * Every address that comes from outside passes here before it becomes a link, a picture, a frame or a request.
 * What is not allowed becomes the empty text, so nothing is ever opened by accident.
 */

/** Link schemes of the network's own applications. */
export const OWN_SCHEMES: readonly string[] = ["corvella:", "tessarine:", "crvl:"];

const LINK_SCHEMES = new Set(["http:", "https:", "mailto:", "skype:", ...OWN_SCHEMES]);
const MEDIA_SCHEMES = new Set(["http:", "https:", "blob:", "crvl:"]);
const PICTURE_DATA = /^data:image\/(?:png|jpe?g|jfif|gif|webp|avif|svg\+xml)[;,]/i;
/** Browsers skip these while they read a scheme, so "java\nscript:" has one. */
const IGNORED = /[\u0000-\u0020\u007f-\u00a0\u2028\u2029]+/g;

export type UrlUse = "link" | "media" | "frame";

export function safeUrl(address: string | null | undefined, use: UrlUse = "link"): string {
  if (!address) return "";
  const scheme = schemeOf(address);
  if (scheme === "") return address.trim();
  switch (use) {
    case "link":
      return LINK_SCHEMES.has(scheme) ? address.trim() : "";
    case "media":
      return MEDIA_SCHEMES.has(scheme) || PICTURE_DATA.test(address) ? address.trim() : "";
    case "frame":
      return scheme === "https:" || scheme === "http:" ? address.trim() : "";
  }
}

/** The scheme in lower case with its colon, or the empty text for an address without one. */
export function schemeOf(address: string): string {
  const read = address.replace(IGNORED, "");
  return /^[a-z][a-z\d+.-]*:/i.exec(read)?.[0].toLowerCase() ?? "";
}

/** An address as people type it: without a scheme it means https, also before a port. Nothing for what is none. */
export function typedAddress(words: string): string {
  const hasScheme = /^[a-z][a-z\d+.-]*:/i.test(words) && !/^[^/][^/.]*\.[^/]+:\d/.test(words);
  const address = hasScheme ? words : `https://${words}`;
  // Chromium allows blanks in a host's name
  const isWhole = URL.canParse(address) && !/^[a-z][^:]*:\/*[^/?#]*\s/i.test(address);
  return isWhole ? address : "";
}
