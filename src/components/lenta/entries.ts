/** What stands in a feed, and how posts of one author are kept from filling it. */
import type { pShare } from "../../payloads/shown-post";
import type { JuryItem } from "../../records/requests";
import type { ExtraBlock } from "./options";

export type FeedEntry =
  | PostEntry
  | GroupEntry
  | JuryEntry
  | BlockEntry
  | { readonly kind: "followed"; readonly id: string };

/** A post by its id: the post itself is in the record store. */
export interface PostEntry {
  readonly kind: "post";
  readonly id: string;
  readonly author: string;
  readonly mark?: "boosted" | "recommended" | "followed";
}
/** The rest of what an author has written in a row, until somebody wants to see it. */
export interface GroupEntry {
  readonly kind: "group";
  readonly id: string;
  readonly author: string;
  readonly posts: readonly PostEntry[];
}
export interface JuryEntry {
  readonly kind: "jury";
  readonly id: string;
  readonly item: JuryItem;
}
/** Another screen between the posts. */
export interface BlockEntry {
  readonly kind: "block";
  readonly id: string;
  readonly block: ExtraBlock;
}

/** From MANY posts of one author in a row on, only the first SHOWN stand. The rest waits behind a button. */
const MANY = 4;
const SHOWN = 2;

/** One string for each author. Otherwise a long feed would hold the same address thousands of times. */
const authors = new Map<string, string>();

export function entryOf({ txid, address }: pShare, mark?: PostEntry["mark"]): PostEntry {
  const author = authors.get(address) ?? address;
  authors.set(author, author);
  return { kind: "post", id: txid, author, ...(mark && { mark }) };
}

export function grouped(entries: readonly PostEntry[]): (PostEntry | GroupEntry)[] {
  const result: (PostEntry | GroupEntry)[] = [];
  for (let start = 0; start < entries.length;) {
    const author = entries[start]?.author ?? "";
    let end = start + 1;
    while (entries[end]?.author === author) end += 1;
    const row = entries.slice(start, end);
    if (row.length < MANY) result.push(...row);
    else {
      const posts = row.slice(SHOWN);
      result.push(...row.slice(0, SHOWN), { kind: "group", id: `more ${posts[0]?.id}`, author, posts });
    }
    start = end;
  }
  return result;
}
