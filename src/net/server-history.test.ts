import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { ServerHistory } from "./server-history";

const NOW = Date.UTC(2026, 11, 25, 4);
const RATE = ["server", "rate"] as const;
const USERS = ["nodes", "*", "users"] as const;
const CODES = ["codes", "*", "length"] as const;
const at = (rate: unknown) => ({ server: { rate } });
const make = () => new ServerHistory([RATE, USERS, CODES]);
const values = (history: ServerHistory, way: readonly string[]) => history.points(way).map(({ value }) => value);

beforeEach(() => void vi.useFakeTimers({ now: NOW }));
afterEach(() => void vi.useRealTimers());

test("the last thousand of 5,000 points stay, then the oldest goes first", () => {
  const history = make();
  const points = Array.from({ length: 5000 }, (_, place) => ({ time: NOW - 5000 + place, info: at(place) }));
  history.take(points, NOW);
  expect([history.length, values(history, RATE)[0], values(history, RATE).at(-1)]).toEqual([1000, 4000, 4999]);
  vi.advanceTimersByTime(10_000);
  history.add({}, Date.now());
  expect([history.length, ...values(history, RATE).slice(-2), values(history, RATE)[0]]).toEqual([1000, 4999, 0, 4001]);
});

test("points are ten seconds apart by the page's clock, whatever the server's says", () => {
  const history = make();
  // Its clock runs an hour ahead
  history.take([{ time: new Date(NOW + 3_600_000).toISOString(), info: at(1) }], NOW);
  expect(history.points(RATE)).toEqual([{ time: NOW, value: 1 }]);
  const added = [2, 3, 4, 5, 6, 7].map((rate) => {
    vi.advanceTimersByTime(4000);
    return history.add(at(rate), Date.now());
  });
  expect(added).toEqual([false, false, true, false, false, true]);
  expect(history.points(RATE).map(({ time, value }) => [time - NOW, value])).toEqual([
    [0, 1],
    [12_000, 4],
    [24_000, 7],
  ]);
});

test.each([
  ["2026-12-25 03:00:00", NOW - 3_600_000],
  ["2026-12-25T03:00:00.000", NOW - 3_600_000],
  ["2026-12-25T03:00:00Z", NOW - 3_600_000],
  ["2026-12-25T04:00:00+01:00", NOW - 3_600_000],
  [NOW - 5, NOW - 5],
])("a time without a zone is UTC: %s", (time, instant) => {
  const history = make();
  history.take([{ time, info: at(1) }, { time: "once", info: at(2) }, null], NOW);
  expect(history.points(RATE)).toEqual([{ time: instant, value: 1 }]);
});

test("each member has its own line; names may hold dots, and lists count by their length", () => {
  const history = make();
  const key = "10.0.0.1:38081";
  history.take(
    [
      { time: NOW, info: { nodes: { [key]: { users: "4" } }, codes: { 200: { length: 7 } } } },
      { time: NOW, info: { nodes: { other: { users: 2 } }, codes: { 200: [1, 2] } } },
    ],
    NOW,
  );
  expect(values(history, ["nodes", key, "users"])).toEqual([4, 0]);
  expect(values(history, ["codes", "200", "length"])).toEqual([7, 2]);
  expect(history.members(["nodes"])).toEqual(["other"]);
});

test("a server that names other nodes each time fills no endless room", () => {
  const kept = vi.spyOn(globalThis, "Float32Array");
  const history = make();
  const nodesAt = (time: number) =>
    Object.fromEntries(Array.from({ length: 200 }, (_, place) => [`${time} ${place}`, { users: place }]));
  history.take(
    Array.from({ length: 100 }, (_, time) => ({ time: NOW, info: { nodes: nodesAt(time) } })),
    NOW,
  );
  expect(kept.mock.calls.length).toBeLessThanOrEqual(5000);
  // Those that are used most
  expect(history.members(["nodes"])).toHaveLength(100);
  expect(history.members(["nodes"])[0]).toBe("99 199");
});
