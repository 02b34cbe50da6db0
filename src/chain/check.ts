/** What values of the chain have to be like. Whoever hands in anything else gets a type error before something changes. */

import { ALL_COINS } from "../base/amounts";

export function isUInt32(value: unknown): value is number {
  return Number.isInteger(value) && (value as number) >= 0 && (value as number) <= 0xffff_ffff;
}

export function isUInt8(value: number): boolean {
  return isUInt32(value) && value <= 0xff;
}

export function isAmount(value: unknown): value is number {
  return Number.isInteger(value) && (value as number) >= 0 && (value as number) <= ALL_COINS;
}

export function isBytes(value: unknown, length?: number): value is Uint8Array {
  return value instanceof Uint8Array && (length === undefined || value.length === length);
}

export function expectType(holds: boolean, expected: string): asserts holds {
  if (!holds) throw new TypeError(`Expected ${expected}`);
}
