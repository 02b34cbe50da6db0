/** Choices by chance among things that weigh differently: posts that somebody pays for, tags that the person likes. */
import { isEqual } from "./members";

/** Chooses one by the weight in its field `key`; any of them when none has a weight. */
export function randomizer<Item extends object>(
  ar?: readonly Item[] | null,
  key = "probability",
  random: () => number = Math.random,
): Item | null {
  if (!ar || ar.length === 0) return null;
  const weight = (item: Item) => Number((item as Record<string, unknown>)[key]) || 0;
  const ordered = ar.toSorted((a, b) => weight(b) - weight(a));
  const sum = ordered.reduce((total, item) => total + weight(item), 0);
  if (sum <= 0) return ordered[Math.floor(random() * ordered.length)] ?? null;
  let rest = random() * sum;
  const chosen = ordered.find((item) => (rest -= weight(item)) < 0);
  // Rounding can leave a trifle behind the last one
  return chosen ?? ordered.findLast((item) => weight(item) > 0) ?? null;
}

/** Chooses up to `count` different ones, in the order drawn. */
export function randomizerarray<Item extends object>(ar: readonly Item[], count: number, key?: string): Item[] {
  const chosen: Item[] = [];
  let left = ar;
  while (chosen.length < count) {
    const item = randomizer(left, key);
    if (!item) break;
    chosen.push(item);
    left = left.filter((other) => other !== item && !isEqual(other, item, false));
  }
  return chosen;
}
