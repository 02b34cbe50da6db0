/** A payment to the hash of a script that a secret opens. The secret comes from a key and a transaction. */
import { bytesToHex } from "@noble/hashes/utils.js";
import { fromBase58Check } from "./address";
import { sha256 } from "./crypto";
import { payments } from "./payments";
import type { Payment } from "./payment";
import { fromASM, number } from "./script";

export class HTLS {
  hash(key: string, txid: string): string {
    return repeated(`${repeated(key)}_${txid}`, 10);
  }

  createPayment(key: string, txid: string, lock: number, reciever: string, sender: string): Payment {
    const secretHash = bytesToHex(sha256(this.hash(key, txid)));
    const [to, from] = [reciever, sender].map((address) => bytesToHex(fromBase58Check(address).hash));
    const asm =
      `OP_IF OP_SHA256 ${secretHash} OP_EQUALVERIFY OP_DUP OP_HASH160 ${to} ` +
      `OP_ELSE ${bytesToHex(number.encode(lock)) || "OP_0"} OP_CHECKLOCKTIMEVERIFY OP_DROP OP_DUP OP_HASH160 ${from} ` +
      "OP_ENDIF OP_EQUALVERIFY OP_CHECKSIG";
    return payments.p2sh({ redeem: { output: fromASM(asm) } });
  }
}

function repeated(text: string, times = 100): string {
  let hash = sha256(text);
  for (let time = 1; time < times; time++) hash = sha256(hash);
  return bytesToHex(hash);
}
