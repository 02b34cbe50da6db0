/** Takes down what people do, as acts that a chain has accepted. */
import type { Act, Person } from "../contract";
import type { Chance } from "./chance";

export const MINUTE = 60;
export const DAY = 86_400;

const NO_PAYMENTS: ReadonlyMap<string, number> = new Map();

export class Chronicle {
  readonly acts: Act[] = [];
  readonly now: number;
  readonly chance: Chance;

  constructor(now: number, chance: Chance) {
    this.now = now;
    this.chance = chance;
  }

  /** Answers the act's id. */
  add(author: Person, tag: string, record: unknown, time: number, more: Partial<Act> = {}): string {
    const txid = this.chance.id();
    this.acts.push({ txid, tag, record, author: author.address, time, burnt: 0, payments: NO_PAYMENTS, ...more });
    return txid;
  }
}
