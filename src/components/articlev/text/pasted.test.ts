// @vitest-environment happy-dom
import { Fragment, Slice, type Node } from "prosemirror-model";
import { AllSelection, EditorState, Selection, TextSelection } from "prosemirror-state";
import { dropPoint } from "prosemirror-transform";
import type { EditorView } from "prosemirror-view";
import { expect, test, vi } from "vitest";
import { partsOf } from "./acts";
import type { TextHost } from "./article-text";
import { deleteMarked, marking } from "./marked";
import { pasting } from "./pasted";
import { pastedMarkup } from "./pasted-markup";
import { putParts } from "./pasted-parts";
import { ArrivingPictures } from "./pictures";
import { schema } from "./schema";

const { nodes } = schema;
const words = (...lines: readonly string[]) => lines.map((line) => Fragment.from(schema.text(line)));
const figure = nodes.picture.create({ address: "" }, nodes.caption.create(null, schema.text("Lead")));

const lines = Fragment.from(partsOf("paragraph", words("tin", "salt")));
const line = Fragment.from(partsOf("paragraph", words("tin")));

/** `place`: in the words "Lead". */
test.each<[string, readonly Node[], number, Slice, string]>([
  [
    "lines into a list",
    partsOf("list", words("Lead")),
    0,
    Slice.maxOpen(lines),
    'list(item(paragraph("tin")), item(paragraph("salt|Lead")))',
  ],
  [
    "lines into a quote",
    partsOf("quote", words("Lead")),
    0,
    Slice.maxOpen(lines),
    'quote(quoted("tin", break, "salt|Lead"), author)',
  ],
  ["lines into a caption", [figure], 0, Slice.maxOpen(lines), 'picture(caption("tin", break, "salt|Lead"))'],
  [
    "a picture into a quote",
    partsOf("quote", words("Lead")),
    0,
    new Slice(Fragment.from(figure), 0, 0),
    'quote(quoted("Lead"), author), picture(caption("Lead")), paragraph("|")',
  ],
  [
    "a picture behind a list",
    partsOf("list", words("Lead")),
    4,
    new Slice(Fragment.from(figure), 0, 0),
    'list(item(paragraph("Lead"))), picture(caption("Lead")), paragraph("|")',
  ],
  [
    "a picture above a list",
    partsOf("list", words("Lead")),
    0,
    new Slice(Fragment.from(figure), 0, 0),
    'picture(caption("Lead")), list(item(paragraph("|Lead")))',
  ],
  [
    "a picture above an item",
    partsOf("list", words("hemp", "Lead")),
    0,
    new Slice(Fragment.from(figure), 0, 0),
    'list(item(paragraph("hemp"))), picture(caption("Lead")), list(item(paragraph("|Lead")))',
  ],
  [
    "a line that was marked down to the next one above a heading",
    partsOf("heading", words("Lead")),
    0,
    new Slice(line.addToEnd(nodes.heading.create()), 1, 1),
    'paragraph("tin"), heading("|Lead")',
  ],
  [
    "a quote and half of the heading below it above the other half",
    partsOf("heading", words("Lead")),
    0,
    new Slice(Fragment.from([...partsOf("quote", words("tin")), ...partsOf("heading", words("salt"))]), 0, 1),
    'quote(quoted("tin"), author), heading("salt|Lead")',
  ],
  [
    "a line that was marked down to a quote between words",
    partsOf("paragraph", words("Lead")),
    2,
    new Slice(line, 1, 0),
    'paragraph("Letin"), paragraph("|ad")',
  ],
  [
    "a list above a paragraph",
    partsOf("paragraph", words("Lead")),
    0,
    Slice.maxOpen(Fragment.from(partsOf("list", words("tin", "salt")))),
    'list(item(paragraph("tin")), item(paragraph("salt"))), paragraph("|Lead")',
  ],
])(
  "who pastes %s goes on right behind, and what stood there stays what it was",
  (_, parts, place, pasted, expected) => {
    const doc = nodes.doc.create(null, parts);
    let start = 0;
    doc.descendants(({ text }, at) => void (start = text === "Lead" ? at : start));
    let state = EditorState.create({ doc, selection: TextSelection.create(doc, start + place) });
    const view = { state, dispatch: (tr: typeof state.tr) => (state = state.apply(tr)) } as unknown as EditorView;
    const plugin = pasting(new ArrivingPictures({} as TextHost));
    plugin.props.handlePaste?.call(plugin, view, new Event("paste") as ClipboardEvent, pasted);
    expect(state.apply(state.tr.insertText("|")).doc.content.toString()).toBe(`<${expected}>`);
  },
);

test("who pastes a whole article over another one goes on in its last line", () => {
  const doc = nodes.doc.create(null, partsOf("paragraph", words("Lead")));
  let state = EditorState.create({ doc, selection: new AllSelection(doc) });
  const view = { state, dispatch: (tr: typeof state.tr) => (state = state.apply(tr)) } as unknown as EditorView;
  putParts(view, new Slice(lines, 0, 0));
  expect(state.apply(state.tr.insertText("|")).doc.content.toString()).toBe('<paragraph("tin"), paragraph("salt|")>');
});

test("a line that is dropped above an item is one, too, and the next letter takes the place of neither", () => {
  const doc = nodes.doc.create(null, [
    ...partsOf("list", words("Tin")),
    ...partsOf("paragraph", words("Lead", "Salt")),
  ]);
  let state = EditorState.create({ doc, plugins: [marking] });
  // Marked down to where the next line begins
  state = state.apply(state.tr.setSelection(TextSelection.create(doc, 10, 16)));
  const slice = state.selection.content();
  const focus = vi.fn();
  const view = {
    state,
    focus,
    dragging: { slice, move: true },
    posAtCoords: () => ({ pos: 3 }),
    dispatch: (tr: typeof state.tr) => (state = state.apply(tr)),
  } as unknown as EditorView;
  const plugin = pasting(new ArrivingPictures({} as TextHost));
  plugin.props.handleDrop?.call(plugin, view, new Event("drop") as DragEvent, slice, true);
  expect(state.apply(state.tr.insertText("|")).doc.content.toString()).toBe(
    '<list(item(paragraph("Lead")), item(paragraph("|Tin"))), paragraph("Salt")>',
  );
  // Else it would go where somebody wrote last, should the line come from another page
  expect(focus).toHaveBeenCalled();
});

test("wherever marked words are put, none are lost or doubled, nor are pictures and films among them", () => {
  const author = nodes.author.create(null, schema.text("e"));
  const doc = nodes.doc.create(null, [
    ...partsOf("heading", words("a")),
    figure,
    nodes.film.create({ data: "Film" }),
    ...partsOf("list", words("b", "c")),
    nodes.quote.create(null, [nodes.quoted.create(null, schema.text("d")), author]),
    nodes.picture.create({ address: "Tin" }, nodes.caption.create()),
    ...partsOf("quote", words("f")),
    ...partsOf("paragraph", words("g")),
  ]);
  const plugin = pasting(new ArrivingPictures({} as TextHost));
  const { transformPasted, handlePaste, handleDrop } = plugin.props;
  const holds = (all: Node) =>
    JSON.stringify(all)
      .match(/(?<="text":"\w*)\w|Film|Tin/g)
      ?.toSorted((one, other) => one.localeCompare(other))
      .join("");
  const move = (marked: Selection, pos: number, isDragged: boolean) => {
    let state = EditorState.create({ doc, plugins: [marking] });
    state = state.apply(state.tr.setSelection(marked));
    const { selection } = state;
    const dispatch = (tr: typeof state.tr) => {
      if (isDragged && state.doc !== doc) throw new Error("It would take several steps back");
      state = state.apply(tr);
    };
    const view = { dispatch, focus: () => {}, posAtCoords: () => ({ pos }), dragging: null } as unknown as EditorView;
    Object.defineProperty(view, "state", { get: () => state });
    const slice = selection.content();
    if (isDragged) view.dragging = { slice, move: true };
    else {
      const cut = deleteMarked(state.tr);
      dispatch(cut.setSelection(Selection.near(cut.doc.resolve(cut.mapping.map(pos, -1)))));
    }
    const given = transformPasted?.call(plugin, slice, view, false) ?? slice;
    const isPut = isDragged
      ? handleDrop?.call(plugin, view, new Event("drop") as DragEvent, given, true)
      : handlePaste?.call(plugin, view, new Event("paste") as ClipboardEvent, given);
    // As the package does
    if (!isPut) {
      const tr = isDragged ? state.tr.deleteSelection() : state.tr;
      const place = isDragged ? tr.mapping.map(dropPoint(doc, pos, given) ?? pos) : tr.selection.from;
      dispatch(tr.replaceRange(place, place, given));
    }
    return state.doc;
  };
  const ends = new Set<number>();
  doc.descendants((node, place) => {
    if (node.isTextblock) ends.add(place + 1).add(place + node.nodeSize - 1);
  });
  for (const from of ends)
    for (const to of ends)
      for (const place of from < to ? ends : [])
        for (const isDragged of [true, false]) {
          const moved = move(TextSelection.create(doc, from, to), place, isDragged);
          expect(holds(moved), `${from} to ${to}, put to ${place}: ${moved.toString()}`).toBe(holds(doc));
        }
});

const wordItem = (depth: number, sign: string, content: string) =>
  `<p style="mso-list:l0 level${depth} lfo1"><span style="mso-list:Ignore">${sign}<span>&nbsp;</span></span>${content}</p>`;

test.each([
  [
    `<p>Tin<br></p>${wordItem(1, "·", "Lead")} ${wordItem(2, "o", "Salt")} ${wordItem(1, "·", "Hemp")}`,
    'paragraph("Tin"), list(item(paragraph("Lead"), list(item(paragraph("Salt")))), item(paragraph("Hemp")))',
  ],
  [
    `<p>Tin<a href="#_ftn1">[1]</a><a class="msocomanchor">[N1]</a></p><hr><div style="mso-element:comment-list">[N1] Sure?</div>`,
    'paragraph("Tin[1]"), divider',
  ],
  [
    `<a href="https://tin.example/"><div class="article_link_custom"></div></a><iframe src="https://www.youtube.com/embed/tin?a=b"></iframe>`,
    "link, film",
  ],
  [
    `<p>Tin <img class="emoji" alt="🎉" src="a.png">!<img width="1" height="1" src="b.png"></p><br><p>Lead</p>`,
    'paragraph("Tin 🎉!"), paragraph("Lead")',
  ],
])("what office programs and published articles have on the clipboard keeps its form: %s", (markup, expected) => {
  const holder = document.createElement("div");
  holder.innerHTML = markup;
  expect(pastedMarkup.parseSlice(holder).content.toString()).toBe(`<${expected}>`);
});
