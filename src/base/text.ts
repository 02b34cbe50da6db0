/** Cleaning up plain texts: ends, line ends, lengths. */

type Text = string | null | undefined;

const BLANKS = "\r\n\t ";

/** Without white space of any kind at both ends. */
export function trim(text: Text): string {
  return text ? text.trim() : "";
}

export function ltrim(text: Text): string {
  return text ? text.trimStart() : "";
}

export function rtrim(text: Text): string {
  return text ? text.trimEnd() : "";
}

/** Without line ends, tabs and spaces at both ends; other white space stays. */
export function trimrn(text: Text): string {
  return ltrimrn(rtrimrn(text));
}

export function ltrimrn(text: Text): string {
  if (!text) return "";
  let start = 0;
  while (start < text.length && BLANKS.includes(text.charAt(start))) start++;
  return text.slice(start);
}

export function rtrimrn(text: Text): string {
  if (!text) return "";
  let end = text.length;
  while (end > 0 && BLANKS.includes(text.charAt(end - 1))) end--;
  return text.slice(0, end);
}

export function nl2space(text: string): string {
  return text.replaceAll("\n", " ");
}

/** The first `length` characters; half an emoji at the end is left out. */
export function cut(text: string, length: number): string {
  return text.slice(0, Math.max(length, 0)).replace(/[\ud800-\udbff]$/, "");
}

/** Two thirds of the text as asterisks. */
export function hideString(str: string): string {
  const characters = Array.from(str);
  return characters.map((character, index) => (index < 0.666 * characters.length ? "*" : character)).join("");
}

const SCRIPT = /<script(?=[\s/>])(?:"[^"]*"|'[^']*'|[^"'<>])*>[^<]*<\/script\s*>/gi;

/** Removes script elements. No protection: markup from strangers goes through the sanitiser. */
export function clearScripts(text: string): string {
  let before: string;
  let left = text;
  do {
    before = left;
    left = before.replace(SCRIPT, "");
    // What stood around a removed script can have become another one
  } while (left !== before);
  return left;
}

/**
 * What stands between the tags. For texts that are shown as texts; markup from strangers goes through the sanitiser. A tag ends before
 * the next one begins, so that no text takes longer than it is long.
 */
export function withoutTags(text: string): string {
  return text.replace(/<[!/?a-z](?:"[^"<]*"|'[^'<]*'|[^"'<>])*>/gi, "");
}

/** The beginning of a longer text, with "..." behind it. */
export function shortened(text: string, length: number): string {
  return text.length > length ? `${cut(text, length)}...` : text;
}
