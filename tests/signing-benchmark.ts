/** Measures what it costs to build and sign a transaction, beside its signatures alone. The benchmark prints the row. */
import { ECPair } from "../src/chain/ecpair";
import { payments } from "../src/chain/payments";
import { TransactionBuilder } from "../src/chain/transaction-builder";

const ROUNDS = 15;
/** Code gets faster while it runs. So many rounds don't count. */
const FIRST_ROUNDS = 45;

export function benchmarkSigning(): readonly {
  readonly what: string;
  readonly measured: number;
  readonly budget: number;
}[] {
  const keyPair = ECPair.fromPrivateKey(new Uint8Array(32).fill(1));
  const { output, address = "" } = payments.p2pkh({ pubkey: keyPair.publicKey });
  const build = () => {
    const builder = new TransactionBuilder();
    for (const vout of [0, 1]) builder.addInput("ab".repeat(32), vout, undefined, output);
    for (const value of [1000, 2000, 3000]) builder.addOutput(address, value);
    for (const vin of [0, 1]) builder.sign({ prevOutScriptType: "p2pkh", vin, keyPair });
    builder.build().toHex();
  };
  const sign = () => {
    for (const byte of [1, 2]) keyPair.sign(new Uint8Array(32).fill(byte));
  };
  for (let round = 0; round < FIRST_ROUNDS; round++) time(build);
  // In turns and the middle of all, so that a busy moment counts for neither
  const ratios = Array.from({ length: ROUNDS }, () => time(build) / time(sign)).toSorted((a, b) => a - b);
  const measured = ratios[Math.floor(ROUNDS / 2)] ?? NaN;
  return [{ what: "transaction of 2 inputs and 3 outputs, times its signatures", measured, budget: 1.2 }];
}

function time(work: () => void): number {
  const begin = performance.now();
  for (let run = 0; run < 40; run++) work();
  return performance.now() - begin;
}
