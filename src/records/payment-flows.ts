/** Reads transactions as payments: what came to the owner of some addresses, what left, and what only moved. Loaded by the first list of them. */
import { unitsOf } from "../base/amounts";
import type { TransactionRecord } from "../net/wire/records";
import type { Action } from "../queue/action";
import { confirmationsOf } from "../queue/coins";
import type { Payment } from "./payments";

interface Flow {
  /** Where the coins come from. */
  readonly from: readonly string[];
  /** And where they go, in base units. */
  readonly outputs: readonly { readonly address: string; readonly value: number }[];
}

function flowOf({ from, outputs }: Flow, own: readonly string[]): Pick<Payment, "direction" | "amount"> {
  const isOurs = from.some((address) => own.includes(address));
  const counted = outputs.filter(({ address }) => own.includes(address) !== isOurs);
  const amount = counted.reduce((sum, { value }) => sum + value, 0);
  return { direction: counted.length === 0 ? "change" : isOurs ? "out" : "in", amount };
}

export function confirmed(record: TransactionRecord, own: readonly string[]): Payment {
  const { txid, nTime, vin, vout } = record;
  const flow: Flow = {
    from: vin.flatMap(({ address }) => address ?? []),
    outputs: vout.map(({ value, scriptPubKey }) => ({
      address: scriptPubKey.addresses[0] ?? "",
      value: unitsOf(value),
    })),
  };
  return {
    txid,
    relay: false,
    confirmations: confirmationsOf(record),
    time: new Date(nTime * 1000),
    ...flowOf(flow, own),
  };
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
  const data = object.serialize || options.opreturn?.(object) ? [{ address: "", value: 0 }] : [];
  const flow = flowOf({ from, outputs: [...data, ...paid] }, own);
  return { txid: transaction ?? action.id, relay: transaction === null, confirmations: 0, time: added, ...flow };
}
