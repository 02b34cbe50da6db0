/** Signatures within scripts: strict DER, and behind it one byte that tells what the signature covers. */
import { concatBytes } from "@noble/hashes/utils.js";
import { expectType, isBytes } from "./check";

export interface ScriptSignature {
  /** r and s, 32 bytes each. */
  readonly signature: Uint8Array;
  readonly hashType: number;
}

export function encode(signature: Uint8Array, hashType: number): Uint8Array {
  expectType(isBytes(signature, 64), "a signature of 64 bytes");
  expectType(Number.isInteger(hashType) && hashType >= 0 && hashType <= 0xff, "a hash type of one byte");
  checkHashType(hashType);
  const numbers = concatBytes(writeInteger(signature.subarray(0, 32)), writeInteger(signature.subarray(32)));
  return concatBytes(Uint8Array.of(0x30, numbers.length), numbers, Uint8Array.of(hashType));
}

export function decode(bytes: Uint8Array): ScriptSignature {
  const hashType = bytes.at(-1) ?? 0;
  checkHashType(hashType);
  const numbers = readNumbers(bytes.subarray(0, -1));
  if (!numbers) throw new Error("Invalid DER signature");
  const signature = new Uint8Array(64);
  for (const [place, value] of numbers.entries()) {
    const plain = value[0] === 0 ? value.subarray(1) : value;
    if (plain.length > 32) throw new Error("Invalid DER signature");
    signature.set(plain, 32 * (place + 1) - plain.length);
  }
  return { signature, hashType };
}

export function isDefinedHashType(hashType: number): boolean {
  return [1, 2, 3].includes(hashType & ~0x80);
}

export function isCanonicalScriptSignature(value: unknown): value is Uint8Array {
  return (
    value instanceof Uint8Array &&
    value.length > 0 &&
    isDefinedHashType(value.at(-1) ?? 0) &&
    readNumbers(value.subarray(0, -1)) !== undefined
  );
}

function checkHashType(hashType: number): void {
  if (!isDefinedHashType(hashType)) throw new Error(`Invalid hashType ${hashType}`);
}

/** Shortest form; a zero keeps a large number from reading as a negative one. */
function writeInteger(value: Uint8Array): Uint8Array {
  const start = value.findIndex((byte) => byte !== 0);
  const digits = start === -1 ? Uint8Array.of(0) : value.subarray(start);
  const plain = (digits[0] ?? 0) >= 0x80 ? concatBytes(Uint8Array.of(0), digits) : digits;
  return concatBytes(Uint8Array.of(2, plain.length), plain);
}

/** The two integers of a strict DER signature, or nothing. */
function readNumbers(bytes: Uint8Array): readonly [Uint8Array, Uint8Array] | undefined {
  if (bytes.length < 8 || bytes.length > 72 || bytes[0] !== 0x30 || bytes[1] !== bytes.length - 2) return undefined;
  const first = readInteger(bytes, 2);
  const second = first && readInteger(bytes, 4 + first.length);
  return second && 6 + first.length + second.length === bytes.length ? [first, second] : undefined;
}

function readInteger(bytes: Uint8Array, offset: number): Uint8Array | undefined {
  const length = bytes[offset + 1] ?? 0;
  const value = bytes.subarray(offset + 2, offset + 2 + length);
  const [first = 0, second = 0] = value;
  const isNegative = first >= 0x80;
  const isPadded = length > 1 && first === 0 && second < 0x80;
  return bytes[offset] === 2 && length > 0 && value.length === length && !isNegative && !isPadded ? value : undefined;
}
