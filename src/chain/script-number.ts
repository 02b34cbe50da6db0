/** Numbers within scripts: lowest byte first, the sign in the top bit of the last. */
import { expectType } from "./check";

export function encode(value: number): Uint8Array {
  let left = Math.abs(value);
  expectType(Number.isInteger(value) && left < 2 ** 32, "a whole number of 32 bits");
  const bytes: number[] = [];
  for (; left > 0; left = Math.floor(left / 256)) bytes.push(left % 256);
  // The top bit is the sign's
  if ((bytes.at(-1) ?? 0) >= 0x80) bytes.push(0);
  if (value < 0) bytes.push((bytes.pop() ?? 0) | 0x80);
  return Uint8Array.from(bytes);
}

export function decode(bytes: Uint8Array, maxLength = 4, minimal = true): number {
  const last = bytes.at(-1);
  if (last === undefined) return 0;
  if (bytes.length > Math.min(maxLength || 4, 5)) throw new TypeError("Script number overflow");
  if (minimal && (last & 0x7f) === 0 && ((bytes.at(-2) ?? 0) & 0x80) === 0)
    throw new Error("Non-minimally encoded script number");
  const value = bytes.with(bytes.length - 1, last & 0x7f).reduceRight((sum, byte) => sum * 256 + byte, 0);
  return last & 0x80 ? 0 - value : value;
}
