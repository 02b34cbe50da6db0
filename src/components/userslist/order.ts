/** Which people come first in a list. */
import type { UsersListOptions } from "./options";

const DRAWS = 1001;

/** Each address once; those with equal points keep their order. This has to be quick for a hundred thousand of them. */
export function inOrder(
  addresses: readonly string[],
  sort: UsersListOptions["sort"],
  points: (address: string) => number,
): readonly string[] {
  const once = [...new Set(addresses)];
  if (sort === "commonuserrelation") return highestFirst(once, points);
  return sort === "random" ? highestFirst(once, () => Math.floor(Math.random() * DRAWS)) : once;
}

/** Sorts groups of people with equal points: most have the same few, so there is little to compare. */
function highestFirst(addresses: readonly string[], points: (address: string) => number): readonly string[] {
  const groups = new Map<number, string[]>();
  for (const address of addresses) {
    const value = points(address);
    const group = groups.get(value);
    if (group) group.push(address);
    else groups.set(value, [address]);
  }
  return [...groups].toSorted(([one], [other]) => other - one).flatMap(([, group]) => group);
}
