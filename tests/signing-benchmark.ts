/** Measures what it costs to build and sign a transaction, beside its signatures alone. The benchmark prints the row. */
import { ECPair } from "../src/chain/ecpair";
import { payments } from "../src/chain/payments";
import { TransactionBuilder } from "../src/chain/transaction-builder";

const ROUNDS = 200;

export function benchmarkSigning(): readonly {
  readonly what: string;
  readonly measured: number;
  readonly budget: number;
}[] {
  const key = ECPair.fromPrivateKey(new Uint8Array(32).fill(1));
  const { output, address = "" } = payments.p2pkh({ pubkey: key.publicKey });
  const build = () => {
    const builder = new TransactionBuilder();
    for (const vout of [0, 1]) builder.addInput("ab".repeat(32), vout, undefined, output);
    for (const value of [1000, 2000, 3000]) builder.addOutput(address, value);
    for (const vin of [0, 1]) builder.sign(vin, key);
    builder.build().toHex();
  };
  const sign = () => {
    for (const byte of [1, 2]) key.sign(new Uint8Array(32).fill(byte));
  };
  time(build);
  const [whole, signatures] = [time(build), time(sign)];
  return [
    { what: "transaction of 2 inputs and 3 outputs, times its signatures", measured: whole / signatures, budget: 1.5 },
  ];
}

function time(work: () => void): number {
  const begin = performance.now();
  for (let round = 0; round < ROUNDS; round++) work();
  return performance.now() - begin;
}
