import { beforeEach, expect, test } from "vitest";
import { BackChain } from "./back-chain";

const SCREENS = ["index", "post", "author", "authorn", "userpage", "application", "home", "wallet"];
let stored: Map<string, string>;
const open = () =>
  new BackChain(
    { getItem: (key) => stored.get(key) ?? null, setItem: (key, value) => void stored.set(key, value) },
    (path) => SCREENS.includes(path),
  );
const hrefs = (chain: BackChain) => chain.chain.map(({ full }) => full);

beforeEach(() => (stored = new Map()));

test.each([
  { way: "a post lies over the home page", steps: ["post?s=1"], chain: ["post?s=1", "index"] },
  { way: "the home page starts anew", steps: ["post?s=1", "index"], chain: ["index"] },
  { way: "a page that nothing leads to has no way back", steps: ["post?s=1", "author?address=A"], chain: ["index"] },
  {
    way: "an author's page keeps its address",
    steps: ["author?address=A", "post?s=1"],
    chain: ["post?s=1", "author?address=A", "index"],
  },
  { way: "a name is an author's page", steps: ["marta", "post?s=1"], chain: ["post?s=1", "marta", "index"] },
  { way: "any word can be a name", steps: ["constructor", "post?s=1"], chain: ["post?s=1", "constructor", "index"] },
  { way: "a kind of feed is a page of its own", steps: ["index?video=1"], chain: ["index?video=1", "index"] },
  { way: "a new fx takes the old one's place", steps: ["index?fx=1", "index?fx=2"], chain: ["index?fx=2", "index"] },
  {
    way: "opening the page before is a step back",
    steps: ["author?address=A", "post?s=1", "author?address=A&r=video"],
    chain: ["author?address=A&r=video", "post?s=1", "author?address=A", "index"],
  },
])("$way", ({ steps, chain }) => {
  const back = open();
  for (const step of steps) back.add(step);
  expect(hrefs(back)).toEqual(chain);
  expect(hrefs(open()), "the same after a restart").toEqual(chain);
});

test("a step back answers where the page was", () => {
  const back = open();
  back.add("author?address=A", () => 300);
  back.add("post?s=1", () => 700);
  expect(back.get()).toMatchObject({ full: "author?address=A", scroll: 700 });
  expect(back.add("author?address=A", () => 50, true)).toMatchObject({ full: "author?address=A", scroll: 700 });
  expect(hrefs(back)).toEqual(["author?address=A", "index"]);
});

test("what cannot be read is forgotten; what older versions wrote is understood", () => {
  stored.set("backchain", "{");
  expect(hrefs(open())).toEqual(["index"]);
  stored.set("backchain", JSON.stringify([{ href: "post", scroll: 5 }, null, { href: "index", scroll: 1 }]));
  expect(hrefs(open())).toEqual(["post", "index"]);
});
