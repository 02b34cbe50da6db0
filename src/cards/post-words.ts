/**
 * Strangers' words with what can be opened in them: addresses, tags and names, and with emoji that look the same for everybody. It comes
 * after the first posts have been drawn.
 */
import { changeWords, type Pieces } from "../base/markup-words";
import type { OwnLinks } from "../base/own-links";
import { markup, type SafeHtml } from "../base/safe-html";
import { emoji } from "../ui/emoji";
import { findAndReplaceLink } from "../ui/linked-text";

const MARKED = /(^|[\s([{«“"'，。！？：；（、])([#@])([\p{L}\p{N}_]{2,50})(?![\p{L}\p{N}_])/gu;

/** Emoji of titles stay letters, as a title also names the tab. */
export function postWords(text: string, links: OwnLinks, isTitle = false): SafeHtml {
  const linked = findAndReplaceLink(markup`${text}`, links, true);
  const words = /[#@]/.test(text)
    ? changeWords(linked, (piece, inLink) => (inLink ? undefined : marked(piece)))
    : linked;
  return isTitle ? words : emoji(words);
}

function marked(words: string): Pieces | undefined {
  const pieces: (string | SafeHtml)[] = [];
  let end = 0;
  for (const { index, 0: found, 1: before = "", 2: sign, 3: name = "" } of words.matchAll(MARKED)) {
    // Names are written with plain letters
    if (sign === "@" && !/^\w+$/.test(name)) continue;
    const href = sign === "#" ? `index?sst=${encodeURIComponent(name)}` : name.toLowerCase();
    pieces.push(words.slice(end, index) + before, markup`<a class="hashtag" href="${href}">${sign + name}</a>`);
    end = index + found.length;
  }
  return end === 0 ? undefined : [...pieces, words.slice(end)];
}
