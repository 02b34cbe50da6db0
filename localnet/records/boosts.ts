/** Boosts that a person gave to posts, and those that others gave to the person's own. */
import type { NodeMethods } from "../../src/net/wire/node";
import type { BoostRecord } from "../../src/net/wire/records";
import type { Archive } from "./archive";

type Method = NodeMethods["getboostsbyaddress"];

const COIN = 100_000_000;

export function boostsOf(
  { boosts, posts, chain }: Archive,
  ...[address, top, direction, count, offset]: Method["parameters"]
): Method["answer"] {
  const all = boosts.flatMap((boost): readonly BoostRecord[] => {
    const { txid, time, author: boostAddress, post: contentTxid, amount } = boost;
    const contentAddress = posts.get(contentTxid)?.author ?? "";
    if ((top && boost.height > top) || (boostAddress !== address && contentAddress !== address)) return [];
    // Who boosts a post of their own has sent something
    const way = boostAddress === address ? "sent" : "received";
    return [{ direction: way, boostAmount: amount / COIN, boostAddress, contentAddress, time, txid, contentTxid }];
  });
  const sent = all.filter((boost) => boost.direction === "sent");
  const received = all.filter((boost) => boost.direction === "received");
  const wanted = { both: all, sent, received }[direction].toReversed();
  return {
    height: top || chain.height(),
    totals: {
      ...(sent.length > 0 && { sent: sent.length, sentAmount: sumOf(sent) }),
      ...(received.length > 0 && { received: received.length, receivedAmount: sumOf(received) }),
    },
    boosts: wanted.slice(offset, offset + count),
  };
}

function sumOf(boosts: readonly BoostRecord[]): number {
  return boosts.reduce((sum, { boostAmount }) => sum + boostAmount, 0);
}
