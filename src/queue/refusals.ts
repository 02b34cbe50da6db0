/** What to do when a node says no. */

/** Refusals that are not final: some pass by themselves, others when a limit does or the person acts. */
export const refusals: ReadonlyMap<unknown, "wait" | "limit" | "useraction"> = new Map(
  (
    [
      ["wait", [1, 261, 28, 37]],
      ["limit", [2, 3, 15, 29, 31, 49, 61, 65]],
      ["useraction", [18]],
    ] as const
  ).flatMap(([treatment, codes]) => codes.map((code) => [code, treatment] as const)),
);

/** No node knows the transaction any more. */
export const LOST_BY_NODES = "actions_rejectedFromNodes";
/** It had been sent, was lost, and is given up: what the person was told before isn't true any more. */
export const LOST_FOR_GOOD = "actions_lost";

/** Refused for the moment: the queue goes on with it by itself. */
export const isPassing = (refusal: unknown): boolean => refusals.get(refusal) === "wait";
