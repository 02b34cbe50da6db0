import { expect, test } from "vitest";
import { inOrder, pointOf, type Reader } from "./ranking";

const reader: Reader = {
  address: "me",
  author: "host",
  isVerified: (address) => address === "known",
  blocks: (address) => address === "pest",
  points: () => 1,
};
const comment = (name: string, more: object = {}) => ({
  name,
  address: name,
  time: new Date(1000),
  scoreUp: 2,
  scoreDown: 1,
  children: 1,
  message: "x".repeat(50),
  amount: 0,
  reputation: 0,
  deleted: false,
  ...more,
});

test.each([
  ["somebody", {}, 2160],
  ["the post's author", { address: "host" }, 2150 * 50 + 10],
  ["a verified account", { address: "known" }, 2_150_010],
  ["the reader", { address: "me" }, (2150 + 4050) * 20],
  ["who is blocked", { address: "pest" }, 10],
  ["more people were against it", { scoreUp: 1 }, 250 + 450 - 1000 + 150 + 1000 + 10],
  ["a long text that was deleted", { message: "x".repeat(900), deleted: true }, 2600 / 1300 + 10],
  ["coins", { amount: 100_000_000 }, 2160 + 100_000_000_000],
])("a comment's weight: %s", (_, more, point) => {
  expect(pointOf(comment("somebody", more), reader)).toBeCloseTo(point);
});

const names = (list: readonly { readonly name: string }[]) => list.map(({ name }) => name).join(" ");

test("what waits in the queue comes last, and who writes much counts less", () => {
  const list = [
    comment("waits", { relay: true, amount: 5 }),
    comment("one", { address: "chatty", scoreUp: 3 }),
    comment("two", { address: "chatty", scoreUp: 3 }),
    comment("calm"),
    comment("later", { address: "c", time: new Date(3000) }),
    comment("sent", { temp: true }),
  ];
  expect(names(inOrder(list, "interesting", reader))).toBe("later calm one two waits sent");
  expect(names(inOrder(list, "timeup", reader))).toBe("later waits one two calm sent");
  expect(names(inOrder(list, "time", reader))).toBe("waits one two calm sent later");
  expect(inOrder([], "interesting", reader)).toEqual([]);
});
