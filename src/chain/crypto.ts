/** The hashes of the chain, and the text form with a checksum that addresses and keys share. */
import { ripemd160 as ripemd, sha1 as sha } from "@noble/hashes/legacy.js";
import { sha256 as sha2 } from "@noble/hashes/sha2.js";
import { createBase58check } from "@scure/base";

/** A text stands for its bytes in UTF-8. */
type Data = Uint8Array | string;

export function sha1(data: Data): Uint8Array {
  return sha(bytesOf(data));
}

export function sha256(data: Data): Uint8Array {
  return sha2(bytesOf(data));
}

export function ripemd160(data: Data): Uint8Array {
  return ripemd(bytesOf(data));
}

/** Of public keys and scripts, for addresses. */
export function hash160(data: Data): Uint8Array {
  return ripemd(sha256(data));
}

/** Of transactions and what they carry. */
export function hash256(data: Data): Uint8Array {
  return sha2(sha256(data));
}

/** Bytes as text, with a checksum of four bytes at the end. */
export const base58check = createBase58check(sha2);

function bytesOf(data: Data): Uint8Array {
  return typeof data === "string" ? new TextEncoder().encode(data) : data;
}
