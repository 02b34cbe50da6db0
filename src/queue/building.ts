/** Makes the transaction of an act out of chosen coins. All of it happens at once: nobody else can take the same coins meanwhile. */
import { hexToBytes, utf8ToBytes } from "@noble/hashes/utils.js";
import { CodedError } from "../base/coded-error";
import type { ECPair } from "../chain/ecpair";
import { payments } from "../chain/payments";
import type { Transaction } from "../chain/transaction";
import { TransactionBuilder } from "../chain/transaction-builder";
import type { UnspentRecord } from "../net/wire";
import { digestOf } from "../payloads/digest";
import { tagOf, type Payload } from "../payloads/payload";
import { chooseInputs, splitChange, sumOf, takeFee, unitsOf, type Output } from "./coins";
import type { Options } from "./options";

export interface Plan {
  readonly inputs: readonly UnspentRecord[];
  readonly outputs: readonly Output[];
}

export interface PlanRequest {
  readonly payload: Payload;
  readonly options: Options;
  readonly candidates: readonly UnspentRecord[];
  /** Spent in any case, so that this transaction and an earlier one can't both count. */
  readonly first: UnspentRecord | undefined;
  /** Where change goes. */
  readonly change: string;
  readonly fee: number;
  readonly test: boolean;
  readonly mayBeTen: boolean;
  readonly random: () => number;
}

/** Fails with "short" when the coins don't suffice. */
export function plan(request: PlanRequest): Plan {
  const { payload, options, candidates, first, change, fee, test, mayBeTen, random } = request;
  const cost = options.amount?.(payload, test) ?? 0;
  const isIncluded = options.feeIncluded?.(payload) ?? false;
  const needed = options.burn || isIncluded ? cost : cost + fee;
  const inputs = chooseInputs(candidates, needed, random, first);
  const spendable = sumOf(inputs) - fee;
  if (sumOf(inputs) < needed) throw new CodedError("short");
  if (spendable <= 0) throw new CodedError("actions_totalAmountZero");

  const destinations = options.destination?.(payload);
  let outputs = destinations ? [...destinations] : splitChange(spendable, change, candidates.length, mayBeTen);
  if (isIncluded && outputs.length > 0) outputs = takeFee(outputs, fee);
  if (outputs.some(({ value }) => value <= 0)) throw new CodedError("actions_totalAmountZero");
  const paid = outputs.reduce((sum, { value }) => sum + value, 0);
  const rest = spendable - paid - (options.burn ? cost : 0);
  return { inputs, outputs: rest > 1 ? [...outputs, { address: change, value: rest }] : outputs };
}

export interface Keys {
  /** Of an address that coins lie at. */
  of(address: string): ECPair | undefined;
}

export interface BuildRequest extends Plan {
  readonly payload: Payload;
  readonly options: Options;
  readonly keys: Keys;
  /** Seconds by which the node's clock is ahead, and at which the act shall appear; 0 for now. */
  readonly timeDifference: number;
  readonly delayedTo: number;
}

export function build({
  payload,
  options,
  inputs,
  outputs,
  keys,
  timeDifference,
  delayedTo,
}: BuildRequest): Transaction {
  const builder = new TransactionBuilder();
  if (delayedTo) {
    builder.setLockTime(delayedTo + timeDifference);
    builder.setNTime(delayedTo);
  }
  builder.addNTime(timeDifference);
  // Without their values: acts that burn coins would look as if they paid an absurd fee
  for (const { txid, vout, scriptPubKey } of inputs)
    builder.addInput(txid, vout, delayedTo ? 0xffff_fffe : undefined, hexToBytes(scriptPubKey));
  const data = dataOf(payload, options);
  if (data) builder.addOutput(payments.embed({ data }).output ?? new Uint8Array(), 0);
  for (const { address, value } of outputs) builder.addOutput(address, value);
  for (const [vin, coin] of inputs.entries()) sign(builder, vin, coin, keys);
  return builder.build();
}

function dataOf(payload: Payload, options: Options): readonly Uint8Array[] | undefined {
  if (payload.serialize) {
    const extra = payload.opreturn?.();
    const pushes = [utf8ToBytes(tagOf(payload)), digestOf(payload.serialize())];
    return extra ? [...pushes, utf8ToBytes(extra)] : pushes;
  }
  const message = options.opreturn?.(payload);
  return message ? [utf8ToBytes(message)] : undefined;
}

/** Addresses that begin with Z or Y belong to the wallet and are spent by witnesses. */
function sign(builder: TransactionBuilder, vin: number, { address, amount }: UnspentRecord, keys: Keys): void {
  const isWallet = /^[YZ]/.test(address);
  const keyPair = keys.of(address);
  if (!keyPair) throw new CodedError(isWallet ? "unableSign:4" : "unableSign:1");
  if (!isWallet) {
    builder.sign({ prevOutScriptType: "p2pkh", vin, keyPair });
    return;
  }
  const redeemScript = payments.p2wpkh({ pubkey: keyPair.publicKey }).output;
  builder.sign({ prevOutScriptType: "p2sh-p2wpkh", vin, keyPair, redeemScript, witnessValue: unitsOf(amount) });
}
