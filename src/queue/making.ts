/** Makes an act's next transaction: chooses its fee and coins, and with them marked as taken before anybody else gets a turn. */
import { COIN } from "../base/amounts";
import { CodedError, codeOf } from "../base/coded-error";
import type { Transaction } from "../chain/transaction";
import type { UnspentRecord } from "../net/wire/records";
import type { Action } from "./action";
import type { Attempts } from "./attempts";
import { build, plan } from "./building";
import { isSame } from "./coins";
import { Unproven } from "./proven-coins";

export interface Prepared {
  readonly tx: Transaction;
  /** Coins. */
  readonly calculatedFee: number;
}

export interface Making {
  /** Base units; 0 when it is to be worked out. */
  readonly fee: number;
  /** From fresh coins. */
  readonly retry?: boolean;
  /** It goes out at once. */
  readonly send?: boolean;
}

const MOST_FEE_RATE = 1249.5;
const MOST_FEE = 0.0999 * COIN;

/** `kept`: other windows and later starts know of it. */
export async function makeNext(
  action: Action,
  attempts: Attempts,
  { fee: given, retry = false, send = false }: Making,
): Promise<Prepared & { readonly kept: boolean }> {
  const { account, options, object } = action;
  const { parent } = account;
  const own = options.addresses?.(object) ?? [];
  const addresses = own.length > 0 ? own : [account.address];
  const candidatesOf = () => {
    // The acts before it may have spent coins of another of the person's addresses
    const shared = parent.orders.sharedWith(action);
    const places = [...addresses, ...shared.map(({ address }) => address)];
    return account
      .getActualUnspents(options.registers ? "withUnconfirmed" : "ready", places, action)
      .filter((coin) => addresses.includes(coin.address) || shared.some((other) => isSame(other, coin)));
  };
  /** Its own comes first. */
  const sharedAmong = (candidates: readonly UnspentRecord[]) =>
    parent.orders.sharedWith(action).flatMap((coin) => candidates.find((other) => isSame(coin, other)) ?? []);
  if (retry || candidatesOf().length === 0) await account.updateUnspents(retry ? 0 : 60);
  // Without the coins that it shares with the acts before it, both could count
  const shared = parent.orders.sharedWith(action);
  if (send && (shared.length === 0 || sharedAmong(candidatesOf()).length < shared.length)) {
    // Nobody has looked for coins of addresses that aren't known. Right after the start that passes; a typed key only ever knows its own
    const known = account.allAddresses();
    if (!shared.every(({ address }) => known.includes(address)))
      throw new CodedError(parent.host.walletAddresses ? "actions_inputs_not_updated" : "actions_needsAccount");
    if (await parent.orders.isDoneBefore(action)) throw action.refuse("actions_collision");
  }
  const isByRate = given === 0 && (options.calculateFee?.(object) ?? false);
  const rate = isByRate ? await parent.estimateFee() : 0;
  let tried = 0;

  const work = (): Prepared & { readonly kept: boolean } => {
    if (send) {
      // Another window may have been quicker
      if (action.completed || action.rejected !== null) throw new CodedError(action.rejected ?? "actions_completed");
      if (action.transaction || attempts.isSentElsewhere || attempts.hasNews)
        throw new CodedError("actions_alreadySending");
      const isDone = !action.mayBeOut && parent.orders.isDoneBeside(action);
      if (isDone || action.isReplaced === true) throw action.refuse("actions_collision");
      if (action.isReplaced) throw new CodedError("actions_alreadySending");
      // Arriving later, what it takes the place of would undo it
      const isBefore = (older: Action) => older.isBeingSent && older.isReplaced !== false;
      if (account.getActions(object.type, isBefore).some((older) => options.replaces?.(object, older.object)))
        throw new CodedError("actions_alreadySending");
      // The device may have slept since the step began. Once it has left, nobody can call it back
      if (action.isTooLate) throw action.refuse("actions_rejectedByTime");
    }
    const candidates = candidatesOf();
    // One coin stays the same in all attempts, so that only one of them can ever count
    const before = sharedAmong(candidates);
    // It comes first, and what it takes the place of can't arrive after it
    const replaced = account.getActions(object.type, (older) => older.givesWayTo(action));
    const isOfReplaced = (coin: UnspentRecord) => replaced.some(({ inputs }) => isSame(inputs[0] ?? {}, coin));
    const first = before.length > 0 ? before : candidates.filter(isOfReplaced);
    const hasOwn = first.some((coin) => isSame(action.inputs[0] ?? {}, coin));
    if (send && attempts.open.length > 0 && !hasOwn) throw new CodedError("actions_alreadySending");
    if (send && first.length < parent.orders.sharedWith(action).length && parent.orders.mayBeBefore(action))
      throw new CodedError("actions_inputs_not_updated");
    if (candidates.length === 0) throw new CodedError(account.whyNothing(addresses));
    const common = {
      payload: object,
      options,
      candidates,
      proofs: parent.proofs,
      first,
      // What is left of the account's own coins stays there: its posts are paid with them
      change: first.some(({ address }) => address === account.address)
        ? account.address
        : (addresses[0] ?? account.address),
      test: parent.host.test,
      mayBeTen: !account.wasdvii,
      random: () => parent.host.random(),
    };
    const make = (fee: number) => {
      tried = fee;
      const planned = plan({ ...common, fee });
      const timeDifference = parent.host.timeDifference();
      const tx = build({
        ...planned,
        payload: object,
        options,
        keys: account,
        timeDifference,
        delayedTo: action.delayedTo,
      });
      return { ...planned, tx, fee };
    };
    let made = make(given || (isByRate ? 0 : 1));
    // With its fee a transaction may need one more coin, which costs again
    for (let round = isByRate ? 0 : 4; round < 4; round++) {
      const fee = feeFor(made.tx.virtualSize(), rate);
      if (made.fee >= fee) break;
      made = make(fee);
    }
    action.estimatedFee = made.fee / COIN;
    const kept = send ? attempts.begin(made.tx.getId(), made.inputs, made.outputs) : true;
    if (send) parent.proofs.keep(made.tx, made.inputs);
    return { tx: made.tx, calculatedFee: made.fee / COIN, kept };
  };

  try {
    return send ? await account.inTurn(work) : work();
  } catch (error) {
    if (error instanceof Unproven) {
      await parent.proofs.prove(error.coins);
      return makeNext(action, attempts, { fee: given, retry, send });
    }
    if (codeOf(error) !== "short") throw error;
    if (!retry) return makeNext(action, attempts, { fee: given, retry: true, send });
    // Whoever lacks only the fee would wait for nothing
    const fee = options.burn || options.feeIncluded?.(object) ? 0 : tried;
    const isPoor = account.balanceOf(addresses) < (options.amount?.(object, parent.host.test) ?? 0) + fee;
    const kind = options.burn ? "actions_totalAmountSmaller_amount" : "actions_totalAmountSmaller_amount_fee";
    throw new CodedError(isPoor ? kind : `${kind}_wait`, { cause: error });
  }
}

function feeFor(size: number, rate: number): number {
  return Math.round(Math.min(size * Math.min(rate * COIN, MOST_FEE_RATE), MOST_FEE));
}
