/**
 * Parameters of addresses, read and written. Every client of the network reads values in the same way: `!!` stands for `&`,
 * and the escapes of most reserved characters stay as they are. What is written here comes back exactly.
 */

/** These two would end a value, so unlike those of other reserved characters their escapes are undone. */
const ENDS_OF_VALUES = /(%23|%3F)/i;

/**
 * Reads a query. A single word is answered as it stands; without a text the query of the page's own address is read. With
 * `split` the text is a whole address.
 */
export function parameters(text?: string | null, split = false): string | Record<string, string> {
  let query = text;
  if (!query) query = (globalThis as { location?: Location }).location?.search.slice(1) ?? "";
  else if (split) query = query.split("?", 2)[1] ?? "";
  if (/^[a-z\d]+$/i.test(query)) return query;

  // Names come from outside; without a prototype none of them means anything special
  const found = Object.create(null) as Record<string, string>;
  if (query === "") return found;
  for (const piece of query.split("&")) {
    const end = piece.indexOf("=");
    found[end < 0 ? piece : piece.slice(0, end)] = end < 0 ? "" : readValue(piece.slice(end + 1));
  }
  return found;
}

export type Parameter = string | number | boolean | null | undefined;

/** "?" and the parameters that have a value, or the empty text when there are none. */
export function collectParameters(
  uParts: Readonly<Record<string, Parameter>>,
  exclude: readonly string[] = [],
): string {
  const pairs = Object.entries(uParts)
    .filter(([name, value]) => value && !exclude.includes(name))
    .map(([name, value]) => `${name}=${writeValue(String(value))}`);
  return pairs.length > 0 ? `?${pairs.join("&")}` : "";
}

/** Undoes what search engines' ways of writing addresses need. */
export function decodeSeoLinks(link: string): string {
  return link.replaceAll(";equal;", "=").replaceAll(";ques;", "?");
}

export function encodeSeoLinks(link: string): string {
  return link.replaceAll("=", ";equal;").replaceAll("?", ";ques;");
}

function readValue(written: string): string {
  const value = written.replaceAll("!!", "&");
  try {
    return value
      .split(ENDS_OF_VALUES)
      .map((part, index) => (index % 2 === 1 ? decodeURIComponent(part) : decodeURI(part)))
      .join("");
  } catch {
    return value;
  }
}

function writeValue(value: string): string {
  return (
    // Half a character has no escape
    encodeURI(value.replace(/\p{Surrogate}/gu, "\uFFFD"))
      .replace(/[!'#?]/g, (character) => `%${character.charCodeAt(0).toString(16).toUpperCase()}`)
      .replaceAll("&", "!!")
      // Else `decodeSeoLinks` would take a person's words for its own
      .replace(/;e(?=qual;)/g, ";%65")
      .replace(/;q(?=ues;)/g, ";%71")
  );
}
