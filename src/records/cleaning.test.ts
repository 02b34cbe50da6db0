import { expect, test } from "vitest";
import { wordsOf } from "../payloads/article-text";
import { pShare } from "../payloads/shown-post";
import { cleanPost } from "./cleaning";

test("an article reads the same whether nodes encode it as a whole or give it as it was sent", () => {
  const words = 'She said "yes"\nat 100%';
  const sent = JSON.stringify({
    blocks: [{ type: "paragraph", data: { text: encodeURIComponent(words) } }],
    version: "2",
  });
  const read = (m: string) => wordsOf(pShare.from(cleanPost({ txid: "1", address: "P", m }) ?? {}).message);
  expect([read(encodeURIComponent(sent)), read(sent)]).toEqual([words, words]);
});

test.each([
  [
    ["%D1%80%D0%B5%D0%BA%D0%B0", "river"],
    ["река", "river"],
  ],
  ["", []],
])("a post whose tags came as %j has the same when its author changes it", async (t, tags) => {
  const post = pShare.from(cleanPost({ txid: "1", address: "P", t }) ?? {});
  expect([post.tags, (await post.alias()).tags.v]).toEqual([tags, tags]);
});
