/**
 * Makes an act's next transaction: works out the fee, chooses the coins, and notes in the same turn that they are
 * taken, before any other act or tab can choose them.
 */
import { COIN } from "../base/amounts";
import { CodedError, codeOf, type ErrorCode } from "../base/coded-error";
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
  /** The coins are loaded anew before. */
  readonly retry?: boolean;
  /** It is about to be sent. Otherwise only its fee is wanted, and nothing is noted. */
  readonly send?: boolean;
}

const MOST_FEE_RATE = 1249.5;
const MOST_FEE = 0.0999 * COIN;

/** `kept`: it could be stored, so other tabs and later starts know of it. */
type Made = Prepared & { readonly kept: boolean };

export async function makeNext(action: Action, attempts: Attempts, making: Making): Promise<Made> {
  const { account, options, object } = action;
  const { parent } = account;
  const { fee, retry = false, send = false } = making;
  // Nodes refuse what carries the time of a wrong clock
  if (send && parent.host.knowsTime) await parent.host.knowsTime();
  if (retry || candidatesFor(action).length === 0) await account.updateUnspents(retry ? 0 : 60);
  if (send) await checkShared(action);
  const isByRate = fee === 0 && (options.calculateFee?.(object) ?? false);
  const rate = isByRate ? await parent.estimateFee() : undefined;
  const tried = { fee: 0 };

  const work = (): Made => {
    if (send) checkOthers(action, attempts);
    const candidates = candidatesFor(action);
    const first = firstAmong(candidates, action);
    if (send) checkFirst(first, action, attempts);
    if (candidates.length === 0) throw new CodedError(account.whyNothing(placesOf(action)));
    const { tx, inputs, outputs, fee: paid } = makeWithFee(action, { candidates, first, fee, rate, tried });
    action.estimatedFee = paid / COIN;
    const kept = send ? attempts.begin(tx.getId(), inputs, outputs) : true;
    if (send) parent.proofs.keep(tx, inputs);
    return { tx, calculatedFee: paid / COIN, kept };
  };

  try {
    return send ? await account.inTurn(work) : work();
  } catch (error) {
    if (error instanceof Unproven) {
      await parent.proofs.prove(error.coins);
      return makeNext(action, attempts, making);
    }
    if (codeOf(error) !== "short") throw error;
    if (!retry) return makeNext(action, attempts, { ...making, retry: true });
    throw new CodedError(whyShort(action, tried.fee), { cause: error });
  }
}

/** Whose coins it may spend. */
function placesOf({ account, options, object }: Action): readonly string[] {
  const own = options.addresses?.(object) ?? [];
  return own.length > 0 ? own : [account.address];
}

function candidatesFor(action: Action): readonly UnspentRecord[] {
  const { account, options } = action;
  const addresses = placesOf(action);
  // It has to share a coin with refused acts before it, which may have spent one at another of the person's addresses
  const shared = account.parent.orders.sharedWith(action);
  const places = [...addresses, ...shared.map(({ address }) => address)];
  return account
    .getActualUnspents(options.registers ? "withUnconfirmed" : "ready", places, action)
    .filter((coin) => addresses.includes(coin.address) || shared.some((other) => isSame(other, coin)));
}

/** The candidates that it has to share with earlier attempts and refused acts. Its own attempts' coin comes first. */
function sharedAmong(candidates: readonly UnspentRecord[], action: Action): readonly UnspentRecord[] {
  const shared = action.account.parent.orders.sharedWith(action);
  return shared.flatMap((coin) => candidates.find((other) => isSame(coin, other)) ?? []);
}

/**
 * If a coin is gone that it has to share with a refused act, that act may have arrived after all. Then this one must
 * not be sent: without the shared coin both could count.
 */
async function checkShared(action: Action): Promise<void> {
  const { account } = action;
  const { host, orders } = account.parent;
  const shared = orders.sharedWith(action);
  if (shared.length > 0 && sharedAmong(candidatesFor(action), action).length === shared.length) return;
  // The shared coin lies at an address that isn't known here, so nobody has looked for it. Just after the start that
  // passes: wait. With a typed key it never does: the account itself has to sign in
  const known = account.allAddresses();
  if (!shared.every(({ address }) => known.includes(address)))
    throw new CodedError(host.walletAddresses ? "actions_inputs_not_updated" : "actions_needsAccount");
  if (await orders.isDoneBefore(action)) throw action.refuse("actions_collision");
}

/** Fails if another tab has got further with this act, or another act has taken its place. */
function checkOthers(action: Action, attempts: Attempts): void {
  const { account, options, object } = action;
  if (action.completed || action.rejected !== null) throw new CodedError(action.rejected ?? "actions_completed");
  if (action.transaction || attempts.isSentElsewhere || attempts.hasNews)
    throw new CodedError("actions_alreadySending");
  const isDone = !action.mayBeOut && account.parent.orders.isDoneBeside(action);
  if (isDone || action.isReplaced === true) throw action.refuse("actions_collision");
  if (action.isReplaced) throw new CodedError("actions_alreadySending");
  // An older act that is still being sent might arrive after this one and undo it
  const isBefore = (older: Action) => older.isBeingSent && older.isReplaced !== false;
  if (account.getActions(object.type, isBefore).some((older) => options.replaces?.(object, older.object)))
    throw new CodedError("actions_alreadySending");
  // The device may have slept since the step began. Once the transaction has left, nobody can call it back
  if (action.isTooLate) throw action.refuse("actions_rejectedByTime");
}

/**
 * The coins that an act spends in any case: one coin stays the same in all attempts, so that only one of them can ever
 * count.
 */
function firstAmong(candidates: readonly UnspentRecord[], action: Action): readonly UnspentRecord[] {
  const shared = sharedAmong(candidates, action);
  if (shared.length > 0) return shared;
  // If it spends a coin of the older act that it replaces, that one can't arrive any more
  const replaced = action.account.getActions(action.object.type, (older) => older.givesWayTo(action));
  return candidates.filter((coin) => replaced.some(({ inputs }) => isSame(inputs[0] ?? {}, coin)));
}

function checkFirst(first: readonly UnspentRecord[], action: Action, attempts: Attempts): void {
  const { orders } = action.account.parent;
  const hasOwn = first.some((coin) => isSame(action.inputs[0] ?? {}, coin));
  if (attempts.open.length > 0 && !hasOwn) throw new CodedError("actions_alreadySending");
  if (first.length < orders.sharedWith(action).length && orders.mayBeBefore(action))
    throw new CodedError("actions_inputs_not_updated");
}

interface Means {
  readonly candidates: readonly UnspentRecord[];
  readonly first: readonly UnspentRecord[];
  /** Base units; 0 when it is to be worked out. */
  readonly fee: number;
  /** Coins for a virtual byte, if the fee follows the size. */
  readonly rate: number | undefined;
  /** The fee of the latest plan, also when there weren't enough coins for it. */
  readonly tried: { fee: number };
}

function makeWithFee(action: Action, { candidates, first, fee: given, rate, tried }: Means) {
  const { account, options, object: payload, delayedTo } = action;
  const { host, proofs } = account.parent;
  const common = {
    payload,
    options,
    candidates,
    proofs,
    first,
    // Change of the account's own coins stays there: its posts are paid with them
    change: first.some(({ address }) => address === account.address)
      ? account.address
      : (placesOf(action)[0] ?? account.address),
    test: host.test,
    mayBeTen: !account.wasdvii,
    random: () => host.random(),
  };
  const make = (fee: number) => {
    tried.fee = fee;
    const planned = plan({ ...common, fee });
    const timeDifference = host.timeDifference();
    const tx = build({ ...planned, payload, options, keys: account, timeDifference, delayedTo });
    return { ...planned, tx, fee };
  };
  if (rate === undefined) return make(given || 1);
  let made = make(0);
  // With its fee a transaction may need one more coin, which costs again
  for (let round = 0; round < 4; round++) {
    const fee = feeFor(made.tx.virtualSize(), rate);
    if (made.fee >= fee) break;
    made = make(fee);
  }
  return made;
}

/** Says whether the missing coins are still to come: where only the fee is lacking, waiting would be in vain. */
function whyShort(action: Action, tried: number): ErrorCode {
  const { account, options, object } = action;
  const fee = options.burn || options.feeIncluded?.(object) ? 0 : tried;
  const amount = options.amount?.(object, account.parent.host.test) ?? 0;
  const kind = options.burn ? "actions_totalAmountSmaller_amount" : "actions_totalAmountSmaller_amount_fee";
  return account.balanceOf(placesOf(action)) < amount + fee ? kind : `${kind}_wait`;
}

function feeFor(size: number, rate: number): number {
  return Math.round(Math.min(size * Math.min(rate * COIN, MOST_FEE_RATE), MOST_FEE));
}
