/** Small helpers over lists: neighbours, ends, and elements found by a pattern as `isEqual` reads it. */
import { isEqual } from "./members";

export type Nested<Value> = Value | readonly Nested<Value>[];

export function indexArray(length = 0): number[] {
  return Array.from({ length }, (_, index) => index);
}

/** Calls `fn` for everything in nested lists that is not a list itself. */
export function apply<Value>(value: Nested<Value>, fn: (value: Value) => void): void {
  if (isList(value)) for (const element of value) apply(element, fn);
  else fn(value);
}

export function findIndex<Value>(array: readonly Value[], f: (value: Value) => boolean): number {
  return array.findIndex(f);
}

/** Puts `wi` in the place of the first element that matches; answers what stood there. */
export function replaceEqual<Value>(arr: Value[], el: unknown, wi: Value): Value | false {
  const index = indexOfEqual(arr, el);
  return index === -1 ? false : (arr.splice(index, 1, wi)[0] as Value);
}

export function removeEqual<Value>(arr: Value[], el: unknown): Value | false {
  const removed = removeEqualRIObj(arr, el);
  return removed ? removed.el : false;
}

/** Takes out the first element that matches and tells where it stood. */
export function removeEqualRIObj<Value>(arr: Value[], el: unknown): { el: Value; index: number } | null {
  const index = indexOfEqual(arr, el);
  return index === -1 ? null : { el: arr.splice(index, 1)[0] as Value, index };
}

/** The element before this one; for the first one, and for one that isn't in the list, the first. */
export function prevEl<Value>(array: readonly Value[], el: Value): Value | undefined {
  return array[Math.max(array.indexOf(el) - 1, 0)];
}

/** The element after this one; for the last one, and for one that isn't in the list, the last. */
export function nextEl<Value>(array: readonly Value[], el: Value): Value | undefined {
  const index = array.indexOf(el);
  return index === -1 ? array.at(-1) : array[Math.min(index + 1, array.length - 1)];
}

/** The element before this one, with the last before the first; the last for one that isn't in the list. */
export function prevElCircle<Value>(array: readonly Value[], el: Value): Value | undefined {
  return array.at(Math.max(array.indexOf(el), 0) - 1);
}

/** The element after this one, with the first after the last; the first for one that isn't in the list. */
export function nextElCircle<Value>(array: readonly Value[], el: Value): Value | undefined {
  return array[(array.indexOf(el) + 1) % array.length];
}

/** The one after the first that passes the test. */
export function nextElH<Value>(array: readonly Value[], f: (value: Value) => boolean): Value | null {
  const index = array.findIndex(f);
  return index === -1 ? null : (array[index + 1] ?? null);
}

export function firstEl<Value>(array?: readonly Value[] | null): Value | null {
  return array?.[0] ?? null;
}

export function lastEl<Value>(array?: readonly Value[] | null): Value | null {
  return array?.at(-1) ?? null;
}

export function firstEls<Value>(array: readonly Value[], l = 0): Value[] {
  return array.slice(0, l);
}

export function lastEls<Value>(array: readonly Value[], l = 0): Value[] {
  return array.slice(Math.max(array.length - l, 0));
}

/** The list itself while it has at most `length + eq` elements, else its last `length`. */
export function lastelements<Value>(arr: readonly Value[], length = 100, eq = 0): readonly Value[] {
  return arr.length > length + eq ? lastEls(arr, length) : arr;
}

function indexOfEqual(array: readonly unknown[], pattern: unknown): number {
  return array.findIndex((element) => isEqual(element, pattern, false));
}

function isList<Value>(value: Nested<Value>): value is readonly Nested<Value>[] {
  return Array.isArray(value);
}

/** Elements by their keys, in the order in which the keys first appear. */
export function grouped<Key, Value>(list: readonly Value[], keyOf: (value: Value) => Key): ReadonlyMap<Key, Value[]> {
  const groups = new Map<Key, Value[]>();
  for (const value of list) {
    const key = keyOf(value);
    const group = groups.get(key);
    if (group) group.push(value);
    else groups.set(key, [value]);
  }
  return groups;
}
