/** Long lists whose entries open and close: threads of comments, months with their weeks. */
import type { LongList } from "./long-list";

/** Changes only what differs, so that nobody loses the line that they read. Answers whether it had to begin anew. */
export function bringTo<Entry extends { readonly key: string }>(
  list: LongList<Entry>,
  wanted: readonly Entry[],
): boolean {
  const present = list.entries.map(({ key }) => key);
  const known = new Set(present);
  const keys = new Set(wanted.map(({ key }) => key));
  const staying = wanted.filter(({ key }) => known.has(key));
  const isOtherOrder = present.filter((key) => keys.has(key)).some((key, place) => key !== staying[place]?.key);
  if (isOtherOrder || staying.length === 0) {
    list.renew(wanted);
    return true;
  }
  list.remove(present.filter((key) => !keys.has(key)));
  let before: string | undefined;
  let added: Entry[] = [];
  const add = () => {
    if (before !== undefined) list.insertAll(added, before);
    else for (const entry of added.toReversed()) list.insert(entry);
    added = [];
  };
  for (const entry of wanted) {
    if (!known.has(entry.key)) {
      added.push(entry);
      continue;
    }
    if (added.length > 0) add();
    before = entry.key;
  }
  if (added.length > 0) add();
  return false;
}
