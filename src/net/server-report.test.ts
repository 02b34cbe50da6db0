import { expect, test } from "vitest";
import { figure, readReport, words } from "./server-report";

const MARKUP = "<img src=x onerror=alert(1)>";
const poolOf = (nodes: unknown) => readReport({ nodeManager: { nodes } }).nodes?.nodes;

test.each([
  [MARKUP, MARKUP],
  ["two\nlines\u2028\u0000and \u202Eturned\u202C", "two lines and turned"],
  [`e${"\u0301".repeat(99)}`, `e${"\u0301".repeat(4)}`],
  [`${"a".repeat(199)}😀`, `${"a".repeat(199)}…`],
  ["x".repeat(1e7), `${"x".repeat(200)}…`],
  [7, "7"],
  [{ toString: () => "sly" }, ""],
])("words stay on their line and end", (said, shown) => expect(words(said)).toBe(shown));

test("figures are numbers, also where servers write texts, and 0 where there are none", () => {
  const none = ["", "many", NaN, "1e999", 1e300, null, [5], true];
  expect(["12.5", 3, ...none].map(figure)).toEqual([12.5, 3, ...none.map(() => 0)]);
});

test.each([
  undefined,
  null,
  "no",
  7,
  [],
  {},
  { admins: { 0: "a" }, wallet: 1, nodeManager: [], peertube: "x", nodeControl: 5 },
])("whatever a server says can be shown: %j", (said) => {
  expect(readReport(said)).toMatchObject({ admins: [], memory: 0, https: { isListening: false, rate: 0 } });
});

test("a node may have any name", () => {
  const nodes = JSON.parse('{"__proto__":{"node":{"key":"k"}},"constructor":{}}') as unknown;
  expect(poolOf(nodes)?.items).toMatchObject([{ key: "k" }, { key: "constructor", name: "", port: 0 }]);
});

test("a node is usable that answers and that nobody refuses", () => {
  const nodes = [{ canuse: true }, { canuse: true, allowRpc: true }, { canuse: true, allowRpc: false }, {}];
  const pool = poolOf(Object.fromEntries(nodes.map((node, place) => [`n${place}`, { node }])));
  expect(pool?.items.map(({ isUsable }) => isUsable)).toEqual([true, true, false, false]);
});

test("of 10,000 nodes the first thousand are read, and the others aren't even looked at", () => {
  const names = Array.from({ length: 10_000 }, (_, place) => `n${place}`);
  let looks = 0;
  let lists = 0;
  const nodes = new Proxy(Object.fromEntries(names.map((name) => [name, { rating: "1" }])), {
    ownKeys: (all) => {
      lists += 1;
      return Reflect.ownKeys(all);
    },
    get: (all, name) => {
      looks += 1;
      return Reflect.get(all, name) as unknown;
    },
  });
  const pool = poolOf(nodes);
  expect([pool?.items.length, pool?.isCut, pool?.items[999]?.key]).toEqual([1000, true, "n999"]);
  poolOf(nodes);
  expect([looks, lists]).toEqual([2000, 1]);
});
