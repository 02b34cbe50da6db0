/**
 * What an account holds: which coins can be spent already, which ones a transaction brings, and what is still to come
 * back.
 */
import { unitsOf } from "../base/amounts";
import { isLocked } from "../net/locked-output";
import type { TransactionRecord, UnspentRecord } from "../net/wire/records";
import type { Action } from "./action";
import { confirmationsOf } from "./coins";
import type { Awaited } from "./first-coins";

export interface Unspents {
  /** First coins that are on their way. */
  willChange: Awaited | null;
  value: readonly UnspentRecord[];
  updated: Date | null;
  height: number;
  /** So many empty answers were not believed. */
  buganswer?: number | undefined;
}

/** Dates are texts there. */
export type StoredUnspents = Omit<Unspents, "updated"> & { readonly updated: string | null };

/** Blocks that a coin rests before it can be spent, by its kind. */
const RESTS = { social: 15, reward: 115, plain: 1 };

/** Milliseconds. A date that is still to come was set by a clock that ran ahead, and counts as too old for anything. */
export function ageOf(date: Date | null, now: number): number {
  const age = date ? now - date.getTime() : Infinity;
  return age < 0 ? Infinity : age;
}

/** Of this tab's coins and the stored ones, those that were asked for last. */
export function newerOf(own: Unspents, stored: StoredUnspents | undefined, now: number): Unspents {
  const updated = stored?.updated ? new Date(stored.updated) : null;
  const isNewer = updated && (!own.updated || ageOf(updated, now) < ageOf(own.updated, now));
  // Promised coins count whichever side knows of them: the tab that asked a proxy for them may have the older list, and
  // the others must not ask, too
  const awaited = [stored?.willChange, own.willChange].flatMap((one) =>
    one ? { ...one, until: new Date(one.until) } : [],
  );
  const [willChange = null] = awaited.toSorted((one, other) => other.until.getTime() - one.until.getTime());
  return stored && isNewer ? { ...stored, updated, willChange } : { ...own, willChange };
}

/** Each kind of coin rests for some blocks. Answers how many are still to come. */
function blocksLeft({ confirmations, coinbase, coinstake, tessarinetx }: UnspentRecord): number {
  const rest = coinbase || coinstake ? RESTS.reward : tessarinetx ? RESTS.social : RESTS.plain;
  return Math.max(0, rest - confirmations);
}

export function isReady(coin: UnspentRecord): boolean {
  return blocksLeft(coin) === 0;
}

/**
 * Minutes, about, until the first of these coins can be spent, or what is still to come back; a block takes one.
 * Nothing when some can be spent already, or none will ever come.
 */
export function minutesOfRest(coins: readonly UnspentRecord[], isMoreToCome: boolean): number | undefined {
  const minutes = coins.map(blocksLeft);
  // It has to come into a block first
  if (isMoreToCome) minutes.push(RESTS.social + 1);
  return minutes.length > 0 ? Math.min(...minutes) || undefined : undefined;
}

/** The transaction's coins that lie at these addresses. */
export function coinsFrom(tx: TransactionRecord, addresses: readonly string[]): UnspentRecord[] {
  const [first] = tx.vout;
  const coinbase = Boolean(tx.vin[0]?.coinbase) || first?.scriptPubKey.type === "nonstandard";
  const tessarinetx = first?.scriptPubKey.addresses[0] === "";
  return tx.vout.flatMap(({ n, value, scriptPubKey }): UnspentRecord[] => {
    const [address = ""] = scriptPubKey.addresses;
    if (!addresses.includes(address)) return [];
    const { txid, height = 0, coinstake } = tx;
    return [
      {
        txid,
        vout: n,
        address,
        amount: value,
        scriptPubKey: scriptPubKey.hex,
        confirmations: confirmationsOf(tx),
        height,
        coinbase,
        coinstake,
        tessarinetx,
        ...(isLocked({ scriptPubKey }) && { type: "htlc" }),
      },
    ];
  });
}

/**
 * The change, in base units, that acts still bring back to these addresses. Some nodes stop listing what a payment
 * spends before a block has it, and list its change only after that: without this the balance would drop meanwhile.
 */
export function changeToCome(
  actions: readonly Action[],
  coins: readonly UnspentRecord[],
  addresses: readonly string[],
): number {
  if (!actions.some(({ isLive }) => isLive)) return 0;
  // A payment may spend hundreds of coins, and wallets ask about each of their addresses
  const stored = new Set(coins.map(nameOf));
  const isStored = (input: UnspentRecord) => stored.has(nameOf(input));
  const spent = actions.flatMap(({ inputs }) => inputs);
  const isListed = (action: Action) => [...coins, ...spent].some(({ txid }) => action.hasMade(txid));
  const isOnItsWay = (action: Action) =>
    action.inputs.every(isStored) || (action.mayBeOut && !action.inputs.some(isStored) && !isListed(action));
  return actions
    .filter((action) => action.isLive && isOnItsWay(action))
    .flatMap(({ outputs }) => outputs)
    .filter(({ address, script }) => !script && addresses.includes(address))
    .reduce((sum, { amount }) => sum + unitsOf(amount), 0);
}

function nameOf({ txid, vout }: UnspentRecord): string {
  return `${txid}:${vout}`;
}
