/** Numbers and choices by chance. Nothing here but `getRandomValues` is fit for secrets. */
import { rand } from "./ids";
import { isEqual } from "./members";
import { isInt, toFixed } from "./numbers";

/** From `min` up to, not including, `max`. */
export function randNum(min: number, max: number): number {
  return min + Math.random() * (max - min);
}

export function randInt(min: number, max: number): number {
  return Math.floor(randNum(min, max));
}

export function shuffled<Item>(items: readonly Item[]): Item[] {
  const mixed = [...items];
  for (let last = mixed.length - 1; last > 0; last--) {
    const place = randInt(0, last + 1);
    [mixed[place], mixed[last]] = [mixed[last] as Item, mixed[place] as Item];
  }
  return mixed;
}

export function randone(): boolean {
  return Math.random() < 0.5;
}

/** Between the bounds or their opposites; whole when both bounds are. */
export function randVal(min: number, max: number, zeroOk = false): number {
  const draw = isInt(min) && isInt(max) ? randInt : randNum;
  let value = draw(min, max);
  if (!zeroOk) while (value === 0) value = draw(min, max);
  return value !== 0 && randone() ? -value : value;
}

export function getRandomFloat(min: number, max: number, decimals: number): number {
  return toFixed(randNum(min, max), decimals);
}

/** Fills the list with bytes from the secure source. */
export function getRandomValues(arr: number[]): number[] {
  const bytes = crypto.getRandomValues(new Uint8Array(arr.length));
  arr.splice(0, arr.length, ...bytes);
  return arr;
}

/** Chooses one by the weight in its field `key`; any of them when none has a weight. */
export function randomizer<Item extends object>(ar?: readonly Item[] | null, key = "probability"): Item | null {
  if (!ar || ar.length === 0) return null;
  const weight = (item: Item) => Number((item as Record<string, unknown>)[key]) || 0;
  const ordered = ar.toSorted((a, b) => weight(b) - weight(a));
  const sum = ordered.reduce((total, item) => total + weight(item), 0);
  if (sum <= 0) return ordered[rand(0, ordered.length - 1)] ?? null;
  let rest = randNum(0, sum);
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
