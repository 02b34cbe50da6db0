/**
 * Markup of a stranger, put in order before a browser reads it. A browser opens every format that wasn't closed again in each paragraph that
 * follows: a thousand of both make a million elements. What comes out here isn't safe yet, and still goes through the sanitiser.
 */

const BLANK = String.raw`[ \t\r\n]`;
const ATTRIBUTE = String.raw`${BLANK}+[\w:-]+(?:${BLANK}*=${BLANK}*(?:"[^"]*"|'[^']*'|[^\s"'<>]+))?`;
/** Written so plainly that a browser sees its end where we do. */
const PLAIN_TAG = String.raw`<(\/?)([a-z]+)(?:${ATTRIBUTE}){0,20}${BLANK}*\/?>`;
const PIECES = new RegExp(String.raw`${PLAIN_TAG}|<[!/?a-z](?:"[^"<]*"|'[^'<]*'|[^"'<>])*>|<`, "gi");
const DEEPEST = 20;

/** Only tags of these names stay, which have to be those that stand within a line. Each ends before the one around it does. */
export function nestedTags(text: string, names: readonly string[]): string {
  const open: string[] = [];
  const closeFrom = (place: number) => {
    const ended = place < 0 ? [] : open.splice(place);
    return ended.reduce((ends, name) => `</${name}>${ends}`, "");
  };
  return text.replace(PIECES, (piece, end?: string, written?: string) => {
    const name = written?.toLowerCase() ?? "";
    if (!names.includes(name)) return piece === "<" ? "&lt;" : "";
    if (name === "br") return piece;
    if (end) return closeFrom(open.lastIndexOf(name));
    // No link stands in another
    const before = name === "a" ? closeFrom(open.indexOf(name)) : "";
    if (open.length >= DEEPEST) return before;
    open.push(name);
    return before + piece;
  });
}
