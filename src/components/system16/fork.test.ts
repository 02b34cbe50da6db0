import { expect, test } from "vitest";
import { forkLines } from "./fork";

const chain = (from: number, to: number, name = "a", fork = Infinity) =>
  Array.from({ length: to - from + 1 }, (_, place) => {
    const height = from + place;
    return { height, hash: `${height >= fork ? name : "all"}${height}` };
  });

test("nodes that agree lie at 1; one on a fork steps up where its blocks differ, and each tip is marked", () => {
  const forks = {
    chains: [chain(880, 1000), chain(880, 1001, "b", 999), []],
    common: chain(880, 1000),
    commonHeight: 1000,
  };
  const { series, tips } = forkLines(forks);
  expect(series.map(({ name }) => name)).toEqual(["Node Chain", "Node Chain", "Common"]);
  expect(tips).toEqual([1000, 1001]);
  const [first, second, common] = series.map(({ data }) => data);
  // The last hundred heights
  expect([first?.[0]?.x, first?.length]).toEqual([901, 100]);
  expect(new Set([...(first ?? []), ...(common ?? [])].map(({ y }) => y))).toEqual(new Set([1]));
  expect(second?.slice(-4).map(({ x, y }) => [x, y])).toEqual([
    [998, 1],
    [999, 2],
    [1000, 2],
    // Nobody else is there yet
    [1001, 1],
  ]);
});
