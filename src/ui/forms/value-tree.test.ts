import { expect, test } from "vitest";
import { ValueTree, type TreeNode } from "./value-tree";

const node = (id: string, ...values: TreeNode[]): TreeNode => ({
  id,
  name: `Name of ${id}`,
  ...(values.length > 0 && { values }),
});
const make = (shown?: readonly string[]) =>
  new ValueTree([node("B", node("A", node("a1"), node("a2")), node("b1")), node("C", node("10"), node("9"))], shown);
const names = (nodes: readonly TreeNode[]) => nodes.map(({ id }) => id).join(" ");

test.each([
  ["the last part of a group chooses the group", ["a1"], "+a2", ["A"]],
  ["and the groups around it", ["a1", "b1"], "+a2", ["B"]],
  ["a group takes the place of its parts", ["a1", "9"], "+A", ["9", "A"]],
  ["numbers come first, in their order", ["b1", "10"], "+a1", ["10", "b1", "a1"]],
  ["what lies in a chosen group is chosen already", ["B"], "+a1", ["B"]],
  ["all but one of a group", ["A"], "-a1", ["a2"]],
  ["what else was chosen two levels above stays, too", ["B"], "-a1", ["a2", "b1"]],
  ["a group out of a group", ["B", "9"], "-A", ["9", "b1"]],
  ["unknown ids stay and do no harm", ["gone"], "+a1", ["gone", "a1"]],
])("%s", (_name, value, act, expected) => {
  const tree = make();
  expect(tree[act.startsWith("+") ? "select" : "unselect"](value, act.slice(1))).toEqual(expected);
});

test("the list gives the chosen values and groups", () => {
  const tree = make();
  expect(names(tree.convertValues(["C", "gone", "a1"]))).toBe("C a1");
  expect(names(tree.convertValuesToAll(["C", "A"]))).toBe("a1 a2 10 9");
  expect(names(tree.convertValuesToAll(["A"], true))).toBe("A a1 a2");
});

test("a search opens the way to what it finds; a group that is opened by hand shows all", () => {
  const tree = make(["a1"]);
  const seen = (nodes = tree.shown()): string =>
    nodes.map((one) => `${one.id}${tree.isOpen(one) ? `(${seen(tree.shown(one))})` : ""}`).join(" ");
  expect(seen()).toBe("B(A(a1 a2) b1) C");
  tree.search("OF A1");
  expect(seen()).toBe("B(A(a1))");
  const group = tree.treemap.get("A");
  if (group) for (let press = 0; press < 2; press++) tree.toggle(group);
  expect(seen()).toBe("B(A(a1 a2))");
  tree.search("10");
  expect(seen()).toBe("C(10)");
  tree.search("1");
  expect(seen()).toBe("B C");
});
