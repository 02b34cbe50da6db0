/** Wallets of servers, which pay without anybody's hand. The chain moves their coins by address, so no key has to be kept for them. */
import { randomBytes } from "node:crypto";
import { secp256k1 } from "@noble/curves/secp256k1.js";
import { sha256 } from "@noble/hashes/sha2.js";
import { utf8ToBytes } from "@noble/hashes/utils.js";
import { createBase58check } from "@scure/base";
import { addressOfKey } from "./scripts";

const base58check = createBase58check(sha256);
const PRIVATE_KEY = 0x21;

/** Pays newcomers in every world. Its key is no secret: who has removed it from a proxy may want to set it again. */
export const FIRST_WALLET = walletOf(sha256(utf8ToBytes("first coins")));

function walletOf(privateKey: Uint8Array): { readonly address: string; readonly key: string } {
  return {
    address: addressOfKey(secp256k1.getPublicKey(privateKey)),
    key: base58check.encode(Uint8Array.of(PRIVATE_KEY, ...privateKey, 1)),
  };
}

/** Whose coins a key in WIF form spends; nothing when it is none of this network. */
export function addressOfPrivateKey(key: string): string | undefined {
  try {
    const [version, ...bytes] = base58check.decode(key);
    if (version !== PRIVATE_KEY || (bytes.length !== 32 && !(bytes.length === 33 && bytes[32] === 1))) return undefined;
    return addressOfKey(secp256k1.getPublicKey(Uint8Array.from(bytes.slice(0, 32)), bytes.length === 33));
  } catch {
    return undefined;
  }
}

export function newAddress(): string {
  return addressOfKey(randomBytes(33));
}
