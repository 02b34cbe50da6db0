/** Which coins an act spends, and where they go. Everything counts in base units, so nothing is lost to rounding. */
import { COIN, unitsOf } from "../base/amounts";
import type { TransactionRecord, UnspentRecord } from "../net/wire/records";

/** Together the inputs hold at least this much, if there is as much. */
export const DUST = 700;
const FEW = 80;
const MANY = 300;
/** Change above `SPLIT` is split into two parts, above `SPLIT_MUCH` into ten. */
const SPLIT = 100_000;
const SPLIT_MUCH = COIN / 2;

export interface Output {
  readonly address: string;
  readonly value: number;
  /** In hex. The coins are locked by it, and don't lie at the address. */
  readonly script?: string;
}

export function sumOf(coins: readonly Pick<UnspentRecord, "amount">[]): number {
  return coins.reduce((sum, { amount }) => sum + unitsOf(amount), 0);
}

/** 0 while it waits for a block. Nodes may leave the number out; then only the height tells of a block. */
export function confirmationsOf({ confirmations, height }: TransactionRecord): number {
  return confirmations || (height ? 1 : 0);
}

export function isSame(
  one: Partial<Pick<UnspentRecord, "txid" | "vout">>,
  other: Pick<UnspentRecord, "txid" | "vout">,
): boolean {
  return one.txid === other.txid && one.vout === other.vout;
}

/** Addresses that begin with Z or Y belong to the wallet and are spent by witnesses. */
export function isOfWallet({ address }: Pick<UnspentRecord, "address">): boolean {
  return /^[YZ]/.test(address);
}

/** What the inputs of an act that needs `amount` hold together. */
export function leastOf(candidates: readonly UnspentRecord[], amount: number): number {
  return Math.max(amount, 1, sumOf(candidates) < DUST ? 0 : DUST);
}

/**
 * Draws from the coins that come closest to what is missing, so that acts at the same time rarely want the same ones.
 * Those in `first` are spent in any case, and only what is `ready` besides.
 */
export function chooseInputs(
  candidates: readonly UnspentRecord[],
  amount: number,
  random: () => number,
  first: readonly UnspentRecord[] = [],
  ready = candidates,
): UnspentRecord[] {
  const left = ready.filter((coin) => !first.some((other) => isSame(coin, other)));
  const chosen = [...first];
  const least = amount < 10 && candidates.length > MANY ? 5 : 1;
  const wanted = leastOf(candidates, amount);
  while (left.length > 0 && (sumOf(chosen) < wanted || chosen.length < least)) {
    const missing = Math.max(wanted - sumOf(chosen), 0);
    const distance = (coin: UnspentRecord) => Math.abs(unitsOf(coin.amount) - missing);
    const closest = left.toSorted((one, other) => distance(one) - distance(other)).slice(0, 5);
    const drawn = closest[Math.floor(random() * closest.length)];
    if (!drawn) break;
    chosen.push(drawn);
    left.splice(left.indexOf(drawn), 1);
  }
  return chosen;
}

/** Change in several pieces lets several acts run while earlier ones wait for their block. */
export function splitChange(value: number, address: string, candidates: number, mayBeTen: boolean): Output[] {
  if (candidates >= FEW || value <= SPLIT) return [{ address, value }];
  const parts = value > SPLIT_MUCH && mayBeTen ? 10 : 2;
  // Half a unit goes to the first ones
  const part = Math.round(value / parts);
  return Array.from({ length: parts }, (_, place) => ({
    address,
    value: place === parts - 1 ? value - part * (parts - 1) : part,
  }));
}

/** Takes the fee evenly out of the outputs; what doesn't divide, from the first. */
export function takeFee(outputs: readonly Output[], fee: number): Output[] {
  const share = Math.floor(fee / outputs.length);
  const rest = fee - share * outputs.length;
  return outputs.map((output, place) => ({ ...output, value: output.value - share - (place === 0 ? rest : 0) }));
}
