/** What a transaction of a node says beside its sums: words that travel with coins, and what a reward is for. */
import { hexToBytes } from "../base/hex-bytes";
import { OPS, decompile } from "../chain/script";
import type { TransactionRecord } from "../net/wire/records";

export type Reward = "post" | "postref" | "comment" | "commentref";

const REWARDS: ReadonlyMap<unknown, Reward> = new Map([
  [OPS["OP_WINNER_POST"], "post"],
  [OPS["OP_WINNER_POST_REFERRAL"], "postref"],
  [OPS["OP_WINNER_COMMENT"], "comment"],
  [OPS["OP_WINNER_COMMENT_REFERRAL"], "commentref"],
]);

/** What an address has won. The first output of a reward ends with one sign for each of the others, in their order. */
export function rewardOf({ vout }: TransactionRecord, address: string): Reward | undefined {
  const place = address ? vout.findIndex(({ scriptPubKey }) => scriptPubKey.addresses.includes(address)) : -1;
  if (place < 0 || vout.length <= 1) return undefined;
  const signs = signsOf(vout[0]?.scriptPubKey.hex);
  return REWARDS.get(signs[signs.length - vout.length + place]);
}

/** Words that travel with a payment, or the kind of a social act. */
export function messageOf({ vout }: TransactionRecord): string {
  return vout
    .map(({ scriptPubKey }) => {
      const [first, data] = signsOf(scriptPubKey.hex);
      return first === OPS["OP_RETURN"] && data instanceof Uint8Array ? new TextDecoder().decode(data) : "";
    })
    .join("");
}

function signsOf(hex = ""): readonly (Uint8Array | number)[] {
  try {
    return decompile(hexToBytes(hex)) ?? [];
  } catch {
    return [];
  }
}
