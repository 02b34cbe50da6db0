/** The kinds of payment: from any part of an output's description to the rest of it. */
import { fromBase58Check, fromBech32, toBase58Check, toBech32 } from "./address";
import { hash160 } from "./crypto";
import { htlc } from "./htlc-payment";
import { activeNetwork } from "./networks";
import { OP_INT_BASE, OPS } from "./opcodes";
import {
  dataAt,
  derive,
  differs,
  expectSeeds,
  expectTypes,
  hashOfAddress,
  NOTHING,
  programOfAddress,
  refuse,
  sameHash,
  sameStacks,
  type Given,
  type Payment,
  type PaymentOptions,
} from "./payment";
import { chunksOf, compile, decompile, isCanonicalPubKey, isCanonicalScriptSignature, type Chunk } from "./script";
import { p2sh, p2wsh } from "./script-payments";
import { classify, payTo, types } from "./templates";

export const payments = { embed, p2ms, p2pk, p2pkh, p2sh, p2wpkh, p2wsh, htlc };

/** To the hash of a key. */
export function p2pkh(given: Given, { validate = true }: PaymentOptions = {}): Payment {
  expectSeeds(given, "address", "hash", "output", "pubkey", "input");
  expectTypes(given, { hash: 20, output: 25 });
  const network = given.network ?? activeNetwork();
  const payment: Payment = derive(given, {
    name: () => "p2pkh",
    address: () => payment.hash && toBase58Check(payment.hash, network.pubKeyHash),
    hash: () => {
      if (given.output) return given.output.slice(3, 23);
      if (given.address) return fromBase58Check(given.address).hash;
      return payment.pubkey && hash160(payment.pubkey);
    },
    output: () => payment.hash && payTo.keyHash(payment.hash),
    pubkey: () => dataAt(given.input, 1),
    signature: () => dataAt(given.input, 0),
    input: () => (given.signature && given.pubkey ? compile([given.signature, given.pubkey]) : undefined),
    witness: () => (payment.input ? [] : undefined),
  });
  if (!validate) return payment;

  const check = sameHash();
  if (given.address) check(hashOfAddress(given.address, network.pubKeyHash));
  if (given.hash) check(given.hash);
  if (given.output) {
    refuse(classify.output(given.output) !== types.P2PKH, "Output is invalid");
    check(given.output.slice(3, 23));
  }
  if (given.pubkey) check(hash160(given.pubkey));
  if (given.input) {
    const [signature, key, ...others] = decompile(given.input) ?? [];
    refuse(key === undefined || others.length > 0, "Input is invalid");
    checkSignatureAndKey(given, signature, key, "Input");
    check(hash160(key as Uint8Array));
  }
  return payment;
}

/** To the hash of a key, spent by a witness. */
export function p2wpkh(given: Given, { validate = true }: PaymentOptions = {}): Payment {
  expectSeeds(given, "address", "hash", "output", "pubkey", "witness");
  expectTypes(given, { hash: 20, output: 22, input: 0 });
  const network = given.network ?? activeNetwork();
  const payment: Payment = derive(given, {
    name: () => "p2wpkh",
    address: () => payment.hash && toBech32(payment.hash, 0, network.bech32),
    hash: () => {
      if (given.output) return given.output.slice(2);
      if (given.address) return fromBech32(given.address).data;
      return payment.pubkey && hash160(payment.pubkey);
    },
    output: () => payment.hash && payTo.witness(payment.hash),
    pubkey: () => given.witness?.[1],
    signature: () => given.witness?.[0],
    input: () => (payment.witness ? NOTHING : undefined),
    witness: () => (given.signature && given.pubkey ? [given.signature, given.pubkey] : undefined),
  });
  if (!validate) return payment;

  const check = sameHash();
  if (given.address) check(programOfAddress(given.address, network.bech32, 20));
  if (given.hash) check(given.hash);
  if (given.output) {
    refuse(classify.output(given.output) !== types.P2WPKH, "Output is invalid");
    check(given.output.slice(2));
  }
  if (given.pubkey) {
    check(hash160(given.pubkey));
    refuse(given.pubkey.length !== 33, "Invalid pubkey for p2wpkh");
  }
  if (given.witness) {
    const [signature, key] = given.witness;
    refuse(given.witness.length !== 2, "Witness is invalid");
    checkSignatureAndKey(given, signature, key?.length === 33 ? key : undefined, "Witness");
    check(hash160(key ?? NOTHING));
  }
  return payment;
}

/** To a key as it is. */
export function p2pk(given: Given, { validate = true }: PaymentOptions = {}): Payment {
  expectSeeds(given, "input", "output", "pubkey", "signature");
  expectTypes(given);
  const payment: Payment = derive(given, {
    name: () => "p2pk",
    output: () => given.pubkey && compile([given.pubkey, OPS.OP_CHECKSIG]),
    pubkey: () => given.output?.slice(1, -1),
    signature: () => dataAt(given.input, 0),
    input: () => given.signature && compile([given.signature]),
    witness: () => (payment.input ? [] : undefined),
  });
  if (!validate) return payment;

  if (given.output) {
    const key = given.output.slice(1, -1);
    refuse(given.output.at(-1) !== OPS.OP_CHECKSIG, "Output is invalid");
    refuse(!isCanonicalPubKey(key), "Output pubkey is invalid");
    refuse(given.pubkey !== undefined && differs(given.pubkey, key), "Pubkey mismatch");
  }
  if (given.input) {
    refuse(given.signature !== undefined && differs(compile([given.signature]), given.input), "Signature mismatch");
    const chunks = decompile(given.input);
    refuse(chunks?.length !== 1, "Input is invalid");
    refuse(!isCanonicalScriptSignature(chunks?.[0]), "Input has invalid signature");
  }
  return payment;
}

/** To several keys, of which some have to sign. */
export function p2ms(given: Given, { validate = true, allowIncomplete = false }: PaymentOptions = {}): Payment {
  if (!given.input && !given.output && !(given.pubkeys && given.m !== undefined) && !given.signatures)
    throw new TypeError("Not enough data");
  expectTypes(given);
  const isSignature = (item: unknown) =>
    isCanonicalScriptSignature(item) || (allowIncomplete && item instanceof Uint8Array && item.length === 0);
  refuse(given.pubkeys?.every(isCanonicalPubKey) === false, "Expected valid pubkeys");
  refuse(given.signatures?.every(isSignature) === false, "Expected valid signatures");

  const chunks = given.output && decompile(given.output);
  const payment: Payment = derive(given, {
    name: () => (payment.m && payment.n ? `p2ms(${payment.m} of ${payment.n})` : undefined),
    m: () => smallNumber(chunks?.[0]),
    n: () => smallNumber(chunks?.at(-2)) ?? payment.pubkeys?.length,
    pubkeys: () => chunks?.slice(1, -2).filter((chunk) => chunk instanceof Uint8Array),
    output: () => {
      const { m, pubkeys } = given;
      const n = given.n ?? pubkeys?.length;
      if (!m || !n || !pubkeys) return undefined;
      return compile([OP_INT_BASE + m, ...pubkeys, OP_INT_BASE + n, OPS.OP_CHECKMULTISIG]);
    },
    signatures: () => given.input && signaturesOf(given.input),
    input: () => given.signatures && compile([OPS.OP_0, ...given.signatures]),
    witness: () => (payment.input ? [] : undefined),
  });
  if (!validate) return payment;

  let { m, n } = given;
  if (given.output) {
    refuse(!chunks || classify.output(chunks) !== types.P2MS, "Output is invalid");
    const found = { m: smallNumber(chunks?.[0]), n: smallNumber(chunks?.at(-2)) };
    refuse(m !== undefined && m !== found.m, "m mismatch");
    refuse(n !== undefined && n !== found.n, "n mismatch");
    const keys = chunks?.slice(1, -2) as readonly Uint8Array[];
    refuse(given.pubkeys !== undefined && !sameStacks(given.pubkeys, keys), "Pubkeys mismatch");
    ({ m, n } = found);
  }
  if (given.pubkeys) {
    refuse(n !== undefined && n !== given.pubkeys.length, "Pubkey count mismatch");
    refuse(given.pubkeys.length < (m ?? 0), "Pubkey count cannot be less than m");
    // Nobody could ever spend it
    refuse(given.pubkeys.length > 16, "Output is invalid");
  }
  if (given.signatures) {
    refuse(given.signatures.length < (m ?? 0), "Not enough signatures provided");
    refuse(m !== undefined && given.signatures.length > m, "Too many signatures provided");
  }
  if (given.input) {
    refuse(given.input[0] !== OPS.OP_0, "Input is invalid");
    const found = signaturesOf(given.input);
    refuse(found.length === 0 || !found.every(isSignature), "Input has invalid signature(s)");
    refuse(given.signatures !== undefined && !sameStacks(given.signatures, found), "Signature mismatch");
    refuse(
      given.m !== undefined && given.signatures !== undefined && given.m !== given.signatures.length,
      "Signature count mismatch",
    );
  }
  return payment;
}

/** To nobody: an output that carries data. */
export function embed(given: Given, { validate = true }: PaymentOptions = {}): Payment {
  expectSeeds(given, "data", "output");
  expectTypes(given);
  const payment: Payment = derive(given, {
    name: () => "embed",
    output: () => given.data && compile([OPS.OP_RETURN, ...given.data]),
    data: () => given.output && (chunksOf(given.output).slice(1) as readonly Uint8Array[]),
  });
  if (!validate || !given.output) return payment;
  const [first, ...items] = decompile(given.output) ?? [];
  refuse(first !== OPS.OP_RETURN || !items.every((item) => item instanceof Uint8Array), "Output is invalid");
  refuse(given.data !== undefined && !sameStacks(given.data, items as readonly Uint8Array[]), "Data mismatch");
  return payment;
}

/** The two parts that spend the hash of a key, wherever they stand. */
function checkSignatureAndKey(given: Given, signature: unknown, key: unknown, place: "Input" | "Witness"): void {
  if (!isCanonicalScriptSignature(signature)) throw new TypeError(`${place} has invalid signature`);
  if (!isCanonicalPubKey(key)) throw new TypeError(`${place} has invalid pubkey`);
  refuse(given.signature !== undefined && differs(given.signature, signature), "Signature mismatch");
  refuse(given.pubkey !== undefined && differs(given.pubkey, key), "Pubkey mismatch");
}

function signaturesOf(input: Uint8Array): readonly Uint8Array[] {
  const chunks = decompile(input) ?? [];
  return chunks.slice(1).map((chunk) => (chunk === OPS.OP_0 ? NOTHING : (chunk as Uint8Array)));
}

function smallNumber(chunk: Chunk | undefined): number | undefined {
  return typeof chunk === "number" ? chunk - OP_INT_BASE : undefined;
}
