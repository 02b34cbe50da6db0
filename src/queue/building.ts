/**
 * Makes the transaction of an act out of chosen coins. All of it happens at once: nobody else can take the same coins
 * meanwhile.
 */
import { hexToBytes, utf8ToBytes } from "@noble/hashes/utils.js";
import { unitsOf } from "../base/amounts";
import { CodedError } from "../base/coded-error";
import type { ECPair } from "../chain/ecpair";
import { payments } from "../chain/payments";
import type { Transaction } from "../chain/transaction";
import { TransactionBuilder } from "../chain/transaction-builder";
import type { UnspentRecord } from "../net/wire/records";
import { digestOf } from "../payloads/digest";
import { tagOf, type Payload } from "../payloads/payload";
import { chooseInputs, isOfWallet, isSame, leastOf, splitChange, sumOf, takeFee, type Output } from "./coins";
import type { Options } from "./options";
import { Unproven, type ProvenCoins } from "./proven-coins";

/** Says that the act waits for what the network knows of the coins. */
const NOT_PROVEN = "actions_inputs_not_updated";

export interface Plan {
  readonly inputs: readonly UnspentRecord[];
  readonly outputs: readonly Output[];
}

export interface PlanRequest {
  readonly payload: Payload;
  readonly options: Options;
  readonly candidates: readonly UnspentRecord[];
  readonly proofs: Pick<ProvenCoins, "among" | "openAmong">;
  /** Spent in any case, so that this transaction and an earlier one can't both count. */
  readonly first: readonly UnspentRecord[];
  /** Where change goes. */
  readonly change: string;
  readonly fee: number;
  readonly test: boolean;
  readonly mayBeTen: boolean;
  readonly random: () => number;
}

/** Fails with "short" when the coins don't suffice, and with `Unproven` when some have to be proven first. */
export function plan(request: PlanRequest): Plan {
  const { payload, options, candidates, change, fee, test, mayBeTen } = request;
  const cost = options.amount?.(payload, test) ?? 0;
  const isIncluded = options.feeIncluded?.(payload) ?? false;
  const needed = options.burn || isIncluded ? cost : cost + fee;
  const inputs = choose(request, needed);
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

/** Spends proven coins only. */
function choose({ candidates, first, random, proofs }: PlanRequest, needed: number): UnspentRecord[] {
  const proven = proofs.among(candidates);
  const open = proofs.openAmong(candidates);
  const provenFirst = first.flatMap((coin) => proven.find((other) => isSame(coin, other)) ?? []);
  if (provenFirst.length < first.length) {
    const unproven = first.filter((coin) => open.includes(coin));
    throw unproven.length > 0 ? new Unproven(unproven) : new CodedError(NOT_PROVEN);
  }

  const inputs = chooseInputs(candidates, needed, random, provenFirst, proven);
  if (open.length > 0 && sumOf(inputs) < leastOf(candidates, needed)) {
    const wanted = chooseInputs(candidates, needed, random, provenFirst, [...proven, ...open]);
    throw new Unproven(wanted.filter((coin) => open.includes(coin)));
  }
  if (sumOf(inputs) < Math.max(needed, 1) && proven.length < candidates.length) throw new CodedError(NOT_PROVEN);
  return inputs;
}

export interface Keys {
  /** The key for the coins at this address. */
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
  for (const { address, value, script } of outputs)
    builder.addOutput(script === undefined ? address : hexToBytes(script), value);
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

function sign(builder: TransactionBuilder, vin: number, coin: UnspentRecord, keys: Keys): void {
  const isWallet = isOfWallet(coin);
  const keyPair = keys.of(coin.address);
  if (!keyPair) throw new CodedError(isWallet ? "unableSign:4" : "unableSign:1");
  if (!isWallet) {
    builder.sign({ prevOutScriptType: "p2pkh", vin, keyPair });
    return;
  }
  const redeemScript = payments.p2wpkh({ pubkey: keyPair.publicKey }).output;
  builder.sign({ prevOutScriptType: "p2sh-p2wpkh", vin, keyPair, redeemScript, witnessValue: unitsOf(coin.amount) });
}
