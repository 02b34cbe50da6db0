import { expect, test } from "vitest";
import type { Application } from "../../frame/application";
import type { ActivityRecord } from "../../net/wire/records";
import { targetOf, valueOf, wordsOf } from "./meaning";
import { ActivityPages, groupOf } from "./pages";

const act = (hash: string, height: number): ActivityRecord => ({ hash, height, type: "comment", txType: 204, time: 0 });

test("pages go on below the last activity, bring each once, and collections stand among them", async () => {
  const answers = [[act("a", 90), act("b", 80), act("b", 80)], [act("b", 80), act("c", 70)], [act("c", 70)]];
  const asked: unknown[] = [];
  const collection = (txid: string, height: number, deleted = false) => ({ txid, height, deleted, time: new Date(0) });
  const app = {
    api: { rpc: async (_: string, [, height]: readonly unknown[]) => (asked.push(height), answers.shift() ?? []) },
    platform: { currentBlock: 100 },
    sdk: {
      collections: {
        profile: async () => [collection("new", 85), collection("gone", 84, true), collection("first", 10)],
      },
    },
    user: { address: { value: "PMe" } },
  } as unknown as Application;
  const pages = new ActivityPages(app, []);
  const next = async () => (await pages.next()).map(({ hash }) => hash).join(" ");
  expect([await next(), await next(), pages.isOver, await next(), pages.isOver]).toEqual([
    "a new b",
    "c",
    false,
    "first",
    true,
  ]);
  expect(asked).toEqual([100, 80, 70]);
});

test("what it is worth, what it says and where it leads", () => {
  const coins = (addresshash: string, value: number) => ({ addresshash, value });
  const flow = { inputs: [coins("PMe", 50)], outputs: [coins("PMe", 20), coins("PShe", 25)] };
  const relatedContent = {
    hash: "c1",
    rootTxHash: "c0",
    postHash: "p0",
    address: "PShe",
    description: "100%25 <b>rye</b>",
  };
  const comment = { ...act("a1", 1), ...flow, rootTxHash: "a0", postHash: "p1", relatedContent };
  expect([valueOf(comment), valueOf({ ...comment, type: "boost" })]).toEqual([25, 5]);
  expect(wordsOf(comment)).toEqual({ message: "100% <b>rye</b>", images: [] });
  expect(wordsOf({ ...comment, description: '{"message":"a%20b","images":["x"]}' })).toEqual({
    message: "a b",
    images: ["x"],
  });
  const noaction = true;
  expect(targetOf(comment)).toEqual({ href: "post?s=c0&commentid=a0" });
  expect(targetOf({ ...comment, type: "answer" })).toEqual({
    href: "post?s=p1&commentid=a0",
    reply: { answerid: "a1", parentid: "c1", noaction },
  });
  expect(targetOf({ ...comment, type: "commentscore", txType: 301 })).toEqual({
    href: "post?s=p0",
    reply: { answerid: "", parentid: "c1", noaction },
  });
});

test.each([
  ["2026-03-15T11:30", "ntlasthour"],
  ["2026-03-14T13:00", "nttoday"],
  ["2026-03-13T13:00", "ntyesterday"],
  ["2026-03-02T12:00", "ntmounth"],
  ["2025-03-02T12:00", "ntearlier"],
])("%s is %s", (date, group) => expect(groupOf(new Date(date), new Date("2026-03-15T12:00"))).toBe(group));
