/** More edits that leave safe markup safe: with other words and pictures, and with links that ask before they open. */
import { strangersWords } from "./html-preview";
import { TAG } from "./markup-edits";
import { assumeSafe, escapeHtml, markup, SafeHtml } from "./safe-html";

const TAGS = new RegExp(TAG, "g");
/** Tags and character references, but for those that addresses hold, too. */
const BETWEEN_WORDS = new RegExp(`(${TAG.source}|&(?!amp;|#39;)#?\\w+;)`);

/** What takes the place of words: plain texts, which are escaped, and markup. */
export type Pieces = readonly (string | SafeHtml)[];

/**
 * Changes the words between the tags. `change` gets them as plain text and answers what to write instead, or nothing to
 * leave them as they are.
 */
export function changeWords(html: SafeHtml, change: (words: string, inLink: boolean) => Pieces | undefined): SafeHtml {
  let inLink = false;
  const pieces = html
    .toString()
    .split(BETWEEN_WORDS)
    .map((piece, index) => {
      if (index % 2 === 1) {
        if (/^<\/?a[\s>]/i.test(piece)) inLink = piece.charAt(1) !== "/";
        return piece;
      }
      if (piece === "") return piece;
      const changed = change(piece.replaceAll("&#39;", "'").replaceAll("&amp;", "&"), inLink);
      return changed?.map((part) => (part instanceof SafeHtml ? part.toString() : escapeHtml(part))).join("") ?? piece;
    });
  return assumeSafe(pieces.join(""));
}

/**
 * Changes where pictures are loaded from, in markup that the sanitiser has written. `addressOf` answers the new
 * address, or the empty text for a picture that goes.
 */
export function changePictures(html: SafeHtml, addressOf: (written: string) => string): SafeHtml {
  const changed = html.toString().replace(TAGS, (tag) => {
    if (!/^<img[\s>]/i.test(tag)) return tag;
    const address = addressOf(strangersWords(/ src="([^"]*)"/.exec(tag)?.[1] ?? ""));
    return address && markup`<img src="${address}" alt="" loading="lazy" decoding="async">`.toString();
  });
  return assumeSafe(changed);
}

/** Marks every link as one from a stranger, which opens only after a warning; on phones in the system's browser. */
export function donottrustLink(html: SafeHtml): SafeHtml {
  return assumeSafe(
    html.toString().replace(TAGS, (tag) => tag.replace(/^<a\s/i, '<a cordovalink="_system" donottrust="donottrust" ')),
  );
}
