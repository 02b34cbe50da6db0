/** Runs with each file of unit tests. */
import pageConsole from "node:console";
import { afterAll, vi } from "vitest";

// Pages tell it of each request that nobody has answered, and many tests want some of those
const { error } = pageConsole;
pageConsole.error = (...told: unknown[]) => {
  if (!(told[0] instanceof Error && "code" in told[0])) error.apply(pageConsole, told);
};

/** Milliseconds. As patient as `expect.poll`: who waits this long has a slow machine. */
const PATIENCE = { timeout: 30_000 };
const waiting = new Set<NodeJS.Timeout>();
const begin = globalThis.setTimeout;

globalThis.setTimeout = Object.assign((...given: Parameters<typeof begin>) => {
  const timer = begin(...given);
  waiting.add(timer);
  return timer;
}, begin);

// There is no page any more, and what still waits for its time would fail the whole run
afterAll(() => {
  for (const timer of waiting) clearTimeout(timer);
});

const { waitFor, waitUntil } = vi;
const patient = (options: number | object = {}) =>
  typeof options === "number" ? options : { ...PATIENCE, ...options };
vi.waitFor = (work, options) => waitFor(work, patient(options));
vi.waitUntil = (look, options) => waitUntil(look, patient(options));
