/** Whether whoever spends an output may do so. */
import { secp256k1 } from "@noble/curves/secp256k1.js";
import { equalBytes } from "@noble/curves/utils.js";
import { sha256 } from "@noble/hashes/sha2.js";
import { hash160, keyHash, pushes, scriptHash, secretLock, witnessKeyHash } from "./scripts";
import {
  int32,
  outpoint,
  twice,
  uint32,
  uint64,
  writeOutput,
  writeTransaction,
  type Output,
  type Transaction,
} from "./transaction";

/** Signatures cover the whole transaction; other kinds are not used here. */
const ALL = 1;
/** Bytes of a key in its short form, the only one in witnesses. */
const SHORT_KEY = 33;

export function maySpend(transaction: Transaction, place: number, spent: Output): boolean {
  const input = transaction.inputs[place];
  const stack = input && pushes(input.script);
  if (!stack) return false;
  const hash = scriptHash(spent.script);
  if (!hash) return input.witness.length === 0 && opens(spent.script, stack, transaction, place);

  const inner = stack.at(-1);
  if (!inner || !equalBytes(hash160(inner), hash)) return false;
  const program = witnessKeyHash(inner);
  if (!program) return input.witness.length === 0 && opens(inner, stack.slice(0, -1), transaction, place);
  const [signature, key, ...others] = input.witness;
  if (!signature || key?.length !== SHORT_KEY || others.length > 0 || stack.length > 1) return false;
  return (
    equalBytes(hash160(key), program) &&
    isSigned(signature, key, witnessDigest(transaction, place, program, spent.value))
  );
}

/** A plain script: somebody's key, or a lock that opens with a secret. Its way back to the sender never opens. */
function opens(script: Uint8Array, stack: readonly Uint8Array[], transaction: Transaction, place: number): boolean {
  const [signature, key, secret, ...others] = stack;
  if (!signature || !key || others.length > 0) return false;
  const lock = secretLock(script);
  if (lock ? !secret || !equalBytes(sha256(secret), lock.secretHash) : secret) return false;
  const owner = lock?.receiver ?? keyHash(script);
  return (
    owner !== undefined &&
    equalBytes(hash160(key), owner) &&
    isSigned(signature, key, plainDigest(transaction, place, script))
  );
}

/** Strict DER with a low s, and the kind at its end. */
function isSigned(signature: Uint8Array, key: Uint8Array, digest: Uint8Array): boolean {
  if (signature.at(-1) !== ALL) return false;
  try {
    return secp256k1.verify(signature.slice(0, -1), digest, key, { prehash: false, format: "der", lowS: true });
  } catch {
    return false;
  }
}

/** The old digest. It covers the transaction's time. */
export function plainDigest(transaction: Transaction, place: number, script: Uint8Array): Uint8Array {
  const inputs = transaction.inputs.map((input, index) => ({
    ...input,
    script: index === place ? script : new Uint8Array(),
  }));
  return twice(Buffer.concat([writeTransaction({ ...transaction, inputs }), uint32(ALL)]));
}

/** That of witnesses. It covers the spent amount, but not the time. */
function witnessDigest(
  { version, inputs, outputs, lockTime }: Transaction,
  place: number,
  program: Uint8Array,
  value: number,
): Uint8Array {
  const input = inputs[place];
  if (!input) throw new RangeError(`There is no input ${place}`);
  return twice(
    Buffer.concat([
      int32(version),
      twice(Buffer.concat(inputs.map(({ txid, vout }) => outpoint(txid, vout)))),
      twice(Buffer.concat(inputs.map(({ sequence }) => uint32(sequence)))),
      outpoint(input.txid, input.vout),
      Uint8Array.of(25, 0x76, 0xa9, 20, ...program, 0x88, 0xac),
      uint64(value),
      uint32(input.sequence),
      twice(Buffer.concat(outputs.map(writeOutput))),
      uint32(lockTime),
      uint32(ALL),
    ]),
  );
}
