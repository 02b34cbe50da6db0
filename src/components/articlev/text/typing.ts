/** What comes into an article without a key that it knows, or with the mouse, and where the caret stands then. */
import { isHistoryTransaction } from "prosemirror-history";
import { NodeSelection, Plugin, Selection, TextSelection, type Transaction } from "prosemirror-state";
import { ReplaceStep } from "prosemirror-transform";
import type { EditorView } from "prosemirror-view";
import { GetBrowser, os } from "../../../page/device";
import { deleteMarked, REMOVED, writeAt } from "./acts";
import { schema } from "./schema";

const { nodes, marks } = schema;

/** Whether the last key that was pressed has a name. */
let isNamed = true;
/** There the package sees to Enter itself, in its own time. */
const isApple = /^(?:macos|ios)$/.test(os() ?? "");

/** Phones' keyboards mostly tell only what the browser shall do now: at the edge of a part it would tear that apart. */
const namelessKeys = new Plugin({
  props: {
    handleDOMEvents: {
      keydown: (_, { key }) => void (isNamed = !/^(?:Unidentified|Process)$/.test(key)),
      beforeinput: ({ dom }, event) => {
        const { inputType, isComposing } = event;
        const isEnter = inputType === "insertParagraph" && !isApple;
        const isBackspace = inputType === "deleteContentBackward" && !isNamed;
        if (isComposing || !(isEnter || isBackspace)) return false;
        const key = isEnter ? "Enter" : "Backspace";
        if (dom.dispatchEvent(new KeyboardEvent("keydown", { key, cancelable: true }))) return false;
        event.preventDefault();
        return true;
      },
    },
  },
});

/** Browsers stop between a picture and its caption, where no words can be marked. */
const marksBeyondPictures = new Plugin({
  props: {
    createSelectionBetween: ({ state }, $anchor, $head) => {
      if ($head.parent.inlineContent || $head.pos === $anchor.pos) return null;
      const found = Selection.findFrom($head, $head.pos < state.selection.head ? -1 : 1, true);
      return found && TextSelection.between($anchor, found.$head);
    },
  },
});

/**
 * Where marked parts went, but not the end of their last line, an empty line stays, so that what comes next joins no other part. Nor is a film marked that happens to stand there now,
 * or that was dragged elsewhere.
 */
const keepsLine = new Plugin({
  appendTransaction: (transactions, { doc: before, selection: last }, { doc, selection, tr }) => {
    const isMeant = transactions.some((deed) => isHistoryTransaction(deed) || deed.getMeta(REMOVED));
    if (doc === before || isMeant) return null;
    const isMarked = selection instanceof NodeSelection;
    if (isMarked && transactions.some((transaction) => transaction.getMeta("uiEvent") === "drop")) {
      const caret = Selection.findFrom(doc.resolve(selection.from), 1, true);
      return caret && tr.setSelection(caret);
    }
    const [step, ...others] = transactions.flatMap(({ steps }) => steps);
    const isGone =
      others.length === 0 &&
      step instanceof ReplaceStep &&
      step.slice.size === 0 &&
      last instanceof TextSelection &&
      last.$to.parentOffset > 0 &&
      before.resolve(step.from).depth + before.resolve(step.to).depth === 0;
    const wasMarked = last instanceof NodeSelection && isMarked && last.node === selection.node;
    const isOther = isMarked && !wasMarked && before.children.includes(selection.node);
    if (!isGone && !isOther) return null;
    const place = isGone ? step.from : selection.to === doc.content.size ? selection.to : selection.from;
    tr.insert(place, nodes.paragraph.create());
    return tr.setSelection(TextSelection.create(tr.doc, place + 1));
  },
});

/** Below a picture that is its caption. */
function writeBeside(tr: Transaction, { node, to }: NodeSelection): Transaction {
  return node.type === nodes.picture ? tr.setSelection(TextSelection.create(tr.doc, to - 2)) : writeAt(tr, to);
}

/** What comes right after a press may find that only the browser knows where the caret went. */
function followCaret(view: EditorView): void {
  const { selection, doc, tr } = view.state;
  const caret = getSelection();
  if (!(selection instanceof TextSelection) || !caret?.isCollapsed || !view.dom.contains(caret.focusNode)) return;
  const place = view.posAtDOM(caret.focusNode as Node, caret.focusOffset);
  if (place !== selection.head) view.dispatch(tr.setSelection(Selection.near(doc.resolve(place))));
}

/**
 * Letters take the place of marked words, but not of a picture that somebody has only pressed. Words that are composed letter by letter, as in Chinese and
 * on phones, begin in a line of their own as well, and behind no link: browsers and the package would read them in two ways.
 */
const writesBeside = new Plugin({
  props: {
    handleTextInput: ({ state: { selection, tr }, dispatch }, _, __, typed) => {
      if (!(selection instanceof NodeSelection) || selection.node.isInline) return false;
      // Whoever presses the space bar there wants to read on
      if (typed !== " ") dispatch(writeBeside(tr, selection).insertText(typed));
      return true;
    },
    handleDOMEvents: {
      // The middle button pastes on Linux
      paste: followCaret,
      // What comes without a key: emojis from the system's window, a text that a phone's keyboard has kept
      beforeinput: (view, event) => {
        const { inputType, data, cancelable } = event;
        if (inputType !== "insertText" || !cancelable || !data) return false;
        const { selection, tr } = view.state;
        if (selection instanceof NodeSelection && selection.node.isBlock) view.dispatch(writeBeside(tr, selection));
        else if (data.includes("\n")) followCaret(view);
        else return false;
        view.pasteText(data);
        event.preventDefault();
        return true;
      },
      compositionstart: ({ state: { selection, doc, tr }, dispatch }) => {
        const { from, to, $from, $to } = selection;
        const isOneLine = $from.parent.inlineContent && $from.sameParent($to);
        if (selection instanceof NodeSelection && selection.node.isBlock) writeBeside(tr, selection);
        else if (from < to && (!isOneLine || doc.rangeHasMark(from, to, marks.anchor))) deleteMarked(tr);
        const caret = tr.selection.$from;
        if (caret.parentOffset === 0 && marks.anchor.isInSet(caret.nodeAfter?.marks ?? []))
          tr.setStoredMarks(caret.marks());
        if (tr.docChanged || tr.selectionSet || tr.storedMarksSet) dispatch(tr);
      },
    },
  },
});

/**
 * Only where Firefox marks words by itself does it go on beyond the window's edge, and gives them to whoever presses the middle button elsewhere. The
 * package would mark them in its place.
 */
const marksWords = new Plugin({
  props: {
    handleDOMEvents: {
      mousedown: (_, { button, target }) =>
        button === 0 &&
        target instanceof Element &&
        target.closest("p, h2, h3, h4, figcaption, blockquote > *") !== null,
    },
  },
});

export const typing: readonly Plugin[] = [
  marksBeyondPictures,
  keepsLine,
  writesBeside,
  namelessKeys,
  ...(GetBrowser().toLowerCase() === "firefox" ? [marksWords] : []),
];
