/** Tells the standard kinds of outputs, and of the scripts and witnesses that spend them, by their shape alone. */
import { concatBytes } from "@noble/hashes/utils.js";
import { expectType, isBytes } from "./check";
import { OP_INT_BASE, OPS } from "./opcodes";
import {
  chunksOf,
  compile,
  decompile,
  isCanonicalPubKey,
  isCanonicalScriptSignature,
  isPushOnly,
  type Chunks,
  type Script,
} from "./script";

export const types = {
  P2MS: "multisig",
  NONSTANDARD: "nonstandard",
  NULLDATA: "nulldata",
  P2PK: "pubkey",
  P2PKH: "pubkeyhash",
  HTLC: "htlc",
  P2SH: "scripthash",
  P2WPKH: "witnesspubkeyhash",
  P2WSH: "witnessscripthash",
  WITNESS_COMMITMENT: "witnesscommitment",
} as const;
export type ScriptType = (typeof types)[keyof typeof types];

/** The outputs that addresses stand for. */
export const payTo = {
  keyHash: (hash: Uint8Array) => compile([OPS.OP_DUP, OPS.OP_HASH160, hash, OPS.OP_EQUALVERIFY, OPS.OP_CHECKSIG]),
  scriptHash: (hash: Uint8Array) => compile([OPS.OP_HASH160, hash, OPS.OP_EQUAL]),
  /** The hash of a key has 20 bytes, that of a script 32. */
  witness: (hash: Uint8Array) => compile([OPS.OP_0, hash]),
};

const COMMITMENT = [OPS.OP_RETURN, 0x24, 0xaa, 0x21, 0xa9, 0xed] as const;

/** Bytes that a kind of output has at these places. */
type Layout = ReadonlyMap<number, number>;
const at = (offset: number, ...bytes: readonly number[]): readonly [number, number][] =>
  bytes.map((byte, index) => [offset + index, byte]);

/** Coins that a secret opens. The first byte may differ. */
const HTLC: Layout = new Map([
  ...at(1, OPS.OP_IF, OPS.OP_SHA256, 32),
  ...at(36, OPS.OP_EQUALVERIFY, OPS.OP_DUP, OPS.OP_HASH160, 20),
  ...at(60, OPS.OP_ELSE, 3),
  ...at(65, OPS.OP_CHECKLOCKTIMEVERIFY, OPS.OP_DROP, OPS.OP_DUP, OPS.OP_HASH160, 20),
  ...at(90, OPS.OP_ENDIF, OPS.OP_EQUALVERIFY, OPS.OP_CHECKSIG),
]);

const LAYOUTS: readonly { readonly type: ScriptType; readonly length: number; readonly layout: Layout }[] = [
  { type: types.P2WPKH, length: 22, layout: new Map(at(0, OPS.OP_0, 20)) },
  { type: types.P2WSH, length: 34, layout: new Map(at(0, OPS.OP_0, 32)) },
  {
    type: types.P2PKH,
    length: 25,
    layout: new Map([...at(0, OPS.OP_DUP, OPS.OP_HASH160, 20), ...at(23, OPS.OP_EQUALVERIFY, OPS.OP_CHECKSIG)]),
  },
  { type: types.P2SH, length: 23, layout: new Map([...at(0, OPS.OP_HASH160, 20), ...at(22, OPS.OP_EQUAL)]) },
  { type: types.HTLC, length: 93, layout: HTLC },
];

function fits(script: Uint8Array, layout: Layout): boolean {
  return [...layout].every(([offset, byte]) => script[offset] === byte);
}

export const classify = {
  types,

  output(script: Script): ScriptType {
    const bytes = compile(script);
    const found = LAYOUTS.find(({ length, layout }) => bytes.length === length && fits(bytes, layout));
    if (found) return found.type;
    const chunks = chunksOf(script);
    if (isMultisig(chunks)) return types.P2MS;
    if (isPubkey(chunks)) return types.P2PK;
    if (isWitnessCommitment(compile(chunks))) return types.WITNESS_COMMITMENT;
    return bytes.length > 1 && bytes[0] === OPS.OP_RETURN ? types.NULLDATA : types.NONSTANDARD;
  },

  /** `allowIncomplete` lets empty items stand for signatures that are still missing. */
  input(script: Script, allowIncomplete = false): ScriptType {
    const chunks = chunksOf(script);
    if (isPubkeyhashInput(chunks)) return types.P2PKH;
    if (isScripthashInput(chunks, allowIncomplete)) return types.P2SH;
    if (isMultisigInput(chunks, allowIncomplete)) return types.P2MS;
    return isPubkeyInput(chunks) ? types.P2PK : types.NONSTANDARD;
  },

  witness(stack: readonly Uint8Array[], allowIncomplete = false): ScriptType {
    const [signature, key] = stack;
    if (stack.length === 2 && isCanonicalScriptSignature(signature) && isCanonicalPubKey(key) && key.length === 33)
      return types.P2WPKH;
    const inner = stack.at(-1);
    const script = inner && decompile(inner);
    if (!script || script.length === 0) return types.NONSTANDARD;
    const spending = chunksOf(compile(stack.slice(0, -1)));
    return isPair(spending, script, allowIncomplete) ? types.P2WSH : types.NONSTANDARD;
  },
};

export const witnessCommitment = {
  encode(commitment: Uint8Array): Uint8Array {
    expectType(isBytes(commitment, 32), "a commitment of 32 bytes");
    return concatBytes(Uint8Array.from(COMMITMENT), commitment);
  },
  decode(script: Script): Uint8Array {
    const bytes = compile(script);
    expectType(isWitnessCommitment(bytes), "Witness commitment output");
    return bytes.slice(COMMITMENT.length, COMMITMENT.length + 32);
  },
};

function isWitnessCommitment(bytes: Uint8Array): boolean {
  return bytes.length > 37 && COMMITMENT.every((byte, index) => bytes[index] === byte);
}

function isMultisig(chunks: Chunks): boolean {
  const [first] = chunks;
  const total = chunks.at(-2);
  if (chunks.length < 4 || typeof first !== "number" || typeof total !== "number") return false;
  const [m, n] = [first - OP_INT_BASE, total - OP_INT_BASE];
  return (
    chunks.at(-1) === OPS.OP_CHECKMULTISIG &&
    m > 0 &&
    n <= 16 &&
    m <= n &&
    n === chunks.length - 3 &&
    chunks.slice(1, -2).every(isCanonicalPubKey)
  );
}

function isPubkey(chunks: Chunks): boolean {
  return chunks.length === 2 && isCanonicalPubKey(chunks[0]) && chunks[1] === OPS.OP_CHECKSIG;
}

function isPubkeyhashInput(chunks: Chunks): boolean {
  return chunks.length === 2 && isCanonicalScriptSignature(chunks[0]) && isCanonicalPubKey(chunks[1]);
}

function isPubkeyInput(chunks: Chunks): boolean {
  return chunks.length === 1 && isCanonicalScriptSignature(chunks[0]);
}

function isMultisigInput(chunks: Chunks, allowIncomplete: boolean): boolean {
  const [first, ...signatures] = chunks;
  const isSignature = (chunk: unknown) => isCanonicalScriptSignature(chunk) || (allowIncomplete && chunk === OPS.OP_0);
  return first === OPS.OP_0 && signatures.length > 0 && signatures.every(isSignature);
}

function isScripthashInput(chunks: Chunks, allowIncomplete: boolean): boolean {
  const redeem = chunks.at(-1);
  if (!(redeem instanceof Uint8Array)) return false;
  const spending = chunksOf(compile(chunks.slice(0, -1)));
  const script = decompile(redeem);
  if (!script || !isPushOnly(spending)) return false;
  if (chunks.length > 1) return isPair(spending, script, allowIncomplete);
  const witnesses: readonly string[] = [types.P2WPKH, types.P2WSH];
  return witnesses.includes(classify.output(script));
}

/** Whether the first script spends what the second one locks. */
function isPair(spending: Chunks, script: Chunks, allowIncomplete: boolean): boolean {
  return (
    (isPubkeyhashInput(spending) && classify.output(script) === types.P2PKH) ||
    (isMultisigInput(spending, allowIncomplete) && isMultisig(script)) ||
    (isPubkeyInput(spending) && isPubkey(script))
  );
}
