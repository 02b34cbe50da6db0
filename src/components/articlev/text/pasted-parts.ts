/** Where pasted parts go. What none of the functions below takes, the package fits in at the caret. */
import { Fragment, Slice, type Node, type NodeType } from "prosemirror-model";
import { NodeSelection, Selection, type Transaction } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import { deleteMarked, turned } from "./acts";
import { isHeavy, schema } from "./schema";

/** Answers whether they are in the article. */
export function putParts(view: EditorView, slice: Slice): boolean {
  const first = slice.content.firstChild;
  if (!first || first.isInline) return false;
  return [stayInPart, stayAbove, leavePart, goOnBelow].some((put) => put(view, slice));
}

/** Lines that are pasted into a list become items of it, and those in a quote or caption stay there. Answers whether they did. */
function stayInPart(view: EditorView, { content }: Slice): boolean {
  const { tr, selection } = view.state;
  const { heading, list, paragraph } = schema.nodes;
  const { $from } = selection;
  const isOne = content.childCount === 1 && content.firstChild?.isTextblock === true;
  if ($from.depth < 2 || isOne) return false;
  const isInList = $from.node(1).type === list;
  const kinds: readonly NodeType[] = isInList ? [paragraph, list] : [paragraph, list, heading];
  if (!content.content.every(({ type }) => kinds.includes(type))) return false;
  const [part] = turned(content.content, isInList ? "list" : "quote");
  if (!part || isHeavy(part.content)) return false;
  const lines = part.type === list ? Slice.maxOpen(Fragment.from(part)) : new Slice(part.child(0).content, 0, 0);
  view.dispatch(tr.replaceSelection(lines).scrollIntoView().setMeta("paste", true));
  return true;
}

/** Parts that are dragged into a quote or caption, which can't hold them. */
export function moveParts(view: EditorView, slice: Slice, place: number): boolean {
  const { doc, tr } = view.state;
  const $place = doc.resolve(place);
  const isHeld = slice.content.firstChild?.isInline === true || $place.depth < 2;
  if (isHeld || $place.node(1).type === schema.nodes.list) return false;
  deleteMarked(tr);
  view.dispatch(tr.setSelection(Selection.near(tr.doc.resolve(tr.mapping.map(place)))));
  return putParts(view, slice);
}

/** At the beginning of a heading, list or quote all comes above it, and below a picture of words, too: these stay what they are. */
function stayAbove(view: EditorView, { content }: Slice): boolean {
  const { tr } = view.state;
  const { $from } = deleteMarked(tr).selection;
  const isBeginning = $from.depth > 0 && $from.pos - $from.depth === $from.before(1) && $from.parent.childCount > 0;
  const isJoined = content.childCount === 1 || $from.parent.type === schema.nodes.paragraph;
  if (!isBeginning || (isJoined && !isWordless(content.lastChild))) return false;
  view.dispatch(tr.insert($from.before(1), content.content.map(filled)).scrollIntoView().setMeta("paste", true));
  return true;
}

/**
 * Quotes and captions hold no other parts: all but the first words comes below them. What stood behind the caret follows the last words, if it ends with
 * some, and stays otherwise.
 */
function leavePart(view: EditorView, { content, openStart, openEnd }: Slice): boolean {
  const { paragraph, list, quote } = schema.nodes;
  const { selection, tr } = view.state;
  if (selection instanceof NodeSelection) return false;
  const { from, $from } = deleteMarked(tr).selection;
  const isOneLine = content.childCount === 1 && !isWordless(content.firstChild);
  if ($from.depth < 2 || $from.node(1).type === list || isOneLine) return false;
  const [first, ...others] = content.content;
  const lines = first?.type === quote ? first.children.map((line) => paragraph.create(null, line.content)) : [first];
  const [words, ...below] = openStart > 0 && first?.type !== list ? lines : [undefined, ...lines];
  const parts = [...below, ...others].flatMap((part) => part ?? []);
  const last = parts.at(-1);
  const behind = openEnd > 0 ? $from.parent.content.cut($from.parentOffset) : Fragment.empty;
  if (openEnd > 0 && last?.isTextblock) parts.splice(-1, 1, last.copy(last.content.append(behind)));
  else if (behind.size > 0) parts.push(paragraph.create(null, behind));
  tr.replaceWith(from, from + behind.size, words?.content ?? []);
  return putAt(view, tr, tr.selection.$from.after(1), Fragment.from(parts), 0, behind.size);
}

/** Whoever has pasted a picture, a film or a quote goes on below it. */
function goOnBelow(view: EditorView, { content, openStart, openEnd }: Slice): boolean {
  const last = content.lastChild;
  // Of a quote that is marked down to its beginning only a piece comes
  const isOpen = openEnd > 0 && (last?.lastChild?.childCount !== 0 || !last.type.validContent(last.content));
  if (!isWordless(last) || isOpen) return false;
  const { selection, tr } = view.state;
  const isMarked = selection instanceof NodeSelection;
  const place = isMarked ? selection.from : deleteMarked(tr).selection.from;
  if (isMarked) tr.delete(place, selection.to);
  return putAt(view, tr, place, content, content.childCount > 1 ? openStart : 0);
}

/** `behind`: so many letters of the last part stood behind the caret before. */
function putAt(view: EditorView, tr: Transaction, place: number, parts: Fragment, openStart = 0, behind = 0): true {
  const isBelow = isWordless(parts.lastChild);
  const whole = Fragment.from(parts.content.map((part, index) => (index === 0 && openStart > 0 ? part : filled(part))));
  const following = tr.doc.content.size - place;
  const given = isBelow ? whole.addToEnd(schema.nodes.paragraph.create()) : whole;
  tr.replaceRange(place, place, new Slice(given, openStart, isBelow ? 1 : 0));
  const { head } = Selection.near(tr.doc.resolve(tr.doc.content.size - following), -1);
  view.dispatch(
    tr
      .setSelection(Selection.near(tr.doc.resolve(head - behind)))
      .scrollIntoView()
      .setMeta("paste", true),
  );
  return true;
}

/** Of a part that was marked in pieces only some may have come. */
function filled(part: Node): Node {
  return part.isTextblock || part.isInline
    ? part
    : (part.type.createAndFill(part.attrs, part.children.map(filled)) ?? part);
}

/** A picture, a film or a quote, below which somebody goes on. */
function isWordless(part: Node | null): boolean {
  return part !== null && !part.isTextblock && part.type !== schema.nodes.list;
}
