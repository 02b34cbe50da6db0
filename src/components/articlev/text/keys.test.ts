// @vitest-environment happy-dom
import type { Node } from "prosemirror-model";
import { EditorState, TextSelection, type Command } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import { expect, test } from "vitest";
import { move, remove, turnInto } from "./acts";
import { keysOf } from "./keys";
import { schema } from "./schema";

const { nodes } = schema;
const words = (text = "") => (text ? schema.text(text) : null);
const p = (text?: string) => nodes.paragraph.create(null, words(text));
const heading = (text?: string) => nodes.heading.create(null, words(text));
const item = (text: string, ...below: readonly Node[]) => nodes.item.create(null, [p(text), ...below]);
const list = (...items: readonly Node[]) => nodes.list.create(null, items);
const picture = (caption?: string) =>
  nodes.picture.create({ address: "tin.png" }, nodes.caption.create(null, words(caption)));
const film = nodes.film.create();
const quote = (text: string, author?: string) =>
  nodes.quote.create(null, [nodes.quoted.create(null, words(text)), nodes.author.create(null, words(author))]);

test.each<[string, readonly Node[], readonly Node[]]>([
  ["Backspace", [list(item("Lead")), p("|tin")], [list(item("Lead|tin"))]],
  ["Backspace", [list(item("Lead")), p("|")], [list(item("Lead|"))]],
  ["Backspace", [list(item("Lead")), p("|"), list(item("Tin"))], [list(item("Lead|"), item("Tin"))]],
  ["Backspace", [p("Lead"), list(item("|Tin", list(item("Salt"))))], [p("Lead"), p("|Tin"), list(item("Salt"))]],
  ["Backspace", [list(item("Lead", list(item("|Tin"))))], [list(item("Lead"), item("|Tin"))]],
  ["Backspace", [quote("Lead", "Nora"), p("|Tin")], [quote("Lead", "Nora|"), p("Tin")]],
  ["Backspace", [quote("Lead", "Nora"), p("|")], [quote("Lead", "Nora|")]],
  ["Backspace", [heading("|Lead")], [p("|Lead")]],
  ["Backspace", [p(), heading("|Lead")], [heading("|Lead")]],
  ["Delete", [list(item("Lead|")), p("tin")], [list(item("Lead|tin"))]],
  ["Delete", [p("Lead|"), list(item("tin"), item("Salt"))], [p("Lead|tin"), list(item("Salt"))]],
  ["Delete", [p("|"), list(item("Tin"), item("Salt"))], [list(item("|Tin"), item("Salt"))]],
  ["Delete", [list(item("Lead")), p("|"), list(item("Tin"))], [list(item("Lead"), item("|Tin"))]],
  ["Delete", [quote("Lead", "Nora|"), p("Tin")], [quote("Lead", "Nora|"), p("Tin")]],
  ["Delete", [list(item("Lead|")), quote("Tin", "Nora")], [list(item("Lead|")), quote("Tin", "Nora")]],
  ["Enter", [quote("Lead|", "Nora")], [quote("Lead", "|Nora")]],
  ["Enter", [quote("Lead", "Nora|")], [quote("Lead", "Nora"), p("|")]],
  ["Enter", [list(item("Lead"), item("|"))], [list(item("Lead")), p("|")]],
  ["Enter", [list(item("Le|ad"), item("Tin")), p("Sa|lt")], [list(item("Le"), item("|lt"))]],
  ["Enter", [heading("|Lead"), quote("T|in", "Nora"), p()], [heading(), p("|"), p()]],
  ["Backspace", [picture("|Lead"), p("T|in")], [p("|in")]],
  ["Backspace", [p("Le|ad"), quote("|Tin")], [p("Le|"), quote("Tin")]],
  ["Backspace", [quote("Lead", "Nora|"), p("T|in")], [quote("Lead", "Nora"), p("|in")]],
  ["Backspace", [quote("Le|ad", "No|ra"), p("Tin")], [p("|"), p("Tin")]],
  ["Backspace", [heading("|Lead"), p("|Tin")], [p("|Tin")]],
  ["Backspace", [list(item("|Lead"), item("Tin|")), p("Salt")], [list(item("|")), p("Salt")]],
  [
    "Backspace",
    [list(item("Lead"), item("|Tin", list(item("Salt|")))), film, p()],
    [list(item("Lead"), item("|")), film, p()],
  ],
])("%s at the edge of a part", (key, before, after) => {
  const done = withMarked(before, (view) => {
    const event = new KeyboardEvent("keydown", { key });
    view.state.plugins.some((plugin) => plugin.props.handleKeyDown?.call(plugin, view, event));
  });
  expect(done).toBe(nodes.doc.create(null, after).toString());
});

test.each<[string, Command, readonly Node[], readonly Node[]]>([
  // Marked down to where the next line begins
  ["end", remove, [p("|Lead"), p("|Tin")], [p("|Tin")]],
  [
    "kind",
    turnInto("list"),
    [list(item("Lead")), p("T|in"), list(item("Salt"))],
    [list(item("Lead"), item("T|in"), item("Salt"))],
  ],
  [
    "kind",
    turnInto("heading"),
    [quote("Le|ad"), list(item("T|in"), item("Salt"))],
    [heading("Le|in"), list(item("Salt"))],
  ],
  ["place", move(1), [p("Le|ad"), film, p("T|in"), p("Salt")], [p("Salt"), p("Le|in")]],
  ["place", move(-1), [p("Salt"), list(item("Le|ad"))], [list(item("Le|ad")), p("Salt")]],
])("marked parts get another %s, and only those", (_, command, before, after) => {
  const done = withMarked(before, ({ state, dispatch }) => command(state, dispatch));
  expect(done).toBe(nodes.doc.create(null, after).toString());
});

/** What an article is after a deed, and the next letter: "|". In it such signs stood where somebody had put the caret, or marked words. */
function withMarked(before: readonly Node[], act: (view: EditorView) => void): string {
  const doc = nodes.doc.create(null, before);
  const carets: number[] = [];
  doc.descendants((node, place) => {
    // The sign of the first one goes
    if (node.text?.includes("|")) carets.push(place + node.text.indexOf("|") - carets.length);
  });
  let state = EditorState.create({ doc, plugins: [...keysOf({})] });
  const { tr } = state;
  for (const caret of carets) tr.delete(caret, caret + 1);
  state = state.apply(tr.setSelection(TextSelection.create(tr.doc, carets[0] ?? 0, carets.at(-1))));
  const view = {
    state,
    dispatch: (transaction: typeof tr) => (state = state.apply(transaction)),
    endOfTextblock: () => true,
  };
  act(view as unknown as EditorView);
  return state.apply(state.tr.insertText("|")).doc.toString();
}
