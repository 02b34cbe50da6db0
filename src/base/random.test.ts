import { afterEach, expect, test, vi } from "vitest";
import { getRandomValues, randVal } from "./random";
import { randomizer, randomizerarray } from "./weighted-choice";

afterEach(() => vi.restoreAllMocks());

const items = [
  { id: "never", boost: 0 },
  { id: "rare", boost: 1 },
  { id: "often", boost: 3 },
];

/** Draws along the whole range, both ends included. */
function draws<Value>(draw: () => Value): Value[] {
  return [0, 0.2, 0.74, 0.76, 1 - Number.EPSILON].map((chance) => {
    vi.spyOn(Math, "random").mockReturnValue(chance);
    return draw();
  });
}

test("weights decide how often something is chosen", () => {
  expect(draws(() => randomizer(items, "boost")?.id)).toEqual(["often", "often", "often", "rare", "rare"]);
  expect([randomizer([]), randomizer(null)]).toEqual([null, null]);
});

test("without weights everything can be chosen", () => {
  const ids = new Set(Array.from({ length: 200 }, () => randomizer(items)?.id));
  expect(ids.size).toBe(3);
});

test("several are chosen without repeats", () => {
  const chosen = randomizerarray([...items, { id: "often", boost: 3 }], 9, "boost");
  expect(chosen.map(({ id }) => id).toSorted()).toEqual(["never", "often", "rare"]);
  expect(randomizerarray(items, 2, "boost").map(({ id }) => id)).not.toContain("never");
});

test("values keep to their bounds", () => {
  const values = Array.from({ length: 300 }, () => randVal(0, 3));
  expect(new Set(values)).toEqual(new Set([-2, -1, 1, 2]));
  const bytes = getRandomValues(Array.from({ length: 300 }, () => -1));
  expect(bytes).toHaveLength(300);
  expect(bytes.every((byte) => Number.isInteger(byte) && byte >= 0 && byte < 256)).toBe(true);
});
