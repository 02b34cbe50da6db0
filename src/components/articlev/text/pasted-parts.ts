/** Where pasted lines and parts go. Words of one line the package itself puts to the caret. */
import { Fragment, Slice, type Node } from "prosemirror-model";
import type { Transaction } from "prosemirror-state";
import { insertPoint } from "prosemirror-transform";
import type { EditorView } from "prosemirror-view";
import { joinLists, turned, writeAt } from "./acts";
import { deleteMarked, isDivisible } from "./marked";
import { isHeavy, schema } from "./schema";

/** Answers whether they are in the article. */
export function putParts(view: EditorView, slice: Slice): boolean {
  const { firstChild } = slice.content;
  if (!firstChild || firstChild.isInline) return false;
  const { tr } = view.state;
  // Once a marked picture is deleted, the caret stands in the words below, which would join what is pasted
  joinLists(putIn(tr.selection.$from.parent.inlineContent ? deleteMarked(tr) : tr, slice));
  view.dispatch(tr.scrollIntoView().setMeta("paste", true));
  return true;
}

/** They come to the caret, which goes behind them. */
export function putIn(tr: Transaction, slice: Slice): Transaction {
  const { paragraph } = schema.nodes;
  const { content, openStart, openEnd } = slice;
  const { $from, $to } = tr.selection;
  const part = $from.node(1);
  const lines = $from.depth > 1 && linesFor(part, content.content);
  if (lines) return tr.replaceSelection(lines);
  // Quotes and captions have no room for other parts
  if (part && !isDivisible(part)) return putIn(writeAt(tr, $from.after(1)), slice);
  const last = content.lastChild;
  // Whoever marks lines down to where the next one begins has an empty one at the end
  const rest = openEnd > 0 && content.childCount > 1 && last?.textContent === "" ? last.nodeSize : 0;
  const given = content.cut(0, content.size - rest);
  const isWhole = openEnd === 0 || rest > 0;
  // What begins at the caret stays what it is: only words of the same kind join it
  const isKept = $from.nodeAfter?.isInline && (isWhole || (part.isTextblock && last?.type !== part.type));
  const above = isKept ? placeAbove(tr) : null;
  if (above !== null) return tr.replaceRange(above, above, new Slice(given, openStart, 0));
  // Below pictures and the like another line begins, and below whole lines one for the words behind the caret
  const isEnd = !isWhole || (rest === 0 && isDivisible(last) && !$to.nodeAfter?.isInline);
  const parts = isEnd ? given : given.addToEnd(paragraph.create());
  return tr.replaceSelection(new Slice(parts, openStart, Slice.maxOpen(parts).openEnd));
}

/** The place for parts above the line that begins at the caret, if one does. Between its outermost items a list is parted. */
function placeAbove(tr: Transaction): number | null {
  const { $from } = tr.selection;
  const place = insertPoint(tr.doc, $from.pos, schema.nodes.paragraph);
  if (place !== null || $from.parentOffset > 0 || $from.depth !== 3) return place;
  tr.split($from.before(2));
  return $from.before(2) + 1;
}

/** Lines that come into a list are items of it, and a quote or caption takes them, too. Other parts find no room there. */
function linesFor(part: Node, parts: readonly Node[]): Slice | undefined {
  const { heading, list } = schema.nodes;
  const isList = part.type === list;
  if (!parts.every((one) => isDivisible(one) && !(isList && one.type === heading))) return undefined;
  const [given] = turned(parts, isList ? "list" : "quote");
  if (!given || isHeavy(given.content)) return undefined;
  return isList ? Slice.maxOpen(Fragment.from(given)) : new Slice(given.child(0).content, 0, 0);
}
