import { expect, test } from "vitest";
import {
  articleDecode,
  articleEncode,
  picturesIn,
  withPictures,
  withTexts,
  wordCount,
  type EditableDocument,
} from "./article-document";

const ODD = '50 % off, "quoted" & <b>bold</b>\n한국어 👩‍🚀 %41 #a?b=c';
const block = (type: string, data: unknown) => ({ id: type, type, data });
const ALL: EditableDocument = {
  version: "2.31",
  blocks: [
    block("paragraph", { text: ODD }),
    block("header", { text: ODD, level: 3 }),
    block("list", { style: "ordered", items: [ODD, { content: ODD, items: [{ content: "", items: [] }] }] }),
    block("quote", { text: ODD, caption: "" }),
    block("code", { code: ODD }),
    block("warning", { title: ODD, message: ODD }),
    block("embed", { service: "youtube", embed: "https://a.example/?b=c&d", source: ODD, caption: ODD, width: 5 }),
    block("image", { file: { url: "https://a.example/b%20c.png" }, caption: ODD, stretched: true }),
    block("carousel", [{ url: "https://a.example/1.png", caption: ODD }, { url: "https://a.example/2.png" }]),
    block("linkTool", { link: "https://a.example/", meta: { title: ODD, description: "", image: { url: "x" } } }),
    block("delimiter", {}),
  ],
};

test("a document survives its way to the chain and back, each character of it", () => {
  const stored = withTexts(ALL, articleEncode);
  expect(withTexts(stored, articleDecode)).toEqual(ALL);
  expect(withTexts(withTexts(stored, articleDecode), articleEncode)).toEqual(stored);
  expect(JSON.stringify(stored)).not.toContain("bold</b>");
  expect(articleEncode("data:image/png;base64,AAAA")).toContain("base64%2CAAAA");
});

test.each([
  [undefined, 0],
  [{ blocks: [] }, 0],
  [{ blocks: [block("delimiter", {})] }, 0],
  [{ blocks: [block("paragraph", { text: "two  words" })] }, 2],
  [{ blocks: [block("paragraph", { text: " two words " })] }, 4],
  [{ blocks: [block("paragraph", { text: "我喜欢面包。" })] }, 5],
  [{ blocks: [block("paragraph", {})] }, 1],
  [{ blocks: [block("quote", { text: "three words here" })] }, 4],
  [{ blocks: [block("image", { file: { url: "a b" } })] }, 2],
])("counts the words of %o: %i", (document, count) => {
  expect(wordCount(document)).toBe(count);
});

test("finds all pictures in their order; what is malformed breaks nothing", () => {
  expect(picturesIn(ALL)).toEqual([
    "https://a.example/b%20c.png",
    "https://a.example/1.png",
    "https://a.example/2.png",
  ]);
  const broken = {
    blocks: [null, 5, { type: "constructor" }, { type: "image" }, block("list", { items: 7 })],
  } as never;
  expect(withTexts(broken, articleEncode).blocks).toHaveLength(5);
});

test("changes the addresses of pictures and no words that look like one", () => {
  const document = {
    blocks: [
      block("paragraph", { text: "data: we have some" }),
      block("image", { file: { url: "data:1" }, caption: "data:2" }),
      block("carousel", [{ url: "data:3", caption: "data:4" }]),
    ],
  };
  const changed = withPictures(document, (address) => address.replace("data:", "kept:"));
  expect(changed.blocks).toEqual([
    document.blocks[0],
    block("image", { file: { url: "kept:1" }, caption: "data:2" }),
    block("carousel", [{ url: "kept:3", caption: "data:4" }]),
  ]);
});
