// @vitest-environment happy-dom
import { Fragment, Slice, type Node } from "prosemirror-model";
import { EditorState, Selection } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import { expect, test } from "vitest";
import { partsOf } from "./acts";
import type { TextHost } from "./article-text";
import { pasting } from "./pasted";
import { pastedMarkup } from "./pasted-markup";
import { ArrivingPictures } from "./pictures";
import { schema } from "./schema";

const { nodes } = schema;
const words = (...lines: readonly string[]) => lines.map((line) => Fragment.from(schema.text(line)));
const figure = nodes.picture.create({ address: "" }, nodes.caption.create(null, schema.text("Lead")));

test.each<[string, Node | undefined, string]>([
  ["list", partsOf("list", words("Lead"))[0], 'item(paragraph("tin")), item(paragraph("saltLead"))'],
  ["quote", partsOf("quote", words("Lead"))[0], 'quoted("tin", break, "saltLead"), author'],
  ["caption", figure, 'caption("tin", break, "saltLead")'],
])("lines that are pasted into a %s stay in it", (_, part, expected) => {
  const doc = nodes.doc.create(null, part);
  let state = EditorState.create({ doc, selection: Selection.atStart(doc) });
  const view = { state, dispatch: (tr: typeof state.tr) => (state = state.apply(tr)) } as unknown as EditorView;
  const plugin = pasting(new ArrivingPictures({} as TextHost));
  const pasted = Slice.maxOpen(Fragment.from(partsOf("paragraph", words("tin", "salt"))));
  plugin.props.handlePaste?.call(plugin, view, new Event("paste") as ClipboardEvent, pasted);
  expect(state.doc.child(0).content.toString()).toBe(`<${expected}>`);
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
