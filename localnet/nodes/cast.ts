/** The nodes of a whole network: most are well, and some go wrong in each way that strangers' nodes do. */

export type Character =
  | "well"
  /** Nobody is there. */
  | "dead"
  | "slow"
  /** Its answers begin and never end. */
  | "endless"
  /** Hundreds of blocks behind. */
  | "lagging"
  /** Claims a height and a time that nobody else knows. */
  | "lying"
  /** Has a chain of its own since some time. */
  | "forked";

/** Everybody knows these. */
export const SEEDS: readonly Character[] = [
  ...Array.from({ length: 8 }, () => "well" as const),
  "dead",
  "slow",
  "endless",
  "lagging",
  "lying",
  "forked",
];

/** All in their order; those after the seeds are known only from the lists of others. */
export const CAST: readonly Character[] = [...SEEDS, "well", "well", "well", "lagging", "forked", "dead"];
