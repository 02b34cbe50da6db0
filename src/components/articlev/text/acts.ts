/** What somebody can do with the parts of an article. */
import { Fragment, type Node, type ResolvedPos } from "prosemirror-model";
import {
  NodeSelection,
  Selection,
  TextSelection,
  type Command,
  type EditorState,
  type Transaction,
} from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import { schema } from "./schema";

const { nodes } = schema;
const WORDS: ReadonlySet<unknown> = new Set([nodes.paragraph, nodes.heading, nodes.list, nodes.quote]);

export type Kind = "paragraph" | "heading" | "list" | "numbers" | "quote";

interface Marked {
  readonly parts: readonly Node[];
  /** Where the first one stands among all. */
  readonly index: number;
  readonly start: number;
  readonly end: number;
}

/** The parts that are marked, also if only some of their words are: at least the one in which the caret stands. */
export function markedIn({ doc, selection: { $from, $to } }: EditorState): Marked {
  const index = Math.min($from.index(0), doc.childCount - 1);
  // Words marked down to where the next line begins leave that as it is
  const isBefore = $to.depth > 0 && $to.pos - $to.depth === $to.before(1);
  const behind = Math.max(isBefore ? $to.index(0) : $to.indexAfter(0), index + 1);
  return {
    parts: doc.children.slice(index, behind),
    index,
    start: $from.posAtIndex(index, 0),
    end: $to.posAtIndex(behind, 0),
  };
}

/** The part in which the caret stands, or the first that is marked. */
export function presentIn(state: EditorState): { readonly part: Node; readonly place: number } {
  const { index, start } = markedIn(state);
  return { part: state.doc.child(index), place: start };
}

/** Makes other parts of those that are marked, line by line. Of a list it takes the marked items; pictures and the like stay. */
export function turnInto(kind: Kind, level = 2): Command {
  return (state, dispatch) => {
    const { selection, tr } = state;
    const { $from, $to, $anchor, $head } = selection;
    const { parts, start, end } = markedIn(state);
    if (!parts.some(({ type }) => WORDS.has(type))) return false;
    const [anchor, head] = [$anchor, $head].map((caret) => lettersTo(caret, start));
    const isPartly = kind !== "list" && kind !== "numbers";
    const above = isPartly && $from.node(1) === parts[0] ? itemsOf(parts[0], 0, $from.index(1)) : [];
    const below = isPartly && $to.node(1) === parts.at(-1) ? itemsOf($to.node(1), $to.index(1) + 1) : [];
    const marked = parts.flatMap((part, place) => {
      const from = place === 0 ? (above[0]?.childCount ?? 0) : 0;
      const to = part.childCount - (place === parts.length - 1 ? (below[0]?.childCount ?? 0) : 0);
      return part.type === nodes.list ? itemsOf(part, from, to) : [part];
    });
    tr.replaceWith(start, end, [...above, ...turned(marked, kind, level), ...below]);
    const placeOf = (letters = 0) => tr.doc.resolve(placeAfter(tr.doc, start, letters));
    tr.setSelection(TextSelection.between(placeOf(anchor), placeOf(head)));
    // A numbered list may stand right below another one: whoever only changes its signs wants to keep both
    if (!parts.some(({ type }) => type === nodes.list)) joinLists(tr);
    dispatch?.(tr.scrollIntoView());
    return true;
  };
}

/** Makes the list of the caret one with those next to it: otherwise numbers would begin anew. */
export function joinLists(tr: Transaction): Transaction {
  const { $from } = tr.selection;
  for (const place of $from.depth > 0 ? [$from.after(1), $from.before(1)] : []) {
    const { nodeBefore: above, nodeAfter: below } = tr.doc.resolve(place);
    const areLists = above?.type === nodes.list && below?.type === nodes.list;
    if (areLists && above.attrs["style"] === below.attrs["style"]) tr.join(place);
  }
  return tr;
}

/** A list of some items of another one; nothing if there are none. */
function itemsOf(part: Node | undefined, from: number, to?: number): readonly Node[] {
  const items = part?.type === nodes.list ? part.children.slice(from, to) : [];
  return part && items.length > 0 ? [part.copy(Fragment.from(items))] : [];
}

/** What stands in such parts already stays: a quote's author, and items below items. */
export function turned(parts: readonly Node[], kind: Kind, level?: number): readonly Node[] {
  const other = parts.findIndex(({ type }) => !WORDS.has(type));
  if (other >= 0)
    return [
      ...turned(parts.slice(0, other), kind, level),
      ...parts.slice(other, other + 1),
      ...turned(parts.slice(other + 1), kind, level),
    ];
  if (parts.length === 0 || (kind === "quote" && parts.every(({ type }) => type === nodes.quote))) return parts;
  if (kind !== "list" && kind !== "numbers") return partsOf(kind, linesOf(parts), level);
  const lists = parts.flatMap((part) => (part.type === nodes.list ? part : partsOf(kind, linesOf([part]))));
  const attributes = { ...lists[0]?.attrs, style: kind === "list" ? "unordered" : "ordered" };
  return [
    nodes.list.create(
      attributes,
      lists.flatMap((list) => list.children),
    ),
  ];
}

export function partsOf(kind: Kind, lines: readonly Fragment[], level = 2): readonly Node[] {
  switch (kind) {
    case "paragraph":
      return lines.map((words) => nodes.paragraph.create(null, words));
    case "heading":
      return lines.map((words) => nodes.heading.create({ level }, words));
    case "list":
    case "numbers": {
      const items = lines.map((words) => nodes.item.create(null, nodes.paragraph.create(null, words)));
      return [nodes.list.create({ style: kind === "list" ? "unordered" : "ordered" }, items)];
    }
    case "quote": {
      const [first = Fragment.empty, ...others] = lines;
      const words = others.reduce((all, line) => all.addToEnd(nodes.break.create()).append(line), first);
      return [nodes.quote.create(null, [nodes.quoted.create(null, words), nodes.author.create()])];
    }
  }
}

/** An author who isn't named yet is none. */
function isLine(node: Node): boolean {
  return node.isTextblock && (node.type !== nodes.author || node.childCount > 0);
}

function linesOf(parts: readonly Node[]): readonly Fragment[] {
  const lines: Fragment[] = [];
  const take = (node: Node) => {
    if (!isLine(node)) return;
    let line = Fragment.empty;
    for (const child of node.children)
      if (node.type === nodes.quoted && child.type === nodes.break) {
        lines.push(line);
        line = Fragment.empty;
      } else line = line.addToEnd(child);
    lines.push(line);
  };
  for (const part of parts) {
    take(part);
    part.descendants(take);
  }
  return lines;
}

/** Letters between a part's beginning and the caret. The end of a line counts as one. */
function lettersTo({ doc, pos, parentOffset }: ResolvedPos, start: number): number {
  let letters = 0;
  doc.nodesBetween(start, pos, (node, place) => {
    if (!isLine(node)) return;
    letters += place + node.nodeSize <= pos ? node.content.size + 1 : parentOffset;
  });
  return letters;
}

function placeAfter(doc: Node, start: number, letters: number): number {
  let left = letters;
  let found = start;
  doc.nodesBetween(start, doc.content.size, (node, place) => {
    if (left < 0 || !isLine(node)) return;
    // Whoever has marked all stands behind the last line
    found = place + 1 + Math.min(left, node.content.size);
    left -= node.content.size + 1;
  });
  return found;
}

/** Puts a part below the present one, or in its place if that is still empty. The caret goes into it, or it is marked. */
export function put(view: EditorView, fresh: Node): void {
  const { state } = view;
  const { part, place } = presentIn(state);
  const isEmpty = isEmptyLine(part);
  const end = place + part.nodeSize;
  const start = isEmpty ? place : end;
  const { tr } = state;
  tr.replaceWith(start, end, fresh);
  tr.setSelection(fresh.isAtom ? NodeSelection.create(tr.doc, start) : Selection.near(tr.doc.resolve(start)));
  // It scrolls to the caret only while it has the focus
  view.focus();
  view.dispatch(tr.scrollIntoView());
  const drawn = view.nodeDOM(start);
  if (drawn instanceof HTMLElement) drawn.querySelector("input")?.focus();
}

/** The caret before an article's first words or behind its last ones: a film there isn't marked, since the next letter would take its place. */
export function endOf(doc: Node, way: -1 | 1): Selection {
  const place = way < 0 ? 0 : doc.content.size;
  return Selection.findFrom(doc.resolve(place), way < 0 ? 1 : -1, true) ?? Selection.atEnd(doc);
}

/** Puts the caret into an empty line that begins there: the present one, or a new one. */
export function writeAt(tr: Transaction, place: number): Transaction {
  if (!isEmptyLine(tr.doc.nodeAt(place))) tr.insert(place, nodes.paragraph.create());
  return tr.setSelection(TextSelection.create(tr.doc, place + 1)).scrollIntoView();
}

/** Moves the marked parts over the next one, which takes their place. */
export function move(way: -1 | 1): Command {
  return (state, dispatch) => {
    const { doc, tr } = state;
    const { parts, index, start, end } = markedIn(state);
    const other = doc.maybeChild(way < 0 ? index - 1 : index + parts.length);
    // The empty line at the article's end stays there
    const isEnd = way > 0 && other === doc.lastChild && isEmptyLine(other) && !parts.at(-1)?.isTextblock;
    if (!other || isEnd) return false;
    if (way < 0) tr.insert(end, other).delete(start - other.nodeSize, start);
    else tr.delete(end, end + other.nodeSize).insert(start, other);
    dispatch?.(tr.scrollIntoView());
    return true;
  };
}

export const remove: Command = (state, dispatch) => {
  const { start, end } = markedIn(state);
  const tr = state.tr.delete(start, end);
  const $place = tr.doc.resolve(start);
  // The next letter would take the place of a film that is marked
  const caret = Selection.findFrom($place, -1, true) ?? Selection.findFrom($place, 1, true);
  if (caret && tr.selection instanceof NodeSelection) tr.setSelection(caret);
  dispatch?.(tr.scrollIntoView());
  return true;
};

function isEmptyLine(node: Node | null | undefined): boolean {
  return node?.type === nodes.paragraph && node.childCount === 0;
}
