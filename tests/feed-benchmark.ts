/** Measures how fast the seeded world starts and answers its feeds. The benchmark prints the rows. */
import type { FeedRecord } from "../src/net/wire/records";
import type { World } from "../localnet/contract";
import { NodeCalls } from "../localnet/proxy/node-methods";
import { Nodes } from "../localnet/proxy/nodes";
import { startWorld } from "../localnet/world";

export interface Row {
  readonly what: string;
  readonly measured: number;
  readonly budget: number;
}

const PAGE = 20;
const PAGES = 50;
const MILLISECONDS_FOR_PAGE = 5;

export function benchmarkFeed(): readonly Row[] {
  const begin = performance.now();
  const world = startWorld();
  world.records.recall();
  const ready = performance.now() - begin;
  const reader = world.people[0]?.address ?? "";
  const feeds: readonly Feed[] = [
    { what: "all posts", method: "gethierarchicalstrip" },
    { what: "one language", method: "gethierarchicalstrip", language: "sr" },
    { what: "two tags", method: "gethierarchicalstrip", tags: ["storytime", "funny"] },
    { what: "articles", method: "gethierarchicalstrip", types: ["article"] },
    { what: "followed people", method: "getsubscribesfeed", more: ["", reader] },
    { what: "best of a week", method: "gettopfeed", more: ["", 10_080] },
  ];
  return [
    { what: "seeded world ready, ms", measured: ready, budget: 1000 },
    ...feeds.map((feed) => ({
      what: `page of 20 posts, ${feed.what}, ms`,
      measured: pageTime(world, feed),
      budget: MILLISECONDS_FOR_PAGE,
    })),
  ];
}

interface Feed {
  readonly what: string;
  readonly method: string;
  readonly language?: string;
  readonly tags?: readonly string[];
  readonly types?: readonly string[];
  readonly more?: readonly unknown[];
}

/** Reads on as somebody who scrolls, and from the top again at the end; each answer as a proxy sends it. */
function pageTime(world: World, { method, language = "", tags = [], types = [], more = [] }: Feed): number {
  const node = new NodeCalls(world, new Nodes([]));
  let after = "";
  const begin = performance.now();
  for (let page = 0; page < PAGES; page += 1) {
    const feed = node.answerMore(method, [0, after, PAGE, language, tags, types, [], [], [], ...more]) as FeedRecord;
    JSON.stringify(feed);
    if (after === "" && feed.contents.length === 0) throw new Error(`${method} gives no posts`);
    after = feed.contents.length < PAGE ? "" : (feed.contents.at(-1)?.txid ?? "");
  }
  return (performance.now() - begin) / PAGES;
}
