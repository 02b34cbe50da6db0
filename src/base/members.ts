/** Reading, comparing and grouping values whose shape is not known: answers of servers, settings, stored records. */

type Members = Readonly<Record<string, unknown>>;

/**
 * The member at the end of a path, or nothing when a step is missing: `deep(answer, "data.items.0")`. A first name that
 * holds dots itself stands in single quotes: `"'a.b'.c"`.
 */
export function deep(value: unknown, path: string): unknown {
  let start = 0;
  let found = value;
  if (path.startsWith("'")) {
    const end = path.indexOf("'", 1);
    if (end === -1) return undefined;
    found = member(found, path.slice(1, end));
    start = end + 2;
    if (start > path.length) return found;
  }
  for (const name of path.slice(start).split(".")) found = member(found, name);
  return found;
}

function member(value: unknown, name: string): unknown {
  return value ? (value as Members)[name] : undefined;
}

/**
 * Whether a value fits a pattern: a plain value, a test, or a record or list of patterns, whose other members do not matter.
 * With `any` one fitting member is enough, without it all have to fit.
 */
export function isEqual(value: unknown, pattern: unknown, any = true): boolean {
  if (value === undefined || pattern === undefined) return value === pattern;
  if (typeof pattern === "function") return Boolean((pattern as (value: unknown) => unknown)(value));
  if (typeof pattern !== "object" || pattern === null) return value === pattern;
  if (typeof value !== "object" || value === null) return false;
  const fits = (name: string) => isEqual((value as Members)[name], (pattern as Members)[name], any);
  return any ? Object.keys(pattern).some(fits) : Object.keys(pattern).every(fits);
}

/** Elements by key, in the order of the list; those without a key are left out. */
export function group<Element>(
  list: readonly Element[],
  keyOf: (element: Element, index: number) => string | number | null | undefined | false,
): Record<string, Element[]> {
  const groups = Object.create(null) as Record<string, Element[]>;
  for (const [index, element] of list.entries()) {
    const key = keyOf(element, index);
    if (key) (groups[key] ??= []).push(element);
  }
  return groups;
}
