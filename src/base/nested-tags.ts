/**
 * Markup of a stranger, put in order before a browser reads it. A browser opens every format that wasn't closed again in each paragraph that
 * follows: a thousand of both make a million elements. What comes out here isn't safe yet, and still goes through the sanitiser.
 */

const BLANK = String.raw`[ \t\r\n]`;
const ATTRIBUTE = String.raw`${BLANK}+[\w:-]+(?:${BLANK}*=${BLANK}*(?:"[^"]*"|'[^']*'|[^\s"'<>]+))?`;
/** Written so plainly that a browser sees its end where we do. */
const PLAIN_TAG = String.raw`<(\/?)([a-z]+[1-6]?)(?:${ATTRIBUTE}){0,20}${BLANK}*\/?>`;
const PIECES = new RegExp(String.raw`${PLAIN_TAG}|<[!/?a-z](?:"[^"<]*"|'[^'<]*'|[^"'<>])*>|<|[^<]+`, "gi");
const BLOCKS = /^(?:p|div|[uo]l|li|h[1-6]|blockquote|figure|figcaption)$/;
const DEEPEST = 20;

/**
 * Only tags of these names stay, which have to be those that stand within a line. Each ends before the one around it does. Where blocks begin or
 * end, one line break parts what stands before them from what follows.
 */
export function nestedTags(text: string, names: readonly string[]): string {
  const open: string[] = [];
  const closeFrom = (place: number) => {
    const ended = place < 0 ? [] : open.splice(place);
    return ended.reduce((ends, name) => `</${name}>${ends}`, "");
  };
  let line: "empty" | "begun" | "over" = "empty";
  const onItsLine = (piece: string, leaves: typeof line = "begun") => {
    const before = line === "over" ? "<br>" : "";
    line = leaves;
    return before + piece;
  };
  return text.replace(PIECES, (piece, end?: string, written?: string) => {
    if (!piece.startsWith("<")) return piece.trim() ? onItsLine(piece) : piece;
    if (piece === "<") return onItsLine("&lt;");
    const name = written?.toLowerCase() ?? "";
    if (BLOCKS.test(name) && line === "begun") line = "over";
    if (!names.includes(name)) return "";
    if (name === "br") return onItsLine(piece, "empty");
    if (name === "img") return onItsLine(piece);
    if (end) return closeFrom(open.lastIndexOf(name));
    // No link stands in another
    const before = name === "a" ? closeFrom(open.indexOf(name)) : "";
    if (open.length >= DEEPEST) return before;
    open.push(name);
    return before + piece;
  });
}
