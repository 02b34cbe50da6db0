import { expect, test } from "vitest";
import { COIN, units } from "../../base/amounts";
import { amountFor, chanceOf, readersOf } from "./chance";

const other = { txid: "other", boost: 3 * COIN };
const own = { txid: "post", boost: `${COIN / 2}` };

test.each([
  ["one coin of three", 1, [other], 1, 7000],
  ["half a coin", 0.5, [other], 0.5, 3500],
  ["what the post already has", 0.25, [other, own], 0.75, 5250],
  ["nobody else", 2.5, [own], 1, 7000],
])("the chance: %s", (_, coins, boosts, chance, english) => {
  const found = chanceOf(units(coins * COIN), "post", boosts);
  expect([found, readersOf(found, "en"), readersOf(found, "fr")]).toEqual([chance, english, 0]);
});

test.each([
  ["all of it", 1, [other, own], 0.5],
  ["nobody else", 1, [own], 0],
  ["more than there is", 1.5, [other], 1],
  ["never too little", 1, [{ txid: "other", boost: 1.0001 * COIN }], 0.34],
])("what a chance costs: %s", (_, chance, boosts, coins) => {
  const amount = amountFor(chance, "post", boosts);
  expect(amount).toBe(coins * COIN);
  expect(chanceOf(amount, "post", boosts)).toBeGreaterThanOrEqual(Math.min(chance, 1));
});
