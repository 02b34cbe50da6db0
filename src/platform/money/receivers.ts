/** Lists of receivers as people write or paste them: "address amount" on each line. */
import type { Units } from "../../base/amounts";
import { readAmount } from "../../base/written-amounts";
import { toOutputScript } from "../../chain/address";

/** Somebody on this network can own it. */
export function isAddress(text: string): boolean {
  try {
    toOutputScript(text);
    return true;
  } catch {
    return false;
  }
}

export interface ListedReceiver {
  readonly address: string;
  readonly amount: Units;
  /** Its place in the text, from 0. */
  readonly line: number;
}

export interface ReceiverList {
  readonly receivers: readonly ListedReceiver[];
  /** Lines with words that are no receiver, from 0. */
  readonly skipped: readonly number[];
}

export function readReceivers(text: string): ReceiverList {
  const receivers: ListedReceiver[] = [];
  const skipped: number[] = [];
  for (const [line, words] of text.split("\n").entries()) {
    const [address = "", sum = "", ...more] = words.split(" ");
    // Other ways to write numbers mean different things to different people. "1 000" would pay one coin
    const read =
      /^(?:\d+(?:\.\d*)?|\.\d+)$/.test(sum) && !/^\s*\d{3}(?!\d)/.test(more.join(" ")) ? readAmount(sum) : "number";
    if (typeof read !== "string" && read.amount > 0 && isAddress(address))
      receivers.push({ address, amount: read.amount, line });
    else if (words.trim() !== "") skipped.push(line);
  }
  return { receivers, skipped };
}
