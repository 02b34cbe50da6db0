/** Checks the proof that the person behind an address asks. */
import { secp256k1 } from "@noble/curves/secp256k1.js";
import { sha256 } from "@noble/hashes/sha2.js";
import type { AddressSignature } from "../../src/net/wire/proxy";
import { addressOfKey } from "../chain/scripts";
import { Refusal } from "../contract";

/** What is signed for a proxy that gave no session, and on its socket. */
const NO_SESSION = "diduruvirerove";
const NONCE = /^date=(\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d\.\d{3}Z),exp=([1-9]\d*),s=((?:[\da-f]{2})+)$/;

/**
 * Answers the address, or refuses with what is wrong. The time is this computer's, not that of the world's clock, which tests of the chain
 * hold still.
 */
export function signer(proof: unknown, session: string): string {
  if (typeof proof !== "object" || proof === null) throw refusal("is missing");
  const { nonce = "", signature = "", pubkey = "", address = "", v } = proof as Partial<AddressSignature>;
  const [, date = "", exp = "", context = ""] = NONCE.exec(nonce) ?? [];
  if (v !== 1 || context === "") throw refusal("has a nonce of another form");
  if (Math.abs(Date.now() - Date.parse(date)) > Number(exp) * 1000) throw refusal("is too old or of the future");
  if (![session, NO_SESSION].includes(Buffer.from(context, "hex").toString("latin1")))
    throw refusal("was made for another session");
  if (!/^(?:[\da-f]{66}|[\da-f]{130})$/.test(pubkey) || !/^[\da-f]{128}$/.test(signature))
    throw refusal("has a key or number of another form");
  const publicKey = Buffer.from(pubkey, "hex");
  if (addressOfKey(publicKey) !== address) throw refusal("comes from the key of another address");
  if (!isSigned(signature, nonce, publicKey)) throw refusal("does not fit its nonce");
  return address;
}

function isSigned(signature: string, nonce: string, publicKey: Uint8Array): boolean {
  try {
    return secp256k1.verify(Buffer.from(signature, "hex"), sha256(Buffer.from(nonce)), publicKey, { prehash: false });
  } catch {
    return false;
  }
}

function refusal(fault: string): Refusal {
  return new Refusal(401, `The signature ${fault}`);
}
