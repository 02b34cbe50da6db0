/** What comes into an article without a key that it knows, or with the mouse, and where the caret stands then. */
import { NodeSelection, Plugin, Selection, TextSelection, type Transaction } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import { GetBrowser, os } from "../../../page/device";
import { writeAt } from "./acts";
import { deleteMarked, isInLine, marking } from "./marked";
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
      beforeinput: ({ dom, state }, event) => {
        const { inputType, isComposing, data } = event;
        const isOneLine = isInLine(state.selection);
        const isEnter = inputType === "insertParagraph" && !isApple;
        // Menus delete what is marked without any key, and some keyboards put nothing in its place
        const isBackspace = isOneLine
          ? inputType === "deleteContentBackward" && !isNamed
          : inputType.startsWith("delete") || data === "";
        if (isComposing || !(isEnter || isBackspace)) return false;
        const key = isEnter ? "Enter" : "Backspace";
        // Another field takes only the words of what is dragged there, so all of it stays here
        const isCopy = !isOneLine && inputType === "deleteByDrag";
        if (!isCopy && dom.dispatchEvent(new KeyboardEvent("keydown", { key, cancelable: true }))) return false;
        event.preventDefault();
        return true;
      },
    },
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
        const isPressed = selection instanceof NodeSelection && selection.node.isBlock;
        if (isPressed || data.includes("\n")) {
          if (isPressed) view.dispatch(writeBeside(tr, selection));
          else followCaret(view);
          view.pasteText(data);
        } else if (isInLine(selection)) return false;
        // The package leaves it to the browser to write over whole parts, which would tear them apart
        else view.dispatch(tr.insertText(data).scrollIntoView());
        event.preventDefault();
        return true;
      },
      compositionstart: ({ state: { selection, doc, tr }, dispatch }) => {
        const { from, to, anchor, head } = selection;
        const start = Math.min(anchor, head);
        // Browsers have counted what stands above by now, and would put the caret elsewhere if any of it went, or behind an author who isn't named
        const isCounted =
          from < start
            ? doc.nodeAt(from)?.type === nodes.picture || doc.textBetween(from, start) !== ""
            : from > start && doc.resolve(start).parent.type === nodes.quoted;
        if (selection instanceof NodeSelection && selection.node.isBlock) writeBeside(tr, selection);
        else if (isCounted) tr.delete(start, to).setSelection(TextSelection.create(tr.doc, start));
        else if (from < to && (!isInLine(selection) || doc.rangeHasMark(from, to + 1, marks.anchor))) deleteMarked(tr);
        const caret = tr.selection.$from;
        if (caret.parentOffset === 0 && marks.anchor.isInSet(caret.nodeAfter?.marks ?? []))
          tr.setStoredMarks(caret.marks());
        // One step back with the letters that take its place
        if (tr.docChanged || tr.selectionSet || tr.storedMarksSet) dispatch(tr.setMeta("composition", 0));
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
        target.closest("p:not(.article-part *), h2, h3, h4, figcaption, blockquote > *") !== null,
    },
  },
});

/** The last press in the text. */
let press: MouseEvent | undefined;

/**
 * Only Firefox tells nothing of the mouse before it drags what was pressed. Elsewhere the package would take a quick one for somebody who marks words, and
 * those would be dragged. A press that may drag something is the only one that it leaves to the browser.
 */
const dragsQuickly = new Plugin({
  props: {
    handleDOMEvents: {
      mousedown: (_, event) => void (press = event),
      mousemove: (_, event) => {
        if (event.buttons === 1 && press?.defaultPrevented === false) event.stopPropagation();
      },
    },
  },
});

export const typing: readonly Plugin[] = [
  marking,
  writesBeside,
  namelessKeys,
  GetBrowser().toLowerCase() === "firefox" ? marksWords : dragsQuickly,
];
