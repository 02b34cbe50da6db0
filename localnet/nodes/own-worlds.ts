/** The world as nodes tell it that have fallen behind, left the chain or lie. Each view stands on the true one. */
import { createHash } from "node:crypto";
import type { FeedRecord } from "../../src/net/wire/records";
import type { ChainNode, World } from "../contract";
import type { Character } from "./cast";

/** Blocks by which a node has fallen behind, and by which one claims to be ahead. */
const BEHIND = 300;
const AHEAD = 5000;
const DAY = 86_400;
/** The title of posts that a node has made up. */
export const NOWHERE_ELSE = "Exists on no other node";
const FEEDS =
  /^get(?:hierarchicalstrip|historicalstrip|profilefeed|subscribesfeed|topfeed|mostcommentedfeed|boostfeed)$/;

export interface Block {
  readonly height: number;
  readonly hash: string;
}

/** What a node with this character says. */
export function worldOf(character: Character, world: World): World {
  if (character === "lagging") return lagging(world);
  if (character === "lying") return inventive(world, AHEAD, DAY);
  if (character === "forked") return inventive(world);
  return world;
}

/** The latest ones, newest first. */
export function lastBlocks({ chain }: World, count: number): readonly Block[] {
  const { height, hash } = chain.info().lastblock;
  // Each block's name ends with its height; what stands before it is the branch's
  const branch = hash.slice(0, -HEIGHT_DIGITS);
  return Array.from({ length: count }, (_, depth) => {
    const digits = (height - depth).toString(16).padStart(HEIGHT_DIGITS, "0");
    return { height: height - depth, hash: branch + digits };
  });
}

const HEIGHT_DIGITS = 16;

function lagging(world: World): World {
  const { chain, records } = world;
  const height = () => chain.height - BEHIND;
  return {
    ...world,
    chain: changed(chain, {
      info: () => ({ ...chain.info(), lastblock: { height: height(), hash: hashOf(height()) } }),
      unspent: (addresses) => chain.unspent(addresses).filter((coin) => coin.height <= height()),
    }),
    records: changed(records, {
      answer: (method, [asked, ...more]) =>
        records.answer(method, FEEDS.test(method) ? [Number(asked) || height(), ...more] : [asked, ...more]),
    }),
  };
}

/** Has blocks, posts and coins of its own, and takes transactions that never reach anybody else. */
function inventive(world: World, ahead = 0, seconds = 0): World {
  const { chain, records } = world;
  return {
    ...world,
    chain: changed(chain, {
      info: () => {
        const height = chain.height + ahead;
        const { time, ...info } = chain.info();
        return { ...info, time: time + seconds, lastblock: { height, hash: `f${hashOf(height).slice(1)}` } };
      },
      unspent: (addresses) =>
        chain.unspent(addresses).map((coin) => ({ ...coin, txid: idOf(coin.txid), amount: coin.amount + 1000 })),
      send: idOf,
    }),
    records: changed(records, {
      answer: (method, parameters) => {
        const answer = records.answer(method, parameters);
        const { contents: [first] = [], ...feed } = Object(answer?.data) as Partial<FeedRecord>;
        if (!first || !FEEDS.test(method)) return answer;
        return {
          data: { ...feed, contents: [{ ...first, txid: idOf(first.txid), c: encodeURIComponent(NOWHERE_ELSE) }] },
        };
      },
    }),
  };
}

function hashOf(height: number): string {
  return height.toString(16).padStart(64, "0");
}

function idOf(text: string): string {
  return createHash("sha256").update(text).digest("hex");
}

/**
 * The chain or the records with some other answers. All else still goes to the true ones, which keep their state for
 * themselves.
 */
function changed<Whole extends ChainNode | World["records"]>(whole: Whole, own: Partial<Whole>): Whole {
  return new Proxy(whole, {
    get: (target, name) => {
      if (Object.hasOwn(own, name)) return own[name as keyof Whole];
      const value: unknown = Reflect.get(target, name, target);
      return typeof value === "function" ? (value as () => unknown).bind(target) : value;
    },
  });
}
