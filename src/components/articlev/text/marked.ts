/** What is marked in an article: words, and whole pictures, films and quotes. */
import type { Node, ResolvedPos } from "prosemirror-model";
import { NodeSelection, Plugin, Selection, SelectionRange, TextSelection, type Transaction } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import { writeAt } from "./acts";
import { schema } from "./schema";

/** Paragraphs, headings and lists, of which marks may take a piece. All other parts they take whole. */
export function isDivisible(part: Node | null | undefined): boolean {
  return part?.isTextblock === true || part?.type === schema.nodes.list;
}

/** Marked words of several lines. All that is done with them is done with whole quotes and pictures. */
class MarkedLines extends TextSelection {
  override ranges = [rangeOf(this.$anchor.min(this.$head), this.$anchor.max(this.$head))];
}

/** A quote or picture at either end belongs to it if any of its words are marked. */
function rangeOf($from: ResolvedPos, $to: ResolvedPos): SelectionRange {
  const { doc } = $from;
  const isTaken = ($end: ResolvedPos) =>
    doc.textBetween(Math.max($from.pos, $end.before(1)), Math.min($to.pos, $end.after(1))) !== "";
  let [$start, $end] = [$from, $to];
  if (!isDivisible($from.node(1))) $start = doc.resolve(isTaken($from) ? $from.before(1) : $from.after(1));
  if (!isDivisible($to.node(1))) $end = doc.resolve(isTaken($to) ? $to.after(1) : $to.before(1));
  return new SelectionRange($start, $start.max($end));
}

/**
 * From a quote's end to the next one's beginning no words are marked, though browsers would put letters in the place of what is between. Whoever writes there
 * has a caret. Answers whether they had none.
 */
function writeAtStart({ state: { selection, doc, tr }, dispatch }: EditorView): boolean {
  const { anchor, head, empty } = selection;
  const isBetween = empty && anchor !== head;
  if (isBetween) dispatch(tr.setSelection(TextSelection.create(doc, Math.min(anchor, head))));
  return isBetween;
}

export const marking = new Plugin({
  // Wherever marks come from: the mouse, keys, or a step back. With each change of the text the package makes plain ones of them
  appendTransaction: (_, __, { selection, tr }) => {
    const { $anchor, $head } = selection;
    const isPlain = selection instanceof TextSelection && !(selection instanceof MarkedLines);
    return isPlain && !$anchor.sameParent($head) ? tr.setSelection(new MarkedLines($anchor, $head)) : null;
  },
  props: {
    // Browsers stop between a picture and its caption, where no words can be marked
    createSelectionBetween: ({ state }, $anchor, $head) => {
      // The package also asks for what it has just dropped, in a text that isn't shown yet: a film below isn't marked with it
      if ($head.pos === $anchor.pos || $head.doc !== state.doc) return null;
      const found = Selection.findFrom($head, $head.pos < state.selection.head ? -1 : 1, true);
      return found && TextSelection.between($anchor, found.$head);
    },
    handleDOMEvents: {
      beforeinput: (view, event) => {
        const isNothing = writeAtStart(view) && event.inputType.startsWith("delete");
        if (isNothing) event.preventDefault();
        return isNothing;
      },
      compositionstart: (view) => void writeAtStart(view),
      // The package would take a film right below marked parts for one of them
      dragstart: ({ state: { selection, tr }, dispatch }, { target }) => {
        const part = target instanceof Element && target.closest(".article-part, figure > img");
        if (part && !part.closest(".article-taken")) dispatch(tr.setSelection(Selection.near(selection.$head)));
      },
    },
  },
});

/** Whether a caret stands in a line, or only words of that line are marked. */
export function isInLine({ $from, $to }: Selection): boolean {
  return $from.parent.inlineContent && $from.sameParent($to);
}

/** What is marked goes, and the caret stays there: in the line that is left, or else in an empty one. */
export function deleteMarked(tr: Transaction): Transaction {
  const { selection } = tr;
  const { from, to, $to } = selection;
  if (isInLine(selection)) return tr.deleteSelection();
  // Of lines that are marked to their end an empty one stays: the package would take whole items along
  if ($to.parent.inlineContent && $to.nodeAfter === null) tr.delete(from, to);
  else tr.deleteSelection();
  const $start = tr.doc.resolve(tr.mapping.map(from, -1));
  const $end = tr.doc.resolve(tr.mapping.map(to));
  const isLineLeft = $start.depth > 0 || $end.depth > 0;
  // Whoever deletes a picture between words wants no gap there
  const isGap = selection instanceof NodeSelection && isDivisible($start.nodeAfter);
  return isLineLeft || isGap ? tr.setSelection(Selection.near($start)) : writeAt(tr, $start.pos);
}
