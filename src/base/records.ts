/** Small helpers over records: nested members from dotted keys, keys for caches, comparison of whole values. */

type Fields = Record<string, unknown>;

/** Written through these names a value would reach every object there is. */
const FORBIDDEN = new Set(["__proto__", "constructor", "prototype"]);

/** Both have the same JSON text, order of fields included. */
export function equalhash(a: unknown, b: unknown): boolean {
  return JSON.stringify(a) === JSON.stringify(b);
}

/**
 * `there` with what has changed between `before` and `now`. What others have changed there meanwhile stays, also where
 * it is given up here: they may have written on.
 */
export function mergeChanges<Value extends object>(there: Value, before: Partial<Value>, now: Value): Value {
  const known = new Map(Object.entries(before));
  const present = new Map(Object.entries(now));
  const fields = new Map(Object.entries(there));
  for (const key of new Set([...known.keys(), ...present.keys()])) {
    const [was, is] = [known.get(key), present.get(key)];
    if (!equalhash(was, is) && (is !== undefined || equalhash(was, fields.get(key)))) fields.set(key, is);
  }
  return Object.fromEntries([...fields].filter(([, value]) => value !== undefined)) as Value;
}

/** The fields that are functions, inherited ones too. */
export function getMethods(obj: object): Record<string, (...args: never) => unknown> {
  const methods: Record<string, (...args: never) => unknown> = {};
  for (const name in obj) {
    const value = (obj as Fields)[name];
    if (typeof value === "function") methods[name] = value as (...args: never) => unknown;
  }
  return methods;
}

export function getVars<Value extends object>(obj: Value): Value {
  return { ...obj };
}

/** A key that does not depend on the order of fields. */
export function toDeepKey(obj: object): string {
  return Object.values(obj).map(String).toSorted().join(".");
}

/** `deepInsert(record, "a.b", 1)` makes `record.a.b` 1 and creates what is missing on the way. */
export function deepInsert(obj: object, key: string, value: unknown): void {
  const path = key.split(".");
  if (path.some((name) => FORBIDDEN.has(name))) return;
  const last = path.pop();
  if (!last) return;
  let place = obj as Fields;
  for (const name of path) {
    place[name] ||= {};
    if (typeof place[name] !== "object") return;
    place = place[name] as Fields;
  }
  place[last] = value;
}

/** A plain value, or a record that carries one in `v` or `c`. */
export function isVal(val: unknown): boolean {
  return !isRecord(val) || [val["v"], val["c"]].some((field) => field !== undefined && !isRecord(field));
}

function isRecord(value: unknown): value is Fields {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}
