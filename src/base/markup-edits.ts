/**
 * Edits of markup that is known to be safe, which leave it safe: cut short, with other words, with line breaks. Beside the
 * sanitiser only this file may promise that.
 */
import { assumeSafe, escapeHtml, SafeHtml } from "./safe-html";

const TAG = /<(?:"[^"]*"|'[^']*'|[^'">])*>/;
const TAGS = new RegExp(TAG, "g");
const TAG_HERE = new RegExp(TAG, "y");
/** Tags and character references, but for those that addresses hold, too. */
const BETWEEN_WORDS = new RegExp(`(${TAG.source}|&(?!amp;|#39;)#?\\w+;)`);
/** Elements that have no end. */
const EMPTY = new Set(["br", "hr", "img", "wbr"]);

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

export function nl2br(html: SafeHtml): SafeHtml {
  const text = html.toString();
  if (!text.includes("\n")) return html;
  return assumeSafe(text.replace(new RegExp(`${TAG.source}|\n`, "g"), (found) => (found === "\n" ? "<br/>" : found)));
}

/** Marks every link as one from a stranger, which opens only after a warning; on phones in the system's browser. */
export function donottrustLink(html: SafeHtml): SafeHtml {
  return assumeSafe(
    html.toString().replace(TAGS, (tag) => tag.replace(/^<a\s/i, '<a cordovalink="_system" donottrust="donottrust" ')),
  );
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
