/**
 * Edits of markup that is known to be safe, which leave it safe: cut short, and with line breaks. Beside the sanitiser only this file and
 * `markup-words.ts` may promise that.
 */
import { assumeSafe, type SafeHtml } from "./safe-html";

export const TAG = /<(?:"[^"]*"|'[^']*'|[^'">])*>/;
const TAG_HERE = new RegExp(TAG, "y");
/** Elements that have no end. */
const EMPTY = new Set(["br", "hr", "img", "wbr"]);

export function nl2br(html: SafeHtml): SafeHtml {
  const text = html.toString();
  if (!text.includes("\n")) return html;
  return assumeSafe(text.replace(new RegExp(`${TAG.source}|\n`, "g"), (found) => (found === "\n" ? "<br/>" : found)));
}

/**
 * The beginning of a longer text, with "..." and the ends of the elements that are open there. It ends after `num` characters,
 * where a reference like `&amp;` counts as several, or after `rowsNumber` line ends.
 */
export function trimHtml(html: SafeHtml, num: number, rowsNumber = 0): SafeHtml {
  const text = html.toString();
  const open: string[] = [];
  let visible = 0;
  let rows = 0;
  let index = 0;
  while (index < text.length) {
    if (visible >= num || (rowsNumber > 0 && rows >= rowsNumber)) {
      const ends = open.toReversed().map((name) => `</${name}>`);
      return assumeSafe(`${text.slice(0, wholeCharacters(text, index))}...${ends.join("")}`);
    }
    TAG_HERE.lastIndex = index;
    const tag = text.charAt(index) === "<" ? TAG_HERE.exec(text)?.[0] : undefined;
    if (tag === undefined) {
      visible++;
      if (text.charAt(index) === "\n") rows++;
      index++;
    } else {
      follow(tag, open);
      rows += tag.split("\n").length - 1;
      index += tag.length;
    }
  }
  return html;
}

/** Keeps the list of open elements while tags pass by. */
function follow(tag: string, open: string[]): void {
  const [, end, name = ""] = /^<(\/?)([^\s/>]*)/.exec(tag) ?? [];
  if (end) {
    const last = open.lastIndexOf(name);
    if (last !== -1) open.splice(last, 1);
  } else if (!EMPTY.has(name.toLowerCase()) && !tag.endsWith("/>")) open.push(name);
}

/** The nearest place before, where neither a reference nor what a person sees as one character is torn apart. */
function wholeCharacters(text: string, index: number): number {
  const reference = text.lastIndexOf("&", index - 1);
  if (reference !== -1 && (/^&#?\w+;/.exec(text.slice(reference, index + 32))?.[0].length ?? 0) > index - reference)
    return reference;
  const start = text.lastIndexOf(">", index - 1) + 1;
  const character = new Intl.Segmenter().segment(text.slice(start, index + 2)).containing(index - start);
  return character ? start + character.index : index;
}
