/** What the coin has cost on three exchanges, by day. */
import type { ProxyPaths } from "../../src/net/wire/proxy";

type Prices = ProxyPaths["exchanges/history"]["answer"]["prices"];

/** Each exchange has its own name for the price. */
const EXCHANGES = { common: "last", mercatox: "last_price", bitforex: "last" } as const;
const DOLLARS = [0.071, 0.074, 0.074, 0.069, 0.066, 0.068, 0.072, 0.072, 0.077, 0.081, 0.079, 0.079] as const;
const DOLLARS_FOR_BITCOIN = 64_000;
const DAY = 86_400_000;

export function priceHistory(now: number): Prices {
  const entries = (field: string) =>
    DOLLARS.map((dollars, day) => {
      const price = (value: number) => ({ data: { [field]: value } });
      const isNewest = day === DOLLARS.length - 1;
      return {
        date: new Date(now * 1000 - (DOLLARS.length - 1 - day) * DAY).toISOString(),
        prices: {
          // Exchanges leave out a currency now and then
          ...(!(isNewest && field === "last") && { USD: price(dollars) }),
          USDT: price(dollars),
          BTC: price(dollars / DOLLARS_FOR_BITCOIN),
        },
      };
    });
  return Object.fromEntries(Object.entries(EXCHANGES).map(([exchange, field]) => [exchange, entries(field)]));
}
