import { expect, test } from "vitest";
import { firstBox, moved, resized, within, type Part } from "./crop-box";

const box = (x: number, y: number, w: number, h: number): Part => ({ x, y, w, h });
const near = ({ x, y, w, h }: Part) => [x, y, w, h].map((side) => Number(side.toFixed(4)));
const free = { ratio: undefined, least: { w: 0.1, h: 0.1 } };
const square = { ...free, ratio: 1 };

test.each([
  ["free", firstBox(0.9, undefined), [0.05, 0.05, 0.9, 0.9]],
  ["wide in a high picture", firstBox(1, 4), [0, 0.375, 1, 0.25]],
  ["high in a wide picture", firstBox(0.5, 0.5), [0.375, 0.25, 0.25, 0.5]],
  ["moved beyond a corner", moved(box(0.2, 0.2, 0.5, 0.5), 0.9, -0.9), [0.5, 0, 0.5, 0.5]],
  [
    "pulled beyond the edge by its left side",
    resized(box(0.2, 0.2, 0.5, 0.5), { x: -1, y: 0 }, { right: -0.9, down: 0.3 }, free),
    [0, 0.2, 0.7, 0.5],
  ],
  [
    "pushed together",
    resized(box(0.2, 0.2, 0.5, 0.5), { x: -1, y: -1 }, { right: 0.9, down: 0.9 }, free),
    [0.6, 0.6, 0.1, 0.1],
  ],
  [
    "a square where only one side has room",
    resized(box(0.2, 0.6, 0.2, 0.2), { x: 1, y: 1 }, { right: 0.6, down: 0.1 }, square),
    [0.2, 0.6, 0.4, 0.4],
  ],
  [
    "a square made smaller by its lower edge alone",
    resized(box(0.2, 0.2, 0.5, 0.5), { x: 1, y: 1 }, { right: 0, down: -0.2 }, square),
    [0.2, 0.2, 0.3, 0.3],
  ],
  ["a part of a part", within(box(0.5, 0.2, 0.5, 0.4), box(0.5, 0.5, 0.5, 0.25)), [0.75, 0.4, 0.25, 0.1]],
])("%s", (_name, result, expected) => {
  expect(near(result)).toEqual(expected);
});
