/** What is pasted or dropped into an article: words and pictures of other pages, and files. Any page can put anything there. */
import { Fragment, Slice } from "prosemirror-model";
import { Plugin, Selection } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import type { Scope } from "../../../base/scope";
import { text } from "../../../payloads/reading";
import { joinLists, writeAt } from "./acts";
import { isDivisible } from "./marked";
import { pastedMarkup } from "./pasted-markup";
import { putIn, putParts } from "./pasted-parts";
import type { ArrivingPictures } from "./pictures";
import { isHeavy, schema, shownPicture } from "./schema";

/** The address of a picture, and nothing else. */
const PICTURE = /^https?:\/\/\S+\.(?:gif|jpe?g|png|webp)(?:\?\S*)?$/i;

export function pasting(pictures: ArrivingPictures): Plugin {
  const partsFor = (files: FileList | undefined) => [...(files ?? [])].map((file) => pictures.partFor(file));
  return new Plugin({
    props: {
      // The package would give each element its styles, of which an article needs none. It skips titles, also those in drawings
      transformPastedHTML: (markup) => markup.replace(/<(\/?)style/gi, "<$1title"),
      clipboardParser: pastedMarkup,
      // Readers would see a blank
      transformPastedText: (words) => words.replaceAll("\t", " "),
      // What is dragged in the article stays as it is, but copies are parts of their own
      transformPasted: (slice, { dragging, state }) => {
        const given = withoutPart(slice, state.selection);
        return dragging ? Slice.fromJSON(schema, given.toJSON()) : harmless(given);
      },
      handlePaste: (view, { clipboardData }, pasted) => {
        const words = clipboardData?.getData("text/plain") ?? "";
        const address = clipboardData?.getData("text/html") ? undefined : PICTURE.exec(words)?.[0];
        // Word and others add a picture of the words
        const files = words ? [] : partsFor(clipboardData?.files);
        const parts = address ? [schema.nodes.picture.createAndFill({ address })] : files;
        const given = parts.length > 0 ? new Slice(Fragment.from(parts.flatMap((part) => part ?? [])), 0, 0) : pasted;
        return putParts(view, given);
      },
      handleDrop: (view, { clientX: left, clientY: top, dataTransfer }, slice, isMoved) => {
        const { dragging, state } = view;
        const { doc, selection, tr } = state;
        const { from, to } = selection;
        const $place = doc.resolve(view.posAtCoords({ left, top })?.pos ?? to);
        const below = $place.after(1);
        const files = partsFor(dataTransfer?.files);
        if (files.length > 0) {
          view.dispatch(tr.insert(below, files));
          return true;
        }
        // What is marked stays if it is dropped on itself. A picture can be dragged without being marked
        if (isMoved && from <= $place.pos && $place.pos <= to && dragging?.slice.eq(selection.content())) return true;
        // What begins with a whole part, and the words of one line, the package brings to the nearest place that takes them
        if (slice.openStart === 0) return false;
        if (isMoved) tr.deleteSelection();
        // Lines come as if they were pasted there. Beside words they begin below
        if ($place.parent.inlineContent) tr.setSelection(Selection.near(tr.doc.resolve(tr.mapping.map($place.pos))));
        else writeAt(tr, tr.mapping.map(below));
        view.dispatch(joinLists(putIn(tr, slice)).setMeta("uiEvent", "drop"));
        // What comes from another page finds the caret elsewhere
        view.focus();
        return true;
      },
    },
  });
}

/** What the package can't read, the browser itself would put into the page, with all that other pages want there. */
export function refuseUnread(holder: HTMLElement, view: EditorView, scope: Scope): void {
  for (const act of ["paste", "drop"] as const)
    scope.listen(holder, act, (event) => {
      if (event.defaultPrevented || event.target instanceof HTMLInputElement) return;
      event.preventDefault();
      // Beside the text, or on a button in it, nothing takes the place of what is marked
      if (act === "drop" && (view.dragging || !view.dom.contains(event.target as Element))) return;
      const given = event instanceof DragEvent ? event.dataTransfer : event.clipboardData;
      view.pasteText(given?.getData("text/plain") ?? "");
    });
}

/**
 * What is pasted, without what any page could say in the editor's own name. Of what no article needs, such as a whole one around its parts, only the words
 * are left.
 */
function harmless({ content, openStart, openEnd }: Slice): Slice {
  if (!isHeavy(content) && content.firstChild?.type !== schema.nodes.doc)
    // Of a quote other pages may bring only a piece
    return new Slice(
      plain(content),
      isDivisible(content.firstChild) ? openStart : 0,
      isDivisible(content.lastChild) ? openEnd : 0,
    );
  const lines = content.textBetween(0, content.size, "\n", " ").split("\n");
  const words = lines.flatMap((line) => (line ? schema.nodes.paragraph.create(null, schema.text(line)) : []));
  return Slice.maxOpen(Fragment.from(words));
}

/** Words out of one line don't bring their heading or list into another line, unless that is still empty. */
function withoutPart(slice: Slice, { $from }: Selection): Slice {
  let { content } = slice;
  for (let depth = Math.min(slice.openStart, slice.openEnd); depth > 0 && content.childCount === 1; depth -= 1)
    content = content.child(0).content;
  if (!content.firstChild?.isInline) return slice;
  const isEmptyLine = $from.depth < 2 && !$from.parent.firstChild?.isInline;
  return isEmptyLine && isDivisible(slice.content.firstChild) ? slice : new Slice(content, 0, 0);
}

/** Parts around what is pasted come with attributes that were never read. Pictures that the writer can't see stay away. */
function plain({ content: nodes }: Fragment): Fragment {
  const { heading, inset, item, list, quote } = schema.nodes;
  return Fragment.from(
    nodes.flatMap((node) => {
      const { type, attrs } = node;
      if (type === inset && !shownPicture(text(attrs["address"]))) return [];
      const inside = plain(node.content);
      if (type === heading)
        return heading.create({ level: /^[1-6]$/.test(text(attrs["level"])) ? attrs["level"] : 2 }, inside);
      if (type === list)
        return list.create({ style: attrs["style"] === "unordered" ? "unordered" : "ordered" }, inside);
      if (type === quote) return quote.createAndFill(null, inside) ?? [];
      return type === item ? item.create(null, inside) : node.isText ? node : node.copy(inside);
    }),
  );
}
