/** How many stars each person has given. */
import type { ScoreRecord } from "../../net/wire/records";

/**
 * The stars by address, in the order in which people first gave some; the latest value counts. Some clients write a 0,
 * which is no star.
 */
export function givenStars(
  scores: readonly Pick<ScoreRecord, "address" | "value">[],
  own?: { readonly address: string; readonly value: number | undefined },
): ReadonlyMap<string, number> {
  const given = new Map<string, number>();
  for (const { address, value } of scores) if (Number(value) >= 1) given.set(address, Number(value));
  if (own?.value) given.set(own.address, own.value);
  return given;
}

/** How many people have given five, four, three, two, one. */
export function sharesOf(given: ReadonlyMap<string, number>): readonly (readonly [stars: number, people: number])[] {
  const values = [...given.values()];
  return [5, 4, 3, 2, 1].map((stars) => [stars, values.filter((value) => value === stars).length]);
}
