/** What the coin costs and has cost, and what coins in a node grow to. */
import { coinsOf, units } from "../../base/amounts";
import { Shared } from "../../base/async";
import type { Services } from "../../frame/services";
import type { ProxyPaths } from "../../net/wire/proxy";

export type PriceHistory = ProxyPaths["exchanges/history"]["answer"]["prices"];
export type PriceCurrency = "USD" | "USDT" | "BTC";
type Entry = PriceHistory[string][number];

/** Each exchange has its own name for the price. The first one counts, the others where it says nothing. */
const FIELDS = { common: "last", mercatox: "last_price", bitforex: "last" } as const;
type Exchange = keyof typeof FIELDS;

const asked = new Shared<PriceHistory>();

/** Cards that stand beside each other ask once. */
export function loadPrices({ api }: Pick<Services, "api">): Promise<PriceHistory> {
  return asked.run("", async () => (await api.fetch("exchanges/history", {})).prices);
}

/** `back` 0 is the latest entry, 1 the one before. 0 where nobody knows. */
export function priceOf(history: PriceHistory, currency: PriceCurrency, back = 0): number {
  const entry = history["common"]?.at(-1 - back);
  if (!entry) return 0;
  if (entry.prices[currency]) return read(entry, currency, "common");
  return Math.max(0, ...(["mercatox", "bitforex"] as const).map((name) => read(history[name]?.at(-1), currency, name)));
}

export interface PriceChange {
  readonly value: number;
  /** A part of the latest price. */
  readonly percent: number;
}

/** Since the price was last another one. */
export function changeOf(history: PriceHistory, currency: PriceCurrency): PriceChange {
  const latest = priceOf(history, currency);
  const earlier = (history["common"] ?? []).slice(1).map((_, place) => priceOf(history, currency, place + 1));
  const before = earlier.find((price) => price !== latest) ?? 0;
  if (latest <= 0 || before <= 0) return { value: 0, percent: 0 };
  return { value: latest - before, percent: (latest - before) / latest };
}

/** For a chart; days without a price leave a gap. */
export function pricePoints(history: PriceHistory, currency: PriceCurrency) {
  return (history["common"] ?? []).map((entry) => ({
    x: new Date(entry.date),
    y: entry.prices[currency] ? read(entry, currency, "common") : null,
  }));
}

function read(entry: Entry | undefined, currency: PriceCurrency, exchange: Exchange): number {
  return Number(entry?.prices[currency]?.data[FIELDS[exchange]]) || 0;
}

/** What all nodes hold, in base units, when nobody can say. */
const USUAL_WEIGHT = 189_015_830_589_274;
const BLOCKS_A_DAY = 1440;
const REWARD = 4.75;

/** What coins are worth after so many days in a node that gets its share of the rewards. */
export function staked(coins: number, days: number, weight = USUAL_WEIGHT): number {
  const daily = 1 + (BLOCKS_A_DAY * REWARD) / coinsOf(units(weight));
  return coins * daily ** days;
}

/** The page about nodes goes by fixed figures, and there nobody puts what was earned into the node again. */
const FIXED_WEIGHT = 311_615_319_515_029;
const FIXED_REWARD = 2.5;

export function rewarded(coins: number, days: number): number {
  return coins + (coins / coinsOf(units(FIXED_WEIGHT))) * BLOCKS_A_DAY * FIXED_REWARD * days;
}
