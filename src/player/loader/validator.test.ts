import { createHash } from "node:crypto";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { worldOf } from "./engine-testing";
import { segmentValidatorFactory } from "./validator";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const data = Uint8Array.of(1, 2, 3).buffer;
const digest = createHash("sha256").update(new Uint8Array(data)).digest("hex");

function piece(file: string, range?: string) {
  const url = `https://film.example/a/${file}?now`;
  return { id: file, url, masterSwarmId: "", masterManifestUri: "", sequence: "0", priority: 0, range, data };
}

/** How it ends, and after how many milliseconds. */
async function outcome(check: Promise<void>): Promise<readonly [string, number]> {
  const start = performance.now();
  const ends: string[] = [];
  check.then(
    () => ends.push("right"),
    (error: Error) => ends.push(error.message),
  );
  await vi.advanceTimersByTimeAsync(0);
  while (ends.length === 0) await vi.advanceTimersByTimeAsync(50);
  return [ends.join(), performance.now() - start];
}

test("pieces are compared with the digests of their file or their part of it", async () => {
  const digests = { "1.ts": digest, "2.ts": "0", "a.mp4": { "0-1023": digest, "1024-2047": "0" } };
  const server = { fetch: vi.fn<typeof fetch>(async () => Response.json(digests)) };
  const validate = segmentValidatorFactory(worldOf(server), "https://film.example/digests.json", false);
  const results = [piece("1.ts"), piece("2.ts"), piece("a.mp4", "bytes=0-1023"), piece("a.mp4", "bytes=1024-2047")];
  for (const [place, right] of [true, false, true, false].entries()) {
    const [end] = await outcome(validate(results[place]!, "http"));
    expect(end).toMatch(right ? /^right$/ : /^Hashes does not correspond for segment (2.ts|a.mp4\/1024-2047)/);
  }
  expect(await outcome(validate(piece("a.mp4", "bytes=5-6"), "p2p"))).toEqual([
    "Unknown segment name a.mp4/5-6 in segment validator",
    0,
  ]);
  expect(server.fetch).toHaveBeenCalledOnce();
  expect(await outcome(validate(piece("constructor"), "p2p"))).toEqual([
    "Unknown segment name constructor in segment validator",
    3000,
  ]);
  // Three more were enough for all pieces without a digest
  expect(await outcome(validate(piece("3.ts"), "p2p"))).toMatchObject([expect.stringContaining("3.ts"), 0]);
  expect(server.fetch).toHaveBeenCalledTimes(4);
});

test("live pieces are given time for their digests, and a failed fetch isn't the last one", async () => {
  const answers = [new Response("", { status: 500 }), Response.json({}), Response.json({ "1.ts": digest })];
  const server = { fetch: async () => answers.shift() ?? Response.json({}) };
  const validate = segmentValidatorFactory(worldOf(server), "https://film.example/digests.json", true);
  expect(await outcome(validate(piece("1.ts"), "p2p"))).toMatchObject([expect.stringContaining("500"), 1000]);
  expect(await outcome(validate(piece("1.ts"), "p2p"))).toMatchObject(["right", expect.any(Number)]);
  expect(await outcome(validate(piece("2.ts"), "p2p"))).toMatchObject([expect.stringContaining("2.ts"), 7000]);
});
