/** Reads transactions as payments: what came to the owner of some addresses, what left, and what only moved. Loaded by the first list of them. */
import { unitsOf } from "../base/amounts";
import { isLocked } from "../net/locked-output";
import type { TransactionRecord } from "../net/wire/records";
import { tagOf } from "../payloads/payload";
import type { Action } from "../queue/action";
import { confirmationsOf } from "../queue/coins";
import type { Payment } from "./payments";
import { messageOf } from "./transaction-words";

interface Flow {
  /** Where the coins come from. */
  readonly from: readonly string[];
  /** And where they go, in base units. */
  readonly outputs: readonly { readonly address: string; readonly value: number }[];
}

/** Acts whose coins go to nobody: they are missing among the outputs. */
const BURNING: readonly string[] = ["contentBoost", "miniapp"];

function flowOf({ from, outputs }: Flow, own: readonly string[]) {
  const isOurs = from.some((address) => own.includes(address));
  const counted = outputs.filter(({ address }) => own.includes(address) !== isOurs);
  const people = new Set(isOurs ? counted.map(({ address }) => address) : from);
  people.delete("");
  const amount = sumOf(counted);
  // Words that travel with the coins are an output to nobody
  const moved =
    amount > 0 ? 0 : sumOf(outputs.filter(({ address }) => own.includes(address) && !from.includes(address)));
  if (counted.length === 0 || moved > 0) return { direction: "change", amount: moved, people: [...people] } as const;
  return { direction: isOurs ? "out" : "in", amount, people: [...people] } as const;
}

/** `spent`: base units of each input, where they are known. */
export function confirmed(record: TransactionRecord, own: readonly string[], spent?: readonly number[]): Payment {
  const { txid, nTime, vin, vout, coinstake } = record;
  const flow: Flow = {
    from: vin.flatMap(({ address }) => address ?? []),
    outputs: vout.map(({ value, scriptPubKey }) => ({
      address: scriptPubKey.addresses[0] ?? "",
      value: unitsOf(value),
    })),
  };
  const words = messageOf(record);
  const tag = vout.some(({ scriptPubKey }) => scriptPubKey.addresses[0] === "") ? words : "";
  // Whatever words come with them, locked coins are no gift and pay for nothing
  const act = vout.some(isLocked) ? "htls" : tag;
  const moved = flowOf(flow, own);
  const payment: Payment = {
    txid,
    relay: false,
    confirmations: confirmationsOf(record),
    time: new Date(nTime * 1000),
    message: act ? "" : words,
    act,
    reward: "",
    ...moved,
  };
  const isOwn = ({ address = "" }: { readonly address?: string }) => own.includes(address);
  const isOurs = vin.some(isOwn);
  if (coinstake || vin[0]?.coinbase !== undefined) {
    if (!isOurs) return { ...payment, people: [], reward: "prize" };
    // Whoever keeps coins gets them back with more, and pays the prizes of others with it
    const kept = spent?.filter((_, place) => isOwn(vin[place] ?? {})).reduce((sum, value) => sum + value, 0);
    const amount = kept === undefined ? undefined : Math.max(0, sumOf(flow.outputs.filter(isOwn)) - kept);
    return { ...payment, direction: "in", amount, people: [], reward: "staking" };
  }
  if (!isOurs || !BURNING.includes(act)) return payment;
  if (!spent) return { ...payment, direction: "out", amount: undefined };
  const burnt = spent.reduce((sum, value) => sum + value, 0) - sumOf(flow.outputs);
  // Whatever burns nothing has paid its fee all the same
  return burnt > 1 ? { ...payment, direction: "out", amount: moved.amount + burnt } : payment;
}

function sumOf(coins: readonly { readonly value: number }[]): number {
  return coins.reduce((sum, { value }) => sum + value, 0);
}

/** Nothing when it has nothing to do with the addresses. */
export function pending(action: Action, own: readonly string[]): Payment | undefined {
  const { account, object, options, inputs, outputs, transaction, added } = action;
  const sources = inputs.length > 0 ? inputs.map(({ address }) => address) : (options.addresses?.(object) ?? []);
  const from = sources.length > 0 ? sources : [account.address];
  const paid =
    outputs.length > 0
      ? outputs.map(({ address, amount }) => ({ address, value: unitsOf(amount) }))
      : (options.destination?.(object) ?? []);
  if (![...from, ...paid.map(({ address }) => address)].some((address) => own.includes(address))) return undefined;
  // Nodes list the data of an act as an output to nobody
  const message = options.opreturn?.(object) ?? "";
  const data = object.serialize || message ? [{ address: "", value: 0 }] : [];
  const flow = flowOf({ from, outputs: [...data, ...paid] }, own);
  const burnt = options.burn ? account.parent.orders.costOf(object) : 0;
  return {
    txid: transaction ?? action.id,
    relay: transaction === null,
    confirmations: 0,
    time: added,
    message,
    act: object.serialize || object.type === "htls" ? tagOf(object) : "",
    reward: "",
    ...flow,
    amount: flow.amount + burnt,
  };
}
