/** Who writes when, so that nobody speaks twice in a row and every page has many voices. */
import type { Chance } from "./chance";

/**
 * `rounds` times everybody, newest first. The first round keeps the given order; later ones are mixed in halves, which keeps
 * one person's turns apart. Places between them stay empty for people who write rarely.
 */
export function takeTurns<Who>(
  people: readonly Who[],
  rounds: number,
  empty: number,
  chance: Chance,
): readonly (Who | undefined)[] {
  const half = Math.ceil(people.length / 2);
  const turns: Who[] = [...people];
  for (let round = 1; round < rounds; round += 1)
    turns.push(...chance.shuffle(people.slice(0, half)), ...chance.shuffle(people.slice(half)));
  const total = turns.length + empty;
  const before = (place: number): number => Math.floor((place * empty) / total);
  return Array.from({ length: total }, (_, place) =>
    before(place) < before(place + 1) ? undefined : turns[place - before(place)],
  );
}

/** Mixes lists so that each is spread evenly over the whole and keeps its order. */
export function weave<Value>(lists: readonly (readonly Value[])[]): readonly Value[] {
  return lists
    .flatMap((list) => list.map((value, index) => ({ value, place: index / list.length })))
    .toSorted((one, other) => one.place - other.place)
    .map(({ value }) => value);
}

/** Gives a list's values one after the other, again and again. */
export function cycle<Value>(list: readonly Value[]): () => Value {
  let next = 0;
  return () => {
    const value = list[next % list.length];
    if (value === undefined) throw new Error("Nothing to give");
    next += 1;
    return value;
  };
}
