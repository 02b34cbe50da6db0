/** Addresses as text, and the scripts that pay to them. */
import { bech32 } from "@scure/base";
import { expectType, isBytes, isUInt8 } from "./check";
import { base58check } from "./crypto";
import { activeNetwork } from "./networks";
import { compile, OPS, toASM } from "./script";
import { classify, types } from "./templates";

/** Takes the version of any network: success tells that the text is an address. */
export function fromBase58Check(address: string): { version: number; hash: Uint8Array } {
  const bytes = base58check.decode(address);
  const [version = 0] = bytes;
  if (bytes.length < 21) throw new TypeError(`${address} is too short`);
  if (bytes.length > 21) throw new TypeError(`${address} is too long`);
  return { version, hash: bytes.slice(1) };
}

export function toBase58Check(hash: Uint8Array, version: number): string {
  expectType(isBytes(hash, 20), "a hash of 20 bytes");
  expectType(isUInt8(version), "a version byte");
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
  if (plain?.version === network.pubKeyHash)
    return compile([OPS.OP_DUP, OPS.OP_HASH160, plain.hash, OPS.OP_EQUALVERIFY, OPS.OP_CHECKSIG]);
  if (plain?.version === network.scriptHash) return compile([OPS.OP_HASH160, plain.hash, OPS.OP_EQUAL]);
  const witness = plain ? undefined : attempt(() => fromBech32(address));
  if (witness && witness.prefix !== network.bech32) throw new Error(`${address} has an invalid prefix`);
  if (witness?.version === 0 && [20, 32].includes(witness.data.length)) return compile([OPS.OP_0, witness.data]);
  throw new Error(`${address} has no matching Script`);
}

export function fromOutputScript(script: Uint8Array, network = activeNetwork()): string {
  switch (classify.output(script)) {
    case types.P2PKH:
      return toBase58Check(script.slice(3, 23), network.pubKeyHash);
    case types.P2SH:
      return toBase58Check(script.slice(2, 22), network.scriptHash);
    case types.P2WPKH:
    case types.P2WSH:
      return toBech32(script.slice(2), 0, network.bech32);
    default:
      throw new Error(`${toASM(script)} has no matching Address`);
  }
}

function attempt<Value>(work: () => Value): Value | undefined {
  try {
    return work();
  } catch {
    return undefined;
  }
}
