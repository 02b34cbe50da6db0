/** For unit tests: when a file of them has ended there is no page any more, and what still waits for its time would fail the whole run. */
import { afterAll } from "vitest";

const waiting = new Set<NodeJS.Timeout>();
const begin = globalThis.setTimeout;

globalThis.setTimeout = Object.assign((...given: Parameters<typeof begin>) => {
  const timer = begin(...given);
  waiting.add(timer);
  return timer;
}, begin);

afterAll(() => {
  for (const timer of waiting) clearTimeout(timer);
});
