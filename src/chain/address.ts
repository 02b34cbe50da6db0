/** Addresses as text, and the scripts that pay to them. */
import { equalBytes } from "@noble/curves/utils.js";
import { bech32 } from "@scure/base";
import { base58check } from "./crypto";
import { activeNetwork } from "./networks";
import { toASM } from "./script";

/** Takes the version of any network: success tells that the text is an address. */
export function fromBase58Check(address: string): { version: number; hash: Uint8Array } {
  const bytes = base58check.decode(address);
  const [version = 0] = bytes;
  if (bytes.length < 21) throw new TypeError(`${address} is too short`);
  if (bytes.length > 21) throw new TypeError(`${address} is too long`);
  return { version, hash: bytes.slice(1) };
}

export function toBase58Check(hash: Uint8Array, version: number): string {
  if (hash.length !== 20) throw new TypeError(`Expected a hash of 20 bytes, got ${hash.length}`);
  if (!Number.isInteger(version) || version < 0 || version > 0xff)
    throw new TypeError(`Expected a version byte, got ${version}`);
  return base58check.encode(Uint8Array.of(version, ...hash));
}

export function fromBech32(address: string): { version: number; prefix: string; data: Uint8Array } {
  const { prefix, words } = bech32.decode(address as `${string}1${string}`);
  const [version, ...data] = words;
  if (version === undefined) throw new Error(`${address} has no witness version`);
  return { version, prefix, data: bech32.fromWords(data) };
}

export function toBech32(data: Uint8Array, version: number, prefix: string): string {
  return bech32.encode(prefix, [version, ...bech32.toWords(data)]);
}

export function toOutputScript(address: string, network = activeNetwork()): Uint8Array {
  const plain = attempt(() => fromBase58Check(address));
  if (plain?.version === network.pubKeyHash) return payToKey(plain.hash);
  if (plain?.version === network.scriptHash) return payToScript(plain.hash);
  const witness = plain ? undefined : attempt(() => fromBech32(address));
  if (witness && witness.prefix !== network.bech32) throw new Error(`${address} has an invalid prefix`);
  if (witness?.version === 0 && [20, 32].includes(witness.data.length)) return payToWitness(witness.data);
  throw new Error(`${address} has no matching Script`);
}

export function fromOutputScript(script: Uint8Array, network = activeNetwork()): string {
  const forms = [
    { from: 3, to: 23, pay: payToKey, address: (hash: Uint8Array) => toBase58Check(hash, network.pubKeyHash) },
    { from: 2, to: 22, pay: payToScript, address: (hash: Uint8Array) => toBase58Check(hash, network.scriptHash) },
    { from: 2, to: 22, pay: payToWitness, address: (hash: Uint8Array) => toBech32(hash, 0, network.bech32) },
    { from: 2, to: 34, pay: payToWitness, address: (hash: Uint8Array) => toBech32(hash, 0, network.bech32) },
  ];
  for (const { from, to, pay, address } of forms)
    if (script.length >= to && equalBytes(pay(script.slice(from, to)), script)) return address(script.slice(from, to));
  throw new Error(`${toASM(script)} has no matching Address`);
}

function payToKey(hash: Uint8Array): Uint8Array {
  return Uint8Array.of(0x76, 0xa9, 20, ...hash, 0x88, 0xac);
}

function payToScript(hash: Uint8Array): Uint8Array {
  return Uint8Array.of(0xa9, 20, ...hash, 0x87);
}

function payToWitness(program: Uint8Array): Uint8Array {
  return Uint8Array.of(0, program.length, ...program);
}

function attempt<Value>(work: () => Value): Value | undefined {
  try {
    return work();
  } catch {
    return undefined;
  }
}
