/** Numbers and choices by chance. Nothing here but `getRandomValues` is fit for secrets. */
import { isInt, toFixed } from "./numbers";

/** From `min` up to, not including, `max`. */
export function randNum(min: number, max: number): number {
  return min + Math.random() * (max - min);
}

export function randInt(min: number, max: number): number {
  return Math.floor(randNum(min, max));
}

/** `random` answers a number from 0 up to, not including, 1. */
export function shuffled<Item>(items: readonly Item[], random: () => number = Math.random): Item[] {
  const mixed = [...items];
  for (let last = mixed.length - 1; last > 0; last--) {
    const place = Math.floor(random() * (last + 1));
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
