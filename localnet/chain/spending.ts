/** Acts and pays for people of the local network: makes the transactions that tests send. */
import { secp256k1 } from "@noble/curves/secp256k1.js";
import type { UnspentRecord } from "../../src/net/wire/records";
import type { ChainNode, Person } from "../contract";
import { digestOf, word } from "./acts";
import { RESTS } from "./chain";
import { hex, scriptOf } from "./scripts";
import { plainDigest } from "./signatures";
import { writeTransaction, type Input, type Output, type Transaction } from "./transaction";

export interface Spending {
  /** Base units by receiver. */
  readonly pays?: Readonly<Record<string, number>>;
  readonly act?: {
    readonly tag: string;
    readonly record: unknown;
    /** Whose work is scored. */
    readonly scored?: string;
  };
  /** Words that travel with the coins. */
  readonly message?: string;
  readonly time?: number;
  readonly lockTime?: number;
}
type Owner = Pick<Person, "address" | "privateKey">;

const COIN = 100_000_000;
/** Payments pay for their size; this is enough for six inputs. */
export const FEES = { act: 1, payment: 100_000 };

/** Spends the first coins that suffice and answers the signed transaction. */
export function spend(
  chain: ChainNode,
  owner: Owner,
  { pays = {}, act, message, time = chain.info().time, lockTime = 0 }: Spending,
): string {
  const amounts = Object.values(pays);
  const wanted = amounts.reduce((sum, amount) => sum + amount, amounts.length > 0 ? FEES.payment : FEES.act);
  const inputs: Input[] = [];
  let found = 0;
  for (const { txid, vout, amount } of chain.unspent([owner.address]).filter(hasRested)) {
    if (found >= wanted) break;
    found += Math.round(amount * COIN);
    const sequence = lockTime === 0 ? 0xffff_ffff : 0xffff_fffe;
    inputs.push({ txid, vout, sequence, script: new Uint8Array(), witness: [] });
  }
  const outputs = [
    ...(act ? [announce(act)] : []),
    ...(message ? [{ value: 0, script: Buffer.concat([Uint8Array.of(0x6a), push(Buffer.from(message))]) }] : []),
    ...Object.entries(pays).map(([receiver, value]) => ({ value, script: scriptOf(receiver) })),
    ...(found > wanted ? [{ value: found - wanted, script: scriptOf(owner.address) }] : []),
  ];
  return hex(writeTransaction(sign({ version: 2, time, inputs, outputs, lockTime }, owner)));
}

/** Signs every input as the owner of what it spends. */
export function sign(transaction: Transaction, { address, privateKey }: Owner): Transaction {
  const key = secp256k1.getPublicKey(privateKey);
  const inputs = transaction.inputs.map((input, place) => {
    const digest = plainDigest(transaction, place, scriptOf(address));
    const signature = secp256k1.sign(digest, privateKey, { prehash: false, format: "der" });
    return { ...input, script: Buffer.concat([push(Buffer.concat([signature, Uint8Array.of(1)])), push(key)]) };
  });
  return { ...transaction, inputs };
}

function hasRested({ confirmations, coinstake, tessarinetx }: UnspentRecord): boolean {
  return confirmations >= RESTS[coinstake ? "reward" : tessarinetx ? "act" : "payment"];
}

/** The output that stands first in an act's transaction. */
export function announce({ tag, record, scored = "" }: NonNullable<Spending["act"]>): Output {
  const { value } = record as { readonly value?: unknown };
  const score = value === undefined ? [] : [push(Buffer.from(`${scored} ${word(value)}`))];
  const data = [push(Buffer.from(tag)), push(digestOf(tag, record)), ...score];
  return { value: 0, script: Buffer.concat([Uint8Array.of(0x6a), ...data]) };
}

function push(data: Uint8Array): Uint8Array {
  return Buffer.concat([Uint8Array.of(...(data.length < 76 ? [data.length] : [0x4c, data.length])), data]);
}
