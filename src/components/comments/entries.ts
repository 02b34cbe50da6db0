/** What stands in a thread's list, one below the other: comments, fields for answers, and ways to more. */
import type { LongList } from "../../ui/long-list";

export type ThreadEntry =
  | {
      readonly kind: "comment";
      readonly key: string;
      /** The first comment of its thread; the empty text for that one itself. */
      readonly parent: string;
    }
  | { readonly kind: "answer"; readonly key: string; readonly parent: string }
  | { readonly kind: "more" | "loading" | "failed"; readonly key: string; readonly parent: string };

export const keyOf = ({ key }: ThreadEntry): string => key;

/** Changes only what differs, so that nobody loses the line that they read. Answers whether it had to begin anew. */
export function bringTo(list: LongList<ThreadEntry>, wanted: readonly ThreadEntry[]): boolean {
  const present = list.entries.map(keyOf);
  const known = new Set(present);
  const keys = new Set(wanted.map(keyOf));
  const staying = wanted.filter(({ key }) => known.has(key));
  const isOtherOrder = present.filter((key) => keys.has(key)).some((key, place) => key !== staying[place]?.key);
  if (isOtherOrder || staying.length === 0) {
    list.renew(wanted);
    return true;
  }
  for (const key of present) if (!keys.has(key)) list.replace(key, []);
  let before: string | undefined;
  let added: ThreadEntry[] = [];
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
