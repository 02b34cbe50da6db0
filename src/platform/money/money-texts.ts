/**
 * Money as people read it: the platform's `mp`. Amounts come in whole coins, as nodes write them; those in base units pass `coinsOf`
 * first. No text has a sign: who shows what came and what went says so with a word or a colour.
 */
import type { Coins } from "../../base/amounts";
import { maskValue } from "../../base/number-text";
import { html, type Template } from "../../ui/html";

export interface MoneyOptions {
  /** How many decimals; without it small amounts have more of them. */
  readonly precision?: number;
  readonly prefix?: string;
  readonly suffix?: string;
}

export interface SplitMoneyOptions extends MoneyOptions {
  /** Decimals of both parts together. */
  readonly dprecision?: number;
}

/** "$ 5.00" */
function dollars(value: Coins | string, options: MoneyOptions = {}): string {
  return masked(value, 2, { prefix: "$\u00a0", ...options });
}

/** "1,234.50" */
function coin(value: Coins | string, options?: MoneyOptions): string {
  const v = Number(value);
  return masked(v, v > 1_000_000 ? 0 : v <= 0 || v >= 0.1 ? 2 : v >= 0.0005 ? 4 : 8, options);
}

/** Prices in another coin, which may be very small. */
function acoin(value: Coins | string, options?: MoneyOptions): string {
  const v = Number(value);
  return masked(v, v > 1_000_000 ? 0 : v >= 0.001 ? 2 : 8, options);
}

/** All decimals, the last ones small: "12.34" and "5678 ZELT". */
function coinwithsmall(value: Coins | string, options: SplitMoneyOptions = {}): Template {
  const { precision = 2, dprecision = 6, suffix = "ZELT" } = options;
  const [whole = "", decimals = ""] = Number(value).toFixed(dprecision).split(".");
  const big = maskValue({ value: whole + decimals.slice(0, precision), precision, allowNegative: false });
  const small = html`<span class="smallvalue">${decimals.slice(precision)}</span>`;
  return html`<span class="amount coinwithsmall"
    ><span class="bignum">${big}</span><small class="svlwr">${small} <span class="suffix">${suffix}</span></small></span
  >`;
}

function masked(value: Coins | string, usual: number, { precision = usual, ...around }: MoneyOptions = {}): string {
  return maskValue({ value: Number(value).toFixed(precision), precision, allowNegative: false, ...around });
}

export const mp = { dollars, coin, acoin, coinwithsmall };
