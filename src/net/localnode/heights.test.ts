import { expect, test } from "vitest";
import { Heights } from "./heights";

const NOW = 1_767_000_000_000;

/** Each voice as height, seconds ahead, branch; seeds are in capitals. */
type Said = Readonly<Record<string, readonly [height: number, ahead?: number, branch?: string]>>;

function heightsOf(said: Said, now = () => NOW): Heights {
  const heights = new Heights(now);
  for (const [key, [height, ahead = 0, branch = "a"]] of Object.entries(said)) {
    const blocks = [0, 1, 2, 3, 4].map((depth) => ({ height: height - depth, hash: `${branch}${height - depth}` }));
    heights.note(key, { height, hash: `${branch}${height}`, time: NOW / 1000 + ahead, blocks }, key < "a");
  }
  return heights;
}

test.each<[said: Said, height: number, ahead: number, apart: string]>([
  [{ a: [100] }, 100, 0, ""],
  [{ a: [100], b: [900, 50] }, 900, 50, ""],
  [{ A: [100, 7], b: [900, 50] }, 100, 7, ""],
  // Two of three reach the lower one
  [{ a: [101], b: [100], c: [99] }, 100, 0, ""],
  [{ a: [101], b: [101], c: [100], d: [100] }, 100, 0, ""],
  [{ A: [101], B: [101], c: [100], d: [100] }, 101, 0, ""],
  [{ a: [100], b: [100], c: [100, 9000], d: [5000] }, 100, 0, "d"],
  // Where one less is the same number, nobody counts for ever
  [{ a: [100], b: [100], c: [100], d: [2e16] }, 100, 0, "d"],
  [{ a: [100], b: [101], c: [102], d: [89] }, 101, 0, "d"],
  [{ a: [100], b: [100], c: [100], d: [100, 0, "b"] }, 100, 0, "d"],
  [{ a: [100], b: [100], C: [100, 0, "b"], D: [100, 0, "b"] }, 100, 0, "ab"],
  // Who names another hash for the newest block only may be right
  [{ a: [100], b: [100], c: [100], d: [102, 0, "a"] }, 100, 0, ""],
])("%o: %i, %i seconds ahead, without “%s”", (said, height, ahead, apart) => {
  const heights = heightsOf(said);
  expect(heights.common).toMatchObject({ height, time: NOW / 1000 + ahead });
  expect(Object.keys(said).filter((key) => !heights.agrees(key))).toEqual(apart.split(""));
});

test("a fork of the latest blocks is forgiven, a deeper one isn't", () => {
  const heights = heightsOf({ a: [100], b: [100], c: [100], d: [100] });
  const others = ["a", "b", "c"];
  for (const height of [101, 102, 103, 104]) {
    for (const key of others) heights.note(key, { height, hash: `a${height}` }, false);
    heights.note("d", { height, hash: `d${height}` }, false);
    expect(heights.agrees("d")).toBe(height < 104);
  }
  expect(heights.common).toMatchObject({ height: 104, hash: "a104" });
  // It has taken the others' branch
  const blocks = [101, 102, 103].map((height) => ({ height, hash: `a${height}` }));
  heights.note("d", { height: 104, hash: "a104", blocks }, false);
  expect(heights.agrees("d")).toBe(true);
});

test("old voices don't speak against new ones", () => {
  let now = NOW;
  const heights = heightsOf({ a: [100], b: [100], c: [100] }, () => now);
  now += 8 * 3_600_000;
  expect(heights.common).toMatchObject({ height: 100, time: now / 1000 });
  heights.note("a", { height: 580, hash: "a580", time: now / 1000 }, false);
  expect([heights.common?.height, heights.agrees("a")]).toEqual([580, true]);
});
