// @vitest-environment happy-dom
import { history, undo } from "prosemirror-history";
import { EditorState } from "prosemirror-state";
import { expect, test } from "vitest";
import type { ArticleBlock } from "../../../payloads/article-document";
import { KnownBlocks } from "./document";
import { schema } from "./schema";

const PICTURE = "https://lead.example/a.png";
/** As other clients write them, and what they say once somebody has typed "Z" at the end of their first words. */
const PARTS: readonly (readonly [ArticleBlock, unknown?])[] = [
  [{ type: "paragraph", data: { text: "" } }, { text: "Z" }],
  [{ type: "paragraph", data: { text: "" } }, { text: "Z" }],
  [
    {
      id: "a",
      type: "paragraph",
      data: { text: `<u>tin</u> <em>lead</em> <code>a&lt;b</code> <img src="${PICTURE}">` },
    },
    { text: `<u>tin</u> <i>lead</i> <code>a&lt;b</code> <img src="${PICTURE}">Z` },
  ],
  [
    { id: "a", type: "header", data: { text: "tin", level: 7 } },
    { text: "tinZ", level: 4 },
  ],
  [
    { id: "b", type: "header", data: { text: "tin", level: "1" } },
    { text: "tinZ", level: 2 },
  ],
  [
    { id: "c", type: "list", data: { style: "ordered", items: ["tin", "lead"] } },
    { style: "ordered", items: ["tinZ", "lead"].map((content) => ({ content, meta: {}, items: [] })) },
  ],
  [
    {
      id: "d",
      type: "list",
      data: { items: [{ content: "tin", meta: { checked: true }, items: [{ content: "lead" }] }] },
    },
    {
      style: "",
      items: [{ content: "tinZ", meta: { checked: true }, items: [{ content: "lead", meta: {}, items: [] }] }],
    },
  ],
  [
    { id: "e", type: "image", data: { file: { url: PICTURE, width: 5 }, caption: "<b>tin</b>", stretched: true } },
    {
      file: { url: PICTURE, width: 5 },
      caption: "<b>tinZ</b>",
      stretched: true,
      withBorder: false,
      withBackground: false,
    },
  ],
  [
    { id: "f", type: "quote", data: { text: "", caption: "tin" } },
    { text: "Z", caption: "tin" },
  ],
  [{ id: "g", type: "carousel", data: { 0: { url: PICTURE, alt: "tin" } } }],
  [{ id: "h", type: "embed", data: { service: "elsewhere", embed: PICTURE, height: 3 } }],
  [{ id: "i", type: "warning", data: { title: "tin" } }],
  [{ type: "delimiter", data: {} }],
  [{ type: "", data: {} }],
];
const blocks = PARTS.map(([block]) => block);

function open() {
  const known = new KnownBlocks();
  let state = EditorState.create({ doc: known.open(blocks), plugins: [history()] });
  const take = (transaction = state.tr) => {
    state = state.apply(transaction);
    return known.read(state.doc);
  };
  /** Where the first words of each part end, by its place among the blocks. */
  const ends = new Map<number, number>();
  state.doc.descendants((node, place) => {
    const index = state.doc.resolve(place).index(0);
    if (node.isTextblock && blocks[index] && !ends.has(index)) ends.set(index, place + 1 + node.content.size);
  });
  return { take, ends, now: () => state };
}

/** These blocks and no copies of them, in their order. */
function expectUnchanged(found: readonly ArticleBlock[]): void {
  expect(found.map((block) => blocks.indexOf(block))).toEqual([...blocks.keys()]);
}

test("of another client's article only those parts change in which somebody writes, and of them only the words", () => {
  const { take, ends, now } = open();
  expectUnchanged(take());
  for (const [index, end] of ends) {
    const written = take(now().tr.insertText("Z", end));
    expect(written[index]).toMatchObject({ type: blocks[index]?.type, data: PARTS[index]?.[1] });
    expect(written.filter((block, place) => block !== blocks[place])).toHaveLength(1);
    expectUnchanged(take(now().tr.delete(end, end + 1)));
  }
});

test("an article is as it came once all that was deleted, divided or written over in it has been taken back", () => {
  const { take, ends, now } = open();
  const [first = 0, last = 0] = [ends.get(2), ends.get(8)];
  const deeds = [
    () => now().tr.delete(first, last),
    () => now().tr.split(first - 2),
    () => now().tr.insertText("tin", 0, now().doc.content.size),
  ];
  for (const deed of deeds) {
    expect(take(deed())).not.toHaveLength(blocks.length);
    undo(now(), take);
    expectUnchanged(take());
  }
});

test("each id stands once, also if somebody writes again what stood there, and empty lines go back to their place", () => {
  const known = new KnownBlocks();
  const given = [
    { id: "a", type: "paragraph", data: { text: "" } },
    { id: "b", type: "header", data: { text: "tin", level: 2 } },
  ];
  const { tr } = EditorState.create({ doc: known.open(given) });
  const read = (next: typeof tr) => known.read(next.doc).map(({ id }) => id);
  expect(read(tr.insertText("Z", 1))).toEqual(["a", "b"]);
  expect(read(tr.delete(1, 2))).toEqual(["a", "b"]);
  read(tr.insertText("Z", 3));
  expect(new Set(read(tr.insert(0, schema.nodes.heading.create(null, schema.text("tin"))))).size).toBe(3);
});

test("readers see all blanks and empty lines that somebody types, but none that wait for words at the end", () => {
  const { take, now } = open();
  const [written] = take(now().tr.insertText("  tin  lead ", 1));
  expect(written?.data).toEqual({ text: "&nbsp; tin&nbsp; lead " });
  const lines = ["", "tin", "", "lead", "", ""].map((line) =>
    schema.nodes.paragraph.create(null, line ? schema.text(line) : null),
  );
  const kept = take(now().tr.replaceWith(0, now().doc.content.size, lines));
  expect(kept.map(({ data }) => data)).toEqual(["", "tin", "", "lead"].map((text) => ({ text })));
});

test("line feeds in the markup are blanks, as for readers", () => {
  const words = (text: string) => new KnownBlocks().open([{ type: "paragraph", data: { text } }]).textContent;
  expect(words("tin\n  lead<br>salt")).toBe("tin lead\nsalt");
});
