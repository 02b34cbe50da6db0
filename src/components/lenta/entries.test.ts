import { expect, test } from "vitest";
import { Boosts, boostPlace } from "./boosts";
import { grouped, type FeedEntry, type PostEntry } from "./entries";
import { modeOf } from "./options";
import { readPosition, writePosition } from "./position";

const posts = (authors: string): PostEntry[] =>
  authors.split("").map((author, place) => ({ kind: "post", id: `${author}${place}`, author }));

test("nobody fills the feed: the rest of a long row waits behind its first two", () => {
  const entries = grouped(posts("abbbcddddde"));
  expect(entries.map(({ id }) => id).join(" ")).toBe("a0 b1 b2 b3 c4 d5 d6 more d7 e10");
  expect(entries[7]).toMatchObject({ author: "d", posts: [{ id: "d7" }, { id: "d8" }, { id: "d9" }] });
});

test("boosted posts have three places, and none between two posts of one author", () => {
  const list: FeedEntry[] = posts("abcdeefghijklmnopqrstuvwxyz0123456789");
  const boost = (id: string, earlier: number): string | undefined => {
    const after = boostPlace(list, earlier, false);
    const index = list.findIndex((entry) => entry.id === after);
    if (after) list.splice(index + 1, 0, { kind: "post", id, author: id, mark: "boosted" });
    return after;
  };
  expect([boost("X", 0), boost("Y", 0), boost("Z", 0), boost("W", 0)]).toEqual(["e5", "m13", "027", undefined]);

  const short: FeedEntry[] = posts("abcdefghij");
  expect([boostPlace(short.slice(0, 4), 0, true), boostPlace(short, 0, true)]).toEqual([undefined, "e4"]);
  // One that came with an earlier page counts as a post
  const longer = [...posts("abcde"), { ...posts("X")[0], mark: "boosted" } as PostEntry, ...posts("fghijklmnopq")];
  expect(boostPlace(longer, 1, true)).toBe("m7");
});

test("boosted videos stand behind the others, where their readers still come by and no gap is left", async () => {
  const screen = {
    app: { meta: {} },
    platform: { currentBlock: 1, api: { bond: () => ({}) } },
    sdk: {
      categories: { gettags: () => [], gettagsexcluded: () => [] },
      node: { shares: { getboostfeed: async () => ["X", "Y", "Z"].map((txid) => ({ txid, address: txid })) } },
    },
  };
  const entries: FeedEntry[] = posts("abcdefghijklmnopqrst");
  const list = { entries, has: () => false, append: (more: readonly FeedEntry[]) => void entries.push(...more) };
  const boosts = new Boosts(screen as never, { video: true }, false, true);
  await boosts.load(0);
  boosts.insert(list as never);
  // The third waits for more videos
  expect(entries.slice(19).map(({ id }) => id)).toEqual(["t19", "X", "Y"]);
});

test.each([
  [{}, {}, false],
  [{ r: "best" }, {}, "best"],
  [{}, { r: "sub" }, "sub"],
  [{}, { r: "nonsense" }, false],
  [{ txids: ["a"] }, { r: "best" }, false],
  [{ txids: ["a"], r: "b" }, {}, "b"],
  [{ saved: true }, {}, "saved"],
])("options %j at the address %j give the mode %j", (options, address, mode) => {
  expect(modeOf(options, address)).toBe(mode);
});

test("an address leads to a place in the feed, and made-up ones lead nowhere", () => {
  const place = { block: 3_900_001, b: "a".repeat(64) };
  expect(writePosition(place)).toMatch(/^7b22626c6f636b223a/);
  expect(readPosition(writePosition(place), "en")).toEqual(place);
  // Another language has other posts
  expect(readPosition(writePosition(place), "de")).toBe(undefined);
  expect([undefined, "", "zz", "7b7d", "5b5d", "6e756c6c"].map((fx) => readPosition(fx, "en"))).toEqual(
    Array(6).fill(undefined),
  );
});
