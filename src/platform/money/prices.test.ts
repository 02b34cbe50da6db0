import { expect, test } from "vitest";
import { changeOf, priceOf, staked, type PriceHistory } from "./prices";

const days = (field: string, prices: readonly (number | undefined)[]): PriceHistory[string] =>
  prices.map((price, day) => ({
    date: `2026-01-0${day + 1}`,
    prices: Object.fromEntries(price === undefined ? [] : [["USD", { data: { [field]: price } }]]),
  }));

test("coins grow by the network's weight", () => {
  const [now, half, year] = [0, 182.5, 365].map((time) => staked(1000, time));
  expect(now).toBe(1000);
  expect(half).toBeCloseTo(1933.3, 1);
  expect(year).toBeCloseTo(3737.65, 1);
});

test.each<[string, PriceHistory, number, number]>([
  ["a change", { common: days("last", [0.0041, 0.0041, 0.0039]) }, 0.0039, -0.0002],
  ["the same for days", { common: days("last", [0.0041, 0.0039, 0.0039]) }, 0.0039, -0.0002],
  ["never another", { common: days("last", [0.0039, 0.0039]) }, 0.0039, 0],
  [
    "only others know",
    {
      common: days("last", [0.004, undefined]),
      mercatox: days("last_price", [0.0045]),
      bitforex: days("last", [0.0043]),
    },
    0.0045,
    0.0005,
  ],
  ["nobody knows", {}, 0, 0],
])("the price after %s", (_, history, price, change) => {
  expect(priceOf(history, "USD")).toBe(price);
  expect(changeOf(history, "USD").value).toBeCloseTo(change, 8);
});
