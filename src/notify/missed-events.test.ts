import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Scope } from "../base/scope";
import { NetworkFailure } from "../net/failures";
import { MissedEvents } from "./missed-events";

let scope: Scope;
beforeEach(() => {
  vi.useFakeTimers();
  scope = new Scope();
});
afterEach(() => {
  scope.close();
  vi.useRealTimers();
});

interface Known {
  /** The list's mark. */
  block: number;
  /** The chain's. */
  height: number;
}

/** How high each node is that answers, or why it doesn't. */
function open(known: Known, nodes: (number | Error)[]) {
  const asked: number[] = [];
  const told: unknown[] = [];
  const missed = new MissedEvents(
    {
      store: {
        get block() {
          return known.block;
        },
        cover: (covered) => (known.block = Math.max(known.block, covered)),
        limit: (highest) => (known.block = Math.min(known.block, highest)),
      },
      chain: { height: () => known.height, refresh: async () => {} },
      async ask(from) {
        asked.push(from);
        const node = nodes.shift() ?? 0;
        if (node instanceof Error) throw node;
        return node > from ? [{ block: node, contentsLang: {} }] : ([] as never);
      },
      async handle(message) {
        if ("block" in message) told.push(message.block);
        return true;
      },
    },
    scope,
  );
  missed.line(true);
  return { missed, asked, told };
}

test("blocks that nobody told of, and answers of a node that is behind, leave the gap open", async () => {
  const known = { block: 10, height: 12 };
  const { missed, asked } = open(known, [12, 0, 15]);
  const hear = async (heard: number) => {
    known.height = heard;
    missed.wsBlock(heard);
    await vi.advanceTimersByTimeAsync(60_000);
  };
  await missed.getMissed(true);
  await hear(13);
  expect([known.block, asked]).toEqual([12, [10]]);
  await hear(15);
  expect([known.block, asked]).toEqual([12, [10, 12]]);
  await missed.getMissed();
  expect([known.block, asked]).toEqual([15, [10, 12, 12]]);
  // What is in it may still be on its way
  await hear(16);
  expect([known.block, asked]).toEqual([15, [10, 12, 12]]);
});

test("a height that the chain doesn't have is nobody's, neither from a wrong answer nor from an earlier one", async () => {
  const known = { block: 10, height: 12 };
  const { missed, told } = open(known, [999_999]);
  await missed.getMissed(true);
  expect([known.block, told]).toEqual([12, [12]]);
  const later = { block: 999_999, height: 14 };
  await open(later, []).missed.getMissed(true);
  expect(later.block).toBe(14);
});

test("a line that opens again and again asks no more often for it; once the network is there nobody waits for long", async () => {
  const known = { block: 10, height: 12 };
  const failures = Array.from({ length: 6 }, () => new NetworkFailure());
  const { missed, asked } = open(known, [...failures, 12]);
  for (let second = 0; second < 29; second++) {
    void missed.getMissed().catch(() => {});
    await vi.advanceTimersByTimeAsync(1000);
  }
  expect([known.block, asked.length]).toEqual([10, 6]);
  await vi.advanceTimersByTimeAsync(5000);
  expect([known.block, asked.length]).toEqual([12, 7]);
});
