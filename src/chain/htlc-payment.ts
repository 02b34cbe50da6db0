/** To whoever knows a secret: the wallet pays authors like this. The script is the output itself, always 93 bytes long. */
import { hexToBytes, utf8ToBytes } from "@noble/hashes/utils.js";
import { fromBase58Check, toBase58Check } from "./address";
import { sha256 } from "./crypto";
import { activeNetwork } from "./networks";
import { OPS } from "./opcodes";
import {
  dataAt,
  derive,
  expectSeeds,
  expectTypes,
  hashOfAddress,
  NOTHING,
  refuse,
  sameHash,
  type Given,
  type Htlc,
  type Payment,
  type PaymentOptions,
} from "./payment";
import { compile, number } from "./script";
import { classify, types } from "./templates";

export function htlc(given: Given, { validate = true }: PaymentOptions = {}): Payment {
  expectSeeds(given, "address", "htlc", "hash", "output", "input", "pubkey", "signature");
  expectTypes(given, { hash: 20, output: 93 });
  const network = given.network ?? activeNetwork();
  const payment: Payment = derive(given, {
    name: () => "htlc",
    address: () => payment.hash && toBase58Check(payment.hash, network.scriptHash),
    hash: () => (given.address ? fromBase58Check(given.address).hash : undefined),
    output: () => given.htlc && lockScript(given.htlc),
    htlc: () => undefined,
    pubkey: () => dataAt(given.input, 1),
    signature: () => dataAt(given.input, 0),
    input: () => {
      if (!given.signature || !given.pubkey) return undefined;
      const { secret } = given.htlc ?? {};
      return compile([given.signature, given.pubkey, secret ? utf8ToBytes(secret) : NOTHING]);
    },
    witness: () => (payment.input ? [] : undefined),
  });
  if (!validate) return payment;

  const check = sameHash();
  if (given.address) check(hashOfAddress(given.address, network.scriptHash));
  if (given.hash) check(given.hash);
  if (given.output)
    refuse(given.output[0] !== OPS.OP_DUP || classify.output(given.output) !== types.HTLC, "Output is invalid");
  return payment;
}

function lockScript({ reciever, sender, lock, secret, secrethash }: Htlc): Uint8Array {
  return compile([
    OPS.OP_DUP,
    OPS.OP_IF,
    OPS.OP_SHA256,
    secret ? sha256(secret) : hashFromHex(secrethash),
    OPS.OP_EQUALVERIFY,
    OPS.OP_DUP,
    OPS.OP_HASH160,
    fromBase58Check(reciever).hash,
    OPS.OP_ELSE,
    number.encode(lock),
    OPS.OP_CHECKLOCKTIMEVERIFY,
    OPS.OP_DROP,
    OPS.OP_DUP,
    OPS.OP_HASH160,
    fromBase58Check(sender).hash,
    OPS.OP_ENDIF,
    OPS.OP_EQUALVERIFY,
    OPS.OP_CHECKSIG,
  ]);
}

function hashFromHex(text = ""): Uint8Array {
  if (!/^[\da-f]{64}$/i.test(text)) throw new TypeError("Expected a secret or its hash");
  return hexToBytes(text);
}
