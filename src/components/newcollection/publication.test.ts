import { expect, test } from "vitest";
import type { Application } from "../../frame/application";
import type { RecordOf } from "../../payloads/payload";
import { pShare } from "../../payloads/shown-post";
import { publicationOf, reordered, type Publication } from "./publication";

test("a new order keeps the places of posts that are out of reach", () => {
  expect(reordered(["a", "lost", "b", "c", "gone"], ["c", "a", "b"])).toEqual(["c", "lost", "a", "b", "gone"]);
});

const app = {
  reltime: () => "now",
  zsdk: {
    share: { videos: new Map() },
    userInfo: { getShortForm: (address: string) => ({ address, name: "Marta" }) },
  },
} as unknown as Pick<Application, "reltime" | "zsdk">;
const article = { blocks: [{ type: "paragraph", data: { text: "Once" } }] };
const picture = "https://i.imgur.com/a.jpg";

test.each<[string, RecordOf, Partial<Publication>]>([
  [
    "a long text",
    { m: `One\n\n  line ${"x".repeat(300)}` },
    { kind: "collectionTypePost", words: `One line ${"x".repeat(191)}` },
  ],
  [
    "one for subscribers who pay",
    { m: "Secret", i: [picture], s: { f: "3" } },
    { isPaid: true, words: "", cover: "", images: 0 },
  ],
  [
    "an article without a title",
    { m: article, s: { v: "a", version: 2 } },
    { kind: "collectionTypeArticle", words: "" },
  ],
  [
    "a video of which nobody knows more than its link",
    { u: "https://www.youtube.com/watch?v=dQw4w9WgXcQ" },
    { kind: "video", cover: expect.stringContaining("dQw4w9WgXcQ") as string },
  ],
  ["a poll", { m: "Which?", p: { title: "Which?", list: ["this", "that"] } }, { kind: "collectionTypePoll" }],
])("%s", (_, record, shown) => {
  const post = new pShare();
  post._import({ ...record, txid: "1", address: "a" });
  expect(publicationOf(post, app)).toMatchObject(shown);
});
