import { expect, test } from "vitest";
import { Wall } from "./wall";

const slides = (from: number, to: number) =>
  Array.from({ length: to - from }, (_, index) => ({
    txid: `p${from + index}`,
    dt: new Date(1e12 + (from + index) * 1000).toISOString(),
  }));

test("the newest twenty first, the others after them, each once; a full wall begins anew for more than three", () => {
  const wall = new Wall();
  expect(wall.next()).toEqual({ ids: [], isAnew: false });
  wall.know([...slides(0, 30).toReversed(), ...slides(4, 6)]);
  expect(wall.next().ids).toEqual(slides(10, 30).map(({ txid }) => txid));
  expect(wall.next().ids).toEqual(slides(0, 10).map(({ txid }) => txid));
  expect(wall.next().ids).toEqual([]);
  wall.know(slides(0, 251));
  while (wall.next().ids.length > 0);
  wall.know(slides(0, 254));
  expect(wall.next()).toMatchObject({ isAnew: false, ids: { length: 3 } });
  wall.know(slides(250, 258));
  expect(wall.next()).toEqual({ isAnew: true, ids: ["p254", "p255", "p256", "p257"] });
});

test("what can't be loaded changes nothing, not even when the wall was about to begin anew", () => {
  const wall = new Wall();
  wall.know(slides(0, 260));
  while (wall.next().ids.length > 0);
  wall.know(slides(0, 270));
  const first = wall.next();
  wall.takeBack();
  expect(first).toMatchObject({ isAnew: true, ids: { length: 10 } });
  expect(wall.next()).toEqual(first);
});
