/** Scripts as bytes, as lists of data and operations, and as text. */
import { secp256k1 } from "@noble/curves/secp256k1.js";
import { bytesToHex, hexToBytes } from "@noble/hashes/utils.js";
import { expectType } from "./check";
import { OP_INT_BASE, OPS, REVERSE_OPS } from "./opcodes";
import * as number from "./script-number";
import * as signature from "./script-signature";

export { number, OPS, signature };

/** Data, or the number of an operation. */
export type Chunk = Uint8Array | number;
export type Chunks = readonly Chunk[];
export type Script = Uint8Array | Chunks;

const FIELD = secp256k1.Point.Fp.ORDER;

/** Writes every push in its shortest form. */
export function compile(script: Script): Uint8Array {
  if (script instanceof Uint8Array) return script;
  expectType(Array.isArray(script), "a script");
  const parts = script.map((chunk): { header: readonly number[]; data?: Uint8Array } => {
    const operation = typeof chunk === "number" ? chunk : asMinimalOP(chunk);
    if (operation !== undefined) return { header: [operation] };
    const data = chunk as Uint8Array;
    return { header: pushHeader(data.length), data };
  });
  const bytes = new Uint8Array(parts.reduce((size, { header, data }) => size + header.length + (data?.length ?? 0), 0));
  let offset = 0;
  for (const { header, data } of parts) {
    bytes.set(header, offset);
    offset += header.length;
    if (!data) continue;
    bytes.set(data, offset);
    offset += data.length;
  }
  return bytes;
}

/** Null when the bytes end within a push. */
export function decompile(script: Script): Chunks | null {
  if (!(script instanceof Uint8Array)) {
    expectType(Array.isArray(script), "a script");
    return script;
  }
  const chunks: Chunk[] = [];
  let offset = 0;
  while (offset < script.length) {
    const operation = script[offset++] ?? 0;
    if (operation === 0 || operation > OPS.OP_PUSHDATA4) {
      chunks.push(operation);
      continue;
    }
    const width = operation < OPS.OP_PUSHDATA1 ? 0 : 2 ** (operation - OPS.OP_PUSHDATA1);
    if (offset + width > script.length) return null;
    const length = width === 0 ? operation : readLength(script.subarray(offset, offset + width));
    offset += width;
    if (offset + length > script.length) return null;
    const data = script.subarray(offset, offset + length);
    offset += length;
    chunks.push(asMinimalOP(data) ?? data);
  }
  return chunks;
}

export function toASM(script: Script): string {
  return chunksOf(script)
    .map((chunk) => {
      const operation = typeof chunk === "number" ? chunk : asMinimalOP(chunk);
      if (operation === undefined) return bytesToHex(chunk as Uint8Array);
      return REVERSE_OPS.get(operation) ?? `OP_UNKNOWN_${operation}`;
    })
    .join(" ");
}

export function fromASM(asm: string): Uint8Array {
  expectType(typeof asm === "string", "a text");
  return compile(
    asm.split(" ").map((word) => {
      if (Object.hasOwn(OPS, word)) return OPS[word as keyof typeof OPS];
      expectType(/^(?:[\da-f]{2})+$/i.test(word), `an operation or data, got "${word}"`);
      return hexToBytes(word);
    }),
  );
}

/** What a script of nothing but pushes leaves behind. */
export function toStack(script: Script): Uint8Array[] {
  const chunks = chunksOf(script);
  expectType(isPushOnly(chunks), "a script that only pushes");
  return chunks.map((chunk) => {
    if (typeof chunk !== "number") return chunk;
    return number.encode(chunk === OPS.OP_0 ? 0 : chunk - OP_INT_BASE);
  });
}

/** Whether a script does nothing but push. Takes lists alone: bytes have to be decompiled first. */
export function isPushOnly(value: unknown): value is Chunks {
  return (
    Array.isArray(value) &&
    value.every(
      (chunk) =>
        chunk instanceof Uint8Array ||
        chunk === OPS.OP_0 ||
        chunk === OPS.OP_1NEGATE ||
        (chunk >= OPS.OP_1 && chunk <= OPS.OP_16),
    )
  );
}

export function isCanonicalPubKey(key: unknown): key is Uint8Array {
  if (!(key instanceof Uint8Array) || key.length < 33) return false;
  if (key.length === 33) return isPoint(key);
  return key.length === 65 && key[0] === 4 && isCoordinate(key.subarray(1, 33)) && isCoordinate(key.subarray(33));
}

export const { isDefinedHashType, isCanonicalScriptSignature } = signature;

/** The chunks of a script that has to be whole. */
export function chunksOf(script: Script): Chunks {
  const chunks = decompile(script);
  if (!chunks) throw new TypeError("Invalid script");
  return chunks;
}

/** Short data has an operation of its own. */
function asMinimalOP(data: Uint8Array): number | undefined {
  const [byte = 0] = data;
  if (data.length === 0) return OPS.OP_0;
  if (data.length > 1) return undefined;
  if (byte >= 1 && byte <= 16) return OP_INT_BASE + byte;
  return byte === 0x81 ? OPS.OP_1NEGATE : undefined;
}

function pushHeader(length: number): readonly number[] {
  if (length < OPS.OP_PUSHDATA1) return [length];
  const bytes = [length & 0xff, (length >> 8) & 0xff, (length >> 16) & 0xff, length >>> 24];
  if (length <= 0xff) return [OPS.OP_PUSHDATA1, ...bytes.slice(0, 1)];
  return length <= 0xffff ? [OPS.OP_PUSHDATA2, ...bytes.slice(0, 2)] : [OPS.OP_PUSHDATA4, ...bytes];
}

function readLength(bytes: Uint8Array): number {
  return bytes.reduceRight((length, byte) => length * 256 + byte, 0);
}

function isPoint(key: Uint8Array): boolean {
  try {
    secp256k1.Point.fromBytes(key);
    return true;
  } catch {
    return false;
  }
}

function isCoordinate(bytes: Uint8Array): boolean {
  const value = BigInt(`0x${bytesToHex(bytes)}`);
  return value > 0n && value < FIELD;
}
