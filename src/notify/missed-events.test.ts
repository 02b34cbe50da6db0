import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Scope } from "../base/scope";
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

test("blocks that nobody told of, and answers of a node that is behind, leave the gap open", async () => {
  let [block, height] = [10, 12];
  const asked: number[] = [];
  /** How high each node is that answers. */
  const nodes = [12, 0, 15];
  const missed = new MissedEvents(
    {
      store: {
        get block() {
          return block;
        },
        cover: (covered) => (block = Math.max(block, covered)),
      },
      chain: { height: () => height, refresh: async () => {} },
      async ask(from) {
        asked.push(from);
        const known = nodes.shift() ?? 0;
        return known > from ? [{ block: known, contentsLang: {} }] : ([] as never);
      },
      handle: async () => true,
    },
    scope,
  );
  const hear = async (heard: number) => {
    height = heard;
    missed.wsBlock(heard);
    await vi.advanceTimersByTimeAsync(60_000);
  };
  missed.line(true);
  await missed.getMissed(true);
  await hear(13);
  expect([block, asked]).toEqual([12, [10]]);
  await hear(15);
  expect([block, asked]).toEqual([12, [10, 12]]);
  await missed.getMissed();
  expect([block, asked]).toEqual([15, [10, 12, 12]]);
  // What is in it may still be on its way
  await hear(16);
  expect([block, asked]).toEqual([15, [10, 12, 12]]);
});
