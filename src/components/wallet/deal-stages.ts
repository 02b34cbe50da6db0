/** The way of a deal with the exchange desk, from the address that waits for coins to the ZELT that have arrived. */
import type { DealStatus } from "../../platform/money/exchanges.service";

interface StagePlan {
  readonly id: string;
  /** Minutes that it usually takes. */
  readonly time?: number;
  readonly isEnd?: true;
  readonly isBad?: true;
  /** While this stage lasts no other is shown. */
  readonly isAlone?: true;
}

const STAGES: readonly StagePlan[] = [
  { id: "AWAITINGFUNDS", time: 180, isAlone: true },
  { id: "EXPIREDAWAITINGFUNDS", isEnd: true, isBad: true, isAlone: true },
  { id: "CONFIRMATIONS0", time: 10 },
  { id: "CONFIRMATIONS1", time: 10 },
  { id: "CONFIRMATIONS2", time: 10 },
  { id: "CONFIRMATIONS3", time: 10 },
  { id: "ZELSENT", time: 4 },
  { id: "ZELDELEVERED", isEnd: true },
];
/** So a stage that still lasts never looks finished. */
const MOST = 0.99;

export interface Stage {
  readonly id: string;
  /** From 0 to 1. */
  readonly done: number;
  readonly state: "ended" | "active" | "ahead";
  readonly isBad: boolean;
}

/** The stages that the person sees now. If the desk names one that isn't known here, all others count as done. */
export function stagesOf({ Status, MinutesLeft }: Pick<DealStatus, "Status" | "MinutesLeft">): readonly Stage[] {
  const at = STAGES.findIndex(({ id }) => id === Status);
  const stages = STAGES.map(({ id, time = 0, isEnd, isBad = false }, place): Stage => {
    if (at < 0 || place < at) return { id, done: 1, state: "ended", isBad: false };
    if (place > at) return { id, done: 0, state: "ahead", isBad: false };
    if (isEnd) return { id, done: 1, state: "ended", isBad };
    const done = Math.max(0, Math.min((time - MinutesLeft) / time, MOST));
    return { id, done, state: "active", isBad };
  });
  const isAlone = STAGES[at]?.isAlone === true;
  return stages.filter((stage, place) =>
    isAlone ? place === at : !STAGES[place]?.isAlone || stage.state === "active",
  );
}

/** Whether the note about a deal can be deleted: nothing has been paid yet, so nothing is lost with it. */
export function mayForget(status: string): boolean {
  return status === "AWAITINGFUNDS" || status === "EXPIREDAWAITINGFUNDS";
}
