import { expect, test } from "vitest";
import { ordered } from "./order";

/** "+" is chosen, "-" hidden, "*" the person's own. */
const topics = (names: string) =>
  names.split(" ").map((name) => ({
    name,
    selected: name.startsWith("+"),
    excluded: name.startsWith("-"),
    ...(name.startsWith("*") && { added: true as const }),
  }));

test.each([
  ["a b c d e f g h i j", "a b c d e f g h", "i j"],
  ["a +b c d -e f +g h i j k", "+b +g f h i j k -e", "a c d"],
  ["a b +c *d", "*d +c a b", ""],
  ["a -b", "a -b", ""],
  ["+a +b +c +d -e -f *g *h *i j", "*g *h *i +a +b +c +d -e -f", "j"],
])("of %j the folded list shows %j", (all, seen, folded) => {
  const { cats, slicer } = ordered(topics(all));
  const names = cats.map(({ name }) => name);
  expect([names.slice(0, slicer + 1).join(" "), names.slice(slicer + 1).join(" ")]).toEqual([seen, folded]);
});
