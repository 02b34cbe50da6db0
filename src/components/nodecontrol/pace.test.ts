import { expect, test } from "vitest";
import { Pace } from "./pace";

test("what is left is told by what was learnt while somebody looked", () => {
  const pace = new Pace();
  const see = (height: number, second: number) => {
    pace.see({ height, goal: 8200 }, second * 1000);
    return pace.hoursLeft;
  };
  // While it was installed it has learnt nothing
  see(0, -500);
  // Soon it would be a guess; a node that begins anew is looked at anew
  expect([see(1000, 0), see(1100, 5), see(1200, 100), see(100, 101), see(200, 201), see(8200, 300)]).toEqual([
    undefined,
    undefined,
    (7000 * 0.5) / 3600,
    undefined,
    8000 / 3600,
    undefined,
  ]);
});
