/** What people have seen of each feed, as it lies on the device, and whether there may be something new. */

/** What has been seen of a feed. */
export interface Seen {
  /** The newest and the oldest post, by the numbers that grow with every record of the chain. */
  readonly first?: number;
  readonly last?: number;
  /** Posts announced since then. */
  readonly new?: number;
  readonly time?: string;
  /** Height of the chain. */
  readonly block?: number;
}
/** By the reader's address, then by feed. */
export type People = Record<string, Record<string, Seen>>;

/** After so many blocks there is always something new. */
const LONG = 30;

export function placeOfSeen(test: boolean): string {
  return `observer_${test ? "test" : "production"}`;
}

/** `height` is the chain's. */
export function hasNews(seen: Seen | undefined, height: number): boolean {
  if (!seen) return true;
  const { block = 0, new: count = 0 } = seen;
  return height >= block + LONG || (height > block && count > 0);
}
