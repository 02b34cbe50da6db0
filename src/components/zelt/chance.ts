/**
 * What a boost brings: how likely the post stands among the first, how many may see it there, and what a wished chance
 * costs.
 */
import { units, type Units } from "../../base/amounts";

/** A post that is boosted now, and the coins behind it, in base units. */
export interface Boosted {
  readonly txid: string;
  readonly boost: number | string;
}

/** Readers who see the first posts of a language in a day. */
const READERS: Readonly<Record<string, number>> = { en: 7000, ru: 78_750 };
/** All boosted posts of a language share so many places. */
const PLACES = 3;
/** The smallest step of an amount that is worked out: 0.01 coins. */
const STEP = 1_000_000;

/** How likely the post stands among the first, from 0 to 1. */
export function chanceOf(amount: Units, txid: string, boosts: readonly Boosted[]): number {
  const { others, own } = shares(txid, boosts);
  return others === 0 ? 1 : Math.min((PLACES * (amount + own)) / others, 1);
}

export function readersOf(chance: number, language: string): number {
  return Math.floor(chance * (READERS[language] ?? 0));
}

/** What a wished chance costs, rounded up. */
export function amountFor(chance: number, txid: string, boosts: readonly Boosted[]): Units {
  const { others, own } = shares(txid, boosts);
  const missing = Math.max((Math.min(chance, 1) * others) / PLACES - own, 0);
  return units(Math.ceil(missing / STEP) * STEP);
}

function shares(txid: string, boosts: readonly Boosted[]): { readonly own: number; readonly others: number } {
  const sumOf = (list: readonly Boosted[]) => list.reduce((sum, { boost }) => sum + (Number(boost) || 0), 0);
  return {
    own: sumOf(boosts.filter((boost) => boost.txid === txid)),
    others: sumOf(boosts.filter((boost) => boost.txid !== txid)),
  };
}
