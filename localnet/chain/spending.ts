/** Acts and pays for people of the local network: makes the transactions that tests send. */
import { secp256k1 } from "@noble/curves/secp256k1.js";
import type { ChainNode, Person } from "../contract";
import { digestOf, word } from "./acts";
import { hex, keyScript } from "./scripts";
import { plainDigest } from "./signatures";
import { writeTransaction, type Input, type Transaction } from "./transaction";

export interface Spending {
  /** Base units by receiver. */
  readonly pays?: Readonly<Record<string, number>>;
  readonly act?: { readonly tag: string; readonly record: unknown };
  readonly time?: number;
  readonly lockTime?: number;
}

const COIN = 100_000_000;
const FEE = 1;

/** Spends the first coins that suffice and answers the signed transaction. */
export function spend(
  chain: ChainNode,
  { address, privateKey }: Pick<Person, "address" | "privateKey">,
  { pays = {}, act, time = chain.info().time, lockTime = 0 }: Spending,
): string {
  const wanted = Object.values(pays).reduce((sum, amount) => sum + amount, FEE);
  const inputs: Input[] = [];
  let found = 0;
  for (const { txid, vout, amount } of chain.unspent([address])) {
    if (found >= wanted) break;
    found += Math.round(amount * COIN);
    const sequence = lockTime === 0 ? 0xffff_ffff : 0xffff_fffe;
    inputs.push({ txid, vout, sequence, script: new Uint8Array(), witness: [] });
  }
  const outputs = [
    ...(act ? [{ value: 0, script: dataScript(act, address) }] : []),
    ...Object.entries(pays).map(([receiver, value]) => ({ value, script: keyScript(receiver) })),
    ...(found > wanted ? [{ value: found - wanted, script: keyScript(address) }] : []),
  ];
  const transaction: Transaction = { version: 2, time, inputs, outputs, lockTime };
  const key = secp256k1.getPublicKey(privateKey);
  const signed = inputs.map((input, place) => {
    const digest = plainDigest(transaction, place, keyScript(address));
    const signature = secp256k1.sign(digest, privateKey, { prehash: false, format: "der" });
    return { ...input, script: Buffer.concat([push(Buffer.concat([signature, Uint8Array.of(1)])), push(key)]) };
  });
  return hex(writeTransaction({ ...transaction, inputs: signed }));
}

function dataScript({ tag, record }: NonNullable<Spending["act"]>, address: string): Uint8Array {
  const { value } = record as { readonly value?: unknown };
  const score = value === undefined ? [] : [push(Buffer.from(`${address} ${word(value)}`))];
  return Buffer.concat([Uint8Array.of(0x6a), push(Buffer.from(tag)), push(digestOf(tag, record)), ...score]);
}

function push(data: Uint8Array): Uint8Array {
  return Buffer.concat([Uint8Array.of(...(data.length < 76 ? [data.length] : [0x4c, data.length])), data]);
}
