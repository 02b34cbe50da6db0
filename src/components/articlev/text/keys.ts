/** What keys do in an article, beside what they do in every text. */
import {
  baseKeymap,
  chainCommands,
  createParagraphNear,
  joinBackward,
  joinForward,
  joinTextblockBackward,
  joinTextblockForward,
  liftEmptyBlock,
  selectNodeBackward,
  selectNodeForward,
  splitBlockKeepMarks,
  toggleMark,
} from "prosemirror-commands";
import type { MarkType, Node } from "prosemirror-model";
import { redo, undo } from "prosemirror-history";
import { keymap } from "prosemirror-keymap";
import { liftListItem, sinkListItem, splitListItemKeepMarks } from "prosemirror-schema-list";
import { NodeSelection, Selection, TextSelection, Plugin, type Command } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import { endOf, joinLists, turnInto, writeAt } from "./acts";
import { deleteMarked, isInLine } from "./marked";
import { schema } from "./schema";
import { typing } from "./typing";

const { nodes, marks } = schema;
/** Words that end a part and belong to it: those below don't join them. */
const ENDS: ReadonlySet<unknown> = new Set([nodes.author, nodes.caption]);

export function keysOf(own: Readonly<Record<string, Command>>): readonly Plugin[] {
  const { tab, watch } = habitualTab();
  return [
    watch,
    keymap({
      "Mod-z": undo,
      "Mod-y": redo,
      "Shift-Mod-z": redo,
      "Mod-b": mark(marks.bold),
      "Mod-i": mark(marks.italic),
      "Shift-Mod-h": turnInto("heading"),
      "Shift-Mod-o": turnInto("quote"),
      Enter: chainCommands(leaveMarked, goOnInQuote, goOnBelow, splitOverMarked, splitListItemKeepMarks(nodes.item)),
      "Shift-Enter": chainCommands(leaveMarked, breakLine),
      // An item that can't go deeper keeps the caret, too
      Tab: chainCommands(sinkItem, isInList, tab),
      "Shift-Tab": chainCommands(liftListItem(nodes.item), isInList),
      "Ctrl-ArrowLeft": unmarkAtEnd(-1),
      "Ctrl-ArrowRight": unmarkAtEnd(1),
      ...own,
    }),
    keymap({
      ...baseKeymap,
      // Who writes bold words goes on with them in the next line
      Enter: chainCommands(createParagraphNear, liftEmptyBlock, splitBlockKeepMarks),
      ...inPlaceOf("Backspace", deleteBackward),
      ...inPlaceOf("Delete", deleteForward),
    }),
    ...typing,
  ];
}

/** Who writes and presses Tab by habit goes on writing. The next press leads on, as everywhere. */
function habitualTab(): { readonly tab: Command; readonly watch: Plugin } {
  let seen: Node | undefined;
  const tab: Command = ({ doc }) => {
    const isWritten = doc !== seen;
    seen = doc;
    return isWritten;
  };
  const focus = ({ state }: EditorView) => void (seen = state.doc);
  return { tab, watch: new Plugin({ props: { handleDOMEvents: { focus } } }) };
}

/** All marked words get it, unless they have it already. */
export function mark(type: MarkType): Command {
  return toggleMark(type, null, { removeWhenPresent: false });
}

/** At the article's ends browsers leave all marked, and the next letter would take its place. */
function unmarkAtEnd(way: -1 | 1): Command {
  return ({ doc, selection, tr }, dispatch) => {
    const end = endOf(doc, way);
    if (selection.empty || (selection.head - end.head) * way < 0) return false;
    dispatch?.(tr.setSelection(end).scrollIntoView());
    return true;
  };
}

/** Also with the other keys that come with it, and on a Mac. */
function inPlaceOf(key: string, command: Command): Readonly<Record<string, Command>> {
  const keys = Object.keys(baseKeymap).filter((other) => baseKeymap[other] === baseKeymap[key]);
  return Object.fromEntries(keys.map((name) => [name, command]));
}

/** Below a part that is marked a line begins, or waits already. */
const leaveMarked: Command = ({ selection, tr }, dispatch) => {
  if (!(selection instanceof NodeSelection) || selection.node.isInline) return false;
  dispatch?.(writeAt(tr, selection.to));
  return true;
};

const breakLine: Command = ({ tr }, dispatch) => {
  dispatch?.(tr.replaceSelectionWith(nodes.break.create()).scrollIntoView());
  return true;
};

/** It stays numbered, also should the items around it go. */
const sinkItem: Command = (state, dispatch, view) =>
  sinkListItem(nodes.item)(
    state,
    dispatch &&
      ((tr) => {
        const { $from } = tr.selection;
        const list = $from.depth - 2;
        dispatch(tr.setNodeAttribute($from.before(list), "style", $from.node(1).attrs["style"]));
      }),
    view,
  );

const isInList: Command = ({ selection: { $from } }) => $from.node(1)?.type === nodes.list;

/** From a quote's words to its author. */
const goOnInQuote: Command = ({ selection, tr }, dispatch) => {
  const { $from, empty } = selection;
  if ($from.parent.type !== nodes.quoted) return false;
  if (empty && $from.parentOffset === $from.parent.content.size)
    tr.setSelection(TextSelection.create(tr.doc, $from.after() + 1));
  else tr.replaceSelectionWith(nodes.break.create());
  dispatch?.(tr.scrollIntoView());
  return true;
};

/** Below the author or the picture it goes on. */
const goOnBelow: Command = ({ selection: { $from, $to }, tr }, dispatch) => {
  if (!ENDS.has($from.parent.type)) return false;
  dispatch?.(writeAt(tr, tr.delete($from.pos, $to.pos).selection.$from.after(1)));
  return true;
};

/** In place of marked words of several parts a line ends, also in a list. */
const splitOverMarked: Command = ({ selection, tr }, dispatch) => {
  if (selection.empty || isInLine(selection)) return false;
  const { $from: caret } = deleteMarked(tr).selection;
  const isItem = caret.node(-1).type === nodes.item;
  if (isItem) tr.split(caret.pos, 2);
  else tr.split(caret.pos, 1, [{ type: nodes.paragraph }]);
  dispatch?.(tr.scrollIntoView());
  return true;
};

const deleteWords: Command = ({ selection, tr }, dispatch) => {
  if (selection.empty) return false;
  dispatch?.(deleteMarked(tr).scrollIntoView());
  return true;
};

/** Backspace at the beginning of a quote or caption: otherwise its words would join those above. */
const leaveWords: Command = (state, dispatch, view) => {
  const { selection, tr } = state;
  const { $from, empty } = selection;
  if (!empty || $from.parentOffset > 0) return false;
  if ($from.parent.type === nodes.quoted) return turnInto("paragraph")(state, dispatch, view);
  if ($from.parent.type === nodes.author) {
    dispatch?.(tr.setSelection(TextSelection.create(tr.doc, $from.before() - 1)));
    return true;
  }
  if ($from.parent.type !== nodes.caption) return false;
  dispatch?.(tr.setSelection(NodeSelection.create(tr.doc, $from.before(-1))));
  return true;
};

/** Words below a list join its last item, those below a quote join nothing. An empty line there goes. */
const leavePart: Command = (state, dispatch, view) => {
  const { selection, doc, tr } = state;
  const { $from, empty } = selection;
  if (!empty || $from.parentOffset > 0 || $from.depth !== 1) return false;
  const above = doc.maybeChild($from.index(0) - 1);
  if (!above) return $from.parent.type === nodes.heading && turnInto("paragraph")(state, dispatch, view);
  if (above.type === nodes.quote && $from.parent.childCount > 0) {
    dispatch?.(tr.setSelection(Selection.near(doc.resolve($from.before()), -1)).scrollIntoView());
    return true;
  }
  return (above.type === nodes.list || above.type === nodes.quote) && joinTextblockBackward(state, dispatch, view);
};

const leaveItem: Command = (state, dispatch, view) => {
  const { $from, empty } = state.selection;
  return (
    empty &&
    $from.parentOffset === 0 &&
    $from.node(-1)?.type === nodes.item &&
    liftListItem(nodes.item)(state, dispatch, view)
  );
};

/** Below a quote or caption another part begins. */
const stayInWords: Command = ({ selection: { $to, empty } }) =>
  empty &&
  (ENDS.has($to.parent.type) || $to.parent.type === nodes.quoted) &&
  $to.parentOffset === $to.parent.content.size;

/** Words below those of a list join them, and those of a list's first item join the words above it. */
const joinItem: Command = (state, dispatch, view) => {
  const { selection, doc, tr } = state;
  const { $to, empty } = selection;
  if (!empty || $to.parentOffset < $to.parent.content.size) return false;
  const next = Selection.findFrom(doc.resolve($to.after()), 1, true)?.$from;
  if (!next || next.parent.type === nodes.quoted) return false;
  if ($to.depth > 1) return joinTextblockForward(state, dispatch, view);
  const item = next.node(-1);
  if (item.type !== nodes.item) return false;
  // Readers see no items below an empty one
  if ($to.parent.childCount > 0) return item.childCount === 1 && joinTextblockForward(state, dispatch, view);
  dispatch?.(tr.delete($to.before(), $to.after()).scrollIntoView());
  return true;
};

/** Where the line between two lists goes, they are one again. */
function joinsLists(command: Command): Command {
  return (state, dispatch, view) => command(state, dispatch && ((tr) => dispatch(joinLists(tr))), view);
}

// A picture or film is marked first, and goes with the next press
const deleteBackward = chainCommands(
  deleteWords,
  leaveWords,
  leaveItem,
  selectNodeBackward,
  joinsLists(leavePart),
  joinBackward,
);
const deleteForward = chainCommands(deleteWords, stayInWords, selectNodeForward, joinsLists(joinItem), joinForward);
