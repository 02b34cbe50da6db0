/** What all kinds of payment share: given some parts of an output's description, the others follow from them when they are read. */
import { equalBytes } from "@noble/curves/utils.js";
import { fromBase58Check, fromBech32 } from "./address";
import { isBytes } from "./check";
import { activeNetwork, type Network } from "./networks";
import { decompile, isCanonicalPubKey, isCanonicalScriptSignature } from "./script";

export interface Payment {
  readonly name?: string;
  readonly network?: Network;
  readonly address?: string;
  readonly hash?: Uint8Array;
  /** The output's script. */
  readonly output?: Uint8Array;
  /** The script that spends it, and the witness. */
  readonly input?: Uint8Array;
  readonly witness?: readonly Uint8Array[];
  readonly pubkey?: Uint8Array;
  /** DER with its hash type. */
  readonly signature?: Uint8Array;
  /** What is inside a script hash. */
  readonly redeem?: Payment;
  /** So many of so many keys have to sign. */
  readonly m?: number;
  readonly n?: number;
  readonly pubkeys?: readonly Uint8Array[];
  readonly signatures?: readonly Uint8Array[];
  /** Items of an output that carries data. */
  readonly data?: readonly Uint8Array[];
  readonly htlc?: Htlc;
}

/** Coins that a secret opens. The sender's way back is written into the script, but the network's rules never let it pass. */
export interface Htlc {
  readonly sender: string;
  readonly reciever: string;
  /** Height of a block, in the condition for the sender's way back. */
  readonly lock: number;
  readonly secret?: string;
  /** In place of the secret its SHA-256 in hex. */
  readonly secrethash?: string;
}

export interface PaymentOptions {
  readonly validate?: boolean;
  /** Empty signatures stand for missing ones. */
  readonly allowIncomplete?: boolean;
}

export type Given = { readonly [Name in keyof Payment]: Payment[Name] | undefined };
type Field = keyof Payment;
type Derivations = { readonly [Name in Field]?: () => Payment[Name] };

/** A payment has to begin with one of these. */
export function expectSeeds(given: Given, ...seeds: readonly Field[]): void {
  if (seeds.every((field) => given[field] === undefined)) throw new TypeError("Not enough data");
}

/** Lengths differ from kind to kind; keys and signatures have to be sound everywhere. */
export function expectTypes(
  given: Given,
  lengths: Readonly<{ hash?: number; output?: number; input?: number }> = {},
): void {
  for (const field of ["hash", "output", "input"] as const)
    if (given[field] !== undefined && !isBytes(given[field], lengths[field])) throw unexpected(field);
  if (given.address !== undefined && typeof given.address !== "string") throw unexpected("address");
  if (given.pubkey !== undefined && !isCanonicalPubKey(given.pubkey)) throw unexpected("pubkey");
  if (given.signature !== undefined && !isCanonicalScriptSignature(given.signature)) throw unexpected("signature");
}

function unexpected(field: Field): TypeError {
  return new TypeError(`Expected a valid ${field}`);
}

/** What is given stays as it is; all else is derived once, when somebody reads it. */
export function derive(given: Given, derivations: Derivations): Payment {
  const payment = { network: given.network ?? activeNetwork() };
  for (const [field, work] of Object.entries(derivations)) {
    const settle = (value: unknown) =>
      void Object.defineProperty(payment, field, { value, enumerable: true, configurable: true });
    const known = given[field as Field];
    if (known !== undefined) settle(known);
    else
      Object.defineProperty(payment, field, {
        enumerable: true,
        configurable: true,
        get() {
          const value = work();
          settle(value);
          return value;
        },
      });
  }
  return payment;
}

/** Compares every source of a hash with those before it. */
export function sameHash(): (hash: Uint8Array) => void {
  let known: Uint8Array | undefined;
  return (hash) => {
    if (known && !equalBytes(known, hash)) throw new TypeError("Hash mismatch");
    known = hash;
  };
}

export function refuse(wrong: boolean, message: string): void {
  if (wrong) throw new TypeError(message);
}

export function hashOfAddress(address: string, wanted: number): Uint8Array {
  const { version, hash } = fromBase58Check(address);
  refuse(version !== wanted, "Invalid version or Network mismatch");
  return hash;
}

export function programOfAddress(address: string, wanted: string, length: number): Uint8Array {
  const { prefix, version, data } = fromBech32(address);
  refuse(prefix !== wanted, "Invalid prefix or Network mismatch");
  refuse(version !== 0, "Invalid address version");
  refuse(data.length !== length, "Invalid address data");
  return data;
}

/** What a script pushes at this place. */
export function dataAt(script: Uint8Array | undefined, place: number): Uint8Array | undefined {
  const chunk = script && decompile(script)?.[place];
  return chunk instanceof Uint8Array ? chunk : undefined;
}

export function differs(one: Uint8Array | undefined, other: Uint8Array | undefined): boolean {
  return !equalBytes(one ?? NOTHING, other ?? NOTHING);
}

export function sameStacks(one: readonly Uint8Array[], other: readonly Uint8Array[]): boolean {
  return one.length === other.length && one.every((item, index) => equalBytes(item, other[index] ?? new Uint8Array()));
}

export const NOTHING = new Uint8Array();
