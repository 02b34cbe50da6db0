/**
 * What the builder knows of each output that it spends: how to sign for it, and how the signatures become the script and the
 * witness that spend it.
 */
import { equalBytes } from "@noble/curves/utils.js";
import { utf8ToBytes } from "@noble/hashes/utils.js";
import { isAmount, isBytes } from "./check";
import { hash160, sha256 } from "./crypto";
import { ECPair } from "./ecpair";
import type { Network } from "./networks";
import type { Htlc, Payment } from "./payment";
import { payments } from "./payments";
import { chunksOf, compile, OPS, signature as scriptSignature, toASM } from "./script";
import { classify, payTo, types, type ScriptType } from "./templates";
import type { Transaction } from "./transaction";

/** Whoever can sign: a key pair, or something that asks one. */
export interface Signer {
  readonly publicKey: Uint8Array | (() => Uint8Array);
  readonly network?: Network;
  /** r and s, 32 bytes each. */
  sign(hash: Uint8Array, lowR?: boolean): Uint8Array;
}

export interface InputRecord {
  value?: number | undefined;
  htlc?: Partial<Htlc> | undefined;
  prevOutScript?: Uint8Array | undefined;
  prevOutType?: ScriptType | undefined;
  redeemScript?: Uint8Array | undefined;
  redeemScriptType?: ScriptType | undefined;
  witnessScript?: Uint8Array | undefined;
  witnessScriptType?: ScriptType | undefined;
  /** In the script's order; each has a place for its signature. */
  pubkeys?: readonly (Uint8Array | undefined)[] | undefined;
  signatures?: readonly (Uint8Array | undefined)[] | undefined;
  maxSignatures?: number | undefined;
  hasWitness?: boolean | undefined;
  /** What the signature covers of the spent script. */
  signScript?: Uint8Array | undefined;
  signType?: ScriptType | undefined;
}

export interface TxbSignArg {
  readonly prevOutScriptType: string;
  readonly vin: number;
  readonly keyPair: Signer;
  readonly redeemScript?: Uint8Array | undefined;
  readonly witnessScript?: Uint8Array | undefined;
  readonly witnessValue?: number | undefined;
  readonly hashType?: number | undefined;
}

type Ready = InputRecord & Required<Pick<InputRecord, "signScript" | "signType" | "pubkeys" | "signatures">>;

export function canSign(record: InputRecord): record is Ready {
  const { signScript, signType, pubkeys, signatures, hasWitness, value } = record;
  return (
    signScript !== undefined &&
    signType !== undefined &&
    pubkeys !== undefined &&
    pubkeys.length > 0 &&
    pubkeys.length === signatures?.length &&
    (!hasWitness || value !== undefined)
  );
}

type Keys = Pick<InputRecord, "pubkeys" | "signatures" | "maxSignatures"> & { readonly type: ScriptType };

/** Who may sign for an output. Where its script has only the hash of a key, that is known for `ourPubKey` alone. */
export function expandOutput(script: Uint8Array, ourPubKey?: Uint8Array): Keys {
  const type = classify.output(script);
  const ours = { type, pubkeys: [ourPubKey], signatures: [undefined] };
  if (type === types.HTLC) return ourPubKey ? ours : { type };
  if (type === types.P2PKH || type === types.P2WPKH) {
    const hash = type === types.P2PKH ? script.slice(3, 23) : script.slice(2);
    return ourPubKey && equalBytes(hash160(ourPubKey), hash) ? ours : { type };
  }
  if (type !== types.P2PK && type !== types.P2MS) return { type };
  const chunks = chunksOf(script);
  const pubkeys = chunks.filter((chunk) => chunk instanceof Uint8Array);
  const keys = { type, pubkeys, signatures: pubkeys.map(() => undefined) };
  return type === types.P2PK ? keys : { ...keys, maxSignatures: (chunks[0] as number) - OPS.OP_RESERVED };
}

/** Finds out how to sign for an input with this key. */
export function prepareInput(
  record: InputRecord,
  ourPubKey: Uint8Array,
  redeemScript?: Uint8Array,
  witnessScript?: Uint8Array,
): InputRecord {
  const keyHashScript = payTo.keyHash(hash160(ourPubKey));
  const read = (script: Uint8Array, place = "") => {
    const { type: signType, ...keys } = expandOutput(script, ourPubKey);
    if (!keys.pubkeys) throw new Error(`${signType} not supported${place} (${toASM(script)})`);
    // Signatures that are there stay
    const signatures = record.signatures?.some(Boolean) ? record.signatures : keys.signatures;
    const hasWitness = signType === types.P2WPKH;
    return { ...keys, signatures, signType, signScript: hasWitness ? keyHashScript : script, hasWitness };
  };
  const readWitness = (script: Uint8Array, wrapping: string) => {
    const found = read(script, " as witnessScript");
    if (found.hasWitness) throw new Error(`${wrapping} is a consensus failure`);
    return { ...found, witnessScript: script, witnessScriptType: found.signType, hasWitness: true };
  };
  const { prevOutScript = keyHashScript, prevOutType } = record;

  if (redeemScript) {
    const known = { prevOutScript: payTo.scriptHash(hash160(redeemScript)), prevOutType: types.P2SH, redeemScript };
    if (witnessScript) {
      expectWitness(redeemScript, witnessScript);
      return { ...known, ...readWitness(witnessScript, "P2SH(P2WSH(P2WPKH))"), redeemScriptType: types.P2WSH };
    }
    if (record.prevOutScript) {
      if (classify.output(prevOutScript) !== types.P2SH) throw new Error("PrevOutScript must be P2SH");
      if (!equalBytes(prevOutScript, known.prevOutScript))
        throw new Error("Redeem script inconsistent with prevOutScript");
    }
    const found = read(redeemScript, " as redeemScript");
    return { ...known, ...found, redeemScriptType: found.signType };
  }
  if (witnessScript) {
    if (record.prevOutScript) expectWitness(prevOutScript, witnessScript);
    const known = { prevOutScript: payTo.witness(sha256(witnessScript)), prevOutType: types.P2WSH };
    return { ...known, ...readWitness(witnessScript, "P2WSH(P2WPKH)") };
  }
  if (prevOutType === types.P2SH) throw new Error("PrevOutScript is scripthash, requires redeemScript");
  if (prevOutType === types.P2WSH) throw new Error("PrevOutScript is witnessscripthash, requires witnessScript");
  // Where nothing is known, the output pays our key
  const found = read(prevOutScript);
  return { ...found, prevOutScript, prevOutType: found.signType };
}

function expectWitness(program: Uint8Array, script: Uint8Array): void {
  const { hash } = payments.p2wsh({ output: program });
  if (!hash || !equalBytes(hash, sha256(script))) throw new Error("Witness script inconsistent with prevOutScript");
}

/** The script and witness that spend an output; nothing while something is missing. */
export function buildInput(
  type: ScriptType | undefined,
  record: InputRecord,
  allowIncomplete: boolean,
): Payment | undefined {
  const [pubkey] = record.pubkeys ?? [];
  const [signature] = record.signatures ?? [];
  switch (type) {
    // The key has been checked when it signed
    case types.P2PKH:
      return pubkey && signature && { input: compile([signature, pubkey]), witness: [] };
    case types.P2WPKH:
      return pubkey && signature && { input: new Uint8Array(), witness: [signature, pubkey] };
    case types.P2PK:
      return signature && { input: compile([signature]), witness: [] };
    case types.HTLC: {
      const secret = utf8ToBytes(record.htlc?.secret ?? "");
      return pubkey && signature && { input: compile([signature, pubkey, secret]), witness: [] };
    }
    case types.P2MS: {
      const slots = record.signatures ?? [];
      const signatures = allowIncomplete
        ? slots.map((slot) => slot ?? new Uint8Array())
        : slots.filter((slot) => slot !== undefined);
      const pubkeys = record.pubkeys?.filter((key) => key !== undefined);
      const validate = !allowIncomplete || signatures.length === record.maxSignatures;
      return payments.p2ms({ m: record.maxSignatures, pubkeys, signatures }, { allowIncomplete, validate });
    }
    case types.P2SH: {
      const inner = buildInput(record.redeemScriptType, record, allowIncomplete);
      return (
        inner && payments.p2sh({ redeem: { input: inner.input, witness: inner.witness, output: record.redeemScript } })
      );
    }
    case types.P2WSH: {
      const inner = buildInput(record.witnessScriptType, record, allowIncomplete);
      return (
        inner &&
        payments.p2wsh({ redeem: { input: inner.input, witness: inner.witness, output: record.witnessScript } })
      );
    }
    default:
      return undefined;
  }
}

/** Reads who has signed from an input that is there already. What is inside a script hash has to be of the kind that it says. */
export function expandInput(
  script: Uint8Array,
  witness: readonly Uint8Array[],
  redeemScript?: Uint8Array,
): InputRecord {
  if (script.length === 0 && witness.length === 0) return {};
  const found = classify.input(script, true);
  const type = found === types.NONSTANDARD ? classify.witness(witness, true) : found;
  if (redeemScript && classify.output(redeemScript) !== type) return {};
  const chunks = chunksOf(script);
  switch (type) {
    case types.P2PKH: {
      const [signature, pubkey] = chunks as readonly [Uint8Array, Uint8Array];
      const prevOutScript = payTo.keyHash(hash160(pubkey));
      return { prevOutScript, prevOutType: type, pubkeys: [pubkey], signatures: [signature] };
    }
    case types.P2WPKH: {
      const [signature, pubkey] = witness as readonly [Uint8Array, Uint8Array];
      const prevOutScript = payTo.witness(hash160(pubkey));
      return { prevOutScript, prevOutType: type, pubkeys: [pubkey], signatures: [signature] };
    }
    case types.P2PK:
      return { prevOutType: type, pubkeys: [undefined], signatures: [chunks[0] as Uint8Array] };
    case types.P2MS: {
      const { pubkeys, maxSignatures } = redeemScript ? expandOutput(redeemScript) : {};
      const signatures = chunks.slice(1).map((chunk) => (chunk instanceof Uint8Array ? chunk : undefined));
      return { prevOutType: type, pubkeys, maxSignatures, signatures };
    }
    case types.P2SH: {
      const inner = chunks.at(-1) as Uint8Array;
      const known = expandInput(compile(chunks.slice(0, -1)), witness, inner);
      if (!known.prevOutType) return {};
      const prevOutScript = payTo.scriptHash(hash160(inner));
      return { ...known, prevOutScript, prevOutType: type, redeemScript: inner, redeemScriptType: known.prevOutType };
    }
    case types.P2WSH: {
      const inner = witness.at(-1) as Uint8Array;
      const known = expandInput(compile(witness.slice(0, -1)), [], inner);
      if (!known.prevOutType) return {};
      const prevOutScript = payTo.witness(sha256(inner));
      return { ...known, prevOutScript, prevOutType: type, witnessScript: inner, witnessScriptType: known.prevOutType };
    }
    default:
      return { prevOutType: types.NONSTANDARD, prevOutScript: script };
  }
}

/** Puts the signatures of a multisig input behind the keys that made them. */
export function fixMultisigOrder(record: InputRecord, transaction: Transaction, vin: number): void {
  const { redeemScript, redeemScriptType, pubkeys = [], signatures = [] } = record;
  if (redeemScriptType !== types.P2MS || !redeemScript || signatures.length >= pubkeys.length) return;
  const left = signatures
    .filter((bytes) => bytes !== undefined)
    .map((bytes) => {
      const { signature, hashType } = scriptSignature.decode(bytes);
      return { bytes, signature, digest: transaction.hashForSignature(vin, redeemScript, hashType) };
    });
  record.signatures = pubkeys.map((pubkey) => {
    const pair = pubkey && readKey(pubkey);
    const match = left.findIndex(({ digest, signature }) => pair?.verify(digest, signature));
    return match === -1 ? undefined : left.splice(match, 1)[0]?.bytes;
  });
}

/** Strangers may write what looks like a key and is none. */
function readKey(bytes: Uint8Array): ECPair | undefined {
  try {
    return ECPair.fromPublicKey(bytes);
  } catch {
    return undefined;
  }
}

type Need = "absent" | "required" | "any";
interface Rule {
  readonly type?: ScriptType;
  readonly witnessScript: Need;
  readonly redeemScript: Need;
  readonly witnessValue: Need;
}
const rule = (type: ScriptType, witnessScript: Need, redeemScript: Need, witnessValue: Need): Rule => ({
  type,
  witnessScript,
  redeemScript,
  witnessValue,
});
const INNER = ["p2pkh", "p2pk", "p2ms"];
const wrapped = (prefix: string, value: Rule) => INNER.map((inner) => [`${prefix}-${inner}`, value] as const);
const ANY: Omit<Rule, "type"> = { witnessScript: "any", redeemScript: "any", witnessValue: "any" };

/** What has to come with each kind of output, and what must not. */
const RULES: ReadonlyMap<string, Rule> = new Map<string, Rule>([
  ["p2pkh", rule(types.P2PKH, "absent", "absent", "absent")],
  ["p2pk", rule(types.P2PK, "absent", "absent", "absent")],
  ["p2wpkh", rule(types.P2WPKH, "absent", "absent", "required")],
  ["p2ms", rule(types.P2MS, "absent", "absent", "absent")],
  ["htlc", { type: types.HTLC, ...ANY }],
  ["p2sh-htlc", ANY],
  ["p2sh-p2wpkh", rule(types.P2SH, "absent", "required", "required")],
  ...wrapped("p2sh", rule(types.P2SH, "absent", "required", "absent")),
  ...wrapped("p2wsh", rule(types.P2WSH, "required", "absent", "required")),
  ...wrapped("p2sh-p2wsh", rule(types.P2SH, "required", "required", "required")),
]);

export function checkSignArgs(records: readonly InputRecord[], parameters: TxbSignArg): void {
  const { prevOutScriptType: kind, vin, keyPair, hashType } = parameters;
  const needs = RULES.get(kind);
  if (!needs) throw new TypeError(`Unknown prevOutScriptType "${kind}"`);
  if (typeof vin !== "number") throw new TypeError("sign must include vin parameter as Number (input index)");
  if (!isSigner(keyPair)) throw new TypeError("sign must include keyPair parameter as Signer interface");
  if (hashType !== undefined && typeof hashType !== "number")
    throw new TypeError("sign hashType parameter must be a number");
  const known = records[vin]?.prevOutType;
  if (known && needs.type && known !== needs.type)
    throw new TypeError(`input #${vin} is not of type ${kind}: ${known}`);
  const sound = { witnessScript: isBytes, redeemScript: isBytes, witnessValue: isAmount } as const;
  for (const name of ["witnessScript", "redeemScript", "witnessValue"] as const) {
    const value = parameters[name];
    if (needs[name] === "absent" && value !== undefined) throw new TypeError(`${kind} requires NO ${name}`);
    if (needs[name] === "required" && !sound[name](value)) throw new TypeError(`${kind} requires ${name}`);
  }
}

function isSigner(value: unknown): value is Signer {
  const { publicKey, sign } = (value ?? {}) as Partial<Signer>;
  return (isBytes(publicKey) || typeof publicKey === "function") && typeof sign === "function";
}
