import { expect, test } from "vitest";
import { ordered } from "./order";

test("one's own tags stand first, then those of topics, then the most used", () => {
  const cloud = Object.entries({ rye: 9, harbour: 30, own: 2, tea: 9 }).map(([tag, count]) => ({ tag, count }));
  const chosen = new Map([
    ["travel", { fixed: true }],
    ["art", { fixed: false }],
    ["own", { fixed: false }],
  ]);
  expect(ordered(cloud, chosen)).toEqual(["own", "art", "travel", "harbour", "rye", "tea"]);
  expect(ordered([], new Map())).toEqual([]);
});
