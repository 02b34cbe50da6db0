/** Tags and links that somebody types in a post's words. */
import { addressesIn } from "../../base/addresses-in-text";

/** Whoever types one of these has finished a word. */
export const SEPARATORS = /[,.!?;:()\s]/;
const PICTURE = /jpe?g|gif|png|jfif/i;

/** The words behind "#", in any script. */
export function hashtagsIn(text: string): readonly string[] {
  return text
    .split(SEPARATORS)
    .filter((word) => word.startsWith("#") && /[\p{L}\p{N}]/u.test(word))
    .map((word) => word.replaceAll("#", ""));
}

/** "#news" becomes "news"; "#newsletter" stays. */
export function withoutHashtag(text: string, tag: string): string {
  return text
    .split(/([,.!?;:()\s])/)
    .map((word) => (word.toLowerCase() === `#${tag}` ? word.slice(1) : word))
    .join("");
}

/** The first address that isn't one of a picture. */
export function linkIn(text: string): string | undefined {
  const links = addressesIn(text).flatMap(({ kind, href }) => (kind === "url" ? href : []));
  return links.find((link) => /^[a-z]+:\/\//i.test(link) && !PICTURE.test(link.replace(/\?[^]*/, "")));
}

/** Without the word in which the caret stands: it may still grow. Addresses hold what ends other words. */
export function finishedPart(text: string, caret = text.length): string {
  return text.slice(0, caret).replace(/\S+$/, "") + text.slice(caret).replace(/^\S+/, "");
}
