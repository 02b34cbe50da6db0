/** Digests of what an act says: the one that its transaction carries, and one that tells whether an edit changes anything. */
import { bytesToHex } from "@noble/hashes/utils.js";
import { hash256, sha256 } from "../chain/crypto";

export function digestOf(serialization: string): Uint8Array {
  return hash256(serialization);
}

export function fingerprint(serialization: string): string {
  return bytesToHex(sha256(serialization));
}
