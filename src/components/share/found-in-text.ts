/** Tags and links that somebody types in a post's words. */
import { addressesIn, type FoundAddress } from "../../base/addresses-in-text";
import { clearTagString } from "../../base/tag-text";

/** A word is finished when somebody types one of these. Chinese and Japanese have signs of their own, and no blanks behind them. */
const SEPARATORS = /([,.!?;:()\s，。！？；：（）、])/;
const PICTURE = /jpe?g|gif|png|jfif/i;

/** The words behind "#", in any script. */
export function hashtagsIn(text: string): readonly string[] {
  return text
    .split(SEPARATORS)
    .filter((word) => word.startsWith("#") && /[\p{L}\p{N}]/u.test(word))
    .map((word) => word.replaceAll("#", ""));
}

/** "#news" becomes "news"; "#newsletter" stays. Tags have another form than the words that they come from. */
export function withoutHashtag(text: string, tag: string): string {
  return text
    .split(SEPARATORS)
    .map((word) =>
      word.startsWith("#") && clearTagString(word.replaceAll("#", "")) === tag ? word.replace(/^#+/, "") : word,
    )
    .join("");
}

/** Addresses that may become the post's link; those of pictures don't. */
export function linksIn(text: string): readonly FoundAddress[] {
  return addressesIn(text).filter(
    ({ kind, href }) => kind === "url" && /^[a-z]+:\/\//i.test(href) && !PICTURE.test(href.replace(/\?[^]*/, "")),
  );
}

/**
 * Takes links out of the words, if they were written with their scheme. Without one, "end.next" may be two sentences.
 */
export function withoutLinks(text: string, isIt: (link: FoundAddress) => boolean): string {
  const found = addressesIn(text).filter((link) => link.href === link.text && isIt(link));
  return found.reduceRight(
    (words, { start, text: link }) => words.slice(0, start) + words.slice(start + link.length),
    text,
  );
}

/**
 * The words without the one in which the caret stands: it may still grow. Only blanks end it here, since addresses hold
 * the other separators.
 */
export function finishedPart(text: string, caret = text.length): string {
  return text.slice(0, caret).replace(/(^|\s)\S+$/, "$1") + text.slice(caret).replace(/^\S+/, "");
}
