/** Emoji as pictures, so that everybody sees the same face. The build puts their files into `emoji/` beside the page. */
import { parse } from "@twemoji/parser";
import { changeWords, type Pieces } from "../base/markup-words";
import { markup, SafeHtml } from "../base/safe-html";

/** The parser's own pattern is long. Most words have none, and browsers needn't translate it for them. */
const PERHAPS_EMOJI = /[\p{Emoji_Presentation}\p{Extended_Pictographic}\u20e3]/u;

/** Further ones stay letters: browsers need minutes for tens of thousands of pictures. */
const MOST = 1000;

/** The pictures of these signs are dark, and can't be seen on dark pages. As letters they take the colour of the words. */
const DARK = /^[✔✖➕➖➗➰〰💲🔙-🔝🟰]/u;

const buildUrl = (code: string): string => `emoji/${code}.svg`;

/** Draws a text's emoji; whoever copies or hears it still gets the characters. */
export function emoji(text: string | SafeHtml): SafeHtml {
  let left = MOST;
  const draw = (words: string): Pieces | undefined => {
    if (left === 0 || !PERHAPS_EMOJI.test(words)) return undefined;
    const found = parse(words, { buildUrl })
      .filter(({ text: letters }) => !DARK.test(letters))
      .slice(0, left);
    if (found.length === 0) return undefined;
    left -= found.length;
    let end = 0;
    const pieces = found.flatMap(({ text: letters, url, indices }) => {
      const before = words.slice(end, indices[0]);
      end = indices[1];
      return [before, markup`<img class="emoji" alt="${letters}" src="${url}" draggable="false">`];
    });
    return [...pieces, words.slice(end)];
  };
  return changeWords(text instanceof SafeHtml ? text : markup`${text}`, draw);
}
