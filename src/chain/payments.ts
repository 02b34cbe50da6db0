/** The kinds of payment: from any part of an output's description to the rest of it. */
import { equalBytes } from "@noble/curves/utils.js";
import { concatBytes } from "@noble/hashes/utils.js";
import { fromBase58Check, fromBech32, toBase58Check, toBech32 } from "./address";
import { hash160, sha256 } from "./crypto";
import { htlc } from "./htlc-payment";
import { activeNetwork } from "./networks";
import { OP_INT_BASE, OPS } from "./opcodes";
import {
  derive,
  expectSeeds,
  expectTypes,
  NOTHING,
  refuse,
  sameHash,
  sameStacks,
  type Given,
  type Payment,
  type PaymentOptions,
} from "./payment";
import {
  chunksOf,
  compile,
  decompile,
  isCanonicalPubKey,
  isCanonicalScriptSignature,
  isPushOnly,
  toStack,
  type Chunk,
  type Chunks,
} from "./script";
import { classify, types } from "./templates";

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
    output: () => payment.hash && concatBytes(Uint8Array.of(0x76, 0xa9, 20), payment.hash, Uint8Array.of(0x88, 0xac)),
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

/** To the hash of a script. */
export function p2sh(given: Given, { validate = true }: PaymentOptions = {}): Payment {
  expectSeeds(given, "address", "hash", "output", "redeem", "input");
  expectTypes(given, { hash: 20, output: 23 });
  const network = given.network ?? given.redeem?.network ?? activeNetwork();
  const payment: Payment = derive(
    { ...given, network },
    {
      name: () => nameWith("p2sh", payment.redeem),
      address: () => payment.hash && toBase58Check(payment.hash, network.scriptHash),
      hash: () => {
        if (given.output) return given.output.slice(2, 22);
        if (given.address) return fromBase58Check(given.address).hash;
        return payment.redeem?.output && hash160(payment.redeem.output);
      },
      output: () => payment.hash && concatBytes(Uint8Array.of(0xa9, 20), payment.hash, Uint8Array.of(0x87)),
      redeem: () => {
        if (!given.input) return undefined;
        const chunks = chunksOf(given.input);
        const output = chunks.at(-1);
        return {
          network,
          input: compile(chunks.slice(0, -1)),
          witness: given.witness ?? [],
          ...(output instanceof Uint8Array && { output }),
        };
      },
      input: () => {
        const { input, output } = given.redeem ?? {};
        return input && output ? compile([...chunksOf(input), output]) : undefined;
      },
      witness: () => payment.redeem?.witness ?? (payment.input ? [] : undefined),
    },
  );
  if (!validate) return payment;

  const check = sameHash();
  if (given.address) check(hashOfAddress(given.address, network.scriptHash));
  if (given.hash) check(given.hash);
  if (given.output) {
    refuse(classify.output(given.output) !== types.P2SH, "Output is invalid");
    check(given.output.slice(2, 22));
  }
  const checkRedeem = ({ output, input, witness }: Payment) => {
    if (output) {
      refuse((decompile(output)?.length ?? 0) === 0, "Redeem.output too short");
      check(hash160(output));
    }
    if (!input) return;
    const [hasInput, hasWitness] = [input.length > 0, (witness?.length ?? 0) > 0];
    refuse(!hasInput && !hasWitness, "Empty input");
    refuse(hasInput && hasWitness, "Input and witness provided");
    refuse(hasInput && !isPushOnly(decompile(input)), "Non push-only scriptSig");
  };
  if (given.input) {
    const chunks = decompile(given.input) ?? [];
    refuse(chunks.length === 0, "Input too short");
    refuse(!(chunks.at(-1) instanceof Uint8Array), "Input is invalid");
    checkRedeem(redeemOf(given));
  }
  if (given.redeem) {
    refuse(given.redeem.network !== undefined && given.redeem.network !== network, "Network mismatch");
    if (given.input) {
      const inner = redeemOf(given);
      refuse(differs(given.redeem.output, inner.output), "Redeem.output mismatch");
      refuse(differs(given.redeem.input, inner.input), "Redeem.input mismatch");
    }
    checkRedeem(given.redeem);
  }
  if (given.witness && given.redeem?.witness)
    refuse(!sameStacks(given.witness, given.redeem.witness), "Witness and redeem.witness mismatch");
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
    output: () => payment.hash && concatBytes(Uint8Array.of(0, 20), payment.hash),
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

/** To the hash of a script, spent by a witness. */
export function p2wsh(given: Given, { validate = true }: PaymentOptions = {}): Payment {
  expectSeeds(given, "address", "hash", "output", "redeem", "witness");
  expectTypes(given, { hash: 32, output: 34, input: 0 });
  const network = given.network ?? given.redeem?.network ?? activeNetwork();
  const { redeem } = given;
  /** What a script would push goes into the witness instead. */
  const stack =
    redeem?.input?.length && redeem.output?.length && isPushOnly(decompile(redeem.input))
      ? toStack(redeem.input)
      : undefined;
  const moved = stack && { ...given, redeem: { ...redeem, witness: stack, input: NOTHING } };
  const payment: Payment = derive(
    { ...(moved ?? given), network },
    {
      name: () => nameWith("p2wsh", payment.redeem),
      address: () => payment.hash && toBech32(payment.hash, 0, network.bech32),
      hash: () => {
        if (given.output) return given.output.slice(2);
        if (given.address) return fromBech32(given.address).data;
        return payment.redeem?.output && sha256(payment.redeem.output);
      },
      output: () => payment.hash && concatBytes(Uint8Array.of(0, 32), payment.hash),
      redeem: () => {
        const output = given.witness?.at(-1);
        return output && { output, input: NOTHING, witness: given.witness?.slice(0, -1) ?? [] };
      },
      input: () => (payment.witness ? NOTHING : undefined),
      witness: () => {
        const items = stack ?? redeem?.witness;
        return items && redeem?.output && [...items, redeem.output];
      },
    },
  );
  if (!validate) return payment;

  const check = sameHash();
  if (given.address) check(programOfAddress(given.address, network.bech32, 32));
  if (given.hash) check(given.hash);
  if (given.output) {
    refuse(classify.output(given.output) !== types.P2WSH, "Output is invalid");
    check(given.output.slice(2));
  }
  if (redeem) {
    refuse(redeem.network !== undefined && redeem.network !== network, "Network mismatch");
    const hasInput = (redeem.input?.length ?? 0) > 0;
    refuse(hasInput && (redeem.witness?.length ?? 0) > 0, "Ambiguous witness source");
    if (redeem.output) {
      refuse((decompile(redeem.output)?.length ?? 0) === 0, "Redeem.output is invalid");
      check(sha256(redeem.output));
    }
    refuse(hasInput && !isPushOnly(decompile(redeem.input ?? NOTHING)), "Non push-only scriptSig");
    if (given.witness && redeem.witness)
      refuse(!sameStacks(given.witness, redeem.witness), "Witness and redeem.witness mismatch");
    const parts = [redeem.input, redeem.output].flatMap((part) => (part && decompile(part)) ?? []);
    refuse(parts.some(isLongKey), "redeem.input or redeem.output contains uncompressed pubkey");
  }
  const script = given.witness?.at(-1);
  if (script) {
    refuse(redeem?.output !== undefined && !equalBytes(redeem.output, script), "Witness and redeem.output mismatch");
    const parts = [...(given.witness ?? []), ...(decompile(script) ?? [])];
    refuse(parts.some(isLongKey), "Witness contains uncompressed pubkey");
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
    refuse(given.output.at(-1) !== OPS.OP_CHECKSIG, "Output is invalid");
    refuse(!isCanonicalPubKey(payment.output?.slice(1, -1)), "Output pubkey is invalid");
    refuse(given.pubkey !== undefined && differs(given.pubkey, given.output.slice(1, -1)), "Pubkey mismatch");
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
    n: () => payment.pubkeys?.length,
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

function hashOfAddress(address: string, wanted: number): Uint8Array {
  const { version, hash } = fromBase58Check(address);
  refuse(version !== wanted, "Invalid version or Network mismatch");
  refuse(hash.length !== 20, "Invalid address");
  return hash;
}

function programOfAddress(address: string, wanted: string, length: number): Uint8Array {
  const { prefix, version, data } = fromBech32(address);
  refuse(prefix !== wanted, "Invalid prefix or Network mismatch");
  refuse(version !== 0, "Invalid address version");
  refuse(data.length !== length, "Invalid address data");
  return data;
}

/** The two parts that spend the hash of a key, wherever they stand. */
function checkSignatureAndKey(given: Given, signature: unknown, key: unknown, place: "Input" | "Witness"): void {
  if (!isCanonicalScriptSignature(signature)) throw new TypeError(`${place} has invalid signature`);
  if (!isCanonicalPubKey(key)) throw new TypeError(`${place} has invalid pubkey`);
  refuse(given.signature !== undefined && differs(given.signature, signature), "Signature mismatch");
  refuse(given.pubkey !== undefined && differs(given.pubkey, key), "Pubkey mismatch");
}

function redeemOf({ input = NOTHING, witness = [] }: Given): Payment {
  const chunks = chunksOf(input);
  return { output: chunks.at(-1) as Uint8Array, input: compile(chunks.slice(0, -1)), witness };
}

function nameWith(name: string, inner: Payment | undefined): string {
  return inner?.name ? `${name}-${inner.name}` : name;
}

function dataAt(script: Uint8Array | undefined, place: number): Uint8Array | undefined {
  const chunk = script && decompile(script)?.[place];
  return chunk instanceof Uint8Array ? chunk : undefined;
}

function signaturesOf(input: Uint8Array): readonly Uint8Array[] {
  const chunks: Chunks = decompile(input)?.slice(1) ?? [];
  return chunks.map((chunk) => (chunk === OPS.OP_0 ? NOTHING : (chunk as Uint8Array)));
}

function smallNumber(chunk: Chunk | undefined): number | undefined {
  return typeof chunk === "number" ? chunk - OP_INT_BASE : undefined;
}

/** Witnesses take short keys only. */
function isLongKey(chunk: Chunk): boolean {
  return chunk instanceof Uint8Array && chunk.length === 65 && chunk[0] === 4 && isCanonicalPubKey(chunk);
}

function differs(one: Uint8Array | undefined, other: Uint8Array | undefined): boolean {
  return !equalBytes(one ?? NOTHING, other ?? NOTHING);
}
