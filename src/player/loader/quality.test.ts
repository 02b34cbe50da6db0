import { expect, test } from "vitest";
import { automaticLevel, BandwidthEstimator, firstLevel, levelInstead, type Quality, type Situation } from "./abr";
import { highestFor } from "./cap-level";

const level = (maxBitrate: number, more: Partial<Quality> = {}): Quality => ({
  maxBitrate,
  codecSet: "avc1",
  loadError: 0,
  details: { live: false, averagetargetduration: 4 },
  ...more,
});
const LEVELS = [level(400_000), level(1_000_000), level(2_500_000)];
const now = (more: Partial<Situation> = {}): Situation => ({
  levels: LEVELS,
  minAutoLevel: 0,
  maxAutoLevel: 2,
  lastLevel: 0,
  estimate: 4_000_000,
  duration: 4,
  isPart: false,
  buffer: 10,
  testDelay: 0,
  ...more,
});

test("a better quality wants a much faster line, a worse one comes only when the line can't bear this one", () => {
  const cases: readonly (readonly [Partial<Situation>, number])[] = [
    [{}, 1],
    [{ estimate: 8_300_000 }, 1],
    [{ estimate: 8_400_000 }, 2],
    [{ estimate: 2_700_000, lastLevel: 2 }, 2],
    [{ estimate: 2_600_000, lastLevel: 2 }, 1],
    // There is a little time, and then none at all
    [{ estimate: 2_700_000, lastLevel: 2, buffer: 3 }, 1],
    [{ estimate: 1_000, buffer: 0 }, 0],
    // The first piece has told how fast the line is
    [{ estimate: 2_600_000, buffer: 0, testDelay: 0.1 }, 2],
    [{ estimate: 2_600_000, buffer: 0, testDelay: 0.3 }, 1],
    [{ maxAutoLevel: 0 }, 0],
    [{ levels: [level(400_000), level(1_000_000, { codecSet: "av01" }), level(2_500_000)] }, 0],
  ];
  expect(cases.map(([more]) => [more, automaticLevel(now(more))])).toEqual(cases);
  expect([2_600_000, 1_100_000, 100].map((estimate) => firstLevel(now({ estimate, duration: 0, buffer: 0 })))).toEqual([
    2, 1, 0,
  ]);
});

test("a piece that would come too late gives way to a smaller one, if that comes sooner", () => {
  const around = { ...now({ buffer: 3 }), rate: 1 };
  const slow = { level: 2, duration: 4, milliseconds: 2500, hasBegun: true, loaded: 250_000, total: 1_250_000 };
  // 10 s more; the middle one would take 6.25 s, so the smallest it is
  expect(levelInstead(slow, around)).toBe(0);
  expect(levelInstead(slow, { ...around, buffer: 7 })).toBe(1);
  expect(levelInstead(slow, { ...around, buffer: 11 })).toBeUndefined();
  // Half of the piece's own time has to be over, sooner where it is played faster
  expect(levelInstead({ ...slow, milliseconds: 2000 }, around)).toBeUndefined();
  expect(levelInstead({ ...slow, milliseconds: 2000, loaded: 200_000 }, { ...around, rate: 2 })).toBe(0);
  // Almost there
  expect(levelInstead({ ...slow, loaded: 1_200_000 }, { ...around, buffer: 0 })).toBeUndefined();
  // Nothing has come, so the estimate tells
  expect(levelInstead({ ...slow, hasBegun: false, loaded: 0 }, { ...around, estimate: 2_000_000 })).toBe(1);
});

test("the estimate falls at once, rises slowly, and keeps its first value until something has come from a server", () => {
  const estimator = new BandwidthEstimator(9, 3, 500_000);
  expect(estimator.getEstimate()).toBe(500_000);
  for (let piece = 0; piece < 5; piece++) estimator.sample(1000, 500_000);
  expect(estimator.getEstimate()).toBeCloseTo(4_000_000);
  estimator.sample(4000, 100_000);
  const slower = estimator.getEstimate();
  expect(slower).toBeLessThan(2_000_000);
  estimator.update(5, 2);
  expect(estimator.getEstimate()).toBeCloseTo(slower);
  estimator.sample(1000, 500_000);
  expect(estimator.getEstimate()).toBeLessThan(3_000_000);
  // What was there in a moment says nothing of the line
  const instant = new BandwidthEstimator(9, 3, 500_000);
  instant.sample(1, 5000);
  expect(instant.getEstimate()).toBeCloseTo(800_000);
});

test("nobody loads more than their screen shows; what this device can't show is left out by its real number", () => {
  const levels = [360, 480, 720, 1080].map((height) => ({ width: (height * 16) / 9, height }));
  const cap = (width: number, height: number, restricted: readonly number[] = [], limit = 3) =>
    highestFor({ width, height }, levels, { limit, restricted: new Set(restricted) });
  expect([cap(960, 540), cap(640, 360), cap(4000, 2000), cap(960, 540, [], 1)]).toEqual([2, 0, 3, 1]);
  expect([cap(960, 540, [2]), cap(4000, 2000, [1, 3]), cap(1, 1, [0, 1, 2, 3])]).toEqual([3, 2, -1]);
  const same = [levels[0], levels[2], levels[2], levels[3]].filter((one) => one !== undefined);
  expect(highestFor({ width: 900, height: 500 }, same, { limit: 3, restricted: new Set() })).toBe(2);
});
