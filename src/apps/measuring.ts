/**
 * How much a message holds, before anybody goes through it: a list of a few bytes can say that it is endless, and one list can stand in
 * another a million times.
 */
import { CodedError } from "../base/coded-error";

/** Entries of all lists and records, and bytes. */
const MOST = 100_000;
/** Letters that travel once and are read again and again, because the same list stands in several places. */
const AGAIN = 1_000_000;

/** Fails with "data:max:100000". `letters`: in all texts; pictures travel as such, so most actions take any number. */
export function checkSize(message: unknown, letters = Infinity): void {
  const seen = new Set<unknown>();
  const waiting = [message];
  let [count, all, again] = [0, 0, 0];
  while (waiting.length > 0) {
    const part = waiting.pop();
    if (isOutsize(part)) throw tooMuch();
    if (typeof part !== "object" || part === null) continue;
    // What stands there twice counts twice, as it does for whoever reads it
    count += 1 + sizeOf(part);
    if (count > MOST) throw tooMuch();
    for (const inside of valuesOf(part)) {
      waiting.push(inside);
      if (typeof inside !== "string") continue;
      all += inside.length;
      if (seen.has(part)) again += inside.length;
    }
    if (all > letters || again > AGAIN) throw tooMuch();
    seen.add(part);
  }
}

/**
 * Nothing that is asked here takes these. A big integer takes minutes to be written out, a text in a box has a key for each letter, and errors and
 * patterns have words that nobody counts.
 */
function isOutsize(part: unknown): boolean {
  return typeof part === "bigint" || [BigInt, String, Error, RegExp].some((kind) => part instanceof kind);
}

function tooMuch(): CodedError {
  return new CodedError(`data:max:${MOST}`);
}

function sizeOf(part: object): number {
  // Lists can have named members beside their entries
  if (Array.isArray(part)) return part.length > MOST ? part.length : Math.max(part.length, Object.keys(part).length);
  if (ArrayBuffer.isView(part) || part instanceof ArrayBuffer) return part.byteLength;
  return part instanceof Map || part instanceof Set ? part.size : Object.keys(part).length;
}

function valuesOf(part: object): readonly unknown[] {
  if (part instanceof Map) return [...part].flat();
  if (part instanceof Set) return [...part];
  if (ArrayBuffer.isView(part)) return [];
  // The names in a record are texts, too
  return Array.isArray(part) ? Object.values(part) : Object.entries(part).flat();
}
