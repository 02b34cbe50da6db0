/** Descriptions as the cabinet shows them. */
import type { OwnLinks } from "../../base/own-links";

/** Older versions wrote this sentence under each film, with the site's address. */
const PROMOTION = /Watch more exciting videos at (https:\/\/[^\s!]+\/)!/g;

export function withoutPromotion(description: string, own: Pick<OwnLinks, "thislink">): string {
  return description.replace(PROMOTION, (words, site: string) => (own.thislink(site) ? "" : words)).trim();
}
