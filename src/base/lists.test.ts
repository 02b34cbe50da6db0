import { expect, test } from "vitest";
import * as lists from "./lists";
import { keepNewest } from "./newest";

test("neighbours stop at the ends or go round the corner", () => {
  const { prevEl, nextEl, prevElCircle, nextElCircle, nextElH } = lists;
  const letters = ["a", "b", "c"];
  const table = ["a", "b", "c", "stranger"].map((el) =>
    [prevEl, nextEl, prevElCircle, nextElCircle].map((neighbour) => neighbour(letters, el)).join(""),
  );
  expect(table).toEqual(["abcb", "acac", "bcba", "acca"]);
  expect(["a", "c", "stranger"].map((el) => nextElH(letters, (letter) => letter === el))).toEqual(["b", null, null]);
});

test("ends of lists, with elements that count as nothing", () => {
  const { firstEl, lastEl, firstEls, lastEls, lastelements } = lists;
  expect([firstEl([0, 1]), lastEl([1, 0]), firstEl([]), lastEl(undefined)]).toEqual([0, 0, null, null]);
  expect([firstEls([0, 1, 2], 2), lastEls([0, 1, 2], 2)]).toEqual([
    [0, 1],
    [1, 2],
  ]);
  expect([firstEls([1]), lastEls([1]), lastEls([1, 2], 5)]).toEqual([[], [], [1, 2]]);
  const many = lists.indexArray(150);
  expect(lastelements(many)).toEqual(many.slice(50));
  expect(lastelements(many, 100, 50)).toBe(many);
});

test("elements are found by their fields", () => {
  const people = [
    { name: "Marta", age: 30 },
    { name: "Theo", age: 30 },
    { name: "Theo", age: 40 },
  ];
  const [marta, theo, old] = people;
  expect(lists.removeEqualRIObj(people, { name: "Theo", age: 40 })).toEqual({ el: old, index: 2 });
  expect(lists.replaceEqual(people, { age: 30 }, { name: "Ilse", age: 50 })).toBe(marta);
  expect(lists.removeEqual(people, { name: "Marta" })).toBe(false);
  expect(lists.removeEqual(people, { age: (age: number) => age < 40 })).toBe(theo);
  expect(people).toEqual([{ name: "Ilse", age: 50 }]);
});

test("nested lists are walked in order", () => {
  const seen: number[] = [];
  lists.apply([1, [2, [3]], 4], (value: number) => seen.push(value));
  expect(seen).toEqual([1, 2, 3, 4]);
});

test("a map keeps its newest entries", () => {
  const map = new Map(Object.entries({ a: 1, b: 2, c: 3 }));
  keepNewest(map, 3);
  expect([...map.keys()]).toEqual(["a", "b", "c"]);
  keepNewest(map, 1);
  expect([...map.keys()]).toEqual(["c"]);
});
