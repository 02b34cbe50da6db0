/** The words of a comment with what can be opened in them, and with emoji that look the same for everybody. */
import { nl2br } from "../base/markup-edits";
import { changeWords, type Pieces } from "../base/markup-words";
import type { OwnLinks } from "../base/own-links";
import { markup, type SafeHtml } from "../base/safe-html";
import { emoji } from "../ui/emoji";
import { findAndReplaceLink } from "../ui/linked-text";

const MENTION = /(^|\s)(@\w+)/g;

/** `answered`: the name of whom it answers; mentions then lead to their comment (`data-do="answered"`). */
export function commentWords(message: string, links: OwnLinks, answered?: string): SafeHtml {
  const calm = message.trim().replace(/\n\s*\n\s*\n+/g, "\n\n");
  const start = answered && calm.startsWith(`@${answered}`) ? `@${answered}` : "";
  const rest = findAndReplaceLink(markup`${calm.slice(start.length)}`, links, true);
  const mention = (name: string) =>
    answered === undefined
      ? markup`<b class="comment-mention">${name}</b>`
      : markup`<button type="button" class="text-button" data-do="answered">${name}</button>`;
  const words = changeWords(rest, (piece, inLink) => (inLink ? undefined : mentions(piece, mention)));
  return emoji(nl2br(start ? markup`${mention(start)}${words}` : words));
}

function mentions(words: string, draw: (name: string) => SafeHtml): Pieces | undefined {
  const pieces: (string | SafeHtml)[] = [];
  let end = 0;
  for (const { index, 0: found, 1: before = "", 2: name = "" } of words.matchAll(MENTION)) {
    pieces.push(words.slice(end, index) + before, draw(name));
    end = index + found.length;
  }
  return end === 0 ? undefined : [...pieces, words.slice(end)];
}
